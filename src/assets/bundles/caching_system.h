#pragma once
#include "engine/engine.h"

namespace game {

// Beside each downloaded bundle lies a small record that says which version of it that is. Bundles are paths below the player's folder.
struct CachingSystem {
    static constexpr const char* MANIFEST_FILE_EXTENSION = ".manifest";  // came with the bundle; goes once its record is written
    static constexpr const char* CACHE_FILE_EXTENSION = ".cache";        // the record: its hash, and when it was last used

    static bool GenerateCacheFileFromManifest(const std::string& bundlePath, int64_t now = GetCurrentUnixTimestamp());
    static bool ClearBundleFile(const std::string& bundlePath);          // and all that lies beside it. False: something is still there
    static bool ClearCacheFile(const std::string& bundlePath, bool removeTempFilesIfPresent);
    static bool IsBundleFilePresent(const std::string& bundlePath) { return Files::Exists(bundlePath); }

    static std::optional<std::string> ReadBundleHash(const std::string& bundlePath);
    static bool HasHash(const std::string& bundlePath, const std::string& hash);
    static void SaveBundleLastUsageTime(const std::string& bundlePath, const DateTime& usageTime);
    static std::optional<DateTime> ReadBundleLastUsageTime(const std::string& bundlePath);

    // Seconds since 1970 by the clock on the wall, so that a record can be read by people.
    static int64_t GetCurrentUnixTimestamp() { return GetUnixTimestampFromDateTime(DateTime::Now()); }
    static int64_t GetUnixTimestampFromDateTime(const DateTime& time) { return (time.ticks - DateTime::Epoch) / DateTime::PerSecond; }
    static DateTime GetDateTimeFromUnixTimestamp(int64_t seconds) {
        return {DateTime::Epoch + seconds * DateTime::PerSecond, DateTime::Unspecified};
    }

    static std::optional<std::string> GetLocalBundleHashFromManifest(const std::string& manifestPath);
};

// 128 bits as 32 hexadecimal digits in lower case. Empty when the text is no such thing, or all zero.
std::string BundleHash(std::string_view text);
std::string BundleHashOf(std::string_view bytes);     // of a bundle's file, as its manifests have it

}  // namespace game
