#pragma once
#include "career/achievements.h"
#include "engine/ui/blocks.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// The player's long goals: how far he is, and what he can collect, which comes first.
class AchievementsContent : public UIContent {
public:
    void ContentDidLoad() override;
    bool ContentBackNavigation() override;

protected:
    void ContentWillAppear() override;

private:
    void FillRow(Node& row, AchievementInfo& achievement);
    void Collect(const std::string& id);
    void Leave() { ContentBackNavigation(); }
    Ref<Node> m_rows, m_row;                           // m_row: a template
    Ref<UIBaseButton> m_backButton;
    FIELDS(m_rows, m_row, m_backButton)
    METHODS(Leave)
};

}  // namespace game
