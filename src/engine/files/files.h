#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The player's own folder and what lies in it. Paths are relative to it unless they start with '/'.
// Writing goes beside the file and renames, so a full disk or a crash leaves the old content.
class Files {
public:
    static const std::string& Home();                                    // settings, saved data, logs
    static const std::string& Content();                                 // authored, read only: content/ beside the source or the program
    static const std::string& Program();                                 // where the running program lies
    static void SetHome(std::string folder);
    enum class Claim { Ours, Taken, Unwritable };
    static Claim ClaimHome();                                            // for this program alone, until it ends or claims another one

    static std::string Path(std::string_view relative);
    static std::string Join(std::string_view folder, std::string_view inside);   // never leads out of the folder: then empty
    static bool Exists(std::string_view path);
    static std::optional<std::string> Read(std::string_view path);       // bytes; a leading byte order mark is skipped by ReadText
    static std::optional<std::string> ReadText(std::string_view path);
    static bool Write(std::string_view path, std::string_view bytes);    // makes missing folders; false (and a log line) when it can't
    static bool Append(std::string_view path, std::string_view bytes);
    static bool Delete(std::string_view path);                           // a file or an empty folder
    static bool Rename(std::string_view from, std::string_view to);
    static std::vector<std::string> List(std::string_view folder);       // names, sorted
};

// Small values that outlive the game, by name. Readable at once; on disk within a second, or when Save returns.
class Preferences {
public:
    static int GetInt(std::string_view key, int otherwise = 0);
    static float GetFloat(std::string_view key, float otherwise = 0);
    static std::string GetString(std::string_view key, std::string otherwise = {});
    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetString(std::string_view key, std::string_view value);
    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();
    static void Save();
};

// A zip archive held in memory, stored or deflated. Damaged input gives none, never a crash.
class ZipReader {
public:
    explicit ZipReader(std::string bytes);
    ~ZipReader();
    ZipReader(const ZipReader&) = delete;
    bool Valid() const { return archive_ != nullptr; }
    const std::vector<std::string>& Names() const { return names_; }
    uint64_t Size() const;                                               // of all that is in it, unpacked: look before you unpack
    std::optional<std::string> Read(std::string_view name, size_t most = 256u << 20) const;
private:
    std::string bytes_;
    void* archive_ = nullptr;
    std::vector<std::string> names_;
};

std::string Zip(std::string_view name, std::string_view bytes);         // an archive of this one file

std::string Deflate(std::string_view bytes);                             // zlib format
std::optional<std::string> Inflate(std::string_view bytes, size_t most = 256u << 20);   // zlib or gzip; none when damaged or larger
std::string Base64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);
std::string Sha256(std::string_view bytes);                              // 32 bytes

}  // namespace engine
