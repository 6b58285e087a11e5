#pragma once
#include "engine/scene/template.h"
#include "foundation/i_setupable.h"

#include <stdexcept>
#include <vector>

namespace game {

// A few rows, one after the other, placed by the layout group of `rows`. A list of hundreds takes the same row, see adapters/adapter.h.
//     Fill<Flight>(*m_rows, *m_row, flights);
// Rows that are there already show other values from now on: a key that is just being pressed stays.
template<class T> void Fill(Node& rows, const Node& row, const std::vector<T>& values) {
    if (!row.Get<ISetupable<T>>()) throw std::invalid_argument(row.name + " can't show " + NameOf(typeid(T)));
    while (rows.Children().size() > values.size()) rows.Children().back()->DestroyNow();

    for (size_t i = 0; i < values.size(); ++i) {
        Node& view = i < rows.Children().size() ? *rows.Children()[i] : Instantiate(row, &rows);
        view.Get<ISetupable<T>>()->Setup(values[i]);
    }
}
template<class T> void Fill(Node& rows, const Component& row, const std::vector<T>& values) { Fill<T>(rows, *row.node, values); }

}  // namespace game
