/*
 * Gives what depends on a language: the symbols, names and patterns that formats use, upper and
 * lower case, and the order of texts, taken from ICU. A culture is known by its tag, and the empty
 * tag stands for the built-in neutral symbols. SymbolsOf and Compare ask ICU at the first use of a
 * tag and keep the answer in a map behind a mutex. The functions on characters at the end need no
 * culture: they count and cut by code points and read malformed UTF-8 as U+FFFD.
 */
#include "engine/text/culture.h"
#include "engine/text/format.h"

#include <algorithm>
#include <map>
#include <memory>
#include <mutex>

#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/coll.h>
#include <unicode/datefmt.h>
#include <unicode/dcfmtsym.h>
#include <unicode/decimfmt.h>
#include <unicode/dtfmtsym.h>
#include <unicode/smpdtfmt.h>
#include <unicode/utf8.h>

namespace engine {
namespace {

std::string Utf8(const icu::UnicodeString& text) {
    std::string out;
    text.toUTF8String(out);
    return out;
}

// Falls back to the root locale for an empty tag and for one that ICU can't parse, so callers need
// no error path.
icu::Locale LocaleOf(const std::string& tag) {
    if (tag.empty()) return icu::Locale::getRoot();
    UErrorCode status = U_ZERO_ERROR;
    icu::Locale locale = icu::Locale::forLanguageTag(tag, status);
    return U_FAILURE(status) || locale.isBogus() ? icu::Locale::getRoot() : locale;
}

// "d.M.yy, a h:mm" in the letters that our own formats use.
std::string Pattern(icu::DateFormat* made) {
    // Owns the format from here on, so each return frees it. A null one fails the cast below and
    // gives an empty pattern.
    std::unique_ptr<icu::DateFormat> format(made);
    auto* simple = dynamic_cast<icu::SimpleDateFormat*>(made);
    if (!simple) return {};
    icu::UnicodeString raw;
    std::string from = Utf8(simple->toPattern(raw)), to;
    for (size_t i = 0; i < from.size();) {
        size_t end = from.find_first_not_of(from[i], i);
        std::string run = from.substr(i, std::min(end, from.size()) - i);
        // A lone y is ICU's year in full, while yy stays at two digits. The marks b and B can also
        // say noon or night; they become the plain half of the day.
        if (run == "y") run = "yyyy";
        else if (run[0] == 'a' || run[0] == 'b' || run[0] == 'B') run = "tt";
        else if (run[0] == 'L') std::fill(run.begin(), run.end(), 'M');
        to += run;
        i += std::min(end, from.size()) - i;
    }
    return to;
}

// Stops at the shorter of the two lists: names that ICU lacks keep their defaults, and surplus
// ones are dropped.
template<size_t N> void Take(std::array<std::string, N>& to, const icu::UnicodeString* from, int count, int first = 0) {
    for (size_t i = 0; i < N && int(i) + first < count; ++i) to[i] = Utf8(from[i + first]);
}

detail::Symbols ReadSymbols(const std::string& tag) {
    detail::Symbols s;
    // Set before the early return below, since SymbolsOf compares it with the tag it was asked
    // for.
    s.tag = tag;
    icu::Locale locale = LocaleOf(tag);
    if (locale == icu::Locale::getRoot()) return s;                      // an unknown tag reads like the neutral culture
    using D = icu::DecimalFormatSymbols;
    // ICU calls do nothing when the status already holds a failure. It is reset before each part,
    // so that one failed part leaves the others intact and its own defaults in place.
    UErrorCode status = U_ZERO_ERROR;
    D numbers(locale, status);
    if (U_SUCCESS(status)) {
        auto get = [&](D::ENumberFormatSymbol which) { return Utf8(numbers.getConstSymbol(which)); };
        s.point = get(D::kDecimalSeparatorSymbol);
        s.group = get(D::kGroupingSeparatorSymbol);
        s.minus = get(D::kMinusSignSymbol);
        s.plus = get(D::kPlusSignSymbol);
        s.percent = get(D::kPercentSymbol);
        s.notANumber = get(D::kNaNSymbol);
        s.infinity = get(D::kInfinitySymbol);
    }
    status = U_ZERO_ERROR;
    std::unique_ptr<icu::NumberFormat> percent(icu::NumberFormat::createPercentInstance(locale, status));
    if (auto* decimal = dynamic_cast<icu::DecimalFormat*>(percent.get())) {
        icu::UnicodeString text;
        // Some languages put the sign in front, as Turkish does in %50; then the prefix holds it
        // and the suffix is empty.
        s.beforePercent = Utf8(decimal->getPositivePrefix(text));
        s.afterPercent = Utf8(decimal->getPositiveSuffix(text));
    }
    status = U_ZERO_ERROR;
    icu::DateFormatSymbols dates(locale, status);
    if (U_SUCCESS(status)) {
        using N = icu::DateFormatSymbols;
        int count = 0;
        auto* half = dates.getAmPmStrings(count);
        if (count == 2) {
            s.am = Utf8(half[0]);
            s.pm = Utf8(half[1]);
        }
        auto* names = dates.getMonths(count, N::FORMAT, N::WIDE);
        Take(s.months, names, count);
        names = dates.getMonths(count, N::FORMAT, N::ABBREVIATED);
        Take(s.shortMonths, names, count);
        names = dates.getWeekdays(count, N::FORMAT, N::WIDE);
        Take(s.days, names, count, 1);                                   // the list starts with an empty one
        names = dates.getWeekdays(count, N::FORMAT, N::ABBREVIATED);
        Take(s.shortDays, names, count, 1);
    }
    using F = icu::DateFormat;
    s.shortDate = Pattern(F::createDateInstance(F::kShort, locale));
    s.shortTime = Pattern(F::createTimeInstance(F::kShort, locale));
    // The medium style is the one with seconds; the short one above ends at the minutes.
    s.longTime = Pattern(F::createTimeInstance(F::kMedium, locale));
    return s;
}

bool IsAscii(std::string_view text) {
    return std::all_of(text.begin(), text.end(), [](char c) { return (c & 0x80) == 0; });
}

// Letters of A to Z change alike everywhere but in the languages with a dotted and a dotless i, and in Lithuanian.
bool PlainLetters(const std::string& tag) {
    // An empty tag gives an empty language and counts as plain. A longer code with the same start,
    // such as trv, merely takes the slower way through ICU.
    std::string_view language = std::string_view(tag).substr(0, 2);
    return language != "tr" && language != "az" && language != "lt";
}

using CaseMap = void (*)(const char*, uint32_t, icu::StringPiece, icu::ByteSink&, icu::Edits*, UErrorCode&);
std::string Cased(std::string_view text, const Culture& culture, char first, CaseMap map) {
    if (IsAscii(text) && PlainLetters(culture.tag)) {
        std::string out(text);
        // Upper and lower case differ in one bit in ASCII: a is 0x61, A is 0x41. The range check
        // leaves digits, signs and letters already in the right case alone.
        for (char& c : out) if (c >= first && c < first + 26) c ^= 0x20;
        return out;
    }
    std::string out;
    // ICU writes to a sink because the length can change: ß in upper case is SS.
    icu::StringByteSink<std::string> sink(&out, int(text.size()));
    UErrorCode status = U_ZERO_ERROR;
    map(LocaleOf(culture.tag).getName(), 0, icu::StringPiece(text.data(), int(text.size())), sink, nullptr, status);
    return U_SUCCESS(status) ? out : std::string(text);
}

// Device() hands out a reference to this very object, so a later SetDevice shows through
// references taken before.
Culture device("en-US");

}  // namespace

const detail::Symbols& detail::SymbolsOf(const std::string& tag) {
    static const Symbols neutral;
    if (tag.empty()) return neutral;
    // Each thread remembers its last culture, so a run of formats in the same one takes no lock.
    static thread_local const Symbols* last = &neutral;
    if (last->tag == tag) return *last;
    static std::mutex lock;
    static std::map<std::string, Symbols> known;
    std::lock_guard guard(lock);
    auto it = known.find(tag);
    // Entries are never erased and a map doesn't move them, so the reference and the pointer kept
    // by each thread stay good. An unknown tag gets an entry as well, and is not looked up in ICU
    // again.
    if (it == known.end()) it = known.emplace(tag, ReadSymbols(tag)).first;
    return *(last = &it->second);
}

const Culture& Culture::Neutral() {
    static const Culture neutral("");
    return neutral;
}

const Culture& Culture::Device() { return device; }
void Culture::SetDevice(std::string tag) { device.tag = std::move(tag); }

std::string Upper(std::string_view text, const Culture& culture) { return Cased(text, culture, 'a', icu::CaseMap::utf8ToUpper); }
std::string Lower(std::string_view text, const Culture& culture) { return Cased(text, culture, 'A', icu::CaseMap::utf8ToLower); }

bool EqualAnyCase(std::string_view a, std::string_view b) {
    if (IsAscii(a) && IsAscii(b)) return a.size() == b.size() && Lower(a) == Lower(b);
    auto wide = [](std::string_view t) { return icu::UnicodeString::fromUTF8(icu::StringPiece(t.data(), int(t.size()))); };
    // One text beyond ASCII is enough to come here. Folding can change the length, so sizes say
    // nothing: "STRASSE" equals "straße".
    return wide(a).caseCompare(wide(b), U_FOLD_CASE_DEFAULT) == 0;
}

int Compare(std::string_view a, std::string_view b, const Culture& culture) {
    static std::mutex lock;
    static std::map<std::string, std::unique_ptr<icu::Collator>> known;  // making one takes milliseconds
    const icu::Collator* order;
    {
        std::lock_guard guard(lock);
        auto [it, fresh] = known.try_emplace(culture.tag);
        UErrorCode status = U_ZERO_ERROR;
        // If ICU can't make one, the null stays in the map: it isn't tried again, and this culture
        // compares by bytes, which is code point order.
        if (fresh) it->second.reset(icu::Collator::createInstance(LocaleOf(culture.tag), status));
        // Only the map needs the lock. The collator stays where it is, so the comparison itself
        // runs outside.
        order = it->second.get();
    }
    if (!order) return a.compare(b);
    UErrorCode status = U_ZERO_ERROR;
    return order->compareUTF8(icu::StringPiece(a.data(), int(a.size())), icu::StringPiece(b.data(), int(b.size())), status);
}

// ---- Characters ------------------------------------------------------------------------------------------------------
size_t Length(std::string_view text) {
    size_t count = 0;
    // The macro moves i past one code point, or past one malformed piece, which counts as one. A
    // letter with a separate combining accent counts as two.
    for (int i = 0, size = int(text.size()); i < size; ++count) {
        UChar32 c;
        U8_NEXT_OR_FFFD(text.data(), i, size, c);
        (void)c;
    }
    return count;
}

std::string Part(std::string_view text, size_t from, size_t count) {
    int i = 0, size = int(text.size());
    UChar32 c;
    while (from-- && i < size) U8_NEXT_OR_FFFD(text.data(), i, size, c);
    // Part("aéb", 1, 1) has skipped one byte here, then moves i from 1 to 3 and returns both bytes
    // of é. A start beyond the end gives an empty text, and too large a count stops at the end.
    int start = i;
    while (count-- && i < size) U8_NEXT_OR_FFFD(text.data(), i, size, c);
    (void)c;
    return std::string(text.substr(start, i - start));
}

std::u32string Decode(std::string_view utf8) {
    std::u32string out;
    // Enough for any input, as each character takes at least one byte.
    out.reserve(utf8.size());
    for (int i = 0, size = int(utf8.size()); i < size;) {
        UChar32 c;
        U8_NEXT_OR_FFFD(utf8.data(), i, size, c);
        out += char32_t(c);
    }
    return out;
}

std::string Encode(std::u32string_view text) {
    std::string out;
    out.reserve(text.size());
    for (char32_t c : text) {
        // Surrogates and values beyond Unicode have no UTF-8 form. They must go before the macro,
        // which checks nothing; what remains fits in four bytes.
        if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = 0xFFFD;
        char bytes[4];
        int size = 0;
        U8_APPEND_UNSAFE(bytes, size, UChar32(c));
        out.append(bytes, size);
    }
    return out;
}

}  // namespace engine
