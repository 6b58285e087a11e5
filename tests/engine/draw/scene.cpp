/*
 * Checks the way from a mesh file to a finished picture: reading the text, materials against their
 * shaders, cameras, drawing order, transparency and shadows, and last a whole scene against its
 * stored picture. The Scene3D tests build their world from Box and Look, step it with Frames and
 * then read single pixels by At. Nothing is drawn until Frames runs, so each change to a node,
 * camera or light needs another frame before its pixel is read.
 */
#include "picture.h"
#include "../world_test.h"

#include "engine/draw/camera.h"
#include "engine/draw/shader.h"
#include "engine/scene/scenes.h"

using namespace engine;

// ---- Meshes -----------------------------------------------------------------------------------------------------------------
TEST(Meshes, ReadTheCommonTextFormat) {
    Mesh m;
    std::string wrong;
    // Holds what such files vary in: both kinds of line ending, colours behind some positions and
    // not others, corners with and without a texture coordinate, a face of four corners, and
    // indices that count back from the latest vertex. With four vertices, -4 -3 -2 are the first
    // three.
    ASSERT_TRUE(m.ReadObj("# a square and a triangle\n"
                          "v 0 0 -2 1 0.5 0\r\nv 1 0 -2 1 1 1\nv 1 1 -2\nv 0 1 -2\nvn 0 0 1\nvt 0.25 0.75\n"
                          "usemtl Paint\nf 1/1/1 2//1 3//1 4//1\nusemtl Glass\nf -4 -3 -2\nusemtl Paint\nf 1//1 3//1 4//1\n", &wrong)) << wrong;
    ASSERT_EQ(m.parts.size(), 2u);                    // one for each material, wherever it is named
    // The square gives two triangles, 6 indices, and the later triangle under the same name adds
    // 3.
    EXPECT_EQ(m.parts[0].count, 9u);
    EXPECT_EQ(m.parts[1].count, 3u);
    EXPECT_EQ(m.vertices[0].position, Vec3(0, 0, 2)); // the file looks along -z
    // Red lies in the lowest byte and alpha in the highest: 1, 0.5, 0 become ff, 80, 00, and the
    // missing alpha is full.
    EXPECT_EQ(m.vertices[0].color, 0xff0080ffu);
    EXPECT_EQ(m.vertices[0].uv, Vec2(0.25f, 0.75f));
    EXPECT_EQ(m.boundsMax, Vec3(1, 1, 2));
    const auto& i = m.indices;
    auto at = [&](size_t n) { return m.vertices[i[n]].position; };
    // Turning z around mirrors the mesh. Had the corners kept their order, this would be positive
    // as in the file and the faces would look the other way; the reader has to reverse them.
    EXPECT_LT(glm::cross(at(1) - at(0), at(2) - at(0)).z, 0);            // it still faces whoever stands at +z in the file
}
TEST(Meshes, SayWhereADamagedFileIsWrong) {
    // In turn: a number too few, a letter, nan, an index too large for an int, a vertex that is
    // not there, two corners only, a missing texture coordinate, and a corner without a position.
    for (const char* text : {"v 0 0\n", "\nv 0 0 x\n", "v 1 2 nan\n", "f 99999999999 1 1\n", "v 0 0 0\nf 1 1 2\n", "v 0 0 0\nf 1 1\n",
                             "v 0 0 0\nf 1/9 1 1\n", "v 0 0 0\nf 1 1 /1\n"}) {
        Mesh m;
        std::string wrong;
        EXPECT_FALSE(m.ReadObj(text, &wrong)) << text;
        EXPECT_TRUE(wrong.starts_with("line ")) << text;
        // Some of the texts have a good vertex before the bad line: a failed read leaves nothing
        // half done.
        EXPECT_TRUE(m.vertices.empty());
    }
}

// ---- Materials ----------------------------------------------------------------------------------------------------------------
struct Materials : WorldTest {};
TEST_F(Materials, NameOnlyValuesOfTheirShader) {
    namespace fs = std::filesystem;
    for (auto& entry : fs::recursive_directory_iterator(Files::Content() + "/Materials")) {
        if (entry.path().extension() != ".json") continue;
        // A resource is named by its path below the content folder, without the extension.
        std::string path = fs::relative(entry.path(), Files::Content()).replace_extension().string();
        auto m = Resources::Load<Material>(path);
        ASSERT_TRUE(m) << path;
        std::string text = Shader::Read(m->shader);
        // The space in front keeps a name from being found as the tail of a longer one.
        auto check = [&](const auto& values) { for (auto& [name, value] : values) EXPECT_NE(text.find(' ' + name), text.npos) << path << ": " << name; };
        check(m->floats), check(m->colors), check(m->vectors), check(m->textures);
    }
}
TEST_F(Materials, ACopyIsOnesOwn) {
    auto paint = Resources::Load<Material>("Materials/Airliner/mat_02");
    ASSERT_TRUE(paint);
    // The change to the copy must not reach the loaded material, which others may be using; all
    // that is not changed comes along, the name too.
    auto mine = paint->Copy();
    mine->SetColor("_Color", Color("#FF0000"));
    EXPECT_EQ(mine->name, "mat_02");                  // liveries know the parts of an airplane by the names of their paint
    EXPECT_EQ(mine->GetFloat("_Smoothness"), paint->GetFloat("_Smoothness"));
    EXPECT_NE(paint->colors["_Color"], Color("#FF0000"));
}

// ---- Cameras and what they see -------------------------------------------------------------------------------------------------
struct Scene3D : WorldTest {
    // The pixels named in the tests count on this size: the middle is (120, 80).
    Unseen window{240, 160};

    // Corner n takes the signs of x, y and z from the bits of n - 1: the sixth is 101, so x and z
    // are positive. The faces run so that each is seen from outside; one the wrong way round would
    // be dropped when back faces are not drawn.
    static std::shared_ptr<Mesh> Cube() {
        auto m = std::make_shared<Mesh>();
        EXPECT_TRUE(m->ReadObj("v -.5 -.5 -.5\nv .5 -.5 -.5\nv -.5 .5 -.5\nv .5 .5 -.5\nv -.5 -.5 .5\nv .5 -.5 .5\nv -.5 .5 .5\nv .5 .5 .5\n"
                               "f 5 6 8 7\nf 2 1 3 4\nf 1 5 7 3\nf 6 2 4 8\nf 7 8 4 3\nf 1 2 6 5\n"));
        return m;
    }
    // Each box has a mesh and a material of its own, so a test can change one and leave the rest.
    MeshRenderer& Box(Vec3 at, Vec3 size, const char* color, const char* shader = "unlit") {
        auto& r = Node::Make("Box").Add<MeshRenderer>();
        r.node->SetLocalPosition(at);
        r.node->SetLocalScale(size);
        r.mesh = Cube();
        r.materials = {std::make_shared<Material>()};
        r.materials[0]->shader = shader;
        r.materials[0]->SetColor("_Color", Color(color));
        return r;
    }
    // With no angles given the camera looks along +z, which is why the boxes stand at positive z.
    Camera& Look(Vec3 from, Vec3 degrees = Vec3(0)) {
        auto& c = Node::Make("Camera").Add<Camera>();
        c.node->SetLocalPosition(from);
        c.node->SetLocalEuler(degrees);
        return c;
    }
    // Six digits of colour, without the alpha, and with no # in front of them.
    std::string At(int x, int y) { return Renderer::Get()->Picture()->Pixel(x, y).Hex().substr(0, 6); }
};

TEST_F(Scene3D, ACameraFindsItsWayBetweenWorldAndPicture) {
    Camera& c = Look({3, 2, -5}, {10, 30, 0});
    c.viewport = {{0.5f, 0}, {1, 1}};
    for (bool flat : {false, true}) {
        c.orthographic = flat;
        // 8 ahead, 1.5 to the right and 1 below. So z has to come out as 8, the distance along the
        // view and not the straight line to the point, x above a half and y under it.
        Vec3 point = c.node->Position() + c.node->Forward() * 8.0f + c.node->Right() * 1.5f - c.node->Up();
        Vec3 seen = c.WorldToViewport(point);
        EXPECT_NEAR(seen.z, 8, 1e-4);
        EXPECT_GT(seen.x, 0.5f);
        EXPECT_LT(seen.y, 0.5f);
        EXPECT_LT(glm::distance(c.ViewportToWorld(seen), point), 1e-4);
        auto ray = c.ScreenRay(Vec2(c.WorldToScreen(point)));
        // The length of the cross product with a direction of length 1 is the distance of the
        // point from the ray.
        EXPECT_LT(glm::length(glm::cross(point - ray.from, ray.direction)), 1e-3);
    }
    // Behind the camera z is negative, also for the flat projection the loop ends with. This is
    // how to tell that a point cannot be seen.
    EXPECT_LT(c.WorldToViewport(c.node->Position() - c.node->Forward()).z, 0);
}

TEST_F(Scene3D, ANarrowPictureKeepsItsWidth) {
    Camera& c = Look({0, 0, 0});
    c.keepWidth = 16.0f / 9;
    // Each call gives the camera a target of another shape and tells how far right of the middle
    // the same point lands.
    auto widthAt = [&](int width, int height) { c.target = RenderTexture::Make(width, height); return c.WorldToViewport({1, 0, 5}).x; };
    // 4:3 is narrower than keepWidth and shows as much from side to side as 16:9 does. At 21:9
    // more of the world fits in, so the point moves towards the middle.
    EXPECT_NEAR(widthAt(1440, 1080), widthAt(1920, 1080), 1e-5);
    EXPECT_LT(widthAt(2520, 1080), widthAt(1920, 1080));
}

TEST_F(Scene3D, DrawsCamerasInOrderEachItsPart) {
    Box({0, 0, 5}, {1, 1, 1}, "#FF0000");
    Box({0, 0, 8}, {4, 4, 1}, "#0000FF");                                // hidden in the middle
    auto& mirrored = Box({-3, 0, 5}, {-1, 1, 1}, "#00FF00");             // inside out? no: still seen from outside
    // Nearer than all the others and wide enough to hide them: it would turn the whole picture
    // white if the layers were ignored.
    Box({0, 0, 2}, {9, 9, 1}, "#FFFFFF").node->layer = 3;
    Camera& right = Look({0, 0, 0});
    // Added first but drawn last, as its depth is higher: it has to paint over the right half of
    // what `all` has filled.
    right.depth = 1;
    right.viewport = {{0.5f, 0}, {1, 1}};
    right.layers = ~(1u << 3);
    right.background = Color("#102030");
    Camera& all = Look({0, 0, 0});
    // Sees no layer at all, so it leaves only its background.
    all.layers = 0;
    all.background = Color("#405060");
    Frames(1);
    // (60, 80) lies in the left half, where the second camera does not draw. (180, 80) is the
    // middle of the right half, and the pixels above it pass over the red box to the blue one and
    // then beyond both.
    EXPECT_EQ(At(60, 80), "405060");
    EXPECT_EQ(At(180, 80), "FF0000");
    EXPECT_EQ(At(180, 104), "0000FF");
    EXPECT_EQ(At(180, 155), "102030");
    // Over the whole picture the middle moves to x = 120, and the box at x = -3 comes into sight
    // on the left. Its negative scale turns the winding around, so the choice of which faces to
    // drop must turn with it.
    right.viewport = {{0, 0}, {1, 1}};
    Frames(1);
    EXPECT_EQ(At(37, 80), "00FF00");
    mirrored.SetEnabled(false);
    Frames(1);
    EXPECT_EQ(At(37, 80), "102030");
}

TEST_F(Scene3D, DrawsIntoATextureAndClearThingsLast) {
    // Alpha 80 is 128 / 255, about a half. The glass is added before the red box behind it, yet
    // has to be drawn after it: half green over red. If its back were drawn too, only a quarter of
    // the red would be left.
    auto& glass = Box({0, 0, 3}, {2, 2, 0.1f}, "#00FF0080");
    glass.materials[0]->transparent = true;
    Box({0, 0, 6}, {9, 9, 1}, "#FF0000");
    Camera& c = Look({0, 0, 0});
    c.target = RenderTexture::Make(64, 64, true, 4);
    Frames(1);
    Color seen = c.target->Pixel(32, 32);
    EXPECT_NEAR(seen.r, 0.5f, 0.01f);                                    // through its front only: its back is not drawn
    EXPECT_NEAR(seen.g, 0.5f, 0.01f);
}

TEST_F(Scene3D, ShadowsAreThereAndStandStill) {
    // One unit thick around -0.5, so its top is the ground at y = 0.
    Box({0, -0.5f, 0}, {60, 1, 60}, "#808080", "lit");
    Box({0, 3, 0}, {4, 1, 4}, "#808080", "lit");
    auto& sun = Node::Make("Sun").Add<Sun>();
    sun.node->SetLocalEuler({60, 20, 0});
    Camera& c = Look({0, 12, 14}, {45, 180, 0});
    // Looks the ground point up again at each call, so it finds the same spot after the camera has
    // moved. The boxes are grey, so one channel is enough.
    auto lightAt = [&](Vec3 ground) {
        Vec3 at = c.WorldToScreen(ground);
        return Renderer::Get()->Picture()->Pixel(int(at.x), int(at.y)).r;
    };
    // The sun falls at 60 degrees, turned by 20: from the height of 3 it moves 3 / tan 60 = 1.73
    // along the ground, which is 0.59 in x and 1.63 in z. The first point is therefore the middle
    // of the shadow; the second is far outside it.
    Vec3 under(0.6f, 0, 1.6f), free(-8, 0, -2);
    Frames(1);
    float dark = lightAt(under), bright = lightAt(free);
    EXPECT_LT(dark, bright * 0.8f);
    // Moves and turns by amounts that fit no grid of the shadow map. If the map slid with the
    // camera, the same spot would flicker from frame to frame.
    for (int i = 1; i < 8; ++i) {                                        // the camera drifts: what is dark stays just as dark
        c.node->SetLocalPosition({0.13f * float(i), 12 + 0.07f * float(i), 14});
        c.node->SetLocalEuler({45, 180 + 0.5f * float(i), 0});
        Frames(1);
        EXPECT_NEAR(lightAt(under), dark, 0.02f);
        EXPECT_NEAR(lightAt(free), bright, 0.02f);
    }
    sun.shadows = false;
    Frames(1);
    // Compared with the shadow, not with the free ground: without shadows the spot must be clearly
    // brighter than before.
    EXPECT_GT(lightAt(under), dark * 1.2f);
}

// ---- The first scene -------------------------------------------------------------------------------------------------------------
struct Hangar3D : WorldTest { Unseen window{480, 270}; };

TEST_F(Hangar3D, LooksAsItShould) {
    Scenes::Load("Hangar");
    Frames(3);
    // An EXPECT does not end the test, so the budgets below are checked even if the picture
    // differs. They belong to the last of the three frames; three vertices count as one triangle.
    EXPECT_TRUE(LooksLike("hangar"));
    EXPECT_LT(Renderer::Get()->counts.drawCalls, 160);                   // of all passes: it has to run on a phone
    EXPECT_LT(Renderer::Get()->counts.vertices / 3, 130000);
}
