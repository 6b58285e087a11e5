#include "../backend/client_test.h"
#include "../flight/levels/whole_flight.h"
#include "career/consumables_manager.h"
#include "engine/ui/widgets.h"
#include "flight/overlay/manager.h"
#include "ui/application_context.h"
#include "ui/popups/ui_generic_popup.h"
#include "ui/ui_manager.h"

struct TaxiTicket : WholeFlightOf<ClientTest> {};
TEST_F(TaxiTicket, SkipsTheTaxiAndKeepsItsPoints) {
    Start("EGLL LFPG A320 departure clear");
    StayAlone();
    ApplicationContext::current()->SetServerPlayFab(server);
    const int tickets = ConsumablesManager::Amount(ConsumablesType::SKIP_TAXI);
    ASSERT_GT(tickets, 0);
    auto keys = Manager::instance->UIInGame->Find("Keys");
    Player pilot(*level());
    for (int i = 0; i < 90 * 30 && !keys->Find("Taxi")->ActiveSelf(); ++i) pilot.Fly(), Frames(1, 1 / 30.f);        // he starts the engines
    ASSERT_TRUE(keys->Find("Taxi")->ActiveSelf()) << pilot.Report();
    EXPECT_FALSE(keys->Find("Skip")->Active());        // one of both
    level()->marks.TaxiwayPath.Lose(0.6f, "cost_off_line");              // on the way that is forgiven
    keys->Find("Taxi")->Get<Button>()->Click();
    auto popup = [] { return ApplicationContext::current()->ui()->FindVisibleContent<UIGenericPopup>(); };
    ASSERT_TRUE(Until([&] { return bool(popup()); }));
    EXPECT_TRUE(Master::Paused());
    Frames(40);
    for (auto& label : popup()->node->GetAllBelow<Label>(Node::ActiveOnly))
        if (auto key = label->node->GetAbove<Button>(); key && label->Text() == "Use ticket") key->Click();
    Answered();
    Frames(40);
    EXPECT_TRUE(level()->marks.SkippedTaxi);
    EXPECT_EQ(float(level()->marks.TaxiwayPath), 1);
    EXPECT_FALSE(Master::Paused());
    EXPECT_FALSE(keys->Find("Taxi")->Active());
    EXPECT_EQ(ConsumablesManager::Amount(ConsumablesType::SKIP_TAXI), tickets - 1);

    // He stands there, and hears how it goes on.
    auto heard = [] { return Manager::instance->GUIMessage->CurrentMessage(); };
    EXPECT_TRUE(Until([&] { return heard() && heard()->key.starts_with("com_support_taxi_roll"); }));

    // Who dawdles all the same reads it in the debrief.
    level()->marks.TaxiwayPath.Lose(0.5f, "cost_stood");
    EXPECT_EQ(level()->marks.TaxiwayPath.Why(), "cost_stood");
}
