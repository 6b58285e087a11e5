#pragma once
#include "engine/engine.h"

namespace game {

// Which build this is. The file is written when the game's content is made.
class BuildVersionData : public DataAsset {
public:
    static std::shared_ptr<BuildVersionData> Data();  // throws when the build has none
    const std::string& AppVersion() const { return m_appVersion; }        // "1.0.0"
    const std::string& BundleVersion() const { return m_bundleVersion; }  // as the store shows it
    const std::string& BuildCode() const { return m_buildCode; }          // "C0514-123f1": 5 March, 14 o'clock, engine 1.2.3f1
    void GenerateBuildCode();
    void OnLoaded() override { GenerateBuildCode(); }

private:
    int64_t m_buildDate = 0;                           // seconds since 1970
    std::string m_engineVersion, m_appVersion, m_bundleVersion, m_buildCode;
    FIELDS(m_buildDate, m_engineVersion, m_appVersion, m_bundleVersion)
};

}  // namespace game
