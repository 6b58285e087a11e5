/*
 * Lists what the graphics card holds by trying object numbers one after another and asking the
 * driver about those that exist. HeldByCard builds the list from textures, renderbuffers and the
 * sum of all buffers; the megabytes and the table are made from it. Labels given through Name come
 * back as the names in that list.
 */
#include "engine/draw/card_memory.h"

#include "engine/draw/gl.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <numeric>

namespace engine::gl {

static bool Tells() { return Ready() && epoxy_is_desktop_gl() && epoxy_gl_version() >= 45; }

void Name(unsigned texture, const std::string& name) {
    // The answer of the first call is kept, so that call must come after Start, or textures stay
    // without labels.
    static const bool tells = Tells();
    // Cut to 200 bytes, which fits the 256 that Picture reads back, with the closing zero.
    if (tells && !name.empty()) glObjectLabel(GL_TEXTURE, texture, GLsizei(std::min<size_t>(name.size(), 200)), name.data());
}

static Held Picture(unsigned id) {
    Held held;
    std::array<char, 256> name{};
    glGetObjectLabel(GL_TEXTURE, id, GLsizei(name.size()), nullptr, name.data());
    held.name = name.data();

    GLint target = 0;
    glGetTextureParameteriv(id, GL_TEXTURE_TARGET, &target);
    // A cube map answers for one face, so its bytes and layers count six times.
    const size_t sides = target == GL_TEXTURE_CUBE_MAP ? 6 : 1;
    for (GLint level = 0;; ++level) {
        auto ask = [&](GLenum what) {
            GLint answer = 0;
            glGetTextureLevelParameteriv(id, level, what, &answer);
            return answer;
        };
        const GLint width = ask(GL_TEXTURE_WIDTH), height = ask(GL_TEXTURE_HEIGHT), layers = ask(GL_TEXTURE_DEPTH);
        // A level that does not exist has width 0. Levels 0 to 15 are enough for 32768 pixels a
        // side.
        if (!width || level > 15) break;

        GLint bits = 0;
        for (GLenum part : {GL_TEXTURE_RED_SIZE, GL_TEXTURE_GREEN_SIZE, GL_TEXTURE_BLUE_SIZE, GL_TEXTURE_ALPHA_SIZE, GL_TEXTURE_DEPTH_SIZE})
            bits += ask(part);
        // So 1000 x 1000 pixels of RGB count as 4 MB, not 3.
        if (bits == 24) bits = 32;                    // cards leave the fourth byte empty
        const bool packed = ask(GL_TEXTURE_COMPRESSED);
        const size_t pixels = size_t(width) * size_t(height) * size_t(layers);
        const size_t bytes = packed ? size_t(ask(GL_TEXTURE_COMPRESSED_IMAGE_SIZE)) : pixels * size_t(bits) / 8;
        if (!level) {
            held.width = width;
            held.height = height;
            held.layers = layers * int(sides);
            // Worked back from the bytes so that it holds for compressed pictures too: 1024 x 1024
            // pixels in 524288 bytes are 4 bits each.
            held.parts = int(bytes * 8 / pixels);
        }
        held.levels = level + 1;
        held.bytes += bytes * sides;
    }
    return held;
}

static Held Target(unsigned id) {
    auto ask = [&](GLenum what) {
        GLint answer = 0;
        glGetNamedRenderbufferParameteriv(id, what, &answer);
        return answer;
    };
    Held held{"(drawn into)", ask(GL_RENDERBUFFER_WIDTH), ask(GL_RENDERBUFFER_HEIGHT)};
    // The card says 0 samples when there is no multisampling; as a factor below, that would make
    // the size 0.
    held.samples = std::max(1, ask(GL_RENDERBUFFER_SAMPLES));
    held.parts = 32;                                  // colours, or depth with an empty byte
    held.bytes = size_t(held.width) * size_t(held.height) * size_t(held.samples) * 4;
    return held;
}

std::vector<Held> HeldByCard() {
    if (!Tells()) return {};
    constexpr unsigned most = 1 << 16;                // drivers count from 1, and use free numbers again
    std::vector<Held> all;
    // Every buffer object is added here, uniforms as well as vertices and indices.
    Held meshes{"(meshes)"};
    for (unsigned id = 1; id < most; ++id) {
        // A number that was handed out but never bound does not count as a texture yet.
        if (glIsTexture(id)) all.push_back(Picture(id));
        if (glIsRenderbuffer(id)) all.push_back(Target(id));
        if (!glIsBuffer(id)) continue;
        GLint bytes = 0;
        glGetNamedBufferParameteriv(id, GL_BUFFER_SIZE, &bytes);
        meshes.bytes += size_t(bytes);
    }
    all.push_back(meshes);
    // Stable, so entries of equal size stay in the order of their numbers.
    std::ranges::stable_sort(all, std::greater(), &Held::bytes);
    return all;
}

double CardMegabytes() {
    const auto all = HeldByCard();
    // A megabyte is a million bytes here, as in the table.
    return std::accumulate(all.begin(), all.end(), 0.0, [](double sum, const Held& held) { return sum + double(held.bytes) / 1e6; });
}

std::string CardMemory(size_t most) {
    const auto all = HeldByCard();
    std::string table;
    std::array<char, 256> line{};
    auto add = [&](const char* name, double bytes, const Held& held) {
        std::snprintf(line.data(), line.size(), "%7.1f MB  %5d x %-5d x %-3d %2d bits %d samples %2d levels  %s\n", bytes / 1e6, held.width,
            held.height, held.layers, held.parts, held.samples, held.levels, name);
        table += line.data();
    };
    // Only the rows stop at most; the sum and the count below are of everything.
    for (size_t i = 0; i < std::min(most, all.size()); ++i) add(all[i].name.c_str(), double(all[i].bytes), all[i]);
    // CardMegabytes goes through all the numbers a second time, so this is for occasional use, not
    // for each frame.
    std::snprintf(line.data(), line.size(), "%7.1f MB  all %zu", CardMegabytes(), all.size());
    return table + line.data();
}

}  // namespace engine::gl
