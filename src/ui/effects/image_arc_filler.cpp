/*
 * Turns an amount into an arc in shares of a full turn: from 90 to 270 degrees, half full gives
 * 0.25 to 0.5.
 */
#include "ui/effects/image_arc_filler.h"
#include "engine/ui_kit.h"

namespace game {

COMPONENT(ImageArcFiller)

void ImageArcFiller::Fill(float amount) { node->Get<Image>()->SetArc(m_arcBegin / 360, Lerp(m_arcBegin, m_arcEnd, amount) / 360); }

}  // namespace game
