#pragma once
#include "app/static_conf.h"
#include "features/economy/reward_views.h"
#include "features/skins/skin_views.h"
#include "features/upgrades/upgrade_views.h"
#include "pages/hangar/licenses_content_base.h"
#include "world/flights/player_career.h"

namespace game {

// The airplanes of the career. Those that the player can have by now are for sale here: for coins, for diamonds, or with a coupon.
class LicensesContent : public BaseLicensesContent {
public:
    enum class Back { There, AsBefore };               // where the back key leads; as before: to the page that opened it last
    static void Open(UIContent& from, const std::string& airplaneID, Back back = Back::There);
    static int LevelOfFirstExam(const std::string& airplaneID);          // 0: he may take it by now

protected:
    const ILicensesDataProvider& LicensesDataProvider() const override { return *Datasets::current(); }
    const IUserLicensesDataProvider& UserLicensesDataProvider() const override { return *PlayerCareer::Current(); }
    LicenseStatus GetLicenseStatus(const License& license) const override { return license->GetLicenseStatus(); }
    int Reminder() const override { return StaticConf::Notifications::InProgressLicenseID; }
    void SelectCurrAircInMap() override;
    void Refresh() override;
    void ContentWillAppear() override;
    void ContentWillDisappear() override;
    void ShowOffer(const License& zero) override;
    void ShowExam(const License& license) override;
    Ref<UIContent> PageBehind() override;
    void SendStartUnlockRequest(const License& license, Callback<> done) override;
    void SendInstantUnlockRequest(const License& license, Callback<> done) override;
    void SendReduceLicenseWaitTimeRequest(const License& license, const std::vector<UserConsumableData>& tickets, Callback<> done) override;
    void SkipLicenseWaitTimeRequest(const License& license, Callback<> done) override;
    void SkipLicenseExamRequest(const License& license, Callback<> done) override;

private:
    enum class Payment { Soft, Hard, Coupon };
    void Buy(const License& zero, Payment payment);
    Ref<PremiumAirplaneBadgeView> m_cabin;
    Ref<Label> m_offerTitle, m_offerText, m_condition;
    Ref<UIBaseButton> m_buySoft, m_buyHard, m_buyCoupon;
    Ref<AirplaneUpgradesLayoutView> m_upgrades;
    Ref<SkinSelectorView> m_paint;
    FIELDS(m_cabin, m_offerTitle, m_offerText, m_condition, m_buySoft, m_buyHard, m_buyCoupon, m_upgrades, m_paint)
};

}  // namespace game
