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
    void ScheduleReminders();
    void Retry();
};

}  // namespace game
