/*
 * Turns values into text, either one at a time or in the placeholders of a pattern. Format gives
 * its pattern to Fill, which passes each argument and its format to Put; ToText calls Put
 * directly. Put chooses a writer by the type the value holds. Numbers, except whole ones without a
 * format, become decimal Digits first, so integers and floats share one way of rounding and one
 * set of patterns. Writers append to the string handed down and answer false for a format they
 * can't use; that answer travels back up to Format or ToText, and each has its own fallback.
 */
#include "engine/text/format.h"
#include "engine/text/culture.h"

#include <charconv>
#include <climits>
#include <cmath>

namespace engine {
namespace {

using detail::Symbols;

// ---- Numbers: decimal digits first, then the pattern ------------------------------------------------------------------
// The value is 0.digits x 10^scale. Halves go up (away from zero) at the digit where a pattern ends, as people expect of
// what they read: 2.5 shows as "3", 0.125 as "0.13". Rules that want halves to even round before they format.
struct Digits {
    // Not terminated. The longest contents are the 22 digits that Real writes; a uint64_t needs
    // 20.
    char digit[24];
    int count = 0, scale = 0;
    bool negative = false;

    // Places outside the stored digits read as zero. 1200 is stored as "12" with scale 4, so At(2)
    // is '0'; 0.05 is "5" with scale -1, so At(-1) is '0'.
    char At(int i) const { return i >= 0 && i < count ? digit[i] : '0'; }

    // Rounds to so many digits, counted from the first stored one, and strips zeros at the end.
    // With `places` at or above `count` it only strips. Zero places can still round up: 0.5
    // becomes "1" with scale 1. Below zero the value lies too far under the last place kept and
    // becomes zero.
    void Keep(int places) {
        if (places < count) {
            bool up = places >= 0 && digit[places] >= '5';
            count = std::max(places, 0);
            if (up) {
                while (count && digit[count - 1] == '9') --count;
                // Nines were dropped before the carry. If none but nines stood there, a single 1
                // one place higher remains: 9.96 to two digits goes from "996", scale 1, to "1",
                // scale 2, which is 10.
                if (count) ++digit[count - 1];
                else digit[count++] = '1', ++scale;
            }
        }
        while (count && digit[count - 1] == '0') --count;
        // Zero has one form, no digits and scale 0; the writers test `count` to recognise it.
        if (!count) {                                 // never "-0"
            scale = 0;
            negative = false;
        }
    }
};

Digits Whole(uint64_t magnitude, bool negative) {
    Digits n;
    n.count = n.scale = int(std::to_chars(n.digit, n.digit + sizeof n.digit, magnitude).ptr - n.digit);
    n.negative = negative;
    // Drops no value, only the zeros at the end; `scale` still knows how many digits stand before
    // the point.
    n.Keep(n.count);
    return n;
}
// Negating as unsigned also works for the smallest int64_t, whose magnitude no int64_t can hold.
Digits Whole(int64_t v) { return Whole(v < 0 ? 0 - uint64_t(v) : uint64_t(v), v < 0); }

// What a reader takes for the value: 0.35f is 0.35, not 0.349999994. The digits before the point always stay.
Digits Real(double v, int significant) {
    double size = std::fabs(v);
    // Whole values, and those too large for a fraction to matter, keep each digit through the
    // integer path, which cuts a fraction off. Zero goes this way too. From 9e18 on the cast could
    // overflow, so such values take the path below and keep only `significant` digits.
    if (size < 9e18 && (size >= (significant == 7 ? 1e7 : 1e15) || size == std::floor(size))) return Whole(int64_t(v));
    char text[40];
    // Far more digits than are kept, so that Keep does the rounding: 0.35f gives 3499999940...,
    // and seven digits of that round to "35" with scale 0.
    char* end = std::to_chars(text, text + sizeof text, size, std::chars_format::scientific, 21).ptr;
    Digits n;
    n.digit[n.count++] = text[0];
    // Steps over the first digit and the point.
    char* p = text + 2;
    while (*p != 'e') n.digit[n.count++] = *p++;
    // from_chars takes a minus but no plus, so a plus is skipped by hand.
    std::from_chars(p[1] == '+' ? p + 2 : p + 1, end, n.scale);
    // The text has one digit before the point, Digits has none: 3.5e-1 is 0.35 x 10^0.
    ++n.scale;
    n.negative = v < 0;
    n.Keep(significant);
    return n;
}

// Takes its own copy because it rounds it. The loops must read `scale` after Keep, which may have
// raised it: 9.99 with one decimal becomes "1", scale 2, and shows as "10.0".
void PutFixed(std::string& out, Digits n, int decimals, bool grouped, const Symbols& s) {
    n.Keep(n.scale + decimals);
    if (n.negative) out += s.minus;
    if (n.scale <= 0) out += '0';
    for (int i = 0; i < n.scale; ++i) {
        out += n.At(i);
        // Digits still to come before the point. In 1234567 a separator follows the 1 (six left)
        // and the 4 (three left).
        int left = n.scale - 1 - i;
        if (grouped && left && left % 3 == 0) out += s.group;
    }
    if (decimals) out += s.point;
    for (int i = 0; i < decimals; ++i) out += n.At(n.scale + i);
}

// The short form: very large and very small ones get an exponent, "1.5E+09".
void PutGeneral(std::string& out, const Digits& n, int significant, const Symbols& s) {
    // 0.0001 has scale -3 and is written out; 0.00001 has scale -4 and becomes "1E-05". Callers
    // round first, since rounding can change the scale.
    bool exponent = n.scale > significant || n.scale < -3;
    int whole = exponent ? 1 : n.scale;
    if (n.negative) out += s.minus;
    if (whole <= 0) out += '0';
    for (int i = 0; i < whole; ++i) out += n.At(i);
    if (n.count > whole) {
        out += s.point;
        // For values below 0.1 this starts at a negative index, where At supplies the zeros behind
        // the point.
        for (int i = whole; i < n.count; ++i) out += n.At(i);
    }
    if (!exponent) return;
    int e = n.scale - 1;
    out += 'E';
    out += e < 0 ? s.minus : s.plus;
    if (std::abs(e) < 10) out += '0';
    out += std::to_string(std::abs(e));
}

// Walks a pattern and tells what is a letter of it and what is literal text: 'quoted', "quoted" or after a backslash.
class Walker {
public:
    explicit Walker(std::string_view pattern) : rest(pattern) {}
    std::string_view rest;
    bool literal = false;
    char c = 0;
    // Moves to the next character that counts and sets `c` and `literal`; quotes themselves are
    // swallowed. A quote that is never closed makes the rest literal, and a backslash at the very
    // end is an ordinary character.
    bool Next() {
        while (!rest.empty()) {
            c = rest.front();
            rest.remove_prefix(1);
            // Only the kind of quote that opened the text closes it, so "it's" in double quotes
            // keeps its apostrophe.
            if (quote_ ? c == quote_ : c == '\'' || c == '"') { quote_ = quote_ ? 0 : c; continue; }
            literal = quote_ != 0;
            if (!quote_ && c == '\\' && !rest.empty()) {
                c = rest.front();
                rest.remove_prefix(1);
                literal = true;
            }
            return true;
        }
        return false;
    }
private:
    char quote_ = 0;
};

// "positive;negative;zero": an empty or missing section is the first one.
std::string_view Section(std::string_view pattern, int wanted) {
    std::string_view first, found;
    int index = 0;
    Walker w(pattern);
    size_t start = 0;
    for (bool more = true; more;) {
        more = w.Next();
        if (more && (w.literal || w.c != ';')) continue;
        // The walker already stands behind the semicolon, hence one less; at the end of the
        // pattern there is none to take off.
        size_t end = pattern.size() - w.rest.size() - (more ? 1 : 0);
        std::string_view section = pattern.substr(start, end - start);
        if (index == 0) first = section;
        if (index++ == wanted) found = section;
        start = end + 1;
    }
    // The result is a view into `pattern`. PutCustom compares data() pointers to learn whether it
    // got the first section, so this must not return a copy.
    return found.empty() ? first : found;
}

// "#,##0.##", "000", "0:00", "+#;-#;0", "0.0%"
void PutCustom(std::string& out, const Digits& value, std::string_view pattern, const Symbols& s) {
    std::string_view all = Section(pattern, 0),
                     section = value.count == 0 ? Section(pattern, 2)
        : value.negative                        ? Section(pattern, 1)
                                                : all;
    // What the section asks for, counted in digit places from its left: `point` is how many stand
    // before the point, `firstZero` the index of the first '0', `lastZero` the index behind the
    // last one, `shift` the power of ten to apply.
    struct { int places, point, firstZero, lastZero, shift; bool grouped; } plan;
    Digits n;
    // Runs at most twice: a second pass is needed only when rounding left nothing and the zero
    // section is a different one, as for 0.2 in "0;-0;none".
    for (;;) {
        plan = {0, -1, INT_MAX, 0, 0, false};
        int comma = -1, commas = 0;
        for (Walker w(section); w.Next();) {
            if (w.literal) continue;
            if (w.c == '0') {
                plan.firstZero = std::min(plan.firstZero, plan.places);
                plan.lastZero = ++plan.places;
            } else if (w.c == '#') ++plan.places;
            else if (w.c == '.' && plan.point < 0) plan.point = plan.places;
            else if (w.c == '%') plan.shift += 2;
            else if (w.c == ',' && plan.places && plan.point < 0) {
                // A comma at an earlier place stood between digits, so it groups; only those at
                // the latest place may still turn out to be divisors. "#,##0," does both: 1234567
                // shows as "1,235".
                if (comma >= 0 && comma != plan.places) plan.grouped = true;
                if (comma != plan.places) commas = 0;
                comma = plan.places, ++commas;
            }
        }
        if (plan.point < 0) plan.point = plan.places;
        if (comma == plan.point) plan.shift -= 3 * commas;               // commas before the point divide by a thousand each
        else if (comma >= 0) plan.grouped = true;
        n = value;
        if (n.count) n.scale += plan.shift;
        n.Keep(n.scale + plan.places - plan.point);
        std::string_view zero = Section(pattern, 2);
        if (n.count || !value.count || zero.data() == section.data()) break;
        section = zero;                                                  // it became nothing by rounding
    }

    int width = std::max(n.scale, plan.point);                           // digits before the point
    int extra = n.scale - plan.point;                                    // those for which the pattern has no place
    // Places up to `firstZero` show a zero where the number has no digit yet. It is never below 0,
    // so zeros directly behind the point survive: 0.05 in "#.##" is ".05".
    int firstZero = std::max(plan.point - plan.firstZero, 0), lastZero = plan.point - plan.lastZero;
    int next = 0, place = width;                                         // place counts down; 1 stands before the point
    bool pointShown = false;
    auto put = [&](char digit) {
        out += digit;
        if (plan.grouped && place > 1 && (place - 1) % 3 == 0) out += s.group;
    };
    // A negative section of its own brings its own sign; the first one, used in its stead, needs
    // the minus.
    if (n.negative && section.data() == all.data()) out += s.minus;
    for (Walker w(section); w.Next();) {
        if (w.literal) { out += w.c; continue; }
        switch (w.c) {
            case '0': case '#':
                // The first digit letter takes all surplus digits: 1234 in "0:00" writes 1 and 2
                // here and ends as "12:34".
                for (; extra > 0; --extra, --place) put(n.At(next++));
                if (extra < 0) {                                         // the pattern is wider than the number
                    ++extra;
                    // 5 in "0:00" gets its two leading zeros here: "0:05".
                    if (place <= firstZero) put('0');
                } else if (next < n.count || place > lastZero) put(n.At(next++));
                --place;
                break;
            case '.':
                // Reached with digits left over only when no place stands before the point: 12.5
                // in ".00" is "12.50".
                for (; extra > 0; --extra, --place) put(n.At(next++));
                // No point without something behind it: 3 is "3" in "0.##", but "3.0" in "0.0#".
                if (!pointShown && (lastZero < 0 || next < n.count)) out += s.point;
                pointShown = true;
                break;
            case '%': out += s.percent; break;
            case ',': break;
            default: out += w.c;
        }
    }
}

// False when the format makes no sense for a number.
bool PutNumber(std::string& out, const Digits& n, std::string_view format, bool whole, int significant, const Symbols& s) {
    char kind = format.empty() ? 'G' : char(format[0] & ~0x20);
    // One letter with up to two digits is a standard format; anything else is a pattern for
    // PutCustom. An unknown letter such as "X2" counts as standard too, and is refused below.
    bool standard = format.empty() ||
        (kind >= 'A' && kind <= 'Z' && format.size() <= 3 && format.find_first_not_of("0123456789", 1) == format.npos);
    if (!standard) return PutCustom(out, n, format, s), true;
    int digits = -1;
    if (format.size() > 1) std::from_chars(format.data() + 1, format.data() + format.size(), digits);
    switch (kind) {
        case 'F': case 'N':
            PutFixed(out, n, digits < 0 ? 2 : digits, kind == 'N', s);
            return true;
        case 'P': {
            Digits hundredfold = n;
            if (n.count) hundredfold.scale += 2;
            // Rounded before the sign is written, so that a tiny negative share shows no minus.
            hundredfold.Keep(hundredfold.scale + (digits < 0 ? 2 : digits));
            if (hundredfold.negative) out += s.minus;
            // The minus had to come before `beforePercent`; PutFixed must not write it again.
            hundredfold.negative = false;
            out += s.beforePercent;
            PutFixed(out, hundredfold, digits < 0 ? 2 : digits, true, s);
            out += s.afterPercent;
            return true;
        }
        case 'D':
            if (!whole) return false;
            if (n.negative) out += s.minus;
            // Zero has scale 0 but shows one digit, hence the 1: both 7 and 0 get two zeros in
            // front for "D3".
            out.append(std::max(digits - std::max(n.scale, 1), 0), '0');
            if (!n.count) out += '0';
            for (int i = 0; i < n.scale; ++i) out += n.At(i);
            return true;
        case 'G': {
            if (digits > 0) significant = digits;
            Digits rounded = n;
            // Must happen before PutGeneral looks at the scale: 999.6 with "G3" rounds to "1",
            // scale 4, and so becomes "1E+03".
            rounded.Keep(significant);
            PutGeneral(out, rounded, significant, s);
            return true;
        }
        default: return false;
    }
}

bool PutWhole(std::string& out, uint64_t magnitude, bool negative, std::string_view format, const Symbols& s) {
    if (format.empty()) {                                                // the usual case: a counter
        char text[20];
        if (negative) out += s.minus;
        out.append(text, std::to_chars(text, text + 20, magnitude).ptr);
        return true;
    }
    // No uint64_t has more than 20 digits, so a plain "G" never gives a whole number an exponent.
    return PutNumber(out, Whole(magnitude, negative), format, true, 20, s);
}

bool PutReal(std::string& out, double v, int significant, std::string_view format, const Symbols& s) {
    // These two have no digits, so they skip the format, even one that would be refused.
    if (std::isnan(v)) return out += s.notANumber, true;
    if (std::isinf(v)) return (v < 0 ? out += s.minus : out) += s.infinity, true;
    return PutNumber(out, Real(v, significant), format, false, significant, s);
}

// ---- Dates -------------------------------------------------------------------------------------------------------------
void PutPadded(std::string& out, int v, int width) {
    char text[12];
    char* end = std::to_chars(text, text + 12, v).ptr;
    // `width` is a minimum: longer numbers are not cut.
    out.append(std::max(width - int(end - text), 0), '0');
    out.append(text, end);
}

// A format of one letter, or none, stands for a pattern of the culture; longer ones are walked run
// by run, the length of a run choosing the form: "d" and "dd" are numbers, "ddd" the short name,
// "dddd" the full one.
bool PutDate(std::string& out, DateTime value, std::string_view format, const Symbols& s) {
    // Declared out here because `format` may become a view of it and is read until the end.
    std::string standard;
    if (format.size() <= 1) {
        switch (format.empty() ? 'G' : format[0]) {
            case 'd': standard = s.shortDate; break;
            case 't': standard = s.shortTime; break;
            case 'T': standard = s.longTime; break;
            case 'g': standard = s.shortDate + ' ' + s.shortTime; break;
            case 'G': standard = s.shortDate + ' ' + s.longTime; break;
            default: return false;
        }
        format = standard;
    }
    DateTime::Parts p = value.Split();
    Walker w(format);
    for (bool more = w.Next(); more;) {
        if (w.literal) { out += w.c; more = w.Next(); continue; }
        char c = w.c;
        int run = 0;
        // Looks one character ahead: afterwards the walker already stands on what follows the run,
        // so the outer loop doesn't advance. Literal text ends a run.
        do ++run, more = w.Next(); while (more && !w.literal && w.c == c);
        switch (c) {
            case 'y': PutPadded(out, run <= 2 ? p.year % 100 : p.year, run); break;
            case 'M': run <= 2 ? PutPadded(out, p.month, run) : void(out += (run == 3 ? s.shortMonths : s.months)[p.month - 1]); break;
            case 'd': run <= 2 ? PutPadded(out, p.day, run) : void(out += (run == 3 ? s.shortDays : s.days)[p.dayOfWeek]); break;
            case 'H': PutPadded(out, p.hour, std::min(run, 2)); break;
            // Midnight and noon are both 12; 13 is 1.
            case 'h': PutPadded(out, p.hour % 12 ? p.hour % 12 : 12, std::min(run, 2)); break;
            case 'm': PutPadded(out, p.minute, std::min(run, 2)); break;
            case 's': PutPadded(out, p.second, std::min(run, 2)); break;
            case 'f': {                                                  // parts of a second
                char text[8];
                std::snprintf(
                    text, sizeof text, "%07d", int((value.ticks % DateTime::PerSecond + DateTime::PerSecond) % DateTime::PerSecond));
                out.append(text, std::min(run, 7));
                break;
            }
            // A single letter takes the first whole character, not the first byte.
            case 't': out += run == 1 ? Part(p.hour < 12 ? s.am : s.pm, 0, 1) : p.hour < 12 ? s.am : s.pm; break;
            case '%': break;                                             // makes a single letter a pattern: "%h"
            default: out.append(run, c);
        }
    }
    return true;
}

// ---- Values and patterns ----------------------------------------------------------------------------------------------
// Formats say how numbers and dates look; other values ignore them.
bool Put(std::string& out, const Value& value, std::string_view format, const Symbols& s) {
    // The numbers are the positions of the types in Value; a change of their order there must be
    // repeated here.
    switch (value.index()) {
        case 1: out += std::get<bool>(value) ? "True" : "False"; return true;
        case 2: { int64_t v = std::get<int64_t>(value); return PutWhole(out, v < 0 ? 0 - uint64_t(v) : uint64_t(v), v < 0, format, s); }
        case 3: return PutWhole(out, std::get<uint64_t>(value), false, format, s);
        // Widening a float to double brings out digits it never meant; seven is what tells PutReal
        // to hide them.
        case 4: return PutReal(out, std::get<float>(value), 7, format, s);
        case 5: return PutReal(out, std::get<double>(value), 15, format, s);
        case 6: out += std::get<std::string>(value); return true;
        case 7: return PutDate(out, std::get<DateTime>(value), format, s);
        default: return true;                                            // nothing
    }
}

// Reads a number and leaves `text` behind it; -1 when there is none.
int TakeNumber(std::string_view& text) {
    int v = -1;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), v);
    // from_chars accepts a minus, so negatives are refused here. The upper limit also bounds how
    // many blanks a width can ask for. On failure `text` stays where it was.
    if (error != std::errc() || v < 0 || v > 1000) return -1;
    text.remove_prefix(end - text.data());
    return v;
}
// With nothing but blanks the search gives npos, and min turns that into "remove all".
void SkipBlanks(std::string_view& text) { text.remove_prefix(std::min(text.find_first_not_of(' '), text.size())); }

// False when the pattern is broken.
bool Fill(std::string& out, std::string_view rest, const std::vector<Arg>& args, const Symbols& s) {
    while (!rest.empty()) {
        size_t brace = std::min(rest.find_first_of("{}"), rest.size());
        out.append(rest.substr(0, brace));
        rest.remove_prefix(brace);
        if (rest.empty()) return true;
        // Must come before the test for a lone '}', since "}}" is a brace as well.
        if (rest.size() > 1 && rest[1] == rest[0]) {                     // "{{" is a brace
            out += rest[0];
            rest.remove_prefix(2);
            continue;
        }
        if (rest[0] == '}') return false;
        rest.remove_prefix(1);
        int index = TakeNumber(rest);
        if (index < 0 || size_t(index) >= args.size()) return false;
        SkipBlanks(rest);
        int width = 0;
        bool left = false;
        if (!rest.empty() && rest[0] == ',') {
            rest.remove_prefix(1);
            SkipBlanks(rest);
            // A minus puts the value at the left and the blanks behind it.
            if (!rest.empty() && rest[0] == '-') left = true, rest.remove_prefix(1);
            if ((width = TakeNumber(rest)) < 0) return false;
            SkipBlanks(rest);
        }
        size_t end = rest.find('}');
        // After index and width only ':' or '}' may follow. The format ends at the first '}', so
        // it can't contain one.
        if (end == rest.npos || (end > 0 && rest[0] != ':')) return false;
        size_t start = out.size();
        if (!Put(out, args[index], end ? rest.substr(1, end - 1) : std::string_view(), s)) return false;
        if (width) {
            // Counted in characters, as bytes would leave accented text too short. 2.5 in
            // "{0,5:0.0}" gets two blanks in front.
            size_t length = Length(std::string_view(out).substr(start));
            if (length < size_t(width)) out.insert(left ? out.size() : start, width - length, ' ');
        }
        rest.remove_prefix(end + 1);
    }
    return true;
}

}  // namespace

// Fill may have written half of the text before it finds a fault, so that is dropped and the
// pattern returned instead.
std::string Format(const Culture& culture, std::string_view pattern, const std::vector<Arg>& args) {
    std::string out;
    out.reserve(pattern.size() + 8 * args.size());
    return Fill(out, pattern, args, detail::SymbolsOf(culture.tag)) ? out : std::string(pattern);
}

// A format that doesn't fit the value is ignored here, not shown: 1.5 with "D2" gives "1.5". The
// second Put can't fail, because each type accepts an empty format.
std::string ToText(const Arg& value, std::string_view format, const Culture& culture) {
    std::string out;
    const Symbols& s = detail::SymbolsOf(culture.tag);
    if (!Put(out, value, format, s)) out.clear(), Put(out, value, {}, s);
    return out;
}

}  // namespace engine
