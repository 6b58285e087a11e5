/*
 * Changes values and runs actions for the panel, and does neither while the panel service is
 * disabled.
 */
#include "devtools/cheatpanel/cheat_entry.h"

#include "devtools/cheatpanel/cheat_panel_context.h"
#include "devtools/cheatpanel/cheat_panel_service.h"

namespace game {

bool CheatEntryValue::TrySetValue(const Boxed& newValue) {
    if (!CheatPanelService::Enabled) return false;
    // Texts are compared, not the Boxed values: a typed "5" is a string and would never equal the
    // int 5.
    if (!SetValue || GetValue().Text() == newValue.Text()) return false;
    if (!ValueType.read) throw std::invalid_argument("Type " + ValueType.name + " is not supported");
    SetValue(ValueType.read(newValue.Text()));
    return true;
}

CheatEntrySelectValue::Element::Element(const std::string& name, Boxed value)
    : Name(!value ? CheatPanelContext::NullValueName : name.empty() ? CheatPanelContext::EmptyValueName : name), Value(std::move(value)) {}

void CheatEntryButton::InvokeAction() {
    if (CheatPanelService::Enabled && IsEnabled()) Action();
}

}  // namespace game
