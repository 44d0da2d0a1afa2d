#pragma once

#include "DeviceModel/UpdaterBase.h"

// The rules between the actuator's parameters: which there are, which can be written, which entries they have
// and which pages are shown. Where several rules set the same, the last one that runs decides.

class CUpdater : public CUpdaterBase {
public:
    using CUpdaterBase::CUpdaterBase;

    void UpdateOnChange() override { Update(); }
    void UpdateOnRefresh() override { Update(); }

protected:
    virtual void Update() = 0;
};

class CUpdater_var_Device_Type : public CUpdater {
public:
    using CUpdater::CUpdater;

protected:
    void Update() override;
};

// The actuator's type and the version of its card decide about most parameters and several pages.
class CUpdater_var_Actuator_Type : public CUpdater {
public:
    using CUpdater::CUpdater;

protected:
    void Update() override;
};

class CUpdater_var_ACTCON : public CUpdater {
public:
    using CUpdater::CUpdater;

protected:
    void Update() override;
};

class CUpdater_var_KONFIG_4 : public CUpdater {
public:
    using CUpdater::CUpdater;

protected:
    void Update() override;
};

class CUpdater_var_XCONFIG_0 : public CUpdater {
public:
    using CUpdater::CUpdater;

protected:
    void Update() override;
};

// Belongs to no parameter: the identity check runs it.
class CUpdater_var_VORT_software_version : public CUpdater {
public:
    using CUpdater::CUpdater;

protected:
    void Update() override;
};

// Those of the PROFIBUS user parameters.
class CUpdaterLumcorFlag : public CUpdater {
public:
    using CUpdater::CUpdater;

protected:
    void Update() override;
};

class CUpdaterPrmcmdFlag : public CUpdater {
public:
    using CUpdater::CUpdater;

protected:
    void Update() override;
};

// Gives the parameters of a memory their rules.
void AttachUpdaters(IVirtualMemory& memory, IOperations* operations);
