#pragma once
#include "engine/engine.h"

#include <set>

namespace game {

// The templates of an airplane and of an airport. Each may be missing.
struct AirplaneAssetResult { Ref<Node> AirplaneTemplate, OtherAirplaneTemplate, ShadowTemplate, CockpitTemplate, InstrumentTemplate; };
struct AirportAssetResult { Ref<Node> TerrainTemplate, ElementsTemplate, ChartTemplate; };

// Who gives them by id. Null: there is no such thing.
class IAirplaneLoader {
public:
    virtual ~IAirplaneLoader() = default;
    virtual Task<std::shared_ptr<AirplaneAssetResult>> LoadAirplane(std::string airplaneId) = 0;
    // Only how it looks when others fly it. In a running flight `beside`: what was never read is read in the background.
    virtual Task<Ref<Node>> LoadOtherAirplane(std::string airplaneId, bool beside) = 0;
    virtual void UnloadAirplane(const std::string& airplaneId) {}
    virtual void UnloadAllAirplanes() {}
};
class IAirportLoader {
public:
    virtual ~IAirportLoader() = default;
    virtual Task<std::shared_ptr<AirportAssetResult>> LoadAirport(std::string airportId) = 0;
    virtual void UnloadAirport(const std::string& airportId) {}
    virtual void UnloadAllAirports() {}
};

// From the game's own content: rworld/Airplanes/A320/A320_Cockpit, rworld/HD/EGLL/Elements.
class AirplaneResourcesLoader : public Component, public IAirplaneLoader {
public:
    static constexpr const char* RESORCES_PATH = "rworld/Airplanes";
    Task<std::shared_ptr<AirplaneAssetResult>> LoadAirplane(std::string airplaneId) override;
    Task<Ref<Node>> LoadOtherAirplane(std::string airplaneId, bool beside) override;
    // of a template: "Aircraft", "Other", "Shadow", "Cockpit", "Instrument"
    static std::string Path(const std::string& airplaneId, const char* role);
};
class AirportResourcesLoader : public Component, public IAirportLoader {
public:
    static constexpr const char* RESOURCES_PATH = "rworld/HD";
    Task<std::shared_ptr<AirportAssetResult>> LoadAirport(std::string airportId) override;
};

// From a downloaded bundle, whose templates are called the same: A320_Cockpit. What is in none comes from the game's own content.
class AirplaneAssetBundleLoader : public AirplaneResourcesLoader {
public:
    Task<std::shared_ptr<AirplaneAssetResult>> LoadAirplane(std::string airplaneId) override;
    Task<Ref<Node>> LoadOtherAirplane(std::string airplaneId, bool beside) override;
    void UnloadAirplane(const std::string& airplaneId) override;
    void UnloadAllAirplanes() override;
private:
    std::set<std::string> m_loadedIds;
};
class AirportAssetBundleLoader : public AirportResourcesLoader {
public:
    Task<std::shared_ptr<AirportAssetResult>> LoadAirport(std::string airportId) override;
    void UnloadAirport(const std::string& airportId) override;
    void UnloadAllAirports() override;
private:
    std::set<std::string> m_loadedIds;
};

struct AssetLoaderFactory {                            // each call adds a loader to the node
    static Ref<IAirplaneLoader> GetAirplaneLoader(Node& node);
    static Ref<IAirportLoader> GetAirportLoader(Node& node);
};

}  // namespace game
