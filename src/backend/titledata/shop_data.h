#pragma once
#include "engine/engine.h"
#include "model/player_records.h"
#include "model/reward.h"
#include "ui/localization_tuple.h"

namespace game {

struct CurrencyExchangeRateData {                     // title data "CurrencyExchangeRates"
    std::string CurrencyCodeFrom, CurrencyCodeTo;
    float ExchangeRate = 0;                           // paid for one that is received
    FIELDS(CurrencyCodeFrom, CurrencyCodeTo, ExchangeRate)
};
struct CurrencyPilotPointsPackData {                  // title data "CurrencyPilotPointsPacks"
    std::string PackId;
    int HardCurrencyPrice = 0, PilotPointsAmount = 0;
    FIELDS(PackId, HardCurrencyPrice, PilotPointsAmount)
};
struct ConsumableModelData {                          // title data "Consumables"
    int priceHC = 0;
    std::string code;
    std::string settings;                             // JSON, as suits the kind
    FIELDS(priceHC, code, settings)
};
struct PremiumAccountData {                           // title data "PremiumAccount": factors while it runs
    float ContractMultiplier = 1, WorkerMultiplier = 1, MissionMultiplier = 1, EventPointsMultiplier = 1;
    FIELDS(ContractMultiplier, WorkerMultiplier, MissionMultiplier, EventPointsMultiplier)
};

// ---- The shop. Title data "ShopConfig" --------------------------------------------------------------------------------------------------
ENUM(ShopCategoryType, FlightPass, Offers, ShopItems, ShopPacc, Vault = 9)

struct PurchaseData {                                 // a price
    PurchaseType PaymentType = PurchaseType::Reward;
    int Price = 0;
    std::string ProductId;                            // of an advertisement: its placement
    FIELDS(PaymentType, Price, ProductId)
};
struct ItemSpecialOfferData {                         // without both ends it never runs
    std::optional<int64_t> StartTimestamp, EndTimestamp;
    std::optional<int> Value;                         // the value takes the place of the reward's
    std::string DiscountLabel;                        // a text for the number
    int DiscountValue = 0;
    std::optional<PurchaseData> Cost;
    FIELDS(StartTimestamp, EndTimestamp, Value, DiscountLabel, DiscountValue, Cost)
};
struct ShopItemData {
    std::string Id;
    std::optional<LocalizationTuple> Name;
    Reward Content;
    PurchaseData Cost;
    int Cooldown = 0, PurchaseLimit = 0;              // seconds after each purchase; how often, -1: always
    std::optional<ItemSpecialOfferData> SpecialOffer;
    std::string CustomIconId;
    FIELDS(Id, Name, Content, Cost, Cooldown, PurchaseLimit, SpecialOffer, CustomIconId)

    // At that moment of the server's clock, and for a player who has bought it before, or not (null).
    bool HasOffer(int64_t now) const;
    const PurchaseData& GetCurrentCost(int64_t now) const { return HasOffer(now) && SpecialOffer->Cost ? *SpecialOffer->Cost : Cost; }
    Reward GetCurrentReward(int64_t now) const;
    int64_t GetCooldownEnd(const ShopPurchaseData* bought) const { return bought ? bought->LastPurchaseTimestamp + Cooldown : -1; }
    bool HasCooldown(const ShopPurchaseData* bought, int64_t now) const { return Cooldown > 0 && GetCooldownEnd(bought) > now; }
    int GetPurchasesLeft(const ShopPurchaseData* bought) const;          // -1: no limit
};
struct ShopCategoryData {
    std::string CategoryId;                           // "shop_hidden": bought from other pages only
    ShopCategoryType CategoryType{};
    int CategoryOrder = 0;
    LocalizationTuple CategoryName;
    std::vector<ShopItemData> ShopItems;
    FIELDS(CategoryId, CategoryType, CategoryOrder, CategoryName, ShopItems)
};

// What the purse tells when an amount changes.
struct CurrencyUpdateData {
    CurrencyType Type{};
    int PreviousValue = 0, TargetValue = 0;
    bool Animated = false;
};

struct AssetBundlesData {                             // title data "AssetBundles": the older loader's airports
    std::string ID;
    int Version = 0;
    std::string GetURL() const;
    FIELDS(ID, Version)
};

struct SegmentConfigData {                            // title data "SegmentConfig": how often a group of players sees advertisements
    std::string SegmentKey, SegmentValues, Platform;
    int AdsToTime = 0;
    std::string AdsTimeFrequency, AdsPrizeFrequency, InterstitialFrequency;
    FIELDS(SegmentKey, SegmentValues, Platform, AdsToTime, AdsTimeFrequency, AdsPrizeFrequency, InterstitialFrequency)
};

// An invitation to answer questions. Title data "Surveys".
class SurveyData {
public:
    std::string SurveyId, TargetSegments;             // groups of players, with commas
    Json LocalizedTitle, LocalizedMessage, LocalizedURL;                 // a text for each language, or JSON as a text
    FIELDS(SurveyId, TargetSegments, LocalizedTitle, LocalizedMessage, LocalizedURL)

    int Index = 0;
    std::vector<std::string> TargetSegmentList;
    void Init(int index);
    std::string Title() const { return InLanguage(m_title); }            // in the player's language, else the first there is
    std::string Message() const { return InLanguage(m_message); }
    std::string URL() const { return InLanguage(m_url); }
private:
    using Texts = OrderedMap<std::string, std::string>;
    static std::string InLanguage(const Texts& texts);
    Texts m_title, m_message, m_url;
};

// Limits of clubs, as the clubs' service tells them after its login.
struct ClubsModel {
    int maxMembers = 20, createClubRequiredLevel = 1, nameFloor = 3, nameLimit = 20, descriptionLimit = 150, announcementLimit = 130,
        messageLimit = 200, messagesLimit = 50;
    FIELDS(maxMembers, createClubRequiredLevel, nameFloor, nameLimit, descriptionLimit, announcementLimit, messageLimit, messagesLimit)
};
struct ClubSettingsData {                             // title data "ClubSettings"
    int CreateClubCostSC = 5000, CreateClubCostHC = 500;                 // no hard currency: the other counts
    FIELDS(CreateClubCostSC, CreateClubCostHC)
    bool IsCostHC() const { return CreateClubCostHC > 0; }
    int CreateCost() const { return IsCostHC() ? CreateClubCostHC : CreateClubCostSC; }

    ClubsModel limits;                                // the usual ones until the clubs' service has answered
    void SetFallback(const ClubsModel& model) { limits = model; }
};

}  // namespace game
