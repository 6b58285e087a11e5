#include "flight/overlay/cargo_view.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "engine/ui_kit.h"
#include "foundation/app_utils.h"

namespace game {

COMPONENT(CargoHUDView)
COMPONENT(GUI_Challenger)

void CargoHUDView::Setup(const CargoViewModel& model) {
    auto write = [](const Ref<Label>& label, const std::string& text) { if (label) label->SetText(text); };
    write(m_damageLabel, Format(Master::AppCulture, "{0:P0}", model.Damage));
    if (m_damageSlider) m_damageSlider->SetValue(model.Damage);
    write(m_deliverCounter, Format("{0}/{1}", model.DroppedCargo, model.MaxCargo));
    write(m_deliverTimer, AppUtils::FormatPrettyTimeCeil(model.TimeLeft));
    write(m_deliverTimerLabel, Format(Localization::Get("cargo_event_flight_goal"), model.MaxCargo));
}

}  // namespace game
