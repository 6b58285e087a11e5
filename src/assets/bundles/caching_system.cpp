/*
 * Keeps the record beside each stored bundle: the first line is its hash, the second the time of
 * its last use in Unix seconds. GenerateCacheFileFromManifest makes the record from the manifest
 * that came with the bundle. After that HasHash compares by it, SaveBundleLastUsageTime rewrites
 * it and ClearBundleFile removes it with the bundle. State lives in the files alone, so each call
 * reads them anew.
 */
#include "assets/bundles/caching_system.h"

#include <charconv>

namespace game {

// Upper case is accepted and lowered, so two spellings of one hash compare equal. A wrong length,
// another character or nothing but zeros gives "".
std::string BundleHash(std::string_view text) {
    const std::string hash = Lower(text);
    const bool isHash = hash.size() == 32 && hash.find_first_not_of("0123456789abcdef") == hash.npos;
    return isHash && hash.find_first_not_of('0') != hash.npos ? hash : "";
}
std::string BundleHashOf(std::string_view bytes) {
    std::string hash;
    // The first 16 of the 32 bytes of SHA-256 give 32 digits. The byte must be unsigned: 0xa7 then
    // gives 10 and 7, so "a7", where a negative char would give a negative index.
    for (unsigned char byte : Sha256(bytes).substr(0, 16)) {
        hash += "0123456789abcdef"[byte >> 4];
        hash += "0123456789abcdef"[byte & 15];
    }
    return hash;
}

// ---- Texts ------------------------------------------------------------------------------------------------------------------------------
static std::string_view Trim(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t");
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(" \t") + 1 - first);
}
static std::vector<std::string> Lines(const std::string& file) {         // none when there is no such file
    std::vector<std::string> lines;
    const std::string text = Files::ReadText(file).value_or("");
    for (size_t at = 0; at < text.size();) {
        const size_t end = std::min(text.find_first_of("\r\n", at), text.size());
        lines.push_back(text.substr(at, end - at));
        // Steps over "\r\n" as one break, so Windows files give no extra empty lines. In "a\r\nb"
        // the first line ends at 1 and the next starts at 3.
        at = end + (text.compare(end, 2, "\r\n") == 0 ? 2 : 1);
    }
    return lines;
}
static bool WriteRecord(const std::string& bundlePath, const std::string& hash, int64_t time) {
    return Files::Write(bundlePath + CachingSystem::CACHE_FILE_EXTENSION, hash + '\n' + std::to_string(time));
}

// The hash stands three steps deep; others have one, too:
//     Hashes:
//       AssetFileHash:
//         Hash: 3f1a...
std::optional<std::string> CachingSystem::GetLocalBundleHashFromManifest(const std::string& manifestPath) {
    // A stack of the tags that enclose the current line, outermost first.
    struct IndentData { size_t indentNumber; std::string tagName; };
    std::vector<IndentData> above;
    for (auto& line : Lines(manifestPath)) {
        if (line.empty()) continue;
        // A line first removes all tags that are as deep or deeper. With Hashes at 0,
        // AssetFileHash at 2 and Hash at 4, another tag at 2 leaves only Hashes above it, so a
        // Hash below that one doesn't match. Dashes of list items count as depth.
        const size_t indent = std::min(line.find_first_not_of(" -"), line.size());
        while (!above.empty() && above.back().indentNumber >= indent) above.pop_back();
        const size_t colon = line.find(':', indent);
        above.push_back({indent, colon == line.npos ? "" : line.substr(indent, colon - indent)});
        const bool isIt =
            above.size() >= 3 && above[0].tagName == "Hashes" && above[1].tagName == "AssetFileHash" && above[2].tagName == "Hash";
        if (isIt) return std::string(Trim(std::string_view(line).substr(colon + 1)));
    }
    return {};
}

// ---- The record -------------------------------------------------------------------------------------------------------------------------
bool CachingSystem::GenerateCacheFileFromManifest(const std::string& bundlePath, int64_t now) {
    if (!Files::Exists(bundlePath)) return false;
    const std::string manifest = bundlePath + MANIFEST_FILE_EXTENSION;
    const auto hash = GetLocalBundleHashFromManifest(manifest);
    // The manifest is deleted only after the record is written, so after a failed write it is
    // still there for another try.
    if (!hash || BundleHash(*hash).empty() || !WriteRecord(bundlePath, *hash, now)) return false;
    Files::Delete(manifest);
    return true;
}

// A bundle never outlives its record, and nobody takes half of one for whole.
static bool Clear(const std::string& file) { return !Files::Exists(file) || Files::Delete(file); }
bool CachingSystem::ClearCacheFile(const std::string& bundlePath, bool removeTempFilesIfPresent) {
    // Whether the manifest could be deleted doesn't change the result, which speaks of the record
    // alone.
    if (removeTempFilesIfPresent) Files::Delete(bundlePath + MANIFEST_FILE_EXTENSION);
    return Clear(bundlePath + CACHE_FILE_EXTENSION);
}
// The record goes first. If it can't be removed, the bundle isn't touched; if only the bundle's
// file stays, HasHash is false for it.
bool CachingSystem::ClearBundleFile(const std::string& bundlePath) { return ClearCacheFile(bundlePath, true) && Clear(bundlePath); }

std::optional<std::string> CachingSystem::ReadBundleHash(const std::string& bundlePath) {
    const auto lines = Lines(bundlePath + CACHE_FILE_EXTENSION);
    return lines.empty() ? std::nullopt : std::optional(lines[0]);
}
bool CachingSystem::HasHash(const std::string& bundlePath, const std::string& hash) {
    // Both sides go through BundleHash, so case doesn't matter. A missing or malformed record is
    // never a match, not even for a malformed hash.
    const std::string own = BundleHash(ReadBundleHash(bundlePath).value_or(""));
    return !own.empty() && own == BundleHash(hash);
}

void CachingSystem::SaveBundleLastUsageTime(const std::string& bundlePath, const DateTime& usageTime) {
    // Keeps the hash and replaces the time. Without a record nothing is written, so this never
    // creates one.
    if (auto hash = ReadBundleHash(bundlePath)) WriteRecord(bundlePath, *hash, GetUnixTimestampFromDateTime(usageTime));
}
std::optional<DateTime> CachingSystem::ReadBundleLastUsageTime(const std::string& bundlePath) {
    const auto lines = Lines(bundlePath + CACHE_FILE_EXTENSION);
    int64_t seconds = 0;
    if (lines.size() < 2) return {};
    auto [end, error] = std::from_chars(lines[1].data(), lines[1].data() + lines[1].size(), seconds);
    // The whole line must be a number: "17x" stops early and gives none, as does a value too large
    // for 64 bits.
    if (error != std::errc() || end != lines[1].data() + lines[1].size()) return {};
    return GetDateTimeFromUnixTimestamp(seconds);
}

}  // namespace game
