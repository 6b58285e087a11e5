#pragma once
#include "../backend/client_test.h"
#include "engagement/ads/ad_controller.h"

namespace game {

// An ad network whose films end when the test says so.
struct Cinema : AdNetwork {
    std::string began, shown, viewer;
    Unit* playing = nullptr;
    bool hasFilms = true;
    void SetUserId(const std::string& id) override { viewer = id; }
    void SetConsent(bool given) override { began += given ? "followed, " : "not followed, "; }
    void Initialize() override { began += "begins", initialized({true, "IT"}); }
    void Load(Unit& unit) override { hasFilms ? unit.loaded({"unit", "net", 0.5}) : unit.loadFailed(); }
    void Show(Unit& unit, const std::string& placement) override { shown += placement + " ", playing = &unit, unit.displayed(); }
    void ShowDiagnostics() override {}
    void End(bool seen = true) {
        auto& unit = *std::exchange(playing, nullptr);
        if (seen) unit.rewarded();
        unit.revenuePaid({"unit", "net", 0.5});
        unit.hidden();
    }
};
struct WithCinema {                                    // before anybody logs in
    Cinema* cinema = new Cinema;
    WithCinema() { AdNetwork::Set(std::unique_ptr<AdNetwork>(cinema)); }
};
struct Films : WithCinema, ClientTest {
    AdController& ads = AdController::Instance();
    std::string log;
    Films() { Answered(); }
    Callback<> Say(const char* what) { return {nullptr, [this, what] { log += what; }}; }
    std::string Log() { return std::exchange(log, {}); }
};

}  // namespace game
