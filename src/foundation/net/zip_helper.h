#pragma once
#include "engine/engine.h"
#include "foundation/app_utils.h"

namespace game {

struct IOAccess {
    static bool FileExists(std::string_view path) { return Files::Exists(path); }
    static bool WriteAllBytes(std::string_view path, std::string_view bytes) { return Files::Write(path, bytes); }
    static std::optional<std::string> ReadAllBytes(std::string_view path) { return Files::Read(path); }
    static std::string PathCombine(std::string_view path, std::string_view file) { return AppUtils::PathCombine({path, file}); }
};

struct ZipHelper {
    // The paths of the files it wrote, in the archive's order; none when the archive is damaged or can't be written. What was
    // written until then stays.
    static std::optional<std::vector<std::string>> UnzipFile(std::string zipData, const std::string& outputPath);
};

}  // namespace game
