#pragma once
#include "engine/engine.h"

namespace game {

class MapInGame;
class SingleControlManager;

// The keys over the flight: pause, view, skip. A long press on the view's key leads back behind the airplane.
class UIInGame : public Component {
public:
    static constexpr double LongPress = 0.3;                             // seconds
    void Pause();
    void OnViewPress(bool pressed);
    void Skip();

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    Ref<Node> m_BtnView, m_Destination;
    std::vector<Ref<Node>> m_insteadOfDestination;                       // while one of them shows, it does not
    double m_pressTime = 0;                                              // real time; 0: nobody holds it
    FIELDS(m_BtnView, m_Destination, m_insteadOfDestination)
    METHODS(Pause, OnViewPress, Skip)
};

}  // namespace game
