/*
 * Draws 2D paints into an unseen window and checks the pixels, the draw calls and the uploads to
 * the card. Add makes a paint and a batch that points to it, the test fills the paint, and Draw
 * sends all batches in one go; At then reads the result. The shapes belong to the paint, while
 * place, tint, clip and material belong to the batch, and the tests rest on that difference. The
 * counts are those of the last Draw.
 */
#include "picture.h"
#include "../world_test.h"
#include "engine/draw/material.h"
#include "engine/draw/paint.h"

using namespace engine;

// A canvas of one unit a pixel with paints on it.
struct PaintTest : WorldTest {
    Unseen window{480, 270};
    // Held by pointer, so that the batches and the references from Add stay good when the vector
    // grows.
    std::vector<std::unique_ptr<Paint>> paints;
    std::vector<Renderer::Batch> batches;

    // The batch starts untransformed and clipped to the whole canvas only. It keeps a bare pointer
    // to the material: the caller has to hold the material until the last Draw.
    Paint& Add(std::shared_ptr<Material> material = {}) {
        paints.push_back(std::make_unique<Paint>());
        batches.push_back({paints.back().get(), Mat4(1), Color(), {{0, 0}, {480, 270}}, 0, material.get()});
        return *paints.back();
    }
    void Draw() {
        Renderer::Get()->Begin();
        Renderer::Get()->Draw2D(batches, {480, 270}, {{0, 0}, {480, 270}});
    }
    Color At(int x, int y) { return Renderer::Get()->Picture()->Pixel(x, y); }
};

TEST_F(PaintTest, EverythingItCanDraw) {
    Add().Fill({{0, 0}, {480, 270}}, Color("#7f9cbf"));
    BoxLook panel{.top = Color("#1B3567"), .bottom = Color("#10214A"), .radius = 16, .edge = 2, .edgeColor = Color("#9EBEF53d"),
                  .shadow = {0, 8}, .shadowBlur = 24, .shadowColor = Color("#03081680")};
    BoxLook key{.top = Color("#FFCF63"), .bottom = Color("#FFAE2B"), .radius = 12, .lip = 6, .lipColor = Color("#A65A08"), .topEdge = 2};
    Add().Box({{20, 130}, {220, 250}}, panel);
    Add().Box({{40, 190}, {110, 230}}, key);
    // The same key pressed: sunk by 4 with a lip of 2, which together make the 6 of the raised one
    // beside it. The outline stands 3 off.
    key.sink = 4;
    key.lip = 2;
    key.outline = 3;
    key.outlineGap = 3;
    key.outlineColor = Color("#63DBF7");
    Add().Box({{130, 190}, {200, 230}}, key);

    Paint& lines = Add();
    std::vector<Vec2> wave;
    // 31 points from x = 250 to 460, over 7.5 radians: a little more than one full wave.
    for (int i = 0; i <= 30; ++i) wave.push_back({250 + float(i) * 7, 200 + 30 * std::sin(float(i) / 4)});
    lines.Line(wave, 6, Color("#0A163080"));
    const Vec2 zigzag[] = {{250, 140}, {280, 160}, {290, 135}, {340, 140}, {345, 165}};
    lines.Line(zigzag, 4, Color("#ffffff"));
    lines.Arc({400, 140}, 20, 5, -135, 135, Color("#FFBE45"));
    lines.Arc({400, 140}, 10, 2, 0, 360, Color("#63DBF7"));
    Vec2 star[10];
    // Ten points 36 degrees apart, in turn 45 and 18 from the middle: a star of five tips, so the
    // outline is not convex. At half alpha a part covered twice would show.
    for (int i = 0; i < 10; ++i)
        star[i] = Vec2(60, 70) + (i % 2 ? 18.0f : 45.0f) * Vec2(std::sin(float(i) * Pi / 5), std::cos(float(i) * Pi / 5));
    lines.Shape(star, Color("#ffffff80"));

    auto chess = Texture::Make(8, 8, Texture::NoMipmaps, Texture::Filter::Point);
    // i + i / 8 is 9y + x, odd just when x + y is: a chessboard. Each pixel becomes a square of
    // 10, and the Point filter keeps its edges hard.
    for (int i = 0; i < 64; ++i) chess->SetPixel(i % 8, i / 8, (i + i / 8) % 2 ? Color("#C93943") : Color("#FFF6E8"));
    Add().Picture({{130, 30}, {210, 110}}, chess, {{0, 0}, {1, 1}}, Color(), 20);
    Paint& turned = Add();
    turned.Fill({{-30, -30}, {30, 30}}, Color("#5BE0A0"), 8);
    float c = std::cos(0.4f), s = std::sin(0.4f);
    // The square is painted around its own origin, so it turns about its middle by 0.4 radians
    // before it is moved to (290, 60). back() is the batch of the last Add.
    batches.back().transform = Mat4({c, s, 0, 0}, {-s, c, 0, 0}, {0, 0, 1, 0}, {290, 60, 0, 1});
    Add().Fill({{360, 20}, {460, 100}}, Color("#C93943"));
    batches.back().clip = {{370, 30}, {440, 90}};
    batches.back().clipRadius = 20;
    Draw();
    EXPECT_TRUE(LooksLike("paint"));
    // Eight batches, among them one with a texture, one turned and one with a round clip, and
    // still a single call.
    EXPECT_EQ(Renderer::Get()->counts.drawCalls, 1);
}

TEST_F(PaintTest, OnlyWhatChangedGoesToTheCard) {
    // Paint i covers x from 8i to 8i + 4, with gaps of 4 between; the pixels read below follow
    // from this.
    for (int i = 0; i < 50; ++i) Add().Fill({{i * 8, 0}, {i * 8 + 4, 4}}, Color(1, 0, 0));
    auto uploads = [&] { Draw(); return Renderer::Get()->counts.uploads; };
    EXPECT_EQ(uploads(), 50);
    EXPECT_EQ(uploads(), 0);
    // Transform and tint lie in the batch, so the paint itself is unchanged. Number 7 spans 56 to
    // 60 and is moved up by 100: (58, 102) is inside it.
    batches[7].transform[3] = {0, 100, 0, 1};
    batches[8].tint = {0, 1, 1, 0.5f};
    EXPECT_EQ(uploads(), 0);
    EXPECT_EQ(At(58, 102), Color(1, 0, 0));
    // Cleared and filled again before the next Draw, a paint counts as one upload.
    paints[3]->Clear();
    paints[3]->Fill({{24, 200}, {28, 204}}, Color(0, 1, 0));
    EXPECT_EQ(uploads(), 1);
    EXPECT_EQ(At(26, 202), Color(0, 1, 0));
    // Only the batch goes; its paint lives on in `paints`. Number 20 covered 160 to 164, which
    // must now look like the empty corner, while number 21 still shows at 170.
    batches.erase(batches.begin() + 20);              // the rest move up
    uploads();
    EXPECT_EQ(At(162, 2), At(470, 260));
    EXPECT_EQ(At(170, 2), Color(1, 0, 0));
}

TEST_F(PaintTest, MaterialsChangeTheirGraphicAlone) {
    auto grey = std::make_shared<Material>(), fill = std::make_shared<Material>();
    grey->shader = "UI/grey";
    fill->shader = "UI/fill";
    fill->SetFloat("_FillAmount", 0.5f);
    // Three red squares side by side: plain, grey and half filled. Plain red has to survive next
    // to the other two, so a material may not leak into its neighbours.
    for (int i = 0; i < 3; ++i) Add(i == 1 ? grey : i == 2 ? fill : nullptr).Fill({{i * 100, 0}, {i * 100 + 80, 80}}, Color(1, 0, 0));
    Draw();
    EXPECT_EQ(At(40, 40), Color(1, 0, 0));
    EXPECT_LT(At(140, 40).r, 0.4f);
    EXPECT_EQ(At(210, 10), Color(1, 0, 0));
    // (210, 10) and (270, 70) lie on either side of the middle both across and upwards, so the
    // test holds whichever way the filling runs.
    EXPECT_NE(At(270, 70), Color(1, 0, 0));
}
