#pragma once
#include "assets/app_asset_bundles_manager.h"

namespace game {

// The templates of an airplane and of an airport. Each may be missing. Their bundle stays in memory as long as these.
struct AirplaneAssetResult {
    Ref<Node> AirplaneTemplate, OtherAirplaneTemplate, ShadowTemplate, CockpitTemplate, InstrumentTemplate;
    std::shared_ptr<const void> bundle{};
};
struct AirportAssetResult {
    Ref<Node> TerrainTemplate, ElementsTemplate, ChartTemplate;
    std::shared_ptr<const void> bundle{};
};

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

// What a loader has from downloaded bundles. Others may have the same ones: each stays in memory until nobody has it any more.
class AssetBundleLoader {
public:
    using Data = AppAssetBundlesManger::Data;
    explicit AssetBundleLoader(BundleType type) : m_type(type) {}
    virtual ~AssetBundleLoader() { CancelLoading(); }

    Task<Data> LoadAsset(std::string id);             // null: it can't be had, or loading was cancelled
    Task<Data> ForceLoadAsset(std::string id);        // also after a load that was cancelled
    void CancelLoading() { if (m_source) m_source->Cancel(); }           // who waits gets nothing
    void UnloadAsset(const std::string& id) { m_loaded.erase(id); }
    void UnloadAllAssets() { m_loaded.clear(); }

protected:
    bool IsWaiting() const { return m_source && !m_source->Result().WasCancelled(); }
    std::shared_ptr<const void> HoldOn(const std::string& id) const { return m_loaded.at(id); }

private:
    const BundleType m_type;
    std::optional<Token> m_source = Token();
    std::map<std::string, std::shared_ptr<const void>> m_loaded;
};

// From a downloaded bundle, whose templates are called the same: A320_Cockpit. What is in none comes from the game's own content.
class AirplaneAssetBundleLoader : public AirplaneResourcesLoader, public AssetBundleLoader {
public:
    AirplaneAssetBundleLoader() : AssetBundleLoader(BundleType::Airplanes) {}
    Task<std::shared_ptr<AirplaneAssetResult>> LoadAirplane(std::string airplaneId) override;
    Task<Ref<Node>> LoadOtherAirplane(std::string airplaneId, bool beside) override;
    void UnloadAirplane(const std::string& airplaneId) override { UnloadAsset(airplaneId); }
    void UnloadAllAirplanes() override { UnloadAllAssets(); }
};
class AirportAssetBundleLoader : public AirportResourcesLoader, public AssetBundleLoader {
public:
    AirportAssetBundleLoader() : AssetBundleLoader(BundleType::Airports) {}
    Task<std::shared_ptr<AirportAssetResult>> LoadAirport(std::string airportId) override;
    void UnloadAirport(const std::string& airportId) override { UnloadAsset(airportId); }
    void UnloadAllAirports() override { UnloadAllAssets(); }
};

struct AssetLoaderFactory {                            // each call adds a loader to the node
    static Ref<IAirplaneLoader> GetAirplaneLoader(Node& node);
    static Ref<IAirportLoader> GetAirportLoader(Node& node);
};

}  // namespace game
