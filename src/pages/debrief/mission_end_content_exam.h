#pragma once
#include "engine/ui/blocks.h"
#include "pages/briefing/warnings_view.h"
#include "pages/debrief/mission_end_content_base.h"
#include "pages/hangar/airplane_licenses_item_view.h"

namespace game {

class LicenseData;

// After an exam, or when a passed one was flown again.
class MissionEndContentExam : public MissionEndContentBase {
protected:
    void ShowDebrief() override;
    void SendRequests(bool practice);
private:
    void Sparkle();
    void Unlock();                                     // a new licence
    std::shared_ptr<LicenseData> m_licenseData;
    Ref<Label> m_title, m_name, m_failure;
    Ref<Box> m_card;                                   // behind the words when it was lost; who has passed has light behind them
    Ref<Caption> m_letter;
    Ref<Node> m_medal;                                 // that a new licence brings
    Ref<AirplaneLicensesItemView> m_airplane;          // with its exams: the one just passed lights up
    Ref<WarningsView> m_warnings;
    FIELDS(m_card, m_title, m_name, m_failure, m_letter, m_medal, m_airplane, m_warnings)
};

}  // namespace game
