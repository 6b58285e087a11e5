#pragma once
#include "engine/engine.h"

namespace game {

// On the airplane's trigger collider: keeps the list of zones it is over, and tells what it runs into. Whoever hears that decides whether
// it crashes.
class Collisione : public Component, public TouchListener {
public:
    static inline Event<Collider&> CollisionEvent;

    std::string IgnoreColliders = "Hold";                                // their names, in one text: zones that only watch who comes
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    bool Counts(const Collider& other) const;
    static void ChooseZone();
    FIELDS(IgnoreColliders)
};

// A gate in the air. It hears only the fuselage.
class Gate : public Component, public TouchListener {
public:
    static inline Event<Node&> Passed;                                   // the step that waits for this one hears it
    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
