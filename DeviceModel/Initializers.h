#pragma once

class CCommandAssembler;
class CCommandSelector;
class CMethodEnvironment;
class ICommonServices;
class IDownloadService;
class IOperations;
class IUploadService;
class IVirtualMemory;

// Fills a part of the device model from the device description. Made, run once and destroyed at start-up.
class IInitializer {
public:
    virtual ~IInitializer() = default;
    virtual void Initialize() = 0;
};

// The parameters of one memory, with their updaters. Without common services their names stay unknown to the
// name lookup, so that the second memory does not register them again.
class CParameterInitializerBase : public IInitializer {
public:
    CParameterInitializerBase(IVirtualMemory* memory, ICommonServices* commonServices,
                              IOperations* operations)
        : memory_(memory), commonServices_(commonServices), operations_(operations) {}

protected:
    IVirtualMemory* memory_;
    ICommonServices* commonServices_;
    IOperations* operations_;
};

// The commands, and which of them reads and writes each parameter.
class CCommandInitializerBase : public IInitializer {
public:
    CCommandInitializerBase(CCommandAssembler* assembler, CCommandSelector* selector)
        : assembler_(assembler), selector_(selector) {}

protected:
    CCommandAssembler* assembler_;
    CCommandSelector* selector_;
};

// The parameters that an upload and a download transfer.
class CCommunicationServiceInitializerBase : public IInitializer {
public:
    CCommunicationServiceInitializerBase(IUploadService* uploadService, IDownloadService* downloadService)
        : uploadService_(uploadService), downloadService_(downloadService) {}

protected:
    IUploadService* uploadService_;
    IDownloadService* downloadService_;
};

class CMethodInitializerBase : public IInitializer {
public:
    explicit CMethodInitializerBase(CMethodEnvironment* environment) : environment_(environment) {}

protected:
    CMethodEnvironment* environment_;
};
