#include "layouts/layout_generators.h"

namespace game {

COMPONENT(RecycleLayoutGenerator)
COMPONENT(LinearRecycleLayoutGenerator, RecycleLayoutGenerator)
COMPONENT(VerticalRecycleLayoutGenerator, LinearRecycleLayoutGenerator)
COMPONENT(HorizontalRecycleLayoutGenerator, LinearRecycleLayoutGenerator)
COMPONENT(TightGridLayoutGenerator, RecycleLayoutGenerator)

std::string LayoutData::ToString() const {
    std::string text = Format("Width: {0}, override={1}\n", width.value_or(0), width.has_value())
                     + Format("Height: {0}, override={1}\n\n", height.value_or(0), height.has_value());
    for (size_t i = 0; i < elements.size(); ++i) {
        const ElementRect& r = elements[i];
        text += Format("{0,5} --> (x:{1:0.00}, y:{2:0.00}, width:{3:0.00}, height:{4:0.00})\n", int(i), r.x, r.y, r.width, r.height);
    }
    return text;
}

void RecycleLayoutGenerator::Generate(Vec2 layoutSize, DynamicLayoutItemsSource& source, LayoutData& data) {
    m_cache = &source;
    m_layoutSize = layoutSize;
    GenerateLayoutData(data);
}
void RecycleLayoutGenerator::MarkForRebuild() {
    if (auto listener = node->Get<IRecycleLayoutGeneratorListener>()) listener->OnLayoutGeneratorChanged();
}

// ---- One after the other ------------------------------------------------------------------------------------------------
void LinearRecycleLayoutGenerator::GenerateLayoutData(LayoutData& data) {
    const int main = Axis(), across = 1 - main, count = m_cache->Count();
    const Vec2 before(m_padding.x, m_padding.w), after(m_padding.z, m_padding.y);
    const float room = m_layoutSize[across];
    float cursor = before[main], low = FLT_MAX, high = -FLT_MAX;
    data.elements.resize(size_t(count));
    for (int k = 0; k < count; ++k) {
        const int p = m_reverseArrangement ? count - 1 - k : k;
        const Vec2 size = m_cache->GetElementSize(p);
        Vec2 at;
        at[main] = cursor;
        at[across] = m_alignItems == Alignment::Center ? before[across] + (room - size[across] - before[across] - after[across]) / 2
                   : m_alignItems == Alignment::End ? room - size[across] - after[across] : before[across];
        data.elements[size_t(p)] = {at.x, at.y, size.x, size.y};
        cursor += size[main] + m_spacing;
        low = std::min(low, at[across]);
        high = std::max(high, at[across] + size[across]);
    }
    if (count) cursor -= m_spacing;
    const float toStart = before[across] - low, toEnd = room - after[across] - high;
    const float shift = !count || m_justifyContent == Alignment::Default ? 0 : m_justifyContent == Alignment::Start ? toStart
                      : m_justifyContent == Alignment::End ? toEnd : (toStart + toEnd) / 2;
    for (auto& e : data.elements) (across ? e.y : e.x) += shift;
    (main ? data.height : data.width) = cursor + after[main];
}

// ---- Packed -------------------------------------------------------------------------------------------------------------
// `main` counts cells along the way in which the grid grows, `line` those across it.
void TightGridLayoutGenerator::GenerateLayoutData(LayoutData& data) {
    if (m_cellSize.x <= 0 || m_cellSize.y <= 0) return;
    const int along = m_fillDirection == Direction::Vertical, across = 1 - along;
    const int lines = std::max(1, int(m_layoutSize[across] / m_cellSize[across]));       // one, too, where not even a cell fits
    std::vector<std::vector<bool>> cells(static_cast<size_t>(lines));
    auto taken = [&](int main, int line) { return size_t(main) < cells[size_t(line)].size() && cells[size_t(line)][size_t(main)]; };
    auto fits = [&](int main, int line, int length, int width) {
        for (int j = line; j < line + width; ++j) {
            if (j >= lines) return line == 0;         // what is wider than the list begins at its edge
            for (int i = main; i < main + length; ++i) if (taken(i, j)) return false;
        }
        return true;
    };
    int main = 0, line = 0;
    float end = 0;
    for (int p = 0; p < m_cache->Count(); ++p) {
        const Vec2 size = m_cache->GetElementSize(p);
        const int length = int(std::ceil(size[along] / m_cellSize[along])), width = int(std::ceil(size[across] / m_cellSize[across]));
        while (!fits(main, line, length, width)) if (++line > lines) line = 0, ++main;
        if (line && m_cache->HasElementValue(p, NewLine)) {
            main = line = 0;
            for (auto& used : cells) main = std::max(main, int(used.size()));
        }
        for (int j = line; j < std::min(line + width, lines); ++j) {
            auto& used = cells[size_t(j)];
            if (int(used.size()) < main + length) used.resize(size_t(main + length));
            std::fill_n(used.begin() + main, length, true);
        }
        Vec2 at;
        at[along] = m_cellSize[along] * float(main);
        at[across] = m_cellSize[across] * float(line);
        data.elements.push_back({at.x, at.y, size.x, size.y});
        end = std::max(end, at[along] + size[along]);
    }
    (along ? data.height : data.width) = end;
}

}  // namespace game
