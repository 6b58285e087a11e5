#pragma once
#include "flight/steps/level_step.h"

namespace game {

// Near a point of it, or past it. The last one is -1 for LevelStep_ReachLastTaxiPoint alone: here that means the last but one.
class LevelStep_ReachTaxiPoint : public LevelStep {
public:
    LevelStep_ReachTaxiPoint(Message message, int index, float tolerance = 25);
    void Init() override;
    void checkForOtherSolicitMessage() override;
    bool isAccomplished() override;
protected:
    LevelStep_ReachTaxiPoint(Message message, float tolerance, Pool tooSpeed) :
        LevelStep(std::move(message)), m_tollerance(tolerance), m_tooSpeed(std::move(tooSpeed)) {}
    static Pool Slower();                                                // reminds who taxies too fast
    virtual Vec3 Target() const;
private:
    bool HasPassed() const;
    int m_taxiPointIndex = std::numeric_limits<int>::max();              // nobody comes past the last one
    float m_tollerance;
    Vec3 m_targetPos{0};
    Pool m_tooSpeed;
};
class LevelStep_ReachLastTaxiPoint : public LevelStep_ReachTaxiPoint {
public:
    explicit LevelStep_ReachLastTaxiPoint(Message message) : LevelStep_ReachTaxiPoint(std::move(message), 25, Pool()) {}
    LevelStep_ReachLastTaxiPoint(Message message, float tolerance) : LevelStep_ReachTaxiPoint(std::move(message), tolerance, Slower()) {}
protected:
    Vec3 Target() const override;
};

}  // namespace game
