#pragma once

#include <atomic>
#include <memory>
#include <vector>

#include "DeviceModel/IMethod.h"

class CBuiltInLibraryBase;
class CMethodEnvironment;
class CMethodVariableVM;
class CVirtualMemory;
class IBuiltInMasks;
class IVirtualMemory;

// The run of a method around its body: the values that it works on, the start screen, the clean-up after a
// cancel or a failure, and the word to the user interface at the end.
class CMethodBase : public IMethod {
public:
    // Which values a method works on.
    enum MemorySelector : LONG { Offline = 0, Online = 1, Selected = 2 };

    // Label and help are text keys. A method on a copy changes the data set only at its successful end.
    CMethodBase(CMethodEnvironment& environment, LONG id, const std::wstring& name, const std::wstring& label,
                const std::wstring& help, bool onCopy, MemorySelector selector);
    ~CMethodBase() override;

    std::wstring Execute(const std::wstring& argument, const std::wstring& userInterface,
                         IMethod* parent) override;
    void Abort() override;
    void SetResponse(const std::wstring& response) override;
    void ForgetEvents() override;
    IMethod* GetParentMethod() override { return parent_; }
    IMethod* GetActiveSubMethod() override { return activeSubMethod_; }

    LONG GetID() override { return id_; }
    std::wstring GetName() override { return name_; }
    std::wstring GetLabel() override { return label_; }
    void SetLabel(const std::wstring& label) override;
    std::wstring GetHelp() override { return help_; }
    void SetHelp(const std::wstring& help) override { help_ = help; }
    LONG AddAbortMethod(IMethod* method) override;
    bool HasAbortMethods() override { return hasAbortMethods_; }
    bool IsVisible() override { return visible_; }
    void SetVisible(bool visible) override { visible_ = visible; }
    std::wstring GetUIId() override { return userInterface_; }
    bool IsAbortRun() override { return abortRun_; }
    void SetAbortRun(bool abortRun) override { abortRun_ = abortRun; }
    bool HasIcon() override { return hasIcon_; }
    std::wstring GetIcon() override { return icon_; }
    void SetIcon(const std::wstring& icon) override;
    void SetButtonText(const std::wstring& text) override;
    std::wstring GetButtonText() override { return buttonText_; }
    bool HasButtonText() override { return !buttonText_.empty(); }
    void SetShowStartScreen(bool show) override { showStartScreen_ = show; }
    bool GetShowStartScreen() override { return showStartScreen_; }

protected:
    // The body; returns its result.
    virtual std::wstring Run(const std::wstring& argument, IMethod* parent) = 0;
    // The derived class makes the library and keeps it as long as the method lives.
    void SetLibrary(CBuiltInLibraryBase* library) { library_ = library; }

    CMethodEnvironment& environment_;
    IVirtualMemory* memory_ = nullptr;  // the values that the body works on

private:
    const LONG id_;
    const std::wstring name_;
    std::wstring label_;
    std::wstring help_;
    const bool onCopy_;
    const MemorySelector selector_;
    CBuiltInLibraryBase* library_ = nullptr;

    IMethod* parent_ = nullptr;
    std::atomic<IMethod*> activeSubMethod_ = nullptr;
    std::vector<IMethod*> abortMethods_;
    std::atomic<bool> hasAbortMethods_ = false;
    std::wstring userInterface_;
    bool abortRun_ = false;
    std::unique_ptr<CVirtualMemory> copy_;

    std::atomic<bool> visible_ = true;
    bool hasIcon_ = false;
    std::wstring icon_;
    std::wstring buttonText_;
    bool showStartScreen_ = true;
};
