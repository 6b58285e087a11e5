#pragma once
#include "engine/draw/gl.h"
#include "engine/draw/material.h"

#include <string>
#include <vector>

namespace engine {

// A program whose values come from materials. They start with '_' and say what they are when a material says nothing:
//     uniform float _Smoothness = 0.3;
class Shader {
public:
    // `firstUnit`: where the material's textures begin; what lies below is the caller's.
    Shader(std::string name, std::string text, std::string_view head = {}, int firstUnit = 0);
    static std::string Read(std::string_view name);                      // a file of content/Shaders; missing: empty and logged

    void Use(const Material& material);
    gl::Program& Program() { return program_; }

private:
    struct Value { std::string name; bool texture = false, color = false; int parts = 1; Vec4 otherwise{0}; };
    static std::vector<Value> TakeValues(std::string& text);
    std::vector<Value> values_;
    gl::Program program_;
    int firstUnit_;
};

}  // namespace engine
