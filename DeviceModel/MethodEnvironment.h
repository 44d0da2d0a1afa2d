/*
 * Hands the services of a device model to its methods as one object. The six constructor arguments
 * are fixed for its life, while the method store, the operations and the user-interface service
 * are set afterwards and start as null. The getters pass on what was given, so everything referred
 * to must outlive this object.
 */
#pragma once

#include <stdexcept>

class CBaseLibraryInterfaces;
class CMethodStore;
class ICommonServices;
class ICommunication;
class IDeviceDescription;
class IIdentificationService;
class IOperations;
class IParameters;
class IUIService;

// What methods and their built-ins work with; it owns nothing.
class CMethodEnvironment {
public:
    // A reference stands for a service that has to be there; the two pointers, for communication
    // and identification, are stored without a check.
    CMethodEnvironment(CBaseLibraryInterfaces& libraryInterfaces, IParameters& parameters,
                       ICommunication* communication, ICommonServices& commonServices,
                       IIdentificationService* identificationService, IDeviceDescription& deviceDescription)
        : libraryInterfaces_(libraryInterfaces),
          parameters_(parameters),
          communication_(communication),
          commonServices_(commonServices),
          identificationService_(identificationService),
          deviceDescription_(deviceDescription) {}
    virtual ~CMethodEnvironment() = default;

    CBaseLibraryInterfaces& GetBaseLibraryInterfaces() { return libraryInterfaces_; }
    IParameters& GetParameters() { return parameters_; }
    ICommunication* GetCommunication() { return communication_; }
    ICommonServices& GetCommonServices() { return commonServices_; }
    IIdentificationService* GetIdentificationService() { return identificationService_; }  // may be null
    IDeviceDescription& GetDeviceDescription() { return deviceDescription_; }

    // These are null until the method layer and the user-interface service exist; asking for a store that is
    // not there throws.
    CMethodStore& GetMethodStore() {
        // Throwing here spares the callers a null check. GetOperations() and GetUIService() return
        // the null instead, so their callers have to test for it.
        if (!methodStore_) throw std::runtime_error("No Method Store available");
        return *methodStore_;
    }
    IOperations* GetOperations() { return operations_; }
    IUIService* GetUIService() { return uiService_; }
    // Passing null takes the store away again: GetMethodStore() then throws as it did before the
    // first call.
    void SetMethodStore(CMethodStore* methodStore) { methodStore_ = methodStore; }
    void SetOperations(IOperations* operations) { operations_ = operations; }
    void SetUIService(IUIService* uiService) { uiService_ = uiService; }

private:
    CBaseLibraryInterfaces& libraryInterfaces_;
    IParameters& parameters_;
    ICommunication* communication_;
    ICommonServices& commonServices_;
    IIdentificationService* identificationService_;
    IDeviceDescription& deviceDescription_;
    CMethodStore* methodStore_ = nullptr;
    IOperations* operations_ = nullptr;
    IUIService* uiService_ = nullptr;
};
