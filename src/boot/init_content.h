#pragma once
#include "app/loading/loading_content.h"

namespace game {

// The boot page: gets everything ready, says what it is doing, and opens the menu.
class InitContent : public LoadingContent {
protected:
    void ContentWillAppear() override;
    void ContentDidAppear() override;

private:
    Task<> Prepare();
    Task<bool> LoadTexts();
    Task<bool> LoadWorld();
    void ShowError(const std::string& message);        // a key; its button begins anew
    void ScheduleReminders();
    void Retry();
};

}  // namespace game
