#pragma once
#include "foundation/singleton.h"
#include "ui/ui_messages.h"

namespace game {

class LicenseData;
class PlayerData;
class RW_Airport;
class TutorialContent;
class WorldMapContent;

// What just happened, and what to do next, told by a colleague in a line or two. It remembers what deserves a word until a page asks: the
// map, all airplanes, one airplane's exams. Most is told once. It also knows what the player lacks to go on: then lists show what earns it.
class HintsManager : public Singleton<HintsManager> {
public:
    INNER_ENUM(GrindNeeded, NONE, SOFT, FP, ALL)      // nothing; soft currency; pilot points; his career is complete

    Event<> HintsEnded;                               // the map has told all

    // ---- The map ----
    void CheckWorldmapRefreshHints(Callback<> next = {});                // new licences and airplanes, exams that are due
    void ShowComingFromActivityHints();               // what he can buy now, back from a flight
    // levels, ranks, hubs, pilots, and what there is to fly
    void CheckWorldmapContractsStateChangedHints(const std::string& selectedAircraftID);
    const std::shared_ptr<RW_Airport>& NewHub() const { return m_newHub; }               // that the map hasn't shown him yet
    bool HasNewsOfRoutes() const { return m_newHub || m_workerAdded; }   // they have brought a hub or a pilot that he hasn't heard of
    void CheckActivitiesAvailable(const std::string& aircraftID);        // why there is nothing for this airplane
    void CheckContractWithoutRoutes(Callback<> next);                    // he would like one, but has no routes left for it
    void CheckFirstTimeInGrind();
    void CheckWorkersTutorialStart(Callback<> onTutorialEnd);
    void CloseTutorials();
    // ---- The hangar ----
    void CheckHangarHints();
    void CheckCharterFleetHints();                    // what it is, at the first look
    void CheckAircraftHangarHints(const Ref<UIContent>& previousPage);

    static GrindNeeded GetGrindNeeded() { return Instance().Decide(); }
    static bool NeedToGrind() { return GetGrindNeeded() > GrindNeeded::NONE; }
    static bool FirstTime(const std::string& key);    // true once in the life of this installation
    void Reset();                                     // another player, or the same from the beginning

private:
    friend class Singleton;
    using License = std::shared_ptr<LicenseData>;
    using Lines = std::vector<std::string>;           // as they are to be read
    using Background = Dialogue::BackgroundType;
    static constexpr int ContractHints = 3, RoutesAhead[] = {3, 8}, NarrowDialog = 630, WideDialog = 960;
    static constexpr float PartEarned = 0.3f;         // of what was missing: then the shop is worth a word

    HintsManager();
    static Ref<PlayerData> Ready();                   // none before the login and during the tutorial
    static Ref<WorldMapContent> Map();                // none while another page is open
    static Ref<UIContent> ShowDialogues(const Lines& lines, Background background, Callback<> end = {}, int width = -1);
    void UpdateLicesesGot(const LicenseData& license);

    void ShowLevelupRankupHints(Callback<> next);
    Task<> ShowUnlockedAirports(Callback<> next);
    void ShowOtherWorldmapHints(Callback<> next);
    void ShowAvailableActivitiesHints(const std::string& aircraftID, Callback<> next);
    Lines CheckNewPurchasableLicense();
    Lines CheckNextObjectiveHints() const;
    Lines CheckPremiumInsteadGrindHint();
    GrindNeeded Decide();
    GrindNeeded Remember(GrindNeeded needed, int soft, int shortfall);

    std::vector<License> m_newLicenses, m_newAirplanes, m_completed, m_newForHangar;
    std::vector<License> m_toldInHangar;              // the map says nothing more of them
    std::shared_ptr<RW_Airport> m_newHub;
    bool m_contractCompleted = false, m_levelUp = false, m_licenseInHangar = false, m_richer = false;
    bool m_workersUnlocked = false, m_workerAdded = false;
    int m_lastNotifiedRoutesCap = 0;                  // all routes are open: told once for each number of them
    std::optional<GrindNeeded> m_lastGrindNeeded;     // as stored, once it was read
    Ref<TutorialContent> m_workersTutorial;
};

}  // namespace game
