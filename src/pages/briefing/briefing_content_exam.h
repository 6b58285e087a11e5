#pragma once
#include "engine/ui/blocks.h"
#include "pages/briefing/warnings_view.h"
#include "pages/briefing/briefing_content_base.h"

namespace game {

// Before an exam, or when one that was passed is flown again: what will happen, and where.
class BriefingContentExam : public BriefingContentBase {
protected:
    void Init(const std::shared_ptr<RW_FlightActivity>& flightActivity) override;
    void OnAirplaneLoaded(const AirplaneAssetResult& result) override;   // nobody has to be asked for it
    void ContentWillAppear() override;

private:
    bool IsPassed() const;
    void OnStartExam();
    void OnSkip();
    Ref<Label> m_name, m_description, m_airport, m_airplane;
    Ref<Caption> m_letter;
    Ref<WarningsView> m_warnings;
    Ref<UIBaseButton> m_startExamButton, m_instantExamButton;
    FIELDS(m_name, m_description, m_airport, m_airplane, m_letter, m_warnings, m_startExamButton, m_instantExamButton)
};

}  // namespace game
