#pragma once
#include "app/static_conf.h"
#include "features/skins/skin_views.h"
#include "features/upgrades/upgrade_views.h"
#include "pages/charter/charter_views.h"
#include "pages/hangar/licenses_content_base.h"

namespace game {

// A way to get a charter airplane: what it costs, and how many licences come with it.
class CharterBuyOption : public Component, public ISetupable<CharterFleetAirplanePurchaseOptionTitleData> {
public:
    void Setup(const CharterFleetAirplanePurchaseOptionTitleData& option) override;
private:
    Ref<Label> m_price, m_licenses;
    Ref<Icon> m_icon;
    FIELDS(m_price, m_licenses, m_icon)
};

// The airplanes of the charter fleet with their exams. One that is not the player's yet is for sale here.
class CharterFleetLicensesContent : public BaseLicensesContent {
public:
    static void Open(UIContent& from, const std::string& airplaneId);

    void ContentDidLoad() override;

protected:
    const ILicensesDataProvider& LicensesDataProvider() const override { return CharterFleetManager::Instance(); }
    const IUserLicensesDataProvider& UserLicensesDataProvider() const override { return CharterFleetManager::Instance(); }
    LicenseStatus GetLicenseStatus(const License& license) const override {
        return CharterFleetManager::Instance().GetLicenseStatus(*license);
    }
    void ContentWillAppear() override;
    void ContentWillDisappear() override;
    void SelectCurrAircInMap() override;
    void Refresh() override;
    std::string Purpose(const License& license) const override;
    std::string Certificate(const LicenseData& license) const override;
    void ShowOffer(const License& zero) override;
    bool TellsPayOfOffer() const override { return true; }
    void ShowExam(const License& license) override;
    Ref<UIContent> PageBehind() override;
    License ComesFirst() const override { return {}; } // each airplane has its own under way
    void BuyWithSoft(const License& license, Callback<> buy) override;
    int Reminder() const override { return StaticConf::Notifications::InProgressCharterLicenseID; }
    void WaitIsOver(const License&) override {}        // the exam is ready by itself
    void SendStartUnlockRequest(const License& license, Callback<> done) override { Fleet().StartLicense(license->LicenseID, done); }
    void SendInstantUnlockRequest(const License& license, Callback<> done) override { Fleet().BuyLicense(license->LicenseID, done); }
    void SendReduceLicenseWaitTimeRequest(
        const License& license, const std::vector<UserConsumableData>& tickets, Callback<> done) override {
        Fleet().ReduceLicenseWaitTime(license->LicenseID, tickets, done);
    }
    void SkipLicenseWaitTimeRequest(const License& license, Callback<> done) override {
        Fleet().SkipLicenseWaitTime(license->LicenseID, done);
    }
    void SkipLicenseExamRequest(const License& license, Callback<> done) override { Fleet().SkipLicenseExam(license->LicenseID, done); }

private:
    static CharterFleetManager& Fleet() { return CharterFleetManager::Instance(); }
    void Buy(const CharterFleetAirplanePurchaseOptionTitleData& option);
    Ref<Label> m_offerTitle, m_offerText;
    Ref<Node> m_options;
    Ref<CharterBuyOption> m_option;                    // a template
    Ref<AirplaneUpgradesLayoutView> m_upgrades;
    Ref<SkinSelectorView> m_paint;
    FIELDS(m_offerTitle, m_offerText, m_options, m_option, m_upgrades, m_paint)
};

}  // namespace game
