#pragma once
#include "engine/engine.h"

namespace game {

// Which build this is. The file is written when the game's content is made.
class BuildVersionData : public DataAsset {
public:
    static std::shared_ptr<BuildVersionData> Data();  // throws when the build has none
    const std::string& AppVersion() const { return _appVersion; }        // "1.0.0"
    const std::string& BundleVersion() const { return _bundleVersion; }  // the store's number
    const std::string& BuildCode() const { return _buildCode; }          // "C0514-123f1": 5 March, 14 o'clock, engine 1.2.3f1
    void GenerateBuildCode();
    void OnLoaded() override { GenerateBuildCode(); }

private:
    int64_t _buildDate = 0;                           // seconds since 1970
    std::string _engineVersion, _appVersion, _bundleVersion, _buildCode;
    FIELDS(_buildDate, _engineVersion, _appVersion, _bundleVersion)
};

}  // namespace game
