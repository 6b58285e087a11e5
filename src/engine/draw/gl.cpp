/*
 * Wraps the OpenGL calls that drawing needs and remembers in one shared record what the card is
 * set to, so that a repeated setting costs no call. Start must run once a context is current,
 * before anything else here, and Forget whenever other code has changed OpenGL's state, since the
 * record would then be wrong. Buffers are filled with Write and tied to shader inputs with
 * Describe; a draw then uses the program, array, textures, state and target that were set last.
 * Freeing an object also strikes it from the record.
 */
#include "engine/draw/gl.h"

#include "engine/core/log.h"

#include <epoxy/gl.h>

#include <array>
#include <cstddef>
#include <optional>

namespace engine::gl {

static bool ready, embedded;

// What the card is set to, so that nothing is sent twice.
static struct {
    // Empty means unknown, so the next Set sends everything.
    std::optional<State> state;
    // ~0u stands for unknown. 0 would not do, as it is a real binding: no program, no array, the
    // window.
    unsigned program = ~0u, array = ~0u, frame = ~0u;
    std::array<unsigned, 16> textures;
    std::array<int, 4> part{};
    int unit = -1;
} now;

bool Ready() { return ready; }
bool Embedded() { return embedded; }
void Start() {
    ready = true;
    embedded = !epoxy_is_desktop_gl();
    // A new context has its own state, so nothing remembered from an earlier one may count.
    Forget();
    // Rows of pixels lie close together: three one-byte pixels take 3 bytes, where OpenGL would
    // otherwise expect 4.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glFrontFace(GL_CW);
}
// From here on Free and the destructor of Program send nothing, so owners may outlive the context.
void Stop() { ready = false; }
void Forget() {
    now = {};
    // Plain zeros would claim that texture 0 is bound to each unit.
    now.textures.fill(~0u);
}

unsigned Make(Kind kind) {
    unsigned id = 0;
    switch (kind) {
        case Kind::Buffer: glGenBuffers(1, &id); break;
        case Kind::Array: glGenVertexArrays(1, &id); break;
        case Kind::Texture: glGenTextures(1, &id); break;
        case Kind::Frame: glGenFramebuffers(1, &id); break;
        case Kind::Storage: glGenRenderbuffers(1, &id); break;
    }
    return id;
}
void Free(Kind kind, unsigned id) {
    if (!ready) return;
    switch (kind) {
        case Kind::Buffer: glDeleteBuffers(1, &id); break;
        // OpenGL may hand the number out again. If it stayed in the record, a new object with that
        // number would pass for bound and never be.
        case Kind::Array: glDeleteVertexArrays(1, &id); if (now.array == id) now.array = ~0u; break;
        case Kind::Texture: glDeleteTextures(1, &id); for (auto& t : now.textures) if (t == id) t = ~0u; break;
        case Kind::Frame: glDeleteFramebuffers(1, &id); if (now.frame == id) now.frame = ~0u; break;
        case Kind::Storage: glDeleteRenderbuffers(1, &id); break;
    }
}

static GLenum BindFor(Buffer& buffer, Use use) {
    GLenum target = use == Use::Vertices ? GL_ARRAY_BUFFER : use == Use::Indices ? GL_ELEMENT_ARRAY_BUFFER : GL_UNIFORM_BUFFER;
    // An unknown array, ~0u, is unbound as well. After writing indices, bind the array again
    // before drawing.
    if (use == Use::Indices && now.array) glBindVertexArray(now.array = 0);              // else it would join the bound array
    glBindBuffer(target, buffer.Id());
    return target;
}
void Write(Buffer& buffer, Use use, std::span<const std::byte> bytes, bool often) {
    // Gives the buffer new storage, so its size may change with each call.
    glBufferData(BindFor(buffer, use), GLsizeiptr(bytes.size()), bytes.data(), often ? GL_STREAM_DRAW : GL_STATIC_DRAW);
}
void WritePart(Buffer& buffer, Use use, size_t offset, std::span<const std::byte> bytes) {
    // Changes bytes within the present storage only: offset and length must fit what the last
    // Write made.
    glBufferSubData(BindFor(buffer, use), GLintptr(offset), GLsizeiptr(bytes.size()), bytes.data());
}

// Leaves the array bound. Fields take locations from first upwards, so a second buffer can join
// the same array: after three fields at 0 to 2, describe the per-instance ones with first = 3.
void Describe(Array& array, Buffer& vertices, Buffer* indices, size_t stride, std::initializer_list<Field> fields, int first) {
    Bind(array);
    glBindBuffer(GL_ARRAY_BUFFER, vertices.Id());
    if (indices) glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices->Id());
    for (const Field& f : fields) {
        unsigned place = unsigned(first++);
        auto* offset = reinterpret_cast<const void*>(f.offset);
        glEnableVertexAttribArray(place);
        // Four bytes are scaled to 0 to 1, so 255 arrives as 1. Int fields need the call with I,
        // or the shader would get floats.
        if (f.kind == Field::Color) glVertexAttribPointer(place, 4, GL_UNSIGNED_BYTE, true, GLsizei(stride), offset);
        else if (f.kind == Field::Int) glVertexAttribIPointer(place, f.parts, GL_INT, GLsizei(stride), offset);
        else glVertexAttribPointer(place, f.parts, GL_FLOAT, false, GLsizei(stride), offset);
        glVertexAttribDivisor(place, unsigned(f.every));
    }
}

static unsigned Compile(GLenum stage, const std::string& name, std::string_view defines, std::string_view text) {
    // The version has to come before everything else, so the caller's defines follow it.
    std::string head = embedded ? "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\n"
                                  "precision highp sampler2DShadow;\n"
                                : "#version 330 core\n";
    head += stage == GL_VERTEX_SHADER ? "#define VERTEX 1\n#define LINK out\n" : "#define FRAGMENT 1\n#define LINK in\n";
    head += defines;
    // Starts counting again, so that the lines in error messages are those of the text and not of
    // the head.
    head += "#line 1\n";
    const char* texts[] = {head.data(), text.data()};
    // With explicit sizes the text need not end in a zero.
    const GLint sizes[] = {GLint(head.size()), GLint(text.size())};
    unsigned shader = glCreateShader(stage);
    glShaderSource(shader, 2, texts, sizes);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char why[2000] = "";
    glGetShaderInfoLog(shader, sizeof why, nullptr, why);
    LogError("shader " + name + (stage == GL_VERTEX_SHADER ? " (vertices): " : " (fragments): ") + why);
    glDeleteShader(shader);
    return 0;
}

Program::Program(std::string name, std::string_view text, std::string_view defines) : name_(std::move(name)) {
    unsigned vertex = Compile(GL_VERTEX_SHADER, name_, defines, text);
    // Without a vertex shader the fragments are not tried, and id_ stays 0, which is how a broken
    // program is known.
    unsigned fragment = vertex ? Compile(GL_FRAGMENT_SHADER, name_, defines, text) : 0;
    if (fragment) {
        id_ = glCreateProgram();
        glAttachShader(id_, vertex);
        glAttachShader(id_, fragment);
        glLinkProgram(id_);
        GLint good = 0;
        glGetProgramiv(id_, GL_LINK_STATUS, &good);
        if (!good) {
            char why[2000] = "";
            glGetProgramInfoLog(id_, sizeof why, nullptr, why);
            LogError("shader " + name_ + ": " + why);
            glDeleteProgram(std::exchange(id_, 0));
        }
    }
    // A linked program keeps its shaders until it goes itself; deleting number 0 is ignored.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
}
Program::~Program() {
    if (!ready || !id_) return;
    glDeleteProgram(id_);
    if (now.program == id_) now.program = ~0u;
}
// A broken program has id_ 0, so using it leaves no program set, rather than the one before.
void Program::Use() { if (now.program != id_) glUseProgram(now.program = id_); }
int Program::Find(std::string_view uniform) {
    auto it = places_.find(uniform);
    if (it == places_.end()) {
        std::string text(uniform);
        // A missing uniform is remembered as -1 too, so the driver is asked once per name.
        int place = id_ ? glGetUniformLocation(id_, text.c_str()) : -1;
        it = places_.emplace(std::move(text), place).first;
    }
    return it->second;
}
// glUniform writes to the program in use, so Use has to come first. Place 0 is valid; only
// negative ones are skipped.
void Program::Set(std::string_view uniform, int value) { if (int p = Find(uniform); p >= 0) Use(), glUniform1i(p, value); }
void Program::Set(std::string_view uniform, float value) { if (int p = Find(uniform); p >= 0) Use(), glUniform1f(p, value); }
void Program::Set(std::string_view uniform, Vec2 value) { if (int p = Find(uniform); p >= 0) Use(), glUniform2fv(p, 1, &value.x); }
void Program::Set(std::string_view uniform, Vec3 value) { if (int p = Find(uniform); p >= 0) Use(), glUniform3fv(p, 1, &value.x); }
void Program::Set(std::string_view uniform, Vec4 value) { if (int p = Find(uniform); p >= 0) Use(), glUniform4fv(p, 1, &value.x); }
void Program::Set(std::string_view uniform, const Mat4& value) {
    // The matrix goes over untransposed, as glm stores columns one after another, like OpenGL.
    if (int p = Find(uniform); p >= 0) Use(), glUniformMatrix4fv(p, 1, false, &value[0].x);
}
void Program::Block(std::string_view name, int binding) {
    if (!id_) return;
    unsigned index = glGetUniformBlockIndex(id_, std::string(name).c_str());
    // The program keeps this binding, so once after linking is enough; a block that the text lacks
    // is passed over.
    if (index != GL_INVALID_INDEX) glUniformBlockBinding(id_, index, unsigned(binding));
}

static void Switch(GLenum what, bool on) { if (on) glEnable(what); else glDisable(what); }

void Set(const State& s) {
    if (now.state == s) return;
    // Without an old state, each group below is sent.
    const State* old = now.state ? &*now.state : nullptr;
    if (!old || old->blend != s.blend) {
        Switch(GL_BLEND, s.blend != State::Opaque);
        // The target's own alpha gathers coverage, so that a texture that was drawn into can be laid over something later.
        if (s.blend == State::Alpha) glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        if (s.blend == State::Premultiplied) glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        // Adds light weighted by alpha and leaves the target's own alpha alone: a colour of 0.5 at
        // alpha 0.5 adds 0.25.
        if (s.blend == State::Add) glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
    }
    if (!old || old->cull != s.cull) {
        Switch(GL_CULL_FACE, s.cull != State::None);
        if (s.cull != State::None) glCullFace(s.cull == State::Back ? GL_BACK : GL_FRONT);
    }
    if (!old || old->depth != s.depth) {
        Switch(GL_DEPTH_TEST, s.depth != State::Off);
        // Equal depths pass, so the same surface can be drawn again over itself.
        glDepthFunc(GL_LEQUAL);
        glDepthMask(s.depth == State::TestAndWrite);
    }
    if (!old || old->color != s.color) glColorMask(s.color, s.color, s.color, s.color);
    if (!old || old->depthBias != s.depthBias) {
        Switch(GL_POLYGON_OFFSET_FILL, s.depthBias != 0);
        glPolygonOffset(s.depthBias, s.depthBias);
    }
    now.state = s;
}
void Bind(Array& array) { if (unsigned id = array.Id(); now.array != id) glBindVertexArray(now.array = id); }
void Bind(int unit, unsigned texture, unsigned target) {
    if (now.textures[size_t(unit)] == texture) return;
    // Binding acts on the active unit, so that is switched first. When the texture is already
    // there, the active unit stays as it was; code about to change a texture goes through Change.
    if (now.unit != unit) glActiveTexture(GL_TEXTURE0 + unsigned(now.unit = unit));
    glBindTexture(target, now.textures[size_t(unit)] = texture);
}
void Change(unsigned texture) {
    constexpr int spare = 15;                         // what is bound for drawing stays
    if (now.unit != spare) glActiveTexture(GL_TEXTURE0 + unsigned(now.unit = spare));
    glBindTexture(GL_TEXTURE_2D, now.textures[spare] = texture);
}
void Bind(Buffer& uniforms, int binding) { glBindBufferBase(GL_UNIFORM_BUFFER, unsigned(binding), uniforms.Id()); }
void Target(unsigned frame, int x, int y, int width, int height) {
    if (now.frame != frame) glBindFramebuffer(GL_FRAMEBUFFER, now.frame = frame);
    if (std::array part{x, y, width, height}; now.part != part) {
        glViewport(x, y, width, height);
        // The scissor is only set here; Clear turns it on for its own call.
        glScissor(x, y, width, height);
        now.part = part;
    }
}
void Clear(const Color* color, bool depth) {
    // glClear obeys the colour and depth masks, so they are opened first. That goes through Set,
    // so the record stays right and the next Set puts back what differs.
    State s = now.state.value_or(State{});
    s.color = true;
    if (depth) s.depth = State::TestAndWrite;
    Set(s);
    if (color) glClearColor(color->r, color->g, color->b, color->a);
    // The viewport does not limit glClear; without the scissor the whole frame would be wiped,
    // other cameras' parts too.
    glEnable(GL_SCISSOR_TEST);
    glClear((color ? GL_COLOR_BUFFER_BIT : 0) | (depth ? GL_DEPTH_BUFFER_BIT : 0));
    glDisable(GL_SCISSOR_TEST);
}

void DrawIndexed(uint32_t first, uint32_t count, uint32_t instances) {
    // OpenGL wants bytes: first = 300 starts at byte 1200. With instances = 0 the instanced call
    // draws nothing.
    auto* offset = reinterpret_cast<const void*>(size_t(first) * 4);
    if (instances == 1) glDrawElements(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, offset);
    else glDrawElementsInstanced(GL_TRIANGLES, GLsizei(count), GL_UNSIGNED_INT, offset, GLsizei(instances));
}
void Draw(uint32_t first, uint32_t count, uint32_t instances) {
    // Here first counts vertices, so it goes over as it is.
    if (instances == 1) glDrawArrays(GL_TRIANGLES, GLint(first), GLsizei(count));
    else glDrawArraysInstanced(GL_TRIANGLES, GLint(first), GLsizei(count), GLsizei(instances));
}

}  // namespace engine::gl
