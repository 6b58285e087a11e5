#pragma once
#include "engine/engine.h"
#include "engine/platform/graphics.h"

namespace game {

// One step of the graphics quality: a preset of the renderer and what the game itself leaves out. content/QualityLevels/Android/*.json
class QualityLevel : public DataAsset {
public:
    std::string qualityName;
    int qualitySettingsIndex = 0;                                        // of the preset; also the level's identity
    bool cockpitRain = false, wetDecals = false, forceMemoryRelease = false, hdClouds = false, useDayCycleOnMapShader = false,
         challengeReplay = false;
    float treeDistance = 0;                                              // metres
    int lightsQuality = 0, particleLevel = 0;
    float timeScaleMultiplier = 1;                                       // added to normal speed while the autopilot flies fast
    float otherAircraftDistanceFromAirportLimit = 0;                     // metres

    const char* CloudResource() const { return hdClouds ? "rworld/scene/cloud_hd" : "rworld/scene/cloud"; }
    std::string ToString() const { return qualityName; }
    int CompareTo(const QualityLevel* other) const;
    FIELDS(qualityName, qualitySettingsIndex, cockpitRain, wetDecals, treeDistance, lightsQuality, forceMemoryRelease, timeScaleMultiplier,
        particleLevel, hdClouds, otherAircraftDistanceFromAirportLimit, useDayCycleOnMapShader, challengeReplay)
};
using QualityLevelRef = std::shared_ptr<QualityLevel>;

// A family of devices: which levels they have and which one suits this device. A change by the player counts from the next start on;
// a start after it that never gets through a flight falls back to the lowest level.
class Quality {
public:
    INNER_ENUM(QualityControl, Changed, App_Open, Verified)

    virtual ~Quality() = default;
    virtual std::string GetQualityLevelsFolderName() const = 0;
    virtual bool CanBeChangedManually() const { return true; }
    virtual QualityLevelRef GetBestQualityLevel(const std::vector<QualityLevelRef>& qualityLevels) const = 0;
    virtual void ApplyQualityLevel(const QualityLevel& qualityLevel) = 0;

    void Init();
    void CheckQualityLevel();                                            // once a start
    enum class ChosenBy { Game, Player };                                // the player's choice also counts for the next start
    void SetQualityLevel(QualityLevelRef qualityLevel, ChosenBy chosenBy);
    void SetQualityLevelForNextExecution(const QualityLevel& qualityLevel);
    void SetNativeResolutionForNextExecution(bool activateFullRes);
    void QualityLevelVerified();                                         // a flight came to its end

    // What the next start begins with: the player's choice, or what is now.
    QualityLevelRef NextQualityLevel() const;
    bool NextFullResolution() const;

    const std::vector<QualityLevelRef>& QualityLevels() const { return qualityLevels; }
    const QualityLevelRef& CurrentQualityLevel() const { return currentQualityLevel; }
    bool FullResolution() const { return fullResolution; }

protected:
    std::vector<QualityLevelRef> qualityLevels;                          // lowest first
    QualityLevelRef currentQualityLevel;
    bool fullResolution = false;
};

class AndroidQuality : public Quality {
public:
    static constexpr int UNKNOWN = -1, LOW = 1, MEDIUM = 2, HIGH = 3;
    static constexpr int MAX_TABLET_HEIGHT_RES = 800, MAX_PHONE_HEIGHT_RES = 1080;
    static constexpr int LOW_RAM_SIZE = 3, MEDIUM_RAM_SIZE = 6, LOW_CORE_COUNT = 4, MEDIUM_CORE_COUNT = 6;       // GB; processors

    static int LevelFor(int memoryMegabytes, int cores);
    std::string GetQualityLevelsFolderName() const override { return "Android"; }
    QualityLevelRef GetBestQualityLevel(const std::vector<QualityLevelRef>& qualityLevels) const override;
    void ApplyQualityLevel(const QualityLevel& qualityLevel) override;
};

// For devices that need no care.
class DefaultQuality : public Quality {
public:
    static constexpr int ULTRA = 5;
    std::string GetQualityLevelsFolderName() const override { return "Default"; }
    QualityLevelRef GetBestQualityLevel(const std::vector<QualityLevelRef>& qualityLevels) const override;
    void ApplyQualityLevel(const QualityLevel& qualityLevel) override;
};

class QualityController {
public:
    static QualityController& Instance();
    static void Init();
    bool Initialized() const { return m_initialized; }
    game::Quality* Quality() const { return m_quality.get(); }
    static const QualityLevel& Current();                                // before there is one, that of a plain scene with all its weather
    static void ReleaseMemory();                                         // between scenes, where there is little of it

private:
    bool m_initialized = false;
    std::unique_ptr<game::Quality> m_quality;
};

// A camera that wants shadows only so far.
class ShadowsQualityCamera : public Component {
protected:
    void OnEnable() override;
    void OnDisable() override;
private:
    void Apply() { Graphics::shadowDistance = m_value; }                 // as the last one before this camera draws
    float m_value = 60;                                                  // metres
    FIELDS(m_value)
};

}  // namespace game
