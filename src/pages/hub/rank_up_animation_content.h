#pragma once
#include "engine/ui/blocks.h"
#include "ui/effects/graphic_effects.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// A new rank: its name, and the airplanes that come with it, which are unlocked one after the other.
class RankUpAnimationContent : public UIContent {
public:
    // Over the map taps go through to whoever talks meanwhile.
    void AnimateForRank(int rank);
    void HideAnimated(Callback<> onHideCompleted);

    // Elsewhere it has the screen to itself, until he has seen enough.
    void Celebrate(int rank, Callback<> onContinue);
    bool ContentBackNavigation() override;

private:
    void Center();
    Routine Unlock();
    Ref<Node> m_stage, m_alone;                        // m_alone: what is there only then
    Ref<UIBaseButton> m_continue;
    Ref<Caption> m_title;
    Ref<Label> m_desc;
    Ref<Node> m_airplanes, m_airplane;                 // m_airplane: a template
    Ref<Node> m_stripes, m_rankStars;                  // on his shoulders: the captain has all stripes, and above him come stars
    Ref<Sequencer> m_showAnimation;
    Ref<UIParticleSystem> m_stars;
    FIELDS(m_stage, m_alone, m_continue, m_title, m_desc, m_stripes, m_rankStars, m_airplanes, m_airplane, m_showAnimation, m_stars)
};

}  // namespace game
