#pragma once
#include "app/texts/localization.h"
#include "foundation/maths/color_extension.h"
#include "model/player_records.h"

namespace game {

// The player's own airline: its name, and three colours for all of its airplanes.
class UserAirlineData : public AirlineRecord {
public:
    UserAirlineData() = default;
    explicit UserAirlineData(AirlineRecord record) : AirlineRecord(std::move(record)) {}

    std::string ID() const { return "X" + Part(Name, 0, 3); }  // as schedules call it
    std::string DisplayName() const { return Format(Localization::Get("profile_user_airline"), Name); }
    Color Color1() const { return ToColor(C1); }
    Color Color2() const { return ToColor(C2); }
    Color Color3() const { return ToColor(C3); }
    void SetColor1(const Color& color) { C1 = ToHex(color); }
    void SetColor2(const Color& color) { C2 = ToHex(color); }
    void SetColor3(const Color& color) { C3 = ToHex(color); }
    bool CompareColors(const UserAirlineData& other) const { return C1 == other.C1 && C2 == other.C2 && C3 == other.C3; }
};

}  // namespace game
