#pragma once
#include "engine/ui_kit.h"
#include "features/clubs/clubs_utils.h"

namespace game {

// How the pages of clubs write and picture what others have chosen.
struct ClubWords {
    static std::shared_ptr<Sprite> Badge(const std::string& logo);       // the plain one for a name that there is not
    static const std::vector<std::string>& Badges();                     // all there are
    static std::string Flag(const std::string& country);                 // as a character, from "pt"
    static std::string Name(const std::string& nickname);                // without the number that others of that name got
    static std::string Members(const Club& club);                        // "18/20"
    static bool HasRoom(const Club& club);                               // for one more member
    static std::string Hours(float points);                              // "5h 12min", and from a day on "1,388 h": they are compared
    static std::string Used(const std::string& text, int limit);         // "(12/200)"
    static std::string Time(int64_t postedAt);                           // "17:48", and the day unless it is today

    // Texts with names in them: "{member} has joined". What a player calls himself is never read again for other names.
    using Names = std::vector<std::pair<std::string_view, std::string>>;
    static std::string Fill(std::string_view text, const Names& names);
};

}  // namespace game
