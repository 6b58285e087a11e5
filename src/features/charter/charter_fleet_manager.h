#pragma once
#include "backend/client/game_initializer.h"
#include "backend/titledata/datasets.h"
#include "features/economy/energy_display.h"
#include "foundation/feature_manager.h"
#include "foundation/singleton.h"
#include "model/charter_fleet.h"
#include "world/flights/player_career.h"
#include "world/flights/rw_flight_activity.h"

namespace game {

// An airplane of the charter fleet as the server told of it last. It stays the same object, whatever changes.
class CharterAirplane : public CharterAirplaneData {
public:
    void Take(const CharterAirplaneData& record);
    void Take(std::vector<CharterFleetLicenseData> chain);

    bool IsBought() const { return status == AirplaneStatus::Purchased || status == AirplaneStatus::CargoPurchased; }
    int SkipCooldownHc() const { return RoundToInt(skipCooldownHC); }
    int LastLicense() const;                          // that was passed or bought, in its chain; -1: none
    const CharterFleetLicenseData* GetLicense(const std::string& licenseId) const;
    const CharterFleetAirplanePurchaseOptionTitleData* GetPurchaseOption(PurchaseType type) const;
    bool ComesWithIt(const std::string& licenseCode) const;              // in whichever way one gets it

    // The same for pages and flights of the career.
    std::shared_ptr<AirplaneData> Airplane;
    std::vector<std::shared_ptr<LicenseData>> Licenses;
    std::shared_ptr<AirplaneEnergyState> Tank;
};

struct CharterFlightResult {
    int seconds = 0;
    float grade = 0;                                   // 0 crashed, 1 brings all that it may pay
    bool isPerfect = false;                            // also with help, which pays less
};

// The charter fleet, a second career: airplanes whose tanks fill by themselves, a chain of licences for each, and flights at its airports.
// The server has all of it and decides; this knows what it said last. What is asked of it shows that it takes a moment, and `done` comes
// once the server agrees; when it refuses, the player is told, and sees what is true.
class CharterFleetManager : public Singleton<CharterFleetManager>,
                            public IInitialDataRequester,
                            public ILicensesDataProvider,
                            public IUserLicensesDataProvider {
public:
    static constexpr const char* FEATURE_ID = "CharterFleet";            // in the place of a contract's id
    using CharterPlane = std::shared_ptr<const CharterAirplane>;
    using Activities = std::vector<CharterActivityData>;
    Event<> InitialDataSetEvent;                      // all of it is there, perhaps anew
    Event<> Changed;                                  // an airplane, an exam, a tank or the flights
    ~CharterFleetManager() override { ResetSelectedAirplane(); }

    static bool IsFeatureActive() { return FeatureManager::IsCharterFleetEnabled; }
    bool IsInitialized() const { return !m_airplanes.empty() && !m_airports.empty(); }
    void SetupInitialData(Callback<> onFinish = {});  // asks for all of it once more, whatever the answer

    // ---- What the player flies with: while an airplane is chosen, flights go by what the fleet has learned -----------------------------
    CharterPlane SelectedAirplane() const { return m_selected; }
    void SetSelectedAirplane(const std::string& airplaneId);             // an unknown one: none
    void ResetSelectedAirplane() { SetSelectedAirplane(""); }
    std::shared_ptr<RW_Airport> SelectedAirport;
    std::optional<CharterActivityData> CurrentActivity;                  // whose briefing was opened last
    std::shared_ptr<RW_FlightActivity> ToFlightActivity(const CharterActivityData& charter) const;       // with its emergency drawn
    static CharterActivityData AsFlownNow(CharterActivityData charter);  // it waits for its pilot: late, it leaves now
    // help in the air costs a part of the money, and nothing else
    static std::vector<Reward> PayWithHelp(const CharterActivityData& charter);
    static float EmergencyRatio(const CharterActivityData& charter);     // who has begun it before meets the same again

    // ---- Airplanes, in the order of the fleet ------------------------------------------------------------------------------------------
    std::vector<CharterPlane> GetAllCharterAirplanes() const;
    CharterPlane GetCharterAirplane(const std::string& id, bool checkPurchaseOption = false) const;      // or whose purchase option that is
    CharterPlane GetFirstAirplaneBought() const;      // that carries passengers
    CharterPlane NextToFly() const;                   // the chosen one; while its tank is empty, the first that has fuel
    void UpdateCards(const std::string& airplaneId, const AirplaneCardInfo& cards);      // those of one event
    bool HasAirplane(const std::string& airplaneId) const { return m_airplanes.contains(airplaneId); }
    int GetAvailableAirplanesToBuy() const;
    int GetUnlockedPlanesNumber() const;              // the player's own
    int GetTotalUnlockedPlanesNumber() const;         // and all that he could have
    bool WasMainScreenAirplanesNotificationShown() const;                // he knows which ones there are; a larger fleet is news again
    void AirplanesShown();
    bool IsAirplaneAvailable(const std::string& airplaneId) const { return GetLastLicenseCompletedIndex(airplaneId) >= 0; }
    void UpdateAirplaneData(const CharterAirplaneData& record);
    void UpdateAirplaneDataFromServer(const std::string& airplaneId);    // quietly
    void UpdateAirplanesFromReadOnlyData(const std::string& record);     // an airplane came from elsewhere
    void PurchaseAirplane(const CharterFleetAirplanePurchaseOptionTitleData& option, Callback<> done = {});
    void RefuelFullyAirplane(const std::string& airplaneId, Callback<> done = {});
    void TestUseEnergy(const std::string& airplaneId, int amount, Callback<> done = {});     // for developers: without a flight

    // ---- Airports and their flights -----------------------------------------------------------------------------------------------------
    const std::vector<CharterFleetAirportData>& AllAirports() const { return m_airports; }
    const Activities* ActivitiesAt(const std::string& airportId) const;  // null: the chosen airplane has none there
    int ReadyActivitiesAt(const std::string& airportId) const;
    void GetCharterAirplaneActivities(const std::string& airplaneId, Callback<> done = {});
    void RefreshActivities(const std::string& airportId, Callback<> done = {});
    void SkipCooldown(const std::string& airportId, Callback<> done = {});           // costs nothing once it is over
    void StartFlight(const CharterActivityData& flight, Callback<> started, Callback<> failed);
    void EndFlight(const CharterActivityData& flight, const CharterFlightResult& result, Callback<const std::vector<Reward>&> done);

    // ---- Licences -----------------------------------------------------------------------------------------------------------------------
    int UnlockedLicensesNumber() const;               // passed or bought
    int TotalLicensesNumber() const;
    int AvailableLicensesNumber() const;              // of his airplanes: can be begun, or their exams taken
    void StartLicense(const std::string& licenseId, Callback<> done = {});
    // none: for a film
    void ReduceLicenseWaitTime(const std::string& licenseId, const std::vector<UserConsumableData>& tickets, Callback<> done = {});
    void SkipLicenseWaitTime(const std::string& licenseId, Callback<> done = {});
    void BuyLicense(const std::string& licenseId, Callback<> done = {});
    void SkipLicenseExam(const std::string& licenseId, Callback<> done = {});
    void FinishExam(const std::string& licenseId, bool success, Callback<> done = {});
    void FinishLicensePractice(const std::string& licenseId, bool success);
    const CharterFleetLicenseData* GetCharterLicenseData(const std::string& licenseId) const;

    // they are bought in other ways
    std::shared_ptr<LicenseData> GetLicenseZeroOfAirplane(const std::string&) const override { return {}; }
    int GetMaxLicensesNumber() const override { return 10; }
    std::shared_ptr<LicenseData> GetLicenseData(const std::string& licenseID) const override;
    std::vector<std::shared_ptr<LicenseData>> GetLicensesOfAirplane(const std::string& airplaneID) const override;
    LicenseStatus GetLicenseStatus(const LicenseData& license) const override;
    std::shared_ptr<AirplaneData> GetAirplaneAtIndex(int airplaneIndex) const override;
    int GetAirplaneIndex(const std::string& airplaneID) const override;
    bool IsAirplaneBought(const std::string& airplaneID) const override;
    std::vector<std::shared_ptr<AirplaneData>> GetAllAirplanes() const override;
    std::shared_ptr<AirplaneData> GetAirplane(const std::string& airplaneID) const override;

    std::vector<std::shared_ptr<SkillData>> GetSkillsAvailable() const override;
    bool IsSkillAvailable(std::string_view skillID) const override;
    const LicenseRecord* GetUserLicenseState(const std::string& licenseID) const override;
    std::shared_ptr<LicenseData> GetInProgressLicense(const std::string& airplaneID) const override;     // of any, when none is named
    std::shared_ptr<LicenseData> GetLastLicenseCompleted(const std::string& airplaneID) const override;
    int GetLastLicenseCompletedIndex(const std::string& airplaneID) const override;
    int GetRemainingTime(const LicenseData& license) const override;
    int GetFinishLicenseInstantCost(const LicenseData& license) const override;
    bool IsAirplaneLocked(int airplaneIndex) const override;

    bool TryProcessResponse(const std::string& response) override;

private:
    bool Take(const CharterFleetInitialData& all);
    void Take(const Activities& flights);
    template<class Request> void AskForAirport(const char* function, const Request& request, Callback<> done);
    void AskForLicense(const char* function, const Json& request, Callback<> done);
    template<class Request> void Complete(const char* function, const Request& request, Callback<> done);
    std::shared_ptr<CharterAirplane> Find(const std::string& airplaneId) const;

    OrderedMap<std::string, std::shared_ptr<CharterAirplane>> m_airplanes;
    std::vector<CharterFleetAirportData> m_airports;
    OrderedMap<std::string, Activities> m_activities; // by airport, of the chosen airplane
    std::shared_ptr<CharterAirplane> m_selected;
    mutable LicenseRecord m_asked;                    // what GetUserLicenseState answered last
};

inline CharterFleetManager& Fleet() { return CharterFleetManager::Instance(); }

}  // namespace game
