#pragma once
#include "engine/ui/blocks.h"
#include "features/skills/skill_tree_manager.h"
#include "foundation/i_setupable.h"
#include "pages/menu/menu_page.h"
#include "ui/effects/graphic_effects.h"
#include "ui/widgets/timers.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

class MissionReward;

// A skill: its levels are small bars below it, and while one is learnt a rim runs off around it. A tap shows what it brings.
class SkillItemView : public Component, public ISetupable<std::string> {
public:
    void Setup(const std::string& skillId) override;
    void ShowTimeLeft();
    void ShowChosen(const std::string& skillId);
private:
    void OnSkillItemClicked();
    std::string m_skillId;
    Ref<Icon> m_icon;
    Ref<CabinWindows> m_levels;
    Ref<Node> m_activeBadge, m_lockedBadge;
    Ref<Box> m_key, m_selectedHighlight;
    Ref<Image> m_progressionImage;
    FIELDS(m_icon, m_levels, m_activeBadge, m_lockedBadge, m_key, m_selectedHighlight, m_progressionImage)
    METHODS(OnSkillItemClicked)
};

// Skills that open together, and how many others have to be learnt before. Tiers count from 1.
class SkillTreeTierView : public Component, public ISetupable<int> {
public:
    void Setup(const int& tier) override;
private:
    Ref<Label> m_number, m_lockedLabel;
    Ref<Node> m_skills;
    Ref<SkillItemView> m_skillItemView;
    FIELDS(m_number, m_lockedLabel, m_skills, m_skillItemView)
};

// What a skill brings: "Flight pay +10%".
struct SkillBonus { std::string description, bonus; };
class SkillTreeSkillBonusInfo : public Component, public ISetupable<SkillBonus> {
public:
    void Setup(const SkillBonus& skill) override;
private:
    Ref<Label> m_bonusInfoLabel, m_bonusDescriptionLabel;
    FIELDS(m_bonusInfoLabel, m_bonusDescriptionLabel)
};

// The chosen skill: what it is, what its next level brings, and what that takes. It slides in from the side.
class SkillTreeSkillDetailsView : public Component {
public:
    void Show(const SkillTreeSkillData* skill, Animate animate);         // null: it goes
    void Refresh();
    void ShowTimeLeft();

private:
    void OnClose();
    void OnStartResearch();
    void OnSkipResearch();
    std::string m_skillId;
    float m_defaultPosition = 0;
    Ref<Icon> m_icon;
    Ref<Label> m_nameLabel, m_skillDescription, m_time, m_lockedInfoLabel, m_timeLeft, m_skipPrice;
    Ref<IntProgressCounter> m_levelCounter;
    Ref<Node> m_activeBadge, m_level, m_arrow, m_cost;
    Ref<MissionReward> m_costView;
    Ref<SkillTreeSkillBonusInfo> m_currentBonusInfo, m_nextBonusInfo;
    Ref<Node> m_terms, m_locked, m_learning, m_learnt, m_learn, m_skip;  // below: what belongs to its state
    FIELDS(m_defaultPosition, m_icon, m_nameLabel, m_levelCounter, m_skillDescription, m_time, m_lockedInfoLabel, m_timeLeft, m_skipPrice,
        m_activeBadge, m_level, m_arrow, m_cost, m_costView, m_currentBonusInfo, m_nextBonusInfo, m_terms, m_locked, m_learning, m_learnt,
        m_learn, m_skip)
    METHODS(OnClose, OnStartResearch, OnSkipResearch)
};

// What a pilot can learn beside flying: tiers that open from below, and beside them the chosen skill, or all that he has learnt.
class SkillTreeContent : public MenuPage {
public:
    void Select(const std::string& skillId, Animate animate = Animate::Yes);         // empty: none
    const std::string& Selected() const { return m_selected; }
    void ContentDidLoad() override;

protected:
    void ContentWillAppear() override;
    void ContentWillDisappear() override;

private:
    void Refresh();
    void FitBonuses();
    void Tick();
    std::string m_selected;
    Ref<Node> m_tiers, m_bonusList, m_bonusRows, m_noBonuses;
    Ref<SkillTreeTierView> m_tierView;
    Ref<SkillTreeSkillBonusInfo> m_bonusView;
    Ref<CanvasGroup> m_bonuses;
    Ref<SkillTreeSkillDetailsView> m_detailsView;
    FIELDS(m_tiers, m_bonusList, m_bonusRows, m_noBonuses, m_tierView, m_bonusView, m_bonuses, m_detailsView)
};

// One learns one skill at a time: finish the other one now, and this one begins.
class SkillTreeSkipSkillPopupContent : public UIContent {
public:
    static void Open(const std::string& skillId);
    bool ContentBackNavigation() override { return Hide(), true; }
    void ContentDidLoad() override;

private:
    void UpdateSkipCost();
    void Close() { Hide(); }
    void OnSkipAndActivate();
    std::string m_skillId;
    Ref<Node> m_cost;
    Ref<MissionReward> m_costView, m_skipCostView;
    FIELDS(m_cost, m_costView, m_skipCostView)
    METHODS(Close, OnSkipAndActivate)
};

}  // namespace game
