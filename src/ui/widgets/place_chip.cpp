/*
 * Dresses a chip for its place: position 2 wears "place.bronze" and reads 3, position 3 is the
 * first with "exam".
 */
#include "ui/widgets/place_chip.h"

namespace game {

COMPONENT(PlaceChip)

void PlaceChip::Show(int position) {
    constexpr const char* medals[] = {"place.gold", "place.silver", "place.bronze"};
    node->Get<Box>()->SetLook(position < int(std::size(medals)) ? medals[position] : "exam");
    m_number->SetText(std::to_string(position + 1));
}

}  // namespace game
