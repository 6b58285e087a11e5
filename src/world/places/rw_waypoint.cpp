/*
 * Reads a waypoint from one line of text, writes it back in the same order, and looks up its type
 * in a table of words and icons. Parse fills the four fields before it calls NameByPlace, since
 * the uid is made of them.
 */
#include "world/places/rw_waypoint.h"

#include "world/places/row.h"

namespace game {

struct WaypointKind { char code; const char* description; int icon; };
static constexpr WaypointKind kinds[] = {
    {'L', "COORDN-FIX", 1}, {'B', "AWY-INTXN", 1}, {'1', "REP-PT", 1}, {'6', "MIL-REP-PT", 1}, {'9', "NRS-WAYPOINT", 1},
    {'D', "GPS-WP", 2}, {'2', "RNAV-WP", 2}, {'7', "VFR-WP", 2}, {'8', "WAYPOINT", 2}, {'C', "MIL-WAYPOINT", 2},
    {'A', "VORTAC", 4}, {'J', "VOR/TACAN", 4},
    {'E', "VOR", 5}, {'I', "VOT", 5}, {'M', "TVOR", 5}, {'O', "TVOR/DME", 5}, {'5', "VOR/DME", 5},
    {'4', "NDB", 6}, {'Q', "UHF/NDB", 6}, {'G', "NDB/DME", 6},
    {'F', "TACAN", 7}, {'X', "AIRPORT", 8}, {'Y', "RUNWAY", 2},
};
// An empty type or one longer than a character is unknown, too: "EE" gives "-" and 999. The result
// is static data, so Description may hand out its pointer.
static const WaypointKind& KindOf(const std::string& type) {
    static constexpr WaypointKind unknown{0, "-", 999};
    auto kind = type.size() == 1 ? std::ranges::find(kinds, type[0], &WaypointKind::code) : std::end(kinds);
    return kind == std::end(kinds) ? unknown : *kind;
}
const char* RW_Waypoint::Description() const { return KindOf(Type).description; }
int RW_Waypoint::IconId() const { return KindOf(Type).icon; }

std::string RW_Waypoint::ToString() const { return ToText(Latitude) + ";" + ToText(Longitude) + ";" + Type + ";" + Ident + "\n"; }

// The uid is stored, so it needs this call again after a change of type, ident or place.
void RW_Waypoint::NameByPlace() { uid = "WP" + Type + Ident + ToText(Longitude) + "X" + ToText(Latitude); }

std::optional<RW_Waypoint> RW_Waypoint::Parse(std::string_view Value) {
    try {
        Row row(Value);
        RW_Waypoint point;
        point.Latitude = row.Number<float>();
        point.Longitude = row.Number<float>();
        // Thrown inside the try, so latitude 91 ends as unreadable text does: a warning and no
        // point. NaN fails the check as well.
        if (!point.IsOnEarth()) throw std::invalid_argument("no such place");
        point.Type = row.Text();
        point.Ident = row.Text();
        point.NameByPlace();
        return point;
    } catch (const std::invalid_argument&) {
        LogWarning("value:" + std::string(Value));
        return {};
    }
}

}  // namespace game
