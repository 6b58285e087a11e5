#pragma once
#include "engine/core/math.h"

#include <cstdint>
#include <initializer_list>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <utility>

// What all our drawing on OpenGL 3.3 and ES 3.0 shares. Light enough for headers; a .cpp that calls OpenGL itself includes
// <epoxy/gl.h>. Main thread only.
namespace engine::gl {

bool Ready();                                         // there is a graphics card; without one nothing here may be called
void Start();                                         // a context has become current
void Stop();                                          // it is about to go; whatever is still held is gone with it
bool Embedded();                                      // OpenGL ES

// Something on the graphics card: made on first use, freed with its owner.
enum class Kind : uint8_t { Buffer, Array, Texture, Frame, Storage };
unsigned Make(Kind kind);
void Free(Kind kind, unsigned id);
template<Kind kind> class Handle {
public:
    Handle() = default;
    Handle(Handle&& o) noexcept : id_(std::exchange(o.id_, 0)) {}
    Handle& operator=(Handle&& o) noexcept { std::swap(id_, o.id_); return *this; }
    ~Handle() { Reset(); }
    void Reset() { if (id_) Free(kind, std::exchange(id_, 0)); }
    unsigned Id() { return id_ ? id_ : id_ = Make(kind); }
    explicit operator bool() const { return id_ != 0; }
private:
    unsigned id_ = 0;
};
using Buffer = Handle<Kind::Buffer>;                  // vertices, indices or uniforms
using Array = Handle<Kind::Array>;                    // how a program reads the buffers
using TextureId = Handle<Kind::Texture>;
using Frame = Handle<Kind::Frame>;                    // what is drawn into
using Storage = Handle<Kind::Storage>;                // a frame's depth or multisampled colour

enum class Use : uint8_t { Vertices, Indices, Uniforms };
void Write(Buffer& buffer, Use use, std::span<const std::byte> bytes, bool often = false);             // replaces all of it
void WritePart(Buffer& buffer, Use use, size_t offset, std::span<const std::byte> bytes);
template<class T> std::span<const std::byte> Bytes(const T& list) { return std::as_bytes(std::span(list)); }

// The fields of one vertex, as `layout(location = 0) in ...` reads them, in that order.
struct Field {
    enum Kind : uint8_t { Float, Color, Int };        // Color: four bytes, read as 0 to 1
    size_t offset;
    int parts = 1;
    Kind kind = Float;
    int every = 0;                                    // 1: moves on with each instance, not with each vertex
};
void Describe(Array& array, Buffer& vertices, Buffer* indices, size_t stride, std::initializer_list<Field> fields, int first = 0);

// A vertex and a fragment shader in one text, the same for both kinds of OpenGL:
//     uniform mat4 view;
//     LINK vec2 uv;                                  // from the vertices to the fragments
//     #ifdef VERTEX   layout(location = 0) in vec3 at;   void main() { ... }
//     #else           out vec4 color;                    void main() { ... }
//     #endif
// Errors are logged with the name and the line. A broken program draws nothing.
class Program {
public:
    Program(std::string name, std::string_view text, std::string_view defines = {});      // "#define SHADOWS 1\n"
    ~Program();
    Program(const Program&) = delete;
    explicit operator bool() const { return id_ != 0; }

    void Use();
    bool Has(std::string_view uniform) { return Find(uniform) >= 0; }
    // Values that the text does not use are ignored. The program becomes the one in use.
    void Set(std::string_view uniform, int value);                                        // also the unit of a texture
    void Set(std::string_view uniform, float value);
    void Set(std::string_view uniform, Vec2 value);
    void Set(std::string_view uniform, Vec3 value);
    void Set(std::string_view uniform, Vec4 value);
    void Set(std::string_view uniform, const Color& value) { Set(uniform, Vec4(value.r, value.g, value.b, value.a)); }
    void Set(std::string_view uniform, const Mat4& value);
    void Block(std::string_view name, int binding);                                       // a uniform block

private:
    int Find(std::string_view uniform);
    std::string name_;
    unsigned id_ = 0;
    std::map<std::string, int, std::less<>> places_;
};

// How pixels are written. Only what differs from the last state is sent to the card.
struct State {
    enum Blend : uint8_t { Opaque, Alpha, Premultiplied, Add };
    enum Cull : uint8_t { None, Back, Front };        // triangles are clockwise from their front
    enum Depth : uint8_t { Off, Test, TestAndWrite };
    Blend blend = Opaque;
    Cull cull = None;
    Depth depth = Off;
    bool color = true;                                // off: only the depth is written
    float depthBias = 0;                              // for shadows
    friend bool operator==(const State&, const State&) = default;
};
void Set(const State& state);
void Bind(Array& array);
void Bind(int unit, unsigned texture, unsigned target = 0x0DE1);                          // units 0 to 14; GL_TEXTURE_2D
void Change(unsigned texture);                        // glTex... calls are about this one now
void Bind(Buffer& uniforms, int binding);
void Target(unsigned frame, int x, int y, int width, int height);                         // 0: the window
void Clear(const Color* color, bool depth);                                               // within the target's part
void Forget();                                        // after something else has talked to OpenGL

void DrawIndexed(uint32_t first, uint32_t count, uint32_t instances = 1);                 // 32-bit indices, triangles
void Draw(uint32_t first, uint32_t count, uint32_t instances = 1);                        // triangles without indices

}  // namespace engine::gl
