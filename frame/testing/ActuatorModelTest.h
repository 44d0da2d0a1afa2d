/*
 * Puts a CTalvexDeviceModel into the small DTM before the DTM takes its device type, then connects
 * it with the simulated actuator, so that a test can edit parameters, transfer them and look at
 * what reached the device. The work runs on the DTM's worker; the helpers that ask for it wait
 * until it is done. What a transfer wrote is kept by record index, and its outcome is read from
 * the calls that the host has logged.
 */
#pragma once

#include <functional>
#include <gtest/gtest.h>
#include <map>

#include "DeviceModel/IPersistenceService.h"
#include "dtm/actuator/TalvexDeviceModel.h"
#include "dtm/actuator/TalvexIdentificationService.h"
#include "frame/testing/ModelDtmHost.h"
#include "platform/system/Text.h"

// The device model of the actuator in a small DTM, connected with the simulated actuator.
class ActuatorModelTest : public testing::Test {
protected:
    using Bytes = Actuator::Bytes;
    using Kind = DeviceRequest::Kind;

    ActuatorModelTest() {
        auto created = std::make_unique<CTalvexDeviceModel>();
        model = created.get();
        host.dtm->model = std::move(created);
        // The model must be exchanged before this, because the DTM initializes and registers
        // whichever model it holds when it takes its device type.
        host.Start();
        model->ObserveActuatorType();
        model->InitializeDataloggerService();
        model->InitializeEepromService();
        model->GetTalvexIdentification()->SetAcceptNewDevices(true);
        model->GetTalvexIdentification()->SetMaxRetries(0);
        actuator.SetType(8);
        actuator.SetCard("VORT 1.23");
        actuator.SetTag("Valve/12");
        // A later write of the same index replaces the earlier data. The test's own hook is looked
        // up at each request, so it can be set after the fixture is built.
        host.channel->onRequest = [this](DeviceRequest& request) {
            if (request.kind == Kind::Write) writes[request.index] = request.data;
            if (onRequest) onRequest(request);
        };
        EXPECT_TRUE(host.Connect());
    }

    bool Upload() { return Run(&CModelDtm::RequestUpload, L"OnUploadFinished"); }
    bool Download() { return Run(&CModelDtm::RequestDownload, L"OnDownloadFinished"); }
    // Earlier calls and writes are forgotten first, so that only this transfer counts. The result
    // is the second argument of the first finished signal; a canceled transfer sends no such
    // signal and gives false too.
    bool Run(bool (CModelDtm::*request)(const std::wstring&), const wchar_t* finished) {
        host.ForgetCalls();
        writes.clear();
        EXPECT_TRUE((host.dtm->*request)(L"transfer"));
        host.WaitForWorker();
        const auto calls = host.CallsOf(finished);
        return !calls.empty() && calls[0].arguments[1] == L"1";
    }
    // On the thread that talks to the device.
    void OnWorker(std::function<void()> work) {
        host.dtm->RequestWork(std::move(work));
        host.WaitForWorker();
    }

    CPrimitiveParameter& Get(LONG id, LONG dataSet = DATASET_OFFLINE) {
        return *model->GetParameters()->GetVirtualMemory(dataSet)->GetPrimitiveParameter(id);
    }
    void Edit(LONG id, const wchar_t* value, LONG dataSet = DATASET_OFFLINE) {
        std::wstring error;
        EXPECT_TRUE(Get(id, dataSet).SetFromEngineeringValue(value, error)) << id << ToUtf8(error);
    }
    // Commits the offline data set only, whichever data set Edit was given.
    void Apply() {
        model->GetParameters()
            ->GetVirtualMemory(DATASET_OFFLINE)
            ->GetBufferAdministration()
            ->CommitWorkingCopy();
    }

    ModelDtmHost host;
    CTalvexDeviceModel* model = nullptr;
    // Its initializer reads `host`, which therefore has to be declared before it.
    Actuator& actuator = host.channel->actuator;
    std::function<void(DeviceRequest&)> onRequest;
    std::map<int, Bytes> writes;
};
