#include "world/terrain/earth.h"
#include "world/terrain/world_map.h"

#include <gtest/gtest.h>

using namespace game;

TEST(Earth, LandIsLandAlsoWhereACoastMeetsTheDateLine) {
    auto water = [](double latitude, double longitude) {
        return Earth::Get().At(WorldMap::CalculatePixelFromLongitude(longitude), WorldMap::CalculatePixelFromLatitude(latitude)).water > 0.5f;
    };
    for (auto [latitude, longitude] : {std::pair(67, 100), {67, -179}, {67, 179}, {71, 100}, {-16, 135}, {62, 15}}) EXPECT_FALSE(water(latitude, longitude)) << latitude;
    for (auto [latitude, longitude] : {std::pair(67, 0), {67, -169}, {71, 0}, {-16, -100}, {62, -179}}) EXPECT_TRUE(water(latitude, longitude)) << latitude;
}
