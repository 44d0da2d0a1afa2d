#pragma once

#include <atomic>
#include <memory>
#include <vector>

#include "DeviceModel/IMethod.h"

class CBuiltInLibraryBase;
class CMethodEnvironment;
class CVirtualMemory;
class IVirtualMemory;

// The run of a method around its body: the values that it works on, the start screen, the clean-up after a
// cancel or a failure, and the word to the user interface at the end.
class CMethodBase : public IMethod {
public:
    // The data set that a method works on.
    enum DataSet : LONG { Offline = 0, Online = 1, Selected = 2 };

    // Label and help are text keys. A method on a copy changes the data set only at its successful end.
    CMethodBase(CMethodEnvironment& environment, LONG id, const std::wstring& name, const std::wstring& label,
                const std::wstring& help, bool onCopy, DataSet dataSet);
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
    bool HasIcon() override { return !icon_.empty(); }
    std::wstring GetIcon() override { return icon_; }
    void SetIcon(const std::wstring& icon) override { icon_ = icon; }
    void SetButtonText(const std::wstring& text) override { buttonText_ = text; }
    std::wstring GetButtonText() override { return buttonText_; }
    bool HasButtonText() override { return !buttonText_.empty(); }
    void SetShowStartScreen(bool show) override { showStartScreen_ = show; }
    bool GetShowStartScreen() override { return showStartScreen_; }

protected:
    // The body; returns its result.
    virtual std::wstring Run(const std::wstring& argument, IMethod* parent) = 0;
    virtual CBuiltInLibraryBase& GetLibrary() = 0;    // one for the whole life of the method
    IVirtualMemory& GetMemory() { return *memory_; }  // the values that the body works on

    CMethodEnvironment& environment_;

private:
    enum class Outcome { Finished, Broken, EndsAbortList };

    IVirtualMemory* PrepareMemory(IVirtualMemory*& target);
    void ShowStartScreen();
    Outcome RunBody(const std::wstring& argument, bool isAbortRun, std::wstring& result);
    void RunAbortMethods();

    const LONG id_;
    const std::wstring name_;
    std::wstring label_;
    std::wstring help_;
    const bool onCopy_;
    const DataSet dataSet_;
    std::unique_ptr<CVirtualMemory> copy_;
    IVirtualMemory* memory_ = nullptr;  // of the present run

    IMethod* parent_ = nullptr;
    std::wstring userInterface_;
    bool abortRun_ = false;
    std::vector<IMethod*> abortMethods_;
    // The frame's thread asks for these while the method runs.
    std::atomic<IMethod*> activeSubMethod_ = nullptr;
    std::atomic<bool> hasAbortMethods_ = false;

    std::atomic<bool> visible_ = true;
    std::wstring icon_;
    std::wstring buttonText_;
    bool showStartScreen_ = true;
};
