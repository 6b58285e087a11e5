#pragma once
#include "flight/challenges/level_challenge_base.h"
#include "flight/levels/level_comfort.h"

namespace game {

struct TaskCargoData;

// The passengers are crates: they note how rough it gets, and complain to nobody.
class CargoComfort : public LevelComfort {};

// A live event's flight from drop to drop. Rough flying breaks the load; whoever has broken all of it has lost.
class Level_ChallengeCargo : public Level_ChallengeBase {
public:
    static inline std::function<bool(const std::string& taskId)> isInsured;          // the player has bought that: nothing breaks

    void setInitialPosition() override;
    void createFlightPointTargets() override;
    void CheckDistanceAndUpdate(float distance) override;
    void createLevelSteps() override;
    void WorldMoved(Vec3 delta) override;
    const CargoViewModel& Cargo() const { return *m_cargoViewModel; }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void InitChallenge() override {}                                     // there is no best result
    void SetCurrentValue() override;
    bool HasMeasured() const override;                                   // also while the last load is still in the air

private:
    const TaskCargoData* Task() const;                                   // null: it has nowhere to drop anything
    Vec3 GetDropPoint(const RW_FlightPoint& point) const;                // in the scene
    void MoveMarker();
    int TimeLeft() const { return int(ChallengeTimeLimit - challengeTime); }
    std::shared_ptr<CargoViewModel> m_cargoViewModel = std::make_shared<CargoViewModel>();
    bool m_isInsurance = false;
    float m_dropDistanceInMiles = 0.2f;
    Ref<Node> m_dropTarget;
};

}  // namespace game
