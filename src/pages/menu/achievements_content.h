#pragma once
#include "career/achievements.h"
#include "engine/ui/blocks.h"
#include "foundation/i_setupable.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// One of them: its levels, what it asks for, and how far the player is.
class AchievementRow : public Component, public ISetupable<std::string> {
public:
    void OnCreate() override;
    void Setup(const std::string& id) override;
private:
    void OnCollect();
    std::string m_id;
    Ref<Node> m_levels, m_progress;
    Ref<Label> m_title, m_goal, m_count, m_reward;
    Ref<ProgressBar> m_bar;
    Ref<UIBaseButton> m_collect;
    Ref<CountBadge> m_waiting;                         // levels to collect, when there are several
    FIELDS(m_levels, m_progress, m_title, m_goal, m_count, m_reward, m_bar, m_collect, m_waiting)
    METHODS(OnCollect)
};

// The player's long goals: how far he is, and what he can collect, which comes first.
class AchievementsContent : public UIContent {
public:
    void ContentDidLoad() override;
    bool ContentBackNavigation() override;

protected:
    void ContentWillAppear() override;

private:
    void Leave() { ContentBackNavigation(); }
    Ref<Node> m_rows;
    Ref<AchievementRow> m_row;                         // a template
    Ref<UIBaseButton> m_backButton;
    FIELDS(m_rows, m_row, m_backButton)
    METHODS(Leave)
};

}  // namespace game
