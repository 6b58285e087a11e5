/*
 * Reads triangle meshes from OBJ text and brings them to the graphics card when they are first
 * needed. ReadObj gathers positions, uvs and normals, joins equal corners into one vertex, and
 * sorts the triangles by material into parts. It ends with Changed, which measures the bounds and
 * marks the card's copy as stale; OnCard sees the mark and uploads. Code that writes vertices or
 * indices itself has to call Changed as well, or the card keeps the old ones.
 */
#include "engine/draw/mesh.h"

#include "engine/core/log.h"
#include "engine/files/files.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace engine {

void Mesh::Changed() {
    stale_ = true;
    // Starts from a real vertex, not from zero, so that a mesh far from the origin doesn't get
    // bounds that reach back to it. An empty mesh has both at zero.
    boundsMin = boundsMax = vertices.empty() ? Vec3(0) : vertices[0].position;
    for (const Vertex& v : vertices) boundsMin = glm::min(boundsMin, v.position), boundsMax = glm::max(boundsMax, v.position);
}

// Replaces all normals. Only triangles that share a vertex are smoothed together: where a uv seam
// has split a position in two, each half gets its own normal.
void Mesh::ComputeNormals() {
    for (Vertex& v : vertices) v.normal = Vec3(0);
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        Vertex &a = vertices[indices[i]], &b = vertices[indices[i + 1]], &c = vertices[indices[i + 2]];
        Vec3 n = glm::cross(b.position - a.position, c.position - a.position);       // larger triangles have more say
        a.normal += n, b.normal += n, c.normal += n;
    }
    // A vertex without triangles, or with flat ones only, has no direction to normalize and would
    // become NaN; it points up instead.
    for (Vertex& v : vertices) v.normal = glm::length(v.normal) > 0 ? glm::normalize(v.normal) : Vec3(0, 1, 0);
}

gl::Array& Mesh::OnCard() {
    if (std::exchange(stale_, false)) {
        gl::Write(buffer_, gl::Use::Vertices, gl::Bytes(vertices));
        gl::Write(elements_, gl::Use::Indices, gl::Bytes(indices));
        gl::Describe(array_, buffer_, &elements_, sizeof(Vertex),
                     {{offsetof(Vertex, position), 3}, {offsetof(Vertex, normal), 3}, {offsetof(Vertex, uv), 2},
                      {offsetof(Vertex, color), 4, gl::Field::Color}});
    }
    return array_;
}

namespace {
struct Words {                                        // of one line
    const char *at, *end;
    std::string_view Next() {
        while (at < end && (*at == ' ' || *at == '\t' || *at == '\r')) ++at;
        const char* first = at;
        while (at < end && *at != ' ' && *at != '\t' && *at != '\r') ++at;
        return {first, size_t(at - first)};
    }
    // Words beyond `most` are ignored, not counted. Callers compare with the least they need, so
    // -1 fails there, too.
    int Numbers(float* to, int most) {                // how many there were; -1 when one is damaged
        for (int n = 0;; ++n) {
            std::string_view word = Next();
            if (word.empty() || n == most) return n;
            auto [rest, error] = std::from_chars(word.data(), word.data() + word.size(), to[n]);
            if (error != std::errc() || rest != word.data() + word.size() || !std::isfinite(to[n])) return -1;
        }
    }
};
}

bool Mesh::ReadObj(std::string_view text, std::string* wrong) {
    std::vector<Vec3> positions, normals;
    std::vector<Vec2> uvs;
    std::vector<uint32_t> colors;
    // `corners` runs parallel to `vertices`: entry k tells what vertex k was made of. Those at one
    // position form a chain that begins in `cornerAt` and ends with `none`.
    struct Corner { std::array<int, 3> which; uint32_t next; };          // position, uv and normal; the next vertex at this position
    std::vector<Corner> corners;
    std::vector<uint32_t> cornerAt;                                      // by position: the first vertex there
    constexpr uint32_t none = ~0u;
    std::vector<std::pair<std::string, std::vector<uint32_t>>> lists;    // one for each material
    size_t list = none;
    bool smooth = false;                                                 // some corner came without a normal
    vertices.clear(), indices.clear(), parts.clear();

    int line = 0;
    auto fail = [&](const char* why) {
        if (wrong) *wrong = "line " + std::to_string(line) + ": " + why;
        vertices.clear(), indices.clear(), parts.clear();
        return false;
    };
    for (size_t from = 0; from < text.size();) {
        size_t to = std::min(text.find('\n', from), text.size());
        Words words{text.data() + from, text.data() + to};
        from = to + 1;
        ++line;
        std::string_view kind = words.Next();
        float n[7];
        if (kind == "v") {
            int count = words.Numbers(n, 7);
            if (count < 3) return fail("a position needs three numbers");
            // The file looks along -z, the engine along +z, so z is mirrored here and for normals.
            positions.push_back({n[0], n[1], -n[2]});
            auto byte = [&](int i) { return uint32_t(Clamp01(n[i]) * 255 + 0.5f); };
            // Red is the lowest byte: 1 0.5 0 gives 0xff0080ff. With fewer than six numbers the
            // vertex is white, and a fourth alone is ignored.
            colors.push_back(count >= 6 ? byte(3) | byte(4) << 8 | byte(5) << 16 | 0xff000000 : ~0u);
            cornerAt.push_back(none);
        } else if (kind == "vn") {
            if (words.Numbers(n, 3) < 3) return fail("a normal needs three numbers");
            normals.push_back({n[0], n[1], -n[2]});
        } else if (kind == "vt") {
            if (words.Numbers(n, 3) < 2) return fail("a texture coordinate needs two numbers");
            uvs.push_back({n[0], n[1]});
        } else if (kind == "usemtl") {
            std::string_view name = words.Next();
            auto it = std::find_if(lists.begin(), lists.end(), [&](auto& l) { return l.first == name; });
            // Taken before the list grows, which would invalidate the iterator; for a new name it
            // is already the index of the list to come. A name that returns continues its old
            // list.
            list = size_t(it - lists.begin());
            if (it == lists.end()) lists.emplace_back(name, std::vector<uint32_t>());
        } else if (kind == "f") {
            if (list == none) list = 0, lists.emplace_back();
            uint32_t first = none, last = none;
            int count = 0;
            for (std::string_view word = words.Next(); !word.empty(); word = words.Next(), ++count) {
                std::array<int, 3> which{-1, -1, -1};
                const size_t sizes[] = {positions.size(), uvs.size(), normals.size()};
                const char *at = word.data(), *end = at + word.size();
                // Three places between slashes, and an empty one stays -1: "7//5" gives {6, -1,
                // 4}.
                for (size_t i = 0; i < 3 && at < end; ++i, ++at) {
                    if (*at == '/') continue;
                    int number = 0;
                    auto [rest, error] = std::from_chars(at, end, number);
                    // Counts what has been read so far: with 8 positions, -1 becomes 8 and then
                    // index 7. A zero is refused below.
                    if (number < 0) number += int(sizes[i]) + 1;         // counted from the end
                    bool there = error == std::errc() && number >= 1 && size_t(number) <= sizes[i] && (rest == end || *rest == '/');
                    if (!there) return fail("a corner that is not there");
                    which[i] = number - 1;
                    at = rest;
                }
                if (which[0] < 0) return fail("a corner without a position");
                uint32_t& start = cornerAt[size_t(which[0])];
                uint32_t vertex = start;
                while (vertex != none && corners[vertex].which != which) vertex = corners[vertex].next;
                if (vertex == none) {
                    vertex = uint32_t(vertices.size());
                    // The new vertex becomes the head of the chain, and the former head its next.
                    corners.push_back({which, std::exchange(start, vertex)});
                    auto& v = vertices.emplace_back(Vertex{positions[size_t(which[0])]});
                    v.color = colors[size_t(which[0])];
                    if (which[1] >= 0) v.uv = uvs[size_t(which[1])];
                    if (which[2] >= 0) v.normal = normals[size_t(which[2])]; else smooth = true;
                }
                if (count == 0) first = vertex;
                // A fan around the first corner: a b c d gives a c b and a d c. That suits convex
                // faces.
                if (count >= 2) lists[list].second.insert(lists[list].second.end(), {first, vertex, last});  // theirs turn the other way
                last = vertex;
            }
            if (count < 3) return fail("a face needs three corners");
        }
    }
    for (auto& [name, triangles] : lists) {
        // A material without faces gets no part, so parts count only the materials in use, in the
        // order of their first mention.
        if (triangles.empty()) continue;
        parts.push_back({uint32_t(indices.size()), uint32_t(triangles.size())});
        indices.insert(indices.end(), triangles.begin(), triangles.end());
    }
    // A single corner without a normal has them all computed, also those the file gave.
    if (smooth) ComputeNormals();
    Changed();
    return true;
}

// Null when the file can't be read or is damaged; damage is logged with its line.
static std::shared_ptr<Asset> LoadMesh(const std::string& file, std::string_view) {
    auto text = Files::Read(file);
    if (!text) return nullptr;
    auto mesh = std::make_shared<Mesh>();
    std::string wrong;
    if (mesh->ReadObj(*text, &wrong)) return mesh;
    LogError(file + ": " + wrong);
    return nullptr;
}
ASSET_KIND(Mesh, "obj", LoadMesh)

std::shared_ptr<Material> Material::Copy() const {
    auto copy = std::make_shared<Material>();
    copy->name = name;
    engine::Copy(copy.get(), this, ValueTypeOf<Material>::type);
    return copy;
}
DATA_ASSET(Material)

}  // namespace engine
