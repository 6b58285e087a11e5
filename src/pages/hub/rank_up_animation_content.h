#pragma once
#include "engine/ui/blocks.h"
#include "ui/effects/graphic_effects.h"
#include "ui/ui_content.h"

namespace game {

// A new rank: its name over the map, and the airplanes that come with it, which are unlocked one after the other. Taps go through to whoever
// talks meanwhile.
class RankUpAnimationContent : public UIContent {
public:
    void AnimateForRank(int rank);
    void HideAnimated(Callback<> onHideCompleted);

private:
    Routine Unlock();
    Ref<Caption> m_title;
    Ref<Label> m_desc;
    Ref<Node> m_airplanes, m_airplane;                 // m_airplane: a template
    Ref<Node> m_stripes;                               // on his shoulders: the captain has all of them
    Ref<Sequencer> m_showAnimation;
    Ref<UIParticleSystem> m_stars;
    FIELDS(m_title, m_desc, m_stripes, m_airplanes, m_airplane, m_showAnimation, m_stars)
};

}  // namespace game
