#include "pages/hub/tutorial_content.h"

#include "app/texts/localization_keys.h"
#include "backend/client/server_playfab.h"
#include "services/r_analytics.h"
#include "ui/application_context.h"
#include "ui/popups/dialogues_content.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(TutorialContent, UIContent)
COMPONENT(TutorialStep)
COMPONENT(TutorialStepDialogue, TutorialStep)
COMPONENT(TutorialStepButtonClick, TutorialStep)

// ---- A step ------------------------------------------------------------------------------------------------------------------------------------
void TutorialStep::Execute(TutorialContent& content, Callback<> completed) {
    if (!m_stepName.empty()) RAnalytics::DesignEvents("Debug", "Tutorial", "StepExecute", m_stepName);
    m_tutorial = &content;
    StepCompleted = std::move(completed);
    After(m_executeAfterSecs, &TutorialStep::OnExecute, Clock::Real);
}

void TutorialStepDialogue::OnExecute() {
    const bool ends = m_completeStepWithDialogueEnd;
    m_dialogue = Ref<UIContent>(ApplicationContext::current()->ui()->ShowDialogues(
        {.lines = LocalizationKeys::Tutorial::GetDialoguesForKey(m_dialogueKey), .side = m_side,
         .background = ends ? Dialogue::BackgroundType::CLEAR_SKIP : Dialogue::BackgroundType::CLEAR_NOSKIP,
         .endCallback = {this, [this, ends] { if (ends) StepCompleted(); }}, .dialogWidth = m_dialogWidth}));
}
void TutorialStepDialogue::OnDestroy() { if (m_dialogue && m_dialogue->uiManager() && !m_dialogue->destroyCalled()) m_dialogue->HideAndUnload(); }

Ref<Node> TutorialStepButtonClick::Area() const { return m_tutorial ? m_tutorial->Area() : Ref<Node>(); }
void TutorialStepButtonClick::OnExecute() {
    const size_t slash = std::min(buttonName.find('/'), buttonName.size());
    auto page = m_tutorial->uiManager()->GetContentByName(buttonName.substr(0, slash));
    auto target = page && slash < buttonName.size() ? page->node->FindBelow(buttonName.substr(slash + 1)) : Ref<Node>();
    m_target = target ? target->GetBelow<Button>(Node::ActiveOnly) : Ref<Button>();
    if (!m_target) {
        LogWarning("the tutorial finds no key " + buttonName);           // it is not offered now: on to the next step
        return StepCompleted();
    }
    Node& key = *m_target->node;
    if (!key.Get<Canvas>()) m_addedCanvas = &key.Add<Canvas>();
    auto canvas = key.Get<Canvas>();
    canvas->overrideSorting = true;
    canvas->sortingOrder = m_tutorial->orderInLayer() + 1;
    OnUpdate();
    Area()->SetActive(true);
    Area()->Get<UIBaseButton>()->Init({this, &TutorialStepButtonClick::OnAreaClick});
}
void TutorialStepButtonClick::OnUpdate() {
    if (!m_target || !Area()) return;
    Vec3 corners[4];
    m_target->node->Rectangle()->WorldCorners(corners);
    RectTransform& area = *Area()->Rectangle();
    Vec2 low, high;
    if (!area.node->Parent()->Rectangle()->ScreenToLocal(Vec2(corners[0]), low) || !area.node->Parent()->Rectangle()->ScreenToLocal(Vec2(corners[2]), high)) return;
    area.SetAnchoredPosition((low + high) / 2.f);
    area.SetSizeDelta(high - low);
}
void TutorialStepButtonClick::OnAreaClick() {
    const auto target = std::exchange(m_target, {});
    if (!target) return;
    OnDestroy();
    StepCompleted();
    target->Click();
}
void TutorialStepButtonClick::OnDestroy() {
    if (auto canvas = std::exchange(m_addedCanvas, {})) canvas->node->RemoveNow(*canvas);
    if (Area()) Area()->SetActive(false);
}

// ---- All of them ---------------------------------------------------------------------------------------------------------------------------------
Ref<TutorialContent> TutorialContent::Start(const std::string& name, Callback<> ended) {
    auto ui = ApplicationContext::current()->ui();
    ui->HideFullScreenActivityIndicator();
    auto content = ui->LoadContentExtraFromTemplate<TutorialContent>("TutorialContent");
    content->m_tutorialSteps = Resources::List("Tutorials/" + name);
    content->TutorialEnd.Once(std::move(ended));
    if (content->m_tutorialSteps.empty()) {
        LogError("the tutorial " + name + " has no steps");
        content->End();
        return {};
    }
    content->Show();
    return content;
}
void TutorialContent::ContentDidLoad() { if (auto server = ServerPlayFab::current()) server->IsTutorialRunning = true; }
void TutorialContent::ContentWillBeUnloaded() { if (auto server = ServerPlayFab::current()) server->IsTutorialRunning = false; }
void TutorialContent::ContentWillAppear() {
    UIContent::ContentWillAppear();
    uiManager()->BackButtonEnabled = false;
    if (!m_tutorialSteps.empty()) ExecuteCurrStep();
}
void TutorialContent::ContentWillDisappear() {
    uiManager()->BackButtonEnabled = true;
    if (m_current) m_current->Destroy();
}

void TutorialContent::ExecuteCurrStep() {
    if (++m_stepIdx >= int(m_tutorialSteps.size())) return End();
    m_current = &Instantiate(m_tutorialSteps[size_t(m_stepIdx)], node);
    for (auto& step : m_current->GetAll<TutorialStep>()) step->Execute(*this, {this, [this, index = m_stepIdx] { OnStepEnd(index); }});
}
void TutorialContent::OnStepEnd(int index) {
    if (index != m_stepIdx) return;                    // two of one step were done
    m_current->Destroy();
    ExecuteCurrStep();
}
void TutorialContent::End() {
    m_stepIdx = int(m_tutorialSteps.size());
    HideAndUnload();
    TutorialEnd();
}

}  // namespace game
