#pragma once
#include "engine/engine.h"

namespace game {

struct RW_City;

// Stands towers where the great cities of the world have their middle. Its node belongs below the world's "Airs".
class Downtowns : public Component {
public:
    void Refresh();                                    // does so by itself once a second
protected:
    void OnStart() override;

private:
    void Clear();
    Ref<Node> Build(const RW_City& city, Vec3 middle) const;             // none where there is no room
    std::map<const RW_City*, Ref<Node>> m_near;
};

}  // namespace game
