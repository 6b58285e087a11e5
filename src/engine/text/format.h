#pragma once
#include <concepts>
#include <cstdint>
#include <ctime>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

// A moment, to 100 ns since the year 1, and what clock it was read from.
struct DateTime {
    enum Kind : uint8_t { Unspecified, Utc, Local };
    int64_t ticks = 0;
    Kind kind = Unspecified;

    static constexpr int64_t PerSecond = 10'000'000, PerDay = 86'400 * PerSecond;
    static constexpr int64_t Epoch = 621'355'968'000'000'000;            // 1970
    struct Parts { int year, month, day, hour, minute, second, millisecond, dayOfWeek; };

    DateTime() = default;
    constexpr DateTime(int64_t ticks, Kind kind) : ticks(ticks), kind(kind) {}
    static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Kind kind = Unspecified);
    static DateTime FromUnix(double seconds) { return {Epoch + int64_t(seconds * PerSecond), Utc}; }
    static DateTime UtcNow();                                            // the clock that tests can set (Time::utc)
    static DateTime Now() { return UtcNow().ToLocal(); }
    double Unix() const { return double(ToUtc().ticks - Epoch) / PerSecond; }
    DateTime ToLocal() const;
    DateTime ToUtc() const;
    Parts Split() const;
    DateTime AddSeconds(double s) const { return {ticks + int64_t(s * PerSecond), kind}; }
    friend auto operator<=>(const DateTime& a, const DateTime& b) { return a.ticks <=> b.ticks; }
    friend bool operator==(const DateTime& a, const DateTime& b) { return a.ticks == b.ticks; }
};

// Whose separators, month names and letter cases are used. Never the process's locale.
class Culture {
public:
    explicit Culture(std::string tag) : tag(std::move(tag)) {}           // "en-US", "de", "zh-Hans"
    std::string tag;                                                     // empty: neutral
    static const Culture& Neutral();                                     // 1,234.5
    static const Culture& Device();                                      // the player's; tests set it
    static void SetDevice(std::string tag);
};

// One value for a pattern.
using Value = std::variant<std::monostate, bool, int64_t, uint64_t, float, double, std::string, DateTime>;
class Arg : public Value {
public:
    Arg() = default;
    Arg(bool v) : Value(v) {}
    Arg(int v) : Value(int64_t(v)) {}
    Arg(long v) : Value(int64_t(v)) {}
    Arg(long long v) : Value(int64_t(v)) {}
    Arg(unsigned v) : Value(int64_t(v)) {}
    Arg(unsigned long v) : Value(uint64_t(v)) {}
    Arg(unsigned long long v) : Value(uint64_t(v)) {}
    Arg(float v) : Value(v) {}
    Arg(double v) : Value(v) {}
    Arg(const char* v) : Value(std::string(v ? v : "")) {}
    Arg(std::string_view v) : Value(std::string(v)) {}
    Arg(std::string v) : Value(std::move(v)) {}
    Arg(DateTime v) : Value(v) {}
};

// "{0:N0} of {1}", "{0:00}:{1:00}", "{0:+#;-#;0}", "{2,5:0.0}", "{0:hh:mm tt}", "{0:P1}", "{0:0.##}". A broken pattern, which may
// have been downloaded, is shown as it stands: nothing ever throws, and unused arguments are fine.
std::string Format(const Culture& culture, std::string_view pattern, const std::vector<Arg>& args);
template<class... A>
requires(std::constructible_from<Arg, A>&&...) std::string Format(const Culture& culture, std::string_view pattern, A&&... args) {
    return Format(culture, pattern, std::vector<Arg>{Arg(std::forward<A>(args))...});
}
template<class... A>
requires(std::constructible_from<Arg, A>&&...) std::string Format(std::string_view pattern, A&&... args) {
    return Format(Culture::Neutral(), pattern, std::forward<A>(args)...);
}

std::string ToText(const Arg& value, std::string_view format = {}, const Culture& culture = Culture::Neutral());   // a float: seven digits

// Whole characters, never bytes.
size_t Length(std::string_view text);
std::string Part(std::string_view text, size_t from, size_t count = std::string::npos);
std::u32string Decode(std::string_view utf8);                            // damaged bytes become U+FFFD
std::string Encode(std::u32string_view text);
bool IsNumber(char32_t character);                                       // a digit of any script, a fraction, a Roman numeral

std::string Upper(std::string_view text, const Culture& culture = Culture::Neutral());
std::string Lower(std::string_view text, const Culture& culture = Culture::Neutral());
int Compare(std::string_view a, std::string_view b, const Culture& culture);            // as a person sorts names
bool EqualAnyCase(std::string_view a, std::string_view b);

}  // namespace engine
