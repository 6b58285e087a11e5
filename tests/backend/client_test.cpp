/*
 * Plays a player's steps on two sides at once: the player data that the game shows, and the player
 * that the embedded backend stores. Fly and Accept book the expected change into Shown()
 * themselves, without waiting for an answer, and end in Agree, which compares both sides before
 * and after the answers are in. Give writes both sides directly. Wait moves the clocks of both
 * sides together.
 */
#include "client_test.h"

#include "career/player_data.h"

PlayerData& ClientTest::Shown() { return *server->playerData(); }
UserContractData& ClientTest::Contract() { return *Shown().userContracts.back(); }
// Stored and shown balance are raised by the same amount without a request or a new login, so that
// a later Agree finds them equal.
void ClientTest::Give(CurrencyType currency, int amount) {
    auto player = backend->Player();
    player.Give(currency, amount);
    player.Save();
    Shown().AddCurrency(currency, amount);
}
void ClientTest::Wait(int seconds) {
    // What was sent before the jump is answered first, so it isn't handled at the later time.
    Answered();
    backend->SkipTime(seconds);
    server->AddFixRealTimeSinceStartupOffset(seconds);
    RW_Main::TimeUtc = server->ServerDateTime();
    Shown().userCurrency->SetCurrency(GQ, backend->Player().Has(GQ), false);     // comes back by itself
}
// The purse has to be read before Answered() runs: a wrong amount that an answer then corrects
// would go unseen otherwise.
void ClientTest::Agree(const char* when) {
    std::map<CurrencyType, int> purse;
    for (auto currency : {SC, HC, PP, GQ}) purse[currency] = Shown().Balance(currency);
    const int offers = Shown().GetContractAvailableCount();
    // Only for the failure text, where it follows the number of offers as 0 or 1: "from 31" means
    // three offers with requests still under way.
    const bool more = server->HasPendingRequests();
    Answered();
    auto player = backend->Player();
    for (auto [currency, shown] : purse) {
        EXPECT_EQ(shown, player.Has(currency)) << Name(currency) << " before " << when << " was answered";
        EXPECT_EQ(Shown().Balance(currency), player.Has(currency)) << Name(currency) << " after " << when;
    }
    ASSERT_EQ(Shown().patentsData.size() + Shown().patentsZeroData.size(), player.Patents->size()) << when;
    for (auto& real : *player.Patents) {
        const auto* license = Shown().FindLicense(real.LicenseID);
        ASSERT_TRUE(license) << real.LicenseID << " after " << when;
        EXPECT_EQ(license->ExamStatus, real.ExamStatus) << license->LicenseID << " after " << when;
        EXPECT_NEAR(license->TimeStatus, real.TimeStatus, 5) << license->LicenseID << " after " << when;
    }
    EXPECT_EQ(Shown().userContracts.size(), player.Contracts->size()) << when;
    EXPECT_EQ(Shown().userAirRoutes.size(), player.AirRoutes->size()) << when;
    EXPECT_EQ(Shown().Level(), player.Level()) << when;
    EXPECT_EQ(Shown().HubCount(), player.Hub().HubCount) << when;
    EXPECT_EQ(Shown().GetContractAvailableCount(),
        [&] {
            int n = 0;
            for (auto& row : *player.ContractSituation) n += row.AvailableCount;
            return n;
        }())
        << when << ", from " << offers << more;
    ASSERT_EQ(Shown().userWorkers.size(), player.Workers->size()) << when;
    for (size_t i = 0; i < player.Workers->size(); ++i)
        EXPECT_EQ(Shown().userWorkers[i]->AirplaneID, (*player.Workers)[i].AirplaneID) << when;
}
void ClientTest::Fly(PlayedActivity activity, int soft, int points) {
    // The start is stamped before Wait moves the clock, so the flight lasts 240 seconds.
    activity.startTS = ToTimeStamp(RW_Main::TimeUtc);
    server->flightActivityAPI->StartFlightActivity(activity, false);
    Wait(240);
    server->flightActivityAPI->EndFlightActivity(activity, {.pilotPoints = points, .soft = soft, .statistics = "{}"}, Done);
    Shown().AddCurrency(SC, soft);                                   // the debriefing counts it up
    Shown().AddCurrency(PP, points);
    Agree("a flight");
}
std::shared_ptr<RW_Contract> ClientTest::Offer(const std::string& airplane) {
    auto& tables = *server->datasets();
    // With 7 airports in reach and 9 routes open, 9 % 7 picks index 2. At least one airport has to
    // be in reach, as the remainder is taken by their number.
    const auto others = WorldLookup::Reachable(airplane, "SBSP");    // each route is opened once
    return std::make_shared<RW_Contract>(*Rules::LastCompleted(tables, airplane, Shown()), *tables.GetContractDetail("Generic"),
        airplane, "SBSP", std::vector<std::string>{others[size_t(Shown().Routes()) % others.size()]->Ident});
}
void ClientTest::Accept(const std::shared_ptr<RW_Contract>& offer) {
    Shown().AddCurrency(PP, -offer->ActivationCost());               // the page with the offer takes it
    server->flightActivityAPI->AcceptContract(offer, Done);
    Agree("a contract");
}
