#pragma once
#include "engine/ui_kit.h"
#include "ui/ui_content.h"

namespace game {

// The two pages that show every widget and ready-made content alive, for whoever works on them: ./play --page TestPage1Content
class TestPageContent : public UIContent {
public:
    void ContentDidLoad() override;
    bool ContentBackNavigation() override;
protected:
    void ContentWillAppear() override;
    void ContentDidAppear() override;
    void ContentWillDisappear() override;
private:
    void PushOther();
    void GoHome();
    void Popup(int answers);
    void Toast(std::string icon);
    void Overlay(int layout);
    void Tip(std::string nodeName);
    void Dialogue(int side);
    void Wait();
    void Generic();
    void EndWait();
    void Critical();
    void SmallWait();
    void EndSmallWait();
    void LockQueue();
    void UnlockQueue();
    void Reload();
    int m_number = 1;
    std::string m_otherPage, m_homePage;
    Ref<Button> m_button;
    Ref<Label> m_text;
    FIELDS(m_number, m_otherPage, m_homePage, m_button, m_text)
    METHODS(GoHome, Popup, Toast, Overlay, Tip, Dialogue, Wait, Generic, Critical, SmallWait, LockQueue, UnlockQueue, Reload)
};

}  // namespace game
