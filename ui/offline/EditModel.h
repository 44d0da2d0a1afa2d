#pragma once

#include <deque>

#include "ui/framework/model/EditModelBase.h"
#include "ui/framework/model/MethodProxy.h"
#include "ui/framework/views/CustomControlFactory.h"

// Edits the stored data set in the pages that the DTM describes. What is entered stands in the DTM at once,
// but belongs to the data set only when it is applied.
class CEditModel : public CEditModelBase {
public:
    void Start() override;
    void ReleaseDtm() override;
    void OnUpdateUI(LONG kind, const std::wstring& payload) override;
    bool HandleEvent(CUIEventBase& event) override;
    void OnViewStateChanged(LONG) override { EnableButtons(); }
    bool IsEditAllowed() override;  // not while the values of the device come
    bool CanClose() override;

private:
    class CButtonsGuard;

    bool OnAction(CActionEvent& event) override;
    bool OnViewRequest(CViewRequestEvent& event) override;
    bool OnViewActivated(CViewActivatedEvent& event) override;
    bool OnValueSet(CValueEvent& event) override;

    void Build();  // everything; anew in another language
    void BuildActions();
    void BuildToolbar();
    // Decides alone which buttons can be used.
    void EnableButtons();

    // --- the pages ---

    void BuildPages();
    void RefreshView(LONG viewId);  // its values
    void RefreshOpenViews();
    void TrimViews();  // when there are too many
    bool IsViewLimitReached() const;
    bool IsRecentView(LONG viewId) const;
    bool HasWrongInput(LONG viewId) const;  // which nobody but its page knows

    // --- the edits ---

    bool AskDtm(const wchar_t* item, bool otherwise);  // when it cannot tell
    void AskForEdits();  // that wait in the DTM: an earlier page may have left some, a transfer dropped them
    bool Apply();        // these two answer false when the DTM refuses, and tell the user
    bool Discard();
    bool EndEdits(LONG code, const wchar_t* refusal);
    void Close();
    void ShowMessage(const wchar_t* key);
    bool Confirm(const wchar_t* key);

    CMethodProxy methods_;
    CCustomControlFactory controls_;
    std::deque<LONG> recentViews_;  // every activation, the last one first
    bool isModified_ = false;       // there are edits that were neither applied nor dropped
    bool isAsking_ = false;         // the user; a frame may leave the page usable meanwhile
    bool isDownloading_ = false;
    bool isUploading_ = false;
};
