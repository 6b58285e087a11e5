#pragma once
#include "engine/engine.h"

namespace game {

// Latitude and longitude to and from metres in a zone of the UTM grid, in which airports lay out their surroundings. Single precision.
// `eccPrimeSquared` is larger than the ellipsoid's own: far from a zone's middle, eastings differ from those of maps.
class WGS1984 {
public:
    static constexpr float a = 6378137, eccSquared = 0.00669438f, eccPrimeSquared = 1.0067395f, k0 = 0.9996f;

    static void LatLongtoUTM(float Lat, float Long, float& UTMNorthing, float& UTMEasting, std::string& Zone);   // "32T"
    static void LatLongZonetoUTM(float Lat, float Long, int ZoneNumber, float& UTMNorthing, float& UTMEasting);
    static void LatLongZonetoUTM(float Lat, float Long, const std::string& Zone, float& UTMNorthing, float& UTMEasting) {
        LatLongZonetoUTM(Lat, Long, ZoneNumberOf(Zone), UTMNorthing, UTMEasting);
    }
    static void UTMtoLL(float UTMNorthing, float UTMEasting, const std::string& UTMZone, float& Lat, float& Long);
    static std::string LatLongtoUTMZone(float Lat, float Long);
    static int LatLongtoUTMZoneInt(float Lat, float Long);
    static int ZoneNumberOf(const std::string& Zone);

private:
    static char UTMLetterDesignator(float Lat);
};

}  // namespace game
