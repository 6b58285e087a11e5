/*
 * Sets the local scale of a node to each animated value; with no m_rectTransf nothing happens.
 */
#pragma once
#include "engine/ui_kit.h"
#include "ui/animators/value_animator.h"

namespace game {

class ScaleAnimator : public CurvedAnimator<Vec3> {
public:
    Ref<RectTransform> m_rectTransf;
protected:
    void Apply(const Vec3& scale) override { if (m_rectTransf) m_rectTransf->node->SetLocalScale(scale); }
    FIELDS(m_rectTransf, m_starting, m_target)
};

}  // namespace game
