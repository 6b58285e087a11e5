#pragma once
#include "engine/ui_kit.h"
#include "features/events/event_leaderboards.h"
#include "features/events/event_model.h"
#include "features/quests/quest_views.h"
#include "pages/events/unfolding_panel.h"
#include "ui/widgets/player_face.h"

namespace game {

// Somebody's place in the ranking of an event, from 1, and what it wins.
struct EventPlace {
    int place = 0;
    LeaderboardPlayerData player;
    std::vector<Reward> rewards;
};

struct EventPlaces {
    static std::vector<EventPlace> Of(const LeaderboardData& ranking);   // who has as many points as the one before shares his place
};

// content/ProdConfigs/Scoring/LeaderboardPlaceConfig.json: how the places of a ranking look.
class LeaderboardPlaceConfig : public DataAsset {
public:
    struct LeaderboardPlaceVisualData {
        std::shared_ptr<Sprite> placeTrophy;           // null: none
        std::string textColor = "text", tile = "exam"; // a colour and a box of the look
        FIELDS(placeTrophy, textColor, tile)
    };
    struct LeaderboardPlaceViewData { int from = 0, to = 0; LeaderboardPlaceVisualData visual; FIELDS(from, to, visual) };

    static const LeaderboardPlaceConfig& Get();
    const LeaderboardPlaceVisualData& GetViewForPlace(int place) const;
    const LeaderboardPlaceVisualData& Selected() const { return m_selected; }        // the player's own, whatever its place
private:
    LeaderboardPlaceVisualData m_default, m_selected;  // the first for places that have no other
    std::vector<LeaderboardPlaceViewData> m_places;
    FIELDS(m_default, m_selected, m_places)
};

// Lights up where a list will be while somebody waits for it. A short wait shows nothing.
class WaitingPlace : public Component {
public:
    Callback<> Begin();                                // to be called when the wait is over
private:
    void End();
    void Show() { m_throbber->SetActive(true); }
    Ref<Node> m_throbber;
    FIELDS(m_throbber)
    int m_waits = 0;
};

class LiveOpsEventLeaderboardPlace : public Component, public ISetupable<EventPlace> {
public:
    void Setup(const EventPlace& place) override;
private:
    Ref<Image> m_placeRepresentation;                  // the trophy
    Ref<PlayerFace> m_playerAvatar;
    Ref<Label> m_placeNumber, m_playerScore, m_playerName;
    Ref<Node> m_rewardContainer;
    Ref<MissionReward> m_rewardView;                   // a template
    FIELDS(m_placeRepresentation, m_playerAvatar, m_placeNumber, m_playerScore, m_playerName, m_rewardContainer, m_rewardView)
};

// The ranking of an event: the best ten, or those around the player.
class LiveOpsEventLeaderboardBase : public Component {
public:
    void Refresh(const std::shared_ptr<EventModel>& event);              // shows nothing yet
    void ShowTop10();
    void ShowAroundPlayer();
protected:
    void OnCreate() override;
private:
    void Choose(const Ref<Button>& list);
    void Show(const std::vector<EventPlace>& places, const std::string& lookAt = {});        // a player
    Ref<Button> m_showTopPlaces, m_showAroundPlayerPlaces;
    Ref<Node> m_places;                                // its rows
    Ref<LiveOpsEventLeaderboardPlace> m_template;
    Ref<WaitingPlace> m_waiting;
    FIELDS(m_showTopPlaces, m_showAroundPlayerPlaces, m_places, m_template, m_waiting)
    std::shared_ptr<EventModel> m_event;
    Token m_request;                                   // of the list that is on its way
};

// The best three on the event's page, and the player below them unless he is one of them. Unfolded, it is the whole ranking.
class LiveOpsEventLeaderboard : public UnfoldingPanel {
public:
    void Refresh(const std::shared_ptr<EventModel>& event);
protected:
    void ShowPreview() override;
    void ShowAll() override { m_all->ShowTop10(); }
private:
    void ShowBest(const LeaderboardData& best);
    void ShowPlayer();
    Ref<Node> m_preview;
    Ref<LiveOpsEventLeaderboardPlace> m_template, m_playerPlace;
    Ref<LiveOpsEventLeaderboardBase> m_all;
    Ref<WaitingPlace> m_waiting;
    FIELDS(m_preview, m_template, m_playerPlace, m_all, m_waiting)
    std::shared_ptr<EventModel> m_event;
    Token m_request;
};

}  // namespace game
