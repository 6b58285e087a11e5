#include "engine/draw/shader.h"

#include "engine/core/log.h"
#include "engine/files/files.h"

#include <algorithm>
#include <charconv>

namespace engine {

std::string Shader::Read(std::string_view name) {
    std::string file = Resources::File("Shaders/" + std::string(name), "glsl");
    auto text = file.empty() ? std::nullopt : Files::ReadText(file);
    if (!text) LogError("there is no shader \"" + std::string(name) + "\"");
    return text.value_or("");
}

// Finds the values and takes their defaults out of the text: ES knows no such thing.
std::vector<Shader::Value> Shader::TakeValues(std::string& text) {
    std::vector<Value> values;
    for (size_t at = text.find("uniform "); at != text.npos; at = text.find("uniform ", at + 1)) {
        size_t end = text.find(';', at), under = text.find(" _", at);
        if (end == text.npos || under > end) continue;
        std::string_view type = std::string_view(text).substr(at + 8, under - at - 8);
        size_t equals = std::min(text.find('=', under), end);
        Value v;
        v.name = text.substr(under + 1, text.find_first_of(" ;=", under + 1) - under - 1);
        v.texture = type == "sampler2D";
        v.color = v.name.find("Color") != v.name.npos;
        v.parts = type == "vec4" ? 4 : 1;
        int n = 0;
        for (const char *c = text.data() + equals, *last = text.data() + end; c < last && n < 4; ++c)
            if ((*c >= '0' && *c <= '9') || *c == '-') if (c[-1] != 'c') c = std::from_chars(c, last, v.otherwise[n++]).ptr;  // not the 4 of vec4
        if (n == 1) v.otherwise = Vec4(v.otherwise.x);
        std::fill(text.begin() + long(equals), text.begin() + long(end), ' ');
        values.push_back(v);
    }
    return values;
}

Shader::Shader(std::string name, std::string text, std::string_view head, int firstUnit)
    : values_(TakeValues(text)), program_(std::move(name), text, head), firstUnit_(firstUnit) {
    int unit = firstUnit_;
    for (const Value& v : values_) if (v.texture) program_.Set(v.name, unit++);
}

void Shader::Use(const Material& m) {
    program_.Use();
    int unit = firstUnit_;
    for (const Value& v : values_) {
        if (v.texture) {
            auto it = m.textures.find(v.name);
            gl::Bind(unit++, (it != m.textures.end() && it->second ? it->second : Texture::White())->Handle());
        } else if (v.color) {
            auto it = m.colors.find(v.name);
            program_.Set(v.name, it == m.colors.end() ? v.otherwise : Vec4(it->second.r, it->second.g, it->second.b, it->second.a));
        } else if (v.parts == 4) {
            auto it = m.vectors.find(v.name);
            program_.Set(v.name, it == m.vectors.end() ? v.otherwise : it->second);
        } else {
            auto it = m.floats.find(v.name);
            program_.Set(v.name, it == m.floats.end() ? v.otherwise.x : it->second);
        }
    }
}

}  // namespace engine
