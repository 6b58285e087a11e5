/*
 * Keeps the table of hubs and makes the high-detail zones from it. LoadZoneHDs replaces the list
 * of zones with one for each row, and each zone looks up its airport and works out its UTM
 * position as it is made. HoursAt reads the table itself, so it works before any zone exists.
 */
#include "world/airports/rw_zone_hd.h"

#include "world/places/wgs1984.h"
#include "world/rw_main.h"

namespace game {

// Rows that give no ranges get 40 and 45 km. At 42 km neither CheckIn nor CheckOut holds, so an
// airplane near the edge does not flip between the two.
struct Zone { std::string_view id; float latitude, longitude, fuseOffset, rangeIn = 40000, rangeOut = 45000; };
static constexpr Zone zones[] = {
    {"LIRF", 41.79764f, 12.252034f, 1, 46000, 48000}, {"OMDB", 25.251396f, 55.36964f, 4}, {"YBBN", -27.381296f, 153.12096f, 10},
    {"VABB", 19.089638f, 72.866104f, 5.5f}, {"LTBA", 40.980354f, 28.812654f, 3}, {"SBGL", -22.814175f, -43.2407f, -3},
    {"SKBO", 4.700563f, -74.14668f, -5}, {"YMML", -37.671127f, 144.8385f, 10}, {"ZGGG", 23.395636f, 113.299614f, 8},
    {"ZBAA", 40.076687f, 116.596855f, 8}, {"WSSS", 1.357853f, 103.98948f, 8}, {"EGLL", 51.471344f, -0.452052f, 0},
    {"VHHH", 22.30812f, 113.917656f, 8}, {"YSSY", -33.950794f, 151.17633f, 10}, {"KDFW", 32.89313f, -97.04061f, -6},
    {"KLAX", 33.942696f, -118.40813f, -8}, {"LEMD", 40.49436f, -3.571191f, 1}, {"KATL", 33.63697f, -84.425964f, -5},
    {"EDDF", 50.031033f, 8.561503f, 1}, {"VTBS", 13.690276f, 100.75245f, 7}, {"SBBR", -15.871027f, -47.921673f, -3},
    {"LFPG", 49.004223f, 2.54379f, 1}, {"UUDD", 55.410305f, 37.89992f, 3}, {"NZAA", -37.000526f, 174.78696f, 12},
    {"EHAM", 52.309135f, 4.763587f, 1}, {"SBSP", -23.628426f, -46.655457f, -3}, {"RKSI", 37.46253f, 126.436905f, 9},
    {"VIDP", 28.553288f, 77.09464f, 5.5f}, {"KDEN", 39.85538f, -104.676216f, -7}, {"RJTT", 35.545567f, 139.79033f, 9},
    {"ZSPD", 31.143854f, 121.80332f, 8}, {"KJFK", 40.64384f, -73.78923f, -5}, {"OEJN", 21.683275f, 39.150227f, 3},
    {"FAOR", -26.137192f, 28.245144f, 2}, {"KORD", 41.980034f, -87.91013f, -6}};

RW_ZoneHD::RW_ZoneHD(std::string ID, float latitude, float longitude, int parts, float rangeIn, float rangeOut, float fuseOffset)
    : ID(std::move(ID)), ZoneCoord(longitude, latitude), Parts(parts), RangeIn(rangeIn), RangeOut(rangeOut), FuseOffset(fuseOffset) {
    // The parameter has been moved from by now, hence this->ID. The airport is looked up at this
    // moment, so it must already be known to RW_Main.
    Airport = RW_Main::GetAirport(this->ID);
    WGS1984::LatLongtoUTM(latitude, longitude, UTMNorthing, UTMEasting, UTMZone);
    // Reads UTMZone, which the call before it fills.
    m_UTMZoneInt = WGS1984::ZoneNumberOf(UTMZone);
}
// Here the ID carries a suffix, and the airport gives the middle. The UTM fields and FuseOffset
// keep their defaults.
RW_ZoneHD::RW_ZoneHD(const std::string& AirportIdent) : ID(AirportIdent + "_HD"), Parts(25), RangeIn(40000), RangeOut(45000) {
    Airport = RW_Main::GetAirport(AirportIdent);
    if (Airport) ZoneCoord = *Airport;
}

void RW_Main::LoadZoneHDs() {
    ZoneHDs.clear();
    for (auto& z : zones)
        ZoneHDs.push_back(std::make_shared<RW_ZoneHD>(std::string(z.id), z.latitude, z.longitude, 1, z.rangeIn, z.rangeOut, z.fuseOffset));
}

float RW_ZoneHD::HoursAt(std::string_view airport, float longitude) {
    auto zone = std::ranges::find(zones, airport, &Zone::id);
    return zone == std::end(zones) ? Round(longitude / 15) : zone->fuseOffset;
}

}  // namespace game
