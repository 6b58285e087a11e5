#include "world/scenery/cloud_field.h"

#include <random>

namespace game {

COMPONENT(CloudField)

void CloudField::OnCreate() {
    std::mt19937 random{unsigned(m_seed)};
    auto next = [&] { return float(random() >> 8) / float(1 << 24); };
    for (int i = 0; i < m_count && !m_clouds.empty(); ++i) {
        auto& cloud = Instantiate(m_clouds[size_t(next() * float(m_clouds.size()))], node);
        cloud.SetLocalPosition({(next() - 0.5f) * m_width, next() * 250, (next() - 0.5f) * m_width});
        cloud.SetLocalEuler({0, next() * 360, 0});
        cloud.SetLocalScale(Vec3(0.6f + 0.9f * next() * next()) * m_scale);
    }
}

}  // namespace game
