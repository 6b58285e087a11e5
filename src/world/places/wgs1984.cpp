/*
 * Projects latitude and longitude onto the UTM grid by power series and brings them back.
 * LatLongtoUTM picks the zone first, then hands its number to LatLongZonetoUTM, which takes any
 * zone it is given. UTMtoLL needs the zone text that belongs to the metres: the number gives the
 * middle, the letter the hemisphere.
 */
#include "world/places/wgs1984.h"

#include "foundation/maths/units.h"

namespace game {

constexpr float e2 = WGS1984::eccSquared, p2 = WGS1984::eccPrimeSquared;

static float Middle(int zone) { return float((zone - 1) * 6 - 180 + 3); }             // its longitude

// Takes whole turns off: 190 becomes -170, and 180 becomes -180, so that it falls in zone 1 and
// not in a 61st.
static float InTurn(float longitude) { return longitude + 180 - float(ToInt((longitude + 180) / 360) * 360) - 180; }

int WGS1984::LatLongtoUTMZoneInt(float Lat, float Long) {
    float l = InTurn(Long);
    if (Lat >= 56 && Lat < 64 && l >= 3 && l < 12) return 32;            // all of southern Norway
    if (Lat >= 72 && Lat < 84 && l >= 0 && l < 42) return l < 9 ? 31 : l < 21 ? 33 : l < 33 ? 35 : 37;       // Svalbard
    return ToInt((l + 180) / 6) + 1;
}
char WGS1984::UTMLetterDesignator(float Lat) {
    if (!(Lat >= -80 && Lat <= 84)) return 'Z';
    return "CDEFGHJKLMNPQRSTUVWXX"[ToInt((Lat + 80) / 8)];
}
std::string WGS1984::LatLongtoUTMZone(float Lat, float Long) {
    return std::to_string(LatLongtoUTMZoneInt(Lat, Long)) + UTMLetterDesignator(Lat);
}

// The last character is dropped as the letter whatever it is, so the text must have one.
int WGS1984::ZoneNumberOf(const std::string& Zone) { return Zone.empty() ? 0 : std::atoi(Zone.substr(0, Zone.size() - 1).c_str()); }

void WGS1984::LatLongtoUTM(float Lat, float Long, float& UTMNorthing, float& UTMEasting, std::string& Zone) {
    Zone = LatLongtoUTMZone(Lat, Long);
    LatLongZonetoUTM(Lat, Long, ZoneNumberOf(Zone), UTMNorthing, UTMEasting);
}

void WGS1984::LatLongZonetoUTM(float Lat, float Long, int ZoneNumber, float& UTMNorthing, float& UTMEasting) {
    float phi = Lat * ToRadians, sine = std::sin(phi), cosine = std::cos(phi), tangent = std::tan(phi);
    float N = a / std::sqrt(1 - e2 * sine * sine), T = tangent * tangent, C = p2 * cosine * cosine;
    float A = cosine * (InTurn(Long) - Middle(ZoneNumber)) * ToRadians, A2 = A * A, A3 = A2 * A, A4 = A2 * A2;
    float M = a *
        (0.99832433f * phi - 0.0025146073f * std::sin(2 * phi) + 2.6390467e-6f * std::sin(4 * phi) - 3.4180465e-9f * std::sin(6 * phi));
    // The 500 km keep eastings west of the middle positive: latitude 0, longitude 9 in zone 32
    // gives easting 500000 and northing 0.
    UTMEasting = k0 * N * (A + (1 - T + C) * A3 / 6 + (5 - 18 * T + T * T + 72 * C - 58 * p2) * A4 * A / 120) + 500000;
    UTMNorthing = k0 * (M + N * tangent * (A2 / 2 + (5 - T + 9 * C + 4 * C * C) * A4 / 24 +
                                           (61 - 58 * T + T * T + 600 * C - 330 * p2) * A4 * A2 / 720));
    // Keeps southern northings positive. Above 8,388,608 a float moves in steps of a whole metre.
    if (Lat < 0) UTMNorthing += 10000000;
}

void WGS1984::UTMtoLL(float UTMNorthing, float UTMEasting, const std::string& UTMZone, float& Lat, float& Long) {
    float y = !UTMZone.empty() && UTMZone.back() < 'N' ? UTMNorthing - 10000000 : UTMNorthing, x = UTMEasting - 500000;
    // 6367449.5 is a times the 0.99832433 of the forward series, so both must change together. The
    // phi made from mu is the latitude with this northing on the middle meridian; the terms in D
    // then correct it.
    float mu = y / k0 / 6367449.5f;
    float phi = mu + 0.0025188343f * std::sin(2 * mu) + 3.7009718e-6f * std::sin(4 * mu) + 7.4478828e-9f * std::sin(6 * mu);
    float sine = std::sin(phi), cosine = std::cos(phi), tangent = std::tan(phi), flat = 1 - e2 * sine * sine;
    float N = a / std::sqrt(flat), T = tangent * tangent, C = p2 * cosine * cosine, R = 6335439.5f / std::pow(flat, 1.5f);
    float D = x / (N * k0), D2 = D * D, D4 = D2 * D2;
    Lat = (phi - N * tangent / R * (D2 / 2 - (5 + 3 * T + 10 * C - 4 * C * C - 9 * p2) * D4 / 24 +
                                    (61 + 90 * T + 298 * C + 45 * T * T - 252 * p2 - 3 * C * C) * D4 * D2 / 720)) * ToDegrees;
    Long = Middle(ZoneNumberOf(UTMZone)) + (D - (1 + 2 * T + C) * D2 * D / 6 +
                                            (5 - 2 * C + 28 * T - 3 * C * C + 8 * p2 + 24 * T * T) * D4 * D / 120) / cosine * ToDegrees;
}

}  // namespace game
