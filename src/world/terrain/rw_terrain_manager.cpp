/*
 * Keeps nine tiles of ground around the airplane and converts between the scene and coordinates on
 * the globe. Prepare sets the centre and starts loading, LoadStep builds the tiles one by one and
 * Complete shows them. In flight, OnFixedUpdate calls Shift when the airplane has left the middle
 * tile; OnUpdate later calls setNeighbors once the new ground is ready. IsLoading spans that time
 * and holds back the next shift.
 */
#include "world/terrain/rw_terrain_manager.h"

#include "app/master.h"
#include "world/airfields/airfields.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

COMPONENT(RW_TerrainManager, GroundManager)

void RW_TerrainManager::OnCreate() {
    GroundManager::OnCreate();
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            // Names run from Terrain1 in the north-west, row by row, so Terrain5 is the middle
            // one.
            auto& part = Node::Make(Format("Terrain{0}", row * 3 + column + 1), node).Add<RW_TerrainPart>();
            part.Init(*this);
            terrainPart[size_t(column)][size_t(row)] = &part;
        }
    }
}

// ---- Loading ----------------------------------------------------------------------------------------------------------------------------
void RW_TerrainManager::Prepare(const RW_Coordinate& around) {
    node->SetActive(true);
    // The centre has to be set before MakeFrame, which copies it into the frame.
    CenterCoordinate = around;
    OffsetX = OffsetY = 0;
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row) terrainPart[size_t(column)][size_t(row)]->LoadTerrain(column - 1, 1 - row);
    Begin(MakeFrame(), around);
}
void RW_TerrainManager::LoadWorld(Ref<IUpdateProgress> updateProgress) { GroundManager::LoadWorld(updateProgress); }

// The corners of squares lie where the tiles' do: so many metres east and then north of the middle.
Land::Frame RW_TerrainManager::MakeFrame() const {
    Land::Frame frame;
    // The frame holds its own copy of the centre, so one already handed out does not follow a
    // later move; Shift has to make a new one.
    frame.toMap = [middle = CenterCoordinate](Vec2 place) {
        const RW_Coordinate at = middle.AddMeters(place.x, place.y);
        return Vec2(float(WorldMap::CalculatePixelFromLongitude(at.Longitude)), float(WorldMap::CalculatePixelFromLatitude(at.Latitude)));
    };
    frame.levels = Airfields::Levels();
    frame.textureSet = RW_WorldManager::instance->CurrentTextureSet();
    return frame;
}
void RW_TerrainManager::LoadStep(int step) {
    if (step == 0) return;
    // Step 0 has no tile; steps 1 to 9 go through the rows from the north-west. Step 6 is column
    // 2, row 1: the east tile.
    auto& part = terrainPart[size_t(step - 1) % 3][size_t(step - 1) / 3];
    part->CloudsTransform->SetActive(false);           // until all of it is shown
    part->InitTerrain();
}
void RW_TerrainManager::Complete() {
    for (auto& column : terrainPart)
        for (auto& part : column) part->ValidData = true, part->CloudsTransform->SetActive(true), part->RefreshTerrainElements();
}
void RW_TerrainManager::Unload() {
    for (auto& column : terrainPart) for (auto& part : column) part->Unload(), part->CloudsTransform->Clear();
    GroundManager::Unload();
}

// ---- Places -----------------------------------------------------------------------------------------------------------------------------
Vec3 RW_TerrainManager::WorldPositionFromCoords(float Latitude, float Longitude, float Altitude) const {
    const auto& m = Middle();
    const double x = WorldMap::Near(WorldMap::CalculatePixelFromLongitude(Longitude), (m.lx1 + m.lx2) / 2),
                 y = WorldMap::CalculatePixelFromLatitude(Latitude);
    // Linear across the middle tile: its west edge gives -15,000, its middle 0 and its east edge
    // 15,000. Places beyond it go on at the same scale. CoordsFromWorldPosition is the inverse and
    // must change along with this.
    return {float(((x - m.lx1) / (m.lx2 - m.lx1) - 0.5) * TerrainWidth), Altitude,
        float(((y - m.ly1) / (m.ly2 - m.ly1) - 0.5) * TerrainHeight)};
}
RW_Coordinate RW_TerrainManager::CoordsFromWorldPosition(Vec3 position) const {
    const auto& m = Middle();
    const double x = m.lx1 + (double(position.x) / TerrainWidth + 0.5) * (m.lx2 - m.lx1),
                 y = m.ly1 + (double(position.z) / TerrainHeight + 0.5) * (m.ly2 - m.ly1);
    return {float(WorldMap::CalculateLongitudeFromPixel(x)), float(WorldMap::CalculateLatitudeFromPixel(y))};
}

// ---- Flying on --------------------------------------------------------------------------------------------------------------------------
void RW_TerrainManager::OnFixedUpdate() {
    auto flight = WorldFlight::Active;
    auto aircraft = flight ? flight->Aircraft() : Ref<Node>();
    auto world = RW_WorldManager::instance;
    if (Master::Replay || !Loaded || !aircraft || !world) return;
    const Vec3 at = aircraft->Position();
    *world->CurrentCoord = CoordsFromWorldPosition(at);
    // The current coordinate is kept up to date even during a shift; only the next shift has to
    // wait.
    if (IsLoading) return;
    // The extra 500 m keep the tiles from swapping back and forth at a border. A shift east at
    // 15,500 leaves the airplane at -14,500, so it must fly back 1,000 m before the next one.
    const float edge = TerrainWidth / 2 + 500;
    // One direction at a time: when a corner is crossed, north or south goes first and east or
    // west follows after loading.
    if (at.z > edge) Shift(0, 1);
    else if (at.z < -edge) Shift(0, -1);
    else if (at.x > edge) Shift(1, 0);
    else if (at.x < -edge) Shift(-1, 0);
    else return;
    flight->ResetReplay();
}

// The world goes back by a tile, so that the airplane is over the middle one again; its ground comes along.
void RW_TerrainManager::Shift(int east, int north) {
    auto world = RW_WorldManager::instance;
    // Looks 100 km ahead of the old centre, more than three tiles, so that the world's block is
    // built before the tiles reach its edge.
    const RW_Coordinate probe = CenterCoordinate.AddMeters(100000.0f * float(east), 100000.0f * float(north));
    const auto &low = world->BottomLeftCoordinate, &high = world->TopRightCoordinate;
    if (probe.Latitude > high.Latitude || probe.Latitude < low.Latitude || probe.Longitude > high.Longitude ||
        probe.Longitude < low.Longitude)
        world->BuildBlock();
    IsLoading = true;
    m_shifted = Time::now;
    world->RefreshTerrainsSizeAndTextureSet();
    CenterCoordinate = CenterCoordinate.AddMeters(TerrainWidth * float(east), TerrainHeight * float(north));
    // Keeps the longitude within 180 degrees either way: 180.2 becomes -179.8.
    CenterCoordinate.Longitude -= 360 * std::round(CenterCoordinate.Longitude / 360);
    OffsetX += east;
    OffsetY += north;

    // The loop overwrites terrainPart, so it has to read from a copy.
    auto old = terrainPart;
    for (int column = 0; column < 3; ++column) {
        for (int row = 0; row < 3; ++row) {
            // With east = 1, columns 0 and 1 take the tiles of 1 and 2. Column 2 would take 3,
            // which is outside and wraps to 0: the westernmost tiles go to the east and are loaded
            // anew. With north = 1, row 0 gets the old row 2 in the same way.
            const int from = column + east, below = row - north;           // where the tile of this place was
            auto& part = terrainPart[size_t(column)][size_t(row)] = old[size_t((from + 3) % 3)][size_t((below + 3) % 3)];
            const Vec3 place = Vec3(float(column - 1), 0, float(1 - row)) * TerrainWidth;
            if (from < 0 || from > 2 || below < 0 || below > 2) {
                part->LoadTerrain(column - 1, 1 - row);
            } else {
                // A tile that stays in the grid keeps its ground and only learns its new place.
                part->PartOffsetX = column - 1;
                part->PartOffsetY = 1 - row;
            }
            part->node->SetLocalPosition(place);
        }
    }
    m_land->MoveBy(-east, -north);
    auto frame = MakeFrame();
    // MakeFrame does not fill in the pattern, so the current one is set before the frame is handed
    // over.
    frame.pattern = LandPattern::current;
    m_land->SetFrame(std::move(frame));
    // Opposite to the flight: a shift east moves things by -30,000 m in x, as the tiles were.
    world->MoveWorldAirsDelta(Vec3(-float(east) * TerrainWidth, 0, -float(north) * TerrainHeight));
}

void RW_TerrainManager::OnUpdate() {
    GroundManager::OnUpdate();
    if (!Loaded) return;
    m_land->Follow(0, 0);
    // Both must hold: the land is ready and more than 3 seconds of game time have passed since the
    // shift.
    if (IsLoading && m_land->Ready() && Time::now > m_shifted + 3) setNeighbors();
}
void RW_TerrainManager::setNeighbors() {
    for (auto& column : terrainPart)
        for (auto& part : column)
            if (!part->ValidData) part->ValidData = true, part->RefreshTerrainElements();
    if (auto flight = WorldFlight::Active) flight->TerrainSDChanged();
    // From here on OnFixedUpdate may shift again.
    IsLoading = false;
}

}  // namespace game
