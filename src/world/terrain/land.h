#pragma once
#include "world/terrain/land_view.h"
#include "world/terrain/world_map.h"

namespace game {

// The ground around the camera: 3 x 3 squares of 30 km, and coarser land beyond them up to the horizon. What is missing after a move is
// built beside the game (land_builder.cpp) and appears all at once, so that there is never a gap.
class Land : public Component {
public:
    static constexpr float Size = LandView::Size;      // metres

    // How the scene lies on the world's map, for the corners of squares; between them the map is straight. It goes on beyond the date line.
    using ToMap = std::function<Vec2(Vec2)>;
    // an airport: the ground around it is level, and low where one comes down to a runway
    struct Level {
        struct Way { Vec2 from, way; };                // a runway: its middle, from the airport's; along it
        Vec2 at;                                       // pixels of the map
        float height;                                  // metres
        std::vector<Way> ways;
        // metres that a place lies within the ground it needs, less than 0 outside; from `at`, any thread
        std::function<float(Vec2)> Ground;
        float Under(Vec2 pixel, float metres, float high) const;         // how high the ground is there instead; metres of a pixel
        bool IsBelowPath(Vec2 pixel, float metres) const;                // so near that no hill may stand there
    };
    struct Frame {
        ToMap toMap;
        std::shared_ptr<const std::vector<Level>> levels;                // shared: each square that is built has a copy of the frame
        LandPattern pattern;
        int textureSet = -1;
    };

    void Begin(Frame frame);                           // land for another frame; the old one goes on being shown
    void SetFrame(Frame frame) { m_frame = std::move(frame); }           // for what is built from now on
    void Follow(int east, int north);                  // which square of the frame is the middle one
    void MoveBy(int east, int north);                  // the scene moves by so many squares: the land goes along
    bool Ready() const { return m_ready; }             // all that belongs here is there
    float Done() const;                                // so much of it, 0 to 1
    void Finish();                                     // now, in this call
    void Show(bool visible);
    void Clear();

    const std::shared_ptr<const LandView>& View() const { return m_view; }               // never null
    float GroundAt(Vec3 place) const { return m_view->Height({place.x, place.z}); }

private:
    friend struct LandBuilder;
    struct Job {                                       // a square to be built
        Vec2 from;
        float width;
        std::vector<Vec2> corners;                     // of the map, at every 30 km
        int across;                                    // of them
    };
    struct Built {
        std::shared_ptr<Terrain::Shape> shape;
        std::shared_ptr<HeightCollider::Map> solid;    // none far away
        std::shared_ptr<Texture> kinds;                // what grows where, and the land's colour
    };
    struct Square {
        Vec2 from;
        float width = 0;
        Built built;                                   // its shape stays; its scenery has the rest
        std::shared_ptr<const GroundSet> set;
        const AirfieldStyle* style = nullptr;          // how people build there
        float warm = 0;                                // 1: in the tropics
        Ref<Node> place;                               // in the scene
        size_t sent = 0;                               // pieces that the card has
        std::optional<Task<Built>> work;               // that builds it
    };

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

    std::vector<Square> Wanted() const;
    Vec2 Corner(int i, int j, bool near);              // of the map; neighbours share theirs
    Job Prepare(const Square& square);
    static Built Build(const Job& job, const Frame& frame);              // on any thread
    struct Spare;                                      // what one frame may still do
    bool BeginBuilding(Square& square, Spare& spare);  // false: enough are being built
    void TakeBuilt(Square& square);
    static bool Send(Square& square, Spare& spare);    // to the graphics card. True: all of it is there
    void Place(Square& square, std::shared_ptr<const GroundSet> set);    // into the scene, unseen yet
    static void Reveal(const Square& square, bool on);
    void Swap();

    Frame m_frame;
    int m_east = 0, m_north = 0;
    std::vector<Square> m_squares, m_next, m_gone;     // shown; what comes after them; what is to be destroyed, one a frame
    std::map<std::pair<int, int>, Vec2> m_corners;     // of the near squares
    std::shared_ptr<const LandView> m_view = std::make_shared<LandView>();
    bool m_ready = true, m_visible = true;
};

}  // namespace game
