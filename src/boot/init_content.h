#pragma once
#include "app/loading/loading_content.h"
#include "model/server.h"

namespace game {

class ServerPlayFabGame;

// The boot page: gets everything ready at once, texts, the world and the player, says what it is doing, and opens the menu.
class InitContent : public LoadingContent {
protected:
    void ContentDidLoad() override;
    void ContentWillAppear() override;
    void ContentDidAppear() override;
    void ContentWillUnload() override;

private:
    Task<> AskToBeginAgain();
    Task<> Prepare();
    Task<> LoadTexts();                               // these fail with a Failure, which the player is told
    Task<> LoadWorld();
    Task<> LogIn();
    void OnLogin(const LoginResult& login);
    void OnLoginStep(const std::string& step) { SetLoadingInfo(step); }
    Task<> LoadAirports();
    Task<> ChooseSegment();
    Task<> OpenMenu();
    void ScheduleReminders();

    struct Failure : std::exception {
        std::string message;                          // what the player reads: a key
        std::string report;                           // what the log has; empty where it was told already
        std::optional<int> code;                      // of an error, for the support desk
        Failure(std::string message, std::string report, std::optional<int> code = {}) :
            message(std::move(message)), report(std::move(report)), code(code) {}
    };
    Task<> ShowError(Failure failure);                // its button begins anew
    void ShowErrorText(const std::string& key) { ShowError(Failure(key, "")); }

    // The bar: a part for each step that is done, and in between it creeps on, so that no other sign of work is needed. The step's name is
    // marked behind the text.
    static constexpr int steps = 4;                   // texts, world, login, player
    void CompleteStep(const char* step);
    void OnUpdate() override;
    int m_completedSteps = 0;
    float m_barProgress = 0;
    double m_nextCreepTime = 0;
};

}  // namespace game
