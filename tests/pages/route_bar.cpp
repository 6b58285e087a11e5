#include "../engine/world_test.h"
#include "pages/hub/air_route_progress_bar.h"
#include "world/rw_main.h"
using namespace game;

struct RouteBar : WorldTest {};

TEST_F(RouteBar, ShowsWhatTheNextRoutesBringAndOneThingBeyond) {
    TitleTables tables;
    auto add = [](auto& table, auto row) { table.push_back(std::make_shared<decltype(row)>(std::move(row))); };
    for (auto [level, route] : {std::pair(1, 0), {2, 10}, {3, 25}, {4, 30}, {5, 60}}) add(tables.levelData, LevelData{level, route});
    for (int route : {0, 12, 30}) add(tables.hubData, HubData{.Hub = RW_Main::EndOfGameAirport->Ident, .Route = route});
    add(tables.workersData, WorkersData{.Worker = 1, .Route = 15});
    add(tables.rankData, RankData{1, 1});
    add(tables.rankData, RankData{2, 3});
    for (auto* name : {"Avro", "Boeing"}) {
        LicenseData zero;
        zero.LicenseName = "-";
        zero.Level = 3;
        zero.Airplane = std::make_shared<AirplaneData>();
        zero.Airplane->AirplaneName = name;
        add(tables.licenseZeroData, zero);
    }
    auto told = [&](int count) {
        std::string all;
        for (auto& one : ObjectiveItemData::Ahead(tables, count, AirRouteProgressBar::Range))
            all += Format("{0} {1}{2}, ", Name(one.objectiveType), one.route, one.beyond ? " beyond" : "");
        return all;
    };
    EXPECT_EQ(told(10), "LEVEL 10, HUB 12, PILOT 15, LEVEL 25, AIRPLANE 25, RANK 25, LEVEL 30 beyond, HUB 30 beyond, ");
    EXPECT_EQ(told(31), "LEVEL 60 beyond, ");
    EXPECT_EQ(told(61), "");
    EXPECT_EQ(ObjectiveItemData::Ahead(tables, 20, 10)[1].Name(), "Avro +1") << "both come with one level";
}
