#pragma once
#include "career/player_data.h"
#include "engine/ui/blocks.h"
#include "ui/ui_content.h"

namespace game {

// All airplanes of the career side by side, by the rank that brings them, in front of the hangar. A tap opens one's page.
class AirplanesContent : public UIContent {
public:
    void SetPreviousPage(Ref<UIContent> pageForBack) { m_previousPage = std::move(pageForBack); }
    void CenterOnCurrentRank();
    void RefreshAirplanes();

    void ContentDidLoad() override;
    void ContentWillBeUnloaded() override;
    bool ContentBackNavigation() override;

protected:
    void ContentWillAppear() override;
    void ContentDidAppear() override;
    void ContentWillDisappear() override;

private:
    struct Card { std::shared_ptr<AirplaneData> airplane; Ref<Node> view; };
    void FillCard(const Card& card);
    void HandleAirplaneClick(const std::string& airplaneID);
    Ref<UIContent> m_previousPage;
    std::vector<Card> m_cards;
    std::vector<Ref<RectTransform>> m_ranks;           // rank 1 first
    Ref<Node> m_row, m_rank, m_card;                   // the last two: templates
    FIELDS(m_row, m_rank, m_card)
    static inline float MenuExitScrollPos = -1;        // of this run; below 0: not seen yet
};

}  // namespace game
