/*
 * Hands the group's own fill direction and cell size to its generator.
 */
#include "layouts/groups/tight_grid_layout_group.h"

namespace game {

COMPONENT(TightGridLayoutGroup, PlacingLayoutGroup)

void TightGridLayoutGroup::CopyParameters() const {
    Generator().SetFillDirection(m_fillDirection);
    Generator().SetCellSize(m_cellSize);
}

}  // namespace game
