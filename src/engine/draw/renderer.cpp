#include "engine/draw/renderer.h"

#include "engine/core/time.h"
#include "engine/draw/glyphs.h"
#include "engine/draw/paint.h"
#include "engine/draw/paint_shader.h"
#include "engine/draw/shader.h"
#include "engine/platform/app.h"
#include "engine/platform/window.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr uint32_t kRecordsPerRow = 256, kTexelsOfRecord = 5;

// What the shader reads of each graphic. Moving, fading and clipping change only this.
struct Record {
    Vec4 right, up;                                   // x = right.x * at.x + right.y * at.y + right.z, pixels; right.w: the clip's radius
    Color tint;
    Vec4 clip;                                        // middle and half size, pixels
    Vec4 fade;                                        // 1 / pixels over which it fades, from each edge
    friend bool operator==(const Record&, const Record&) = default;
};

// A paint as it lies on the card, with some room to grow.
struct LyingPaint {
    uint64_t version = 0;
    uint32_t firstVertex = 0, vertexRoom = 0, firstIndex = 0, indexRoom = 0;
    bool hasText = false;
    Vec2 anchor{0};                                   // the first glyph's origin: it stands on a whole pixel unless it moves
    float scale = 0;                                  // pixels per unit that the glyphs were made for
    float lastScale = 0;                              // of the frame before
    Vec2 lastPlace{0};
};

// The graphics of one canvas in their order. What does not change stays on the card.
class Sheet {
public:
    uint64_t frame = 0;                               // when it was drawn last
    std::vector<LyingPaint> pieces;

    void Update(std::span<const Renderer::Batch> batches, Vec2 canvasSize, const Rect& pixels, Glyphs& glyphs, Renderer::Counts& counts);
    void Bind();

private:
    void MakeRoom(std::span<const Renderer::Batch> batches);
    void Fill(uint32_t i, const Paint& paint, Glyphs& glyphs);
    void PlaceGlyph(PaintVertex* corners, const LyingPaint& piece, Glyphs& glyphs) const;
    void Upload(bool everything);

    std::vector<PaintVertex> vertices_;               // with `source` as the shader reads it: what, and whose record
    std::vector<uint32_t> indices_;
    std::vector<Record> records_;
    std::vector<uint32_t> filled_;                    // in this frame
    uint32_t recordsLow_ = 0, recordsHigh_ = 0, recordRows_ = 0;
    int age_ = 0;                                     // of the glyphs
    gl::Buffer vertexBuffer_, indexBuffer_;
    gl::Array array_;
    gl::TextureId recordTexture_;
};

Record RecordOf(const Renderer::Batch& b, Vec2 perUnit, const Rect& pixels) {
    const Mat4& m = b.transform;
    Vec2 low = b.clip.min * perUnit + pixels.min, high = b.clip.max * perUnit + pixels.min;
    return {{m[0].x * perUnit.x, m[1].x * perUnit.x, m[3].x * perUnit.x + pixels.min.x, b.clipRadius * perUnit.x},
            {m[0].y * perUnit.y, m[1].y * perUnit.y, m[3].y * perUnit.y + pixels.min.y, 0},
            b.tint,
            {(low + high) * 0.5f, (high - low) * 0.5f},
            1.0f / glm::max(b.clipFade * Vec4(perUnit, perUnit), Vec4(1e-3f))};
}

void Sheet::PlaceGlyph(PaintVertex* v, const LyingPaint& piece, Glyphs& glyphs) const {
    float size = v->radius, scale = piece.scale;
    Vec2 origin = (v[0].at + Vec2(0, size * 0.25f) - piece.anchor) * scale;
    float parts = std::floor(origin.x * Glyphs::Phases + 0.5f), whole = std::floor(parts / Glyphs::Phases);
    const Glyphs::Glyph g = glyphs.Find(v->source, size * scale, int(parts - whole * Glyphs::Phases));
    Vec2 extent(g.width, g.height), from(whole + float(g.left), std::round(origin.y) + float(g.top - g.height));
    bool shaded = v[1].color != v[0].color || v[2].color != v[0].color || v[3].color != v[0].color;
    Vec2 low = v[0].at, high = v[2].at;
    Color given[4];
    if (shaded) for (int i = 0; i < 4; ++i) given[i] = Color::FromBytes(v[i].color);
    constexpr Vec2 corners[4] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int i = 0; i < 4; ++i) {
        v[i].at = piece.anchor + (from + corners[i] * extent) / scale;
        v[i].uv = Vec2(g.x, g.y) + Vec2(corners[i].x, 1 - corners[i].y) * extent;
        v[i].source = g.colored ? 3 : 2;
        if (!shaded) continue;
        Vec2 t = glm::clamp((v[i].at - low) / (high - low), 0.0f, 1.0f);
        v[i].color = Lerp(Lerp(given[0], given[3], t.x), Lerp(given[1], given[2], t.x), t.y).Bytes();
    }
}

void Sheet::Fill(uint32_t i, const Paint& paint, Glyphs& glyphs) {
    LyingPaint& piece = pieces[i];
    piece.version = paint.Version();
    piece.hasText = false;
    PaintVertex* to = vertices_.data() + piece.firstVertex;
    std::copy(paint.vertices.begin(), paint.vertices.end(), to);
    for (size_t k = 0; k < paint.vertices.size(); ++k) {
        if (to[k].source >= PaintVertex::FirstGlyph) {
            if (!std::exchange(piece.hasText, true)) piece.anchor = to[k].at + Vec2(0, to[k].radius * 0.25f);
            PlaceGlyph(to + k, piece, glyphs);
        }
        to[k].source = to[k].source << 24 | i;
    }
    uint32_t* index = indices_.data() + piece.firstIndex;
    for (uint32_t n : paint.indices) *index++ = piece.firstVertex + n;
    std::fill(index, indices_.data() + piece.firstIndex + piece.indexRoom, piece.firstVertex);           // spare triangles draw nothing
    filled_.push_back(i);
}

void Sheet::MakeRoom(std::span<const Renderer::Batch> batches) {
    std::vector<LyingPaint> before = std::move(pieces);
    pieces.assign(batches.size(), {});
    uint32_t vertex = 0, index = 0;
    size_t old = 0;
    for (size_t i = 0; i < batches.size(); ++i) {
        const Paint& paint = *batches[i].paint;
        LyingPaint& piece = pieces[i];
        // What was there before still knows how it moved. Most lists change in few places.
        for (size_t k = old; k < std::min(before.size(), old + 16); ++k) {
            if (before[k].version != paint.Version()) continue;
            piece = before[k];
            old = k + 1;
            break;
        }
        auto room = [](size_t n) { return uint32_t(n <= 4 ? n : n + n / 4); };               // a text may get a little longer
        piece.firstVertex = vertex;
        piece.firstIndex = index;
        vertex += piece.vertexRoom = room(paint.vertices.size());
        index += piece.indexRoom = room(paint.indices.size() / 3) * 3;
    }
    vertices_.resize(vertex);
    indices_.resize(index);
    records_.assign(batches.size(), {});
}

void Sheet::Update(
    std::span<const Renderer::Batch> batches, Vec2 canvasSize, const Rect& pixels, Glyphs& glyphs, Renderer::Counts& counts) {
    bool everything = pieces.size() != batches.size() || age_ != glyphs.Age();
    for (size_t i = 0; !everything && i < batches.size(); ++i) {
        const Paint& paint = *batches[i].paint;
        everything = pieces[i].version != paint.Version() &&
            (paint.vertices.size() > pieces[i].vertexRoom || paint.indices.size() > pieces[i].indexRoom);
    }
    if (everything) MakeRoom(batches);
    age_ = glyphs.Age();
    filled_.clear();
    recordsLow_ = uint32_t(batches.size());
    recordsHigh_ = 0;

    Vec2 perUnit = pixels.Size() / canvasSize;
    for (uint32_t i = 0; i < batches.size(); ++i) {
        const Paint& paint = *batches[i].paint;
        LyingPaint& piece = pieces[i];
        Record record = RecordOf(batches[i], perUnit, pixels);
        Vec2 place(record.right.z, record.up.z);
        float scale = std::sqrt(std::abs(record.right.x * record.up.y - record.right.y * record.up.x));
        auto alike = [](float a, float b) { return std::abs(a - b) <= 0.001f * b; };
        bool fresh = !piece.version;

        // While a text grows or shrinks its glyphs are stretched; once it has settled they are made in the new size.
        bool settled = piece.hasText && !alike(piece.scale, scale) && alike(piece.lastScale, scale);
        if (everything || settled || piece.version != paint.Version()) {
            if (fresh || settled || !piece.hasText) piece.scale = std::max(scale, 0.01f);
            Fill(i, paint, glyphs);
        }
        bool upright = record.right.y == 0 && record.up.x == 0;
        if (piece.hasText && upright && alike(piece.scale, scale) && (fresh || place == piece.lastPlace)) {
            Vec2 at(record.right.x * piece.anchor.x + place.x, record.up.y * piece.anchor.y + place.y);
            record.right.z += std::round(at.x) - at.x;
            record.up.z += std::round(at.y) - at.y;
        }
        piece.lastScale = scale;
        piece.lastPlace = place;
        if (records_[i] == record && !everything) continue;
        records_[i] = record;
        recordsLow_ = std::min(recordsLow_, i);
        recordsHigh_ = i + 1;
    }
    counts.vertices += int(vertices_.size());
    counts.uploads += int(filled_.size());
    Upload(everything);
}

void Sheet::Upload(bool everything) {
    if (everything || filled_.size() > 100) {
        gl::Write(vertexBuffer_, gl::Use::Vertices, gl::Bytes(vertices_));
        gl::Write(indexBuffer_, gl::Use::Indices, gl::Bytes(indices_));
    } else {
        for (uint32_t i : filled_) {
            const LyingPaint& p = pieces[i];
            gl::WritePart(vertexBuffer_, gl::Use::Vertices, p.firstVertex * sizeof(PaintVertex),
                gl::Bytes(std::span(vertices_).subspan(p.firstVertex, p.vertexRoom)));
            gl::WritePart(
                indexBuffer_, gl::Use::Indices, p.firstIndex * 4, gl::Bytes(std::span(indices_).subspan(p.firstIndex, p.indexRoom)));
        }
    }
    if (!array_) {
        gl::Describe(array_, vertexBuffer_, &indexBuffer_, sizeof(PaintVertex),
            {{offsetof(PaintVertex, at), 2}, {offsetof(PaintVertex, uv), 2}, {offsetof(PaintVertex, box), 2},
                {offsetof(PaintVertex, half), 2}, {offsetof(PaintVertex, color), 4, gl::Field::Color},
                {offsetof(PaintVertex, edge), 4, gl::Field::Color}, {offsetof(PaintVertex, radius), 3},
                {offsetof(PaintVertex, source), 1, gl::Field::Int}});
    }
    if (recordsLow_ >= recordsHigh_) return;
    uint32_t rows = uint32_t(records_.size() + kRecordsPerRow - 1) / kRecordsPerRow;
    records_.resize(rows * kRecordsPerRow);           // whole rows are sent
    gl::Change(recordTexture_.Id());
    if (rows > recordRows_) {
        recordRows_ = rows;
        for (GLenum way : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, way, GL_NEAREST);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, kRecordsPerRow * kTexelsOfRecord, GLsizei(rows), 0, GL_RGBA, GL_FLOAT, records_.data());
    } else {
        uint32_t low = recordsLow_ / kRecordsPerRow, high = (recordsHigh_ + kRecordsPerRow - 1) / kRecordsPerRow;
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, GLint(low), kRecordsPerRow * kTexelsOfRecord, GLsizei(high - low), GL_RGBA, GL_FLOAT,
            &records_[low * kRecordsPerRow]);
    }
}
void Sheet::Bind() {
    gl::Bind(array_);
    gl::Bind(0, recordTexture_.Id());
}

}  // namespace

// Everything that lives as long as the graphics card does.
struct Renderer::Card {
    Glyphs glyphs;
    std::vector<std::unique_ptr<Sheet>> sheets;
    std::map<std::string, std::unique_ptr<Shader>, std::less<>> shaders;                 // the plain one has no name
    std::vector<std::shared_ptr<RenderTexture>> layers;                  // where a group is drawn before it fades, and those within it
    double faded = 0;                                                    // when one was needed last
    gl::Program fade{"fade", kFadeShader};
    uint64_t frame = 1;

    Sheet& SheetFor(std::span<const Batch> batches);
    Shader& ShaderFor(const Material& material);
    RenderTexture& Layer(size_t depth, int width, int height);
    Material plain;
    class Calls;
};

// Canvases come and go: the one that began with the same graphic is most likely the same.
Sheet& Renderer::Card::SheetFor(std::span<const Batch> batches) {
    Sheet* any = nullptr;
    for (auto& s : sheets) {
        if (s->frame == frame) continue;
        if (!any) any = s.get();
        if (s->pieces.front().version == batches.front().paint->Version()) { any = s.get(); break; }
    }
    if (!any) any = sheets.emplace_back(std::make_unique<Sheet>()).get();
    any->frame = frame;
    return *any;
}

Shader& Renderer::Card::ShaderFor(const Material& material) {
    auto& shader = shaders[material.shader];
    if (shader) return *shader;
    std::string text = kPaintShader, effect = material.shader.empty() ? "" : Shader::Read(material.shader);
    if (!effect.empty()) text += "#ifdef FRAGMENT\n#line 1\n" + effect + "\n#endif\n";
    shader = std::make_unique<Shader>("2D " + material.shader, text, effect.empty() ? "" : "#define EFFECT 1\n", 4);
    int unit = 0;
    for (auto* name : {"records", "coverage", "colors", "picture"}) shader->Program().Set(name, unit++);
    return *shader;
}

// Large enough for every target that was drawn into so far.
RenderTexture& Renderer::Card::Layer(size_t depth, int width, int height) {
    faded = Time::real;
    if (depth >= layers.size()) layers.resize(depth + 1);
    auto& layer = layers[depth];
    if (!layer || layer->Width() < width || layer->Height() < height)
        layer = RenderTexture::Make(
            std::max(width, layer ? layer->Width() : 0), std::max(height, layer ? layer->Height() : 0), RenderTexture::NoDepth);
    return *layer;
}

Renderer::Renderer() : card_(std::make_unique<Card>()) { card_->plain.shader.clear(); }
Renderer::~Renderer() = default;
Renderer* Renderer::Get() {
    static std::unique_ptr<Renderer> renderer;
    if (!gl::Ready()) renderer = nullptr;
    else if (!renderer) renderer.reset(new Renderer);
    return renderer.get();
}

void Renderer::Compile(const Material& material) { card_->ShaderFor(material); }
ENGINE_AT_START((Material::prepared.Add(nullptr, [](const Material& material) {
    if (auto* renderer = Renderer::Get(); renderer && material.OfPages()) renderer->Compile(material);
}), true))

void Renderer::Begin() {
    pages = std::max(float(counts.drawCalls - std::exchange(world_, 0)), 0.99f * pages);
    counts = {};
    uint64_t now = ++card_->frame;
    std::erase_if(card_->sheets, [now](auto& s) { return s->frame + 120 < now; });           // a page may come back soon
    if (card_->faded + 5 < Time::real) card_->layers.clear();           // each is as large as the screen, and in flight little fades
    Color night{0.039f, 0.086f, 0.188f};
    gl::Target(0, 0, 0, Screen::width, Screen::height);
    gl::Clear(&night, false);
}

// The calls that draw a canvas: one for all neighbours with the same picture and material. A group is drawn into a layer of its own, which
// then fades as one picture.
class Renderer::Card::Calls {
public:
    Calls(Card& card, RenderTexture* target, Counts& counts);
    void Add(const Paint::Run& run, uint32_t first, const Material& material) {
        const bool hasOtherPicture = run.texture && picture_ && run.texture.get() != picture_;
        if (&material != material_ || hasOtherPicture) Draw();
        const bool isNewCall = first_ == end_;
        if (isNewCall) first_ = first, material_ = &material;
        if (run.texture) picture_ = run.texture.get();
        end_ = first + run.count;
    }
    void BeginGroup(const Group& group);
    void EndGroupsBefore(uint32_t batch);
    void Finish();

private:
    void Draw();
    void EndGroup();
    unsigned Frame();                                 // the target, or the layer of the innermost group
    void AimAtAll() { gl::Target(Frame(), 0, 0, width_, height_); }
    void AimAtPartOf(const Group& group);

    Card& card_;
    Counts& counts_;
    const int width_, height_;
    const unsigned target_;
    std::vector<const Group*> groups_;                // that are being drawn

    // The next call.
    const Material* material_ = nullptr;
    Texture* picture_ = nullptr;
    uint32_t first_ = 0, end_ = 0;                    // of the indices
};

Renderer::Card::Calls::Calls(Card& card, RenderTexture* target, Counts& counts)
    : card_(card), counts_(counts), width_(target ? target->Width() : Screen::width), height_(target ? target->Height() : Screen::height),
      target_(target ? target->Frame() : 0) {
    AimAtAll();
    gl::Set({.blend = gl::State::Premultiplied});
    gl::Bind(1, card.glyphs.Coverage());
    gl::Bind(2, card.glyphs.Colors());
}

void Renderer::Card::Calls::Draw() {
    if (first_ == end_) return;
    Shader& shader = card_.ShaderFor(*material_);
    shader.Use(*material_);
    shader.Program().Set("target", Vec2(width_, height_));
    if (picture_) gl::Bind(3, picture_->Handle());
    gl::DrawIndexed(first_, end_ - first_);
    ++counts_.drawCalls;

    first_ = end_;
    picture_ = nullptr;
}

void Renderer::Card::Calls::BeginGroup(const Group& group) {
    Draw();
    groups_.push_back(&group);
    const Color clear{0, 0, 0, 0};
    AimAtPartOf(group);
    gl::Clear(&clear, false);
    AimAtAll();
}

void Renderer::Card::Calls::EndGroupsBefore(uint32_t batch) {
    while (!groups_.empty() && groups_.back()->end == batch) EndGroup();
}

void Renderer::Card::Calls::EndGroup() {
    Draw();
    const Group& group = *groups_.back();
    groups_.pop_back();
    AimAtPartOf(group);
    card_.fade.Use();
    card_.fade.Set("picture", 3);
    card_.fade.Set("alpha", group.alpha);
    gl::Bind(3, card_.Layer(groups_.size(), width_, height_).Handle());
    gl::Draw(0, 3);
    gl::Bind(3, 0);                                   // the next group may be drawn into it
    AimAtAll();
    ++counts_.drawCalls;
}

void Renderer::Card::Calls::Finish() {
    Draw();
    while (!groups_.empty()) EndGroup();
}

unsigned Renderer::Card::Calls::Frame() {
    return groups_.empty() ? target_ : card_.Layer(groups_.size() - 1, width_, height_).Frame();
}

void Renderer::Card::Calls::AimAtPartOf(const Group& group) {
    const Vec2 low = glm::max(glm::floor(group.pixels.min), Vec2(0)), high = glm::min(glm::ceil(group.pixels.max), Vec2(width_, height_));
    gl::Target(Frame(), int(low.x), int(low.y), std::max(0, int(high.x - low.x)), std::max(0, int(high.y - low.y)));
}

void Renderer::Draw2D(std::span<const Batch> batches, Vec2 canvasSize, const Rect& pixels, std::shared_ptr<RenderTexture> target,
                      std::span<const Group> groups) {
    if (batches.empty() || canvasSize.x <= 0 || canvasSize.y <= 0) return;
    Glyphs& glyphs = card_->glyphs;
    Sheet& sheet = card_->SheetFor(batches);
    const int age = glyphs.Age();
    sheet.Update(batches, canvasSize, pixels, glyphs, counts);
    const bool startedOver = age != glyphs.Age();
    if (startedOver) sheet.Update(batches, canvasSize, pixels, glyphs, counts);
    glyphs.Upload();

    Card::Calls calls(*card_, target.get(), counts);
    sheet.Bind();
    auto group = groups.begin();
    for (uint32_t i = 0; i < batches.size(); ++i) {
        calls.EndGroupsBefore(i);
        for (; group != groups.end() && group->first == i; ++group) calls.BeginGroup(*group);

        const Material& material = batches[i].material ? *batches[i].material : card_->plain;
        for (const Paint::Run& run : batches[i].paint->runs) calls.Add(run, sheet.pieces[i].firstIndex + run.first, material);
    }
    calls.Finish();
    if (target) target->Resolve();
}

void Renderer::Present() { Window::Present(); }

std::shared_ptr<Texture> Renderer::Picture() {
    std::vector<uint32_t> pixels(size_t(Screen::width) * size_t(Screen::height));
    gl::Target(0, 0, 0, Screen::width, Screen::height);
    glReadPixels(0, 0, Screen::width, Screen::height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    for (uint32_t& p : pixels) p |= 0xff000000;       // the window itself lets nothing through
    auto picture = Texture::Make(Screen::width, Screen::height, Texture::NoMipmaps);
    picture->SetPixels(pixels);
    return picture;
}

}  // namespace engine
