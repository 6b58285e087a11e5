#pragma once
#include "engine/engine.h"

namespace game {

// The one door through which the game reports what players do. Each caller owns its events; GAEvents has the words for them.
//     RAnalytics::DesignEvents("FLIGHT", "Pause", "View");              // "FLIGHT:Pause:View"
struct RAnalytics {
    INNER_ENUM(Currencies, FP, Soft, Hard)
    INNER_ENUM(ItemTypes, Contract, Route, OtherFlight, License, LicenseSkipT, LicenseSkipE, MoneyConv, MoneyShop, Achievement, NewUser,
               OtherFlightSkipT, Tournament, Pilots)

    static constexpr const char* EVENT_NAME = "IDFA";
    static constexpr const char* PPKey = "IDFA_EVENT_SENT";              // a preference
    static constexpr const char* OK = "IDFA_OK";
    static constexpr const char* KO = "IDFA_NOOK";

    static void Initialize();                                            // once a run, before the first event at the latest

    using Part = std::optional<std::string>;                             // the first two are always there, others only when given
    static void DesignEvents(Part a, Part b = {}, Part c = {}, Part d = {}, Part e = {});
    static void SinkResource(Currencies currency, float amount, ItemTypes itemType, const std::string& itemId);      // spent
    static void SourceResource(Currencies currency, float amount, ItemTypes itemType, const std::string& itemId);    // gained

    // Remembered for this run, sent to nobody.
    static void SendFabricSceneChangedEvent();                           // the active scene
    static void SendFabricEventAttributeOnlyFirstTime(const std::string& eventName, const std::string& attributeName);
    static inline std::vector<std::string> alreadyLoadedScenes;
    static inline std::map<std::string, std::vector<std::string>> alreadySentEventAttributes;
};

// Names for the first-time attributes, each with the version of the game in front.
struct FabricEvents {
    static const std::string SceneChange, InitEvents, LoginEvents, UserCreationEvents;
};

}  // namespace game
