#pragma once
#include "foundation/events_manager.h"

#include <array>

namespace game {

// What pages, popups and features share: short texts for times, amounts and names, versions, masks, the screen.
// Texts follow the player's language and device.
struct AppUtils {
    // ---- Times, from whole seconds ("h" and its like are localised) ---------------------------------------------------------
    static std::string FormatPrettyTime(int sec, bool clampSec);         // "1d1h1m1s", only what is not 0; clampSec: without seconds
    static std::string FormatPrettyTimeCeil(int sec);                    // the two largest units, "1h 0m"; empty for 0
    static std::string FormatPrettyTimeSingle(int sec);                  // the largest one, cut: "1h" for 5399

    // ---- Amounts: "999", "12,340", "1.23M"; never rounded up ---------------------------------------------------------------
    static std::string FormatPrettyCurrencies(int value);
    static std::string FormatPrettyCurrencies(float value) { return FormatPrettyCurrencies(RoundToInt(value)); }

    // ---- Player names, which carry a number at their end ---------------------------------------------------------------------
    static std::string FormatDisplayName(std::string_view displayName);              // without that number, up to 6 digits
    static std::string FormatNonGuestDisplayName(std::string_view displayName);      // guests keep theirs
    static std::string ClampDisplayName(std::string_view displayName);               // 3 to 25 characters
    static std::string AsWritten(std::string_view text);                 // for a label that takes tags: those of players do nothing

    // ---- Versions, "1.10.0" ----------------------------------------------------------------------------------------------------
    static int VersionToNumber(std::string_view version);                // 1100; 0, and an error line, for anything else
    static std::array<int, 3> VersionToNumbers(std::string_view version);            // what is missing or no number is 0
    static int CompareVersion(std::string_view left, std::string_view right);        // below 0: left is older

    // ---- Texts ---------------------------------------------------------------------------------------------------------------------
    static std::vector<int> IntStringToIntArray(std::string_view intString);         // "407" is 4, 0, 7
    static std::string FirstUppper(std::string_view str, bool ignoreAllUpper, bool splitSpace);      // splitSpace: of each word
    static bool IsAllUpper(std::string_view input) { return Upper(input, Culture::Device()) == input; }
    static std::string RandomString(int len);
    static void WriteLog(const std::string& message, const std::string& color);
    static void WriteLog(const std::string& logfile, const std::string& message, const std::string& color) { WriteLog(message, color); }

    static bool FileExists(const std::string& filename);
    static std::string PathCombine(std::initializer_list<std::string_view> paths);   // an absolute one drops what came before

    // ---- Numbers -------------------------------------------------------------------------------------------------------------------
    template<class... F> static int MaskAdd(int mask, F... flags) { return (mask | ... | int(flags)); }
    template<class... F> static int MaskSub(int mask, F... flags) { return mask & ~(0 | ... | int(flags)); }
    static bool MaskMatch(int mask1, int mask2) { return (mask1 & mask2) == mask2; }
    static Vec2 ClampXY(Vec2 v, float minX, float maxX, float minY, float maxY);
    static int GreatestCommonDivisor(int i1, int i2);
    struct Pagination { int page, rows_per_page; };
    static Pagination CalculatePagination(int i1, int i2);               // of the rows i1 to i2
    static int GetUtcTimeZoneOffset(float longitude) { return RoundToInt(longitude / 15); }          // hours

    // ---- Objects and callbacks -----------------------------------------------------------------------------------------------------
    template<class F, class... A> static void Raise(F&& callback, A&&... arguments) { InvokeSafe(callback, std::forward<A>(arguments)...); }
    template<class T> static T& GetComponentOrAddIt(Node& node) { return node.GetOrAdd<T>(); }
    static std::shared_ptr<Sprite> GetSpriteNoMipmap(const Texture& source);         // a copy of its own

    // ---- The device ----------------------------------------------------------------------------------------------------------------
    static float GetScreenRatio();                                       // width to height; 0 while the size of a pixel is unknown
    static float GetDiagonalInches();                                    // the same
    static void ScreenSleepSystem();                                     // as the system likes; never on Android
    static void ScreenSleepNever() { Screen::mayDim = false; }
};

}  // namespace game
