#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace game {

// A map of the world in which much is alike, such as the sea: squares that are the same take memory once.
template<class T> class Mosaic {
public:
    Mosaic() = default;
    Mosaic(const std::vector<T>& map, int width) : m_across((size_t(width) + Side - 1) / Side) {
        const size_t wide = size_t(width), high = map.size() / wide;
        std::unordered_map<std::string, uint32_t> known;
        std::vector<T> square(Side * Side);
        for (size_t low = 0; low < high; low += Side) {
            for (size_t left = 0; left < wide; left += Side) {
                for (size_t k = 0; k < square.size(); ++k)
                    square[k] = map[std::min(low + k / Side, high - 1) * wide + std::min(left + k % Side, wide - 1)];

                const std::string bytes(reinterpret_cast<const char*>(square.data()), square.size() * sizeof(T));
                const auto [one, fresh] = known.try_emplace(bytes, uint32_t(known.size()));
                if (fresh) m_values.insert(m_values.end(), square.begin(), square.end());
                m_squares.push_back(one->second);
            }
        }
        m_values.shrink_to_fit();
    }

    T At(int x, int y) const {
        const size_t column = size_t(x), row = size_t(y), square = m_squares[row / Side * m_across + column / Side];
        return m_values[(square * Side + row % Side) * Side + column % Side];
    }

private:
    static constexpr size_t Side = 16;
    size_t m_across = 0;
    std::vector<uint32_t> m_squares;                   // which one lies there
    std::vector<T> m_values;                           // of all that differ
};

}  // namespace game
