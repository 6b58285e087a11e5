#pragma once
#include "engine/engine.h"

namespace game {

// What happens to a map. Components beside it hear what is sent; those below it, too, when it is broadcast.
class MapListener {
public:
    virtual ~MapListener() = default;
    virtual void MapTouchDown(Vec2 pixels) {}
    virtual void MapTouchMove(Vec2 pixels) {}
    virtual void MapTouchUp(Vec2 pixels) {}                              // after a tap or the end of a drag
    virtual void Map_StartMove() {}                                      // every frame of a drag; the start of a flight to a place
    virtual void Map_EndMove() {}
    virtual void Map_Updated() {}                                        // the mover knows anew what is in view
    virtual void MapSelect(Vec2 place) {}                                // somebody tapped there: longitude, latitude
    // Broadcast.
    virtual void MapChanged() {}                                         // something else is in view
    virtual void MapZoomingEnd() {}
    virtual void MapMovingOrZooming(Vec3 step) {}                        // the camera's way in x and y, and 250 / its size
    virtual void AirplanesChanged() {}                                   // those in the air stand elsewhere now

    template<class... P> using Message = void (MapListener::*)(P...);
    template<class... P> static void Send(Node& node, Message<P...> message, std::type_identity_t<P>... value) {
        for (size_t i = 0; i < node.Components().size(); ++i)
            if (auto* listener = As<MapListener>(node.Components()[i])) (listener->*message)(value...);
    }
    template<class... P> static void Broadcast(Node& node, Message<P...> message, std::type_identity_t<P>... value) {
        if (!node.Active()) return;                                      // such as pins that wait in their pool
        Send(node, message, value...);
        for (size_t i = 0; i < node.Children().size(); ++i) Broadcast(*node.Children()[i], message, value...);
    }
};

}  // namespace game
