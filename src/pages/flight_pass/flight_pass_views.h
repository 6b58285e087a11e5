#pragma once
#include "engine/ui/blocks.h"
#include "foundation/i_setupable.h"
#include "model/flight_pass.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

class MissionReward;
struct FlightPassModel;

// A level of the season: what it brings. It is locked for who lacks the pass, then it has a gift, then a tick.
class FlightPassLevelInformationView : public Component, public ISetupable<FlightPassLevelData> {
public:
    void Setup(const FlightPassLevelData& level) override;
    void ShowChosen(int levelId);
private:
    void OnSelect();
    int m_levelId = 0;
    Ref<Node> m_rewards, m_locker, m_hintToCollect, m_collectedCheck;
    Ref<Graphic> m_selection;
    Ref<MissionReward> m_reward, m_smallReward;       // alone on its card; one of several
    FIELDS(m_rewards, m_locker, m_hintToCollect, m_collectedCheck, m_selection, m_reward, m_smallReward)
    METHODS(OnSelect)
};

// Its number, on the line that the airplane flies along.
class FlightPassLevelBadgeView : public Component, public ISetupable<FlightPassLevelData> {
public:
    void Setup(const FlightPassLevelData& level) override;
private:
    Ref<Label> m_number;
    Ref<Box> m_plate;
    FIELDS(m_number, m_plate)
};

// Over levels side by side: everybody has them, or only who has the pass.
struct FlightPassStretch { bool isPremium = false; float from = 0, width = 0; };
class FlightPassBanner : public Component, public ISetupable<FlightPassStretch> {
public:
    void Setup(const FlightPassStretch& stretch) override;
    void KeepWordsInSight(float edge);                // of the screen, in the row
private:
    FlightPassStretch m_stretch;
    float m_hidden = -1;                              // of its width, left of the screen; below 0: not known yet
};

// All levels of the season in a row, and the airplane that flies along them.
class FlightPassContainer : public Component {
public:
    // the airplane goes on from where it was seen last; then the levels light up that it has reached
    void RefreshView(const FlightPassModel& season);
    void ShowChosen(int levelId);
    void LookAt(int level, Animate animate);          // its index; the middle of the screen, where there is room

protected:
    void OnLateUpdate() override;

private:
    void ShowLevels(const FlightPassModel& season, int reached);
    void Fly(float place);
    float PlaceOf(int level) const { return m_margin + m_step * (float(level) + 0.5f); }
    float BehindLevel(int level) const;
    static inline int SeasonSeen = 0, LevelSeen = -1; // where the airplane was then

    Ref<RectTransform> m_rows, m_flown, m_airplane;
    Ref<Node> m_levels, m_numbers, m_banners;
    Ref<FlightPassLevelInformationView> m_levelView;
    Ref<FlightPassLevelBadgeView> m_badgeView;
    Ref<FlightPassBanner> m_banner;
    float m_step = 216, m_margin = 64;                // units from one level to the next; before the first
    FIELDS(m_rows, m_flown, m_airplane, m_levels, m_numbers, m_banners, m_levelView, m_badgeView, m_banner, m_step, m_margin)
    float m_lookedFrom = -1;
};

// A reward that has the stage. A tap tells more of it.
class BigReward : public Component, public ISetupable<Reward> {
public:
    void Setup(const Reward& reward) override;
private:
    void ShowInformation();
    Task<> ShowPaint();
    Reward m_reward;
    Ref<Image> m_picture;
    Ref<RawImage> m_airplane;                         // in a new paint
    Ref<Label> m_amount;
    FIELDS(m_picture, m_airplane, m_amount)
    METHODS(ShowInformation)
};

// Its name and what it is good for.
class FlightPassPrize : public Component, public ISetupable<Reward> {
public:
    void Setup(const Reward& reward) override;
private:
    Ref<Label> m_name, m_description;
    FIELDS(m_name, m_description)
};

// What can be done about a level: one of five.
class FlightPassCollectRewardContainer : public Component {
public:
    void RefreshView(const FlightPassModel& season, const FlightPassLevelData& level);
private:
    void Collect();
    void GetPass();
    Ref<Node> m_locked, m_lockedPremium, m_collected, m_single, m_multi;
    Ref<Label> m_expToUnlock;
    FIELDS(m_locked, m_lockedPremium, m_collected, m_single, m_multi, m_expToUnlock)
    METHODS(Collect, GetPass)
};

// What the chosen level brings, large, and beside it in words.
class FlightPassLevelRewardPreview : public Component {
public:
    void Show(const FlightPassModel& season, const FlightPassLevelData& level, Animate animate);
private:
    void ShowRewards(const FlightPassLevelData& level);
    int m_shown = 0;                                  // the level
    Ref<CanvasGroup> m_stage, m_words;
    Ref<Node> m_prizes;
    Ref<BigReward> m_bigReward;
    Ref<FlightPassPrize> m_prize;
    Ref<FlightPassLevelBadgeView> m_badge;
    Ref<FlightPassCollectRewardContainer> m_collectReward;
    FIELDS(m_stage, m_words, m_prizes, m_bigReward, m_prize, m_badge, m_collectReward)
};

// The way to the season, on the map: how far the next level is, what it brings, and how many wait to be collected.
class FlightPassPanelView : public Component {
protected:
    void OnCreate() override;
private:
    void Refresh();
    void DisplayMainScreen();
    Ref<Node> m_tile, m_rewards;
    Ref<Icon> m_forWhom;                               // the next level: for everybody, or for those who have the pass
    Ref<MissionReward> m_reward;
    Ref<ProgressBar> m_progressBar;
    Ref<CountBadge> m_toCollect;
    FIELDS(m_tile, m_forWhom, m_rewards, m_reward, m_progressBar, m_toCollect)
    METHODS(DisplayMainScreen)
};

}  // namespace game
