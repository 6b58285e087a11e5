/*
 * Runs cheat buttons by hotkey and lets other code fill a context from the cheat tables. The
 * dispatcher raises OnUpdate in each frame, the hotkey service then walks its contexts, and the
 * action of a matching button is put off until the end of that frame. The entry functions do
 * nothing while Enabled is off; otherwise they take the given context or the default one, which
 * Reset must have made before.
 */
#include "devtools/cheatpanel/cheat_panel_service.h"

#include "devtools/cheatpanel/cheat_table.h"

namespace game {

// ---- Frames -----------------------------------------------------------------------------------------------------------------------------
Task<> TaskUpdateDispatcher::Loop(Ref<TaskUpdateDispatcher> self, Token stopped) {
    for (;;) {
        co_await NextFrame();
        // The object may have gone or been stopped during the wait, so this comes before self is
        // used.
        if (!self || stopped.Result().Finished()) co_return;
        self->OnUpdate();
    }
}
// Static, with the action taken by value: an action already handed over still runs after Stop.
Task<> TaskUpdateDispatcher::AtTheEnd(std::function<void()> action) {
    co_await EndOfFrame();
    action();
}

// ---- Hotkeys ----------------------------------------------------------------------------------------------------------------------------
CheatPanelHotkeyService::CheatPanelHotkeyService(std::shared_ptr<IUpdateDispatcher> updateDispatcher) :
    m_updateDispatcher(std::move(updateDispatcher)) {
    m_updateDispatcher->OnUpdate.Add(this, &CheatPanelHotkeyService::LookAtTheKeys);
}
void CheatPanelHotkeyService::RegisterContext(CheatPanelContext& context) {
    if (!m_updateDispatcher) throw std::logic_error("CheatPanelHotkeyService was disposed and can not be used");
    // A context registered twice is kept once and moves to the end of the order.
    UnregisterContext(context);
    m_registeredContexts.push_back(&context);
}
void CheatPanelHotkeyService::UnregisterContext(const CheatPanelContext& context) {
    std::erase_if(m_registeredContexts, [&](auto& known) { return known == &context; });
}
void CheatPanelHotkeyService::Dispose() {
    // The member is null before Stop is called, so a second Dispose, such as the destructor's,
    // does nothing.
    if (m_updateDispatcher) std::exchange(m_updateDispatcher, nullptr)->Stop();
}

// An action may register and remove entries: it runs once all of them were looked through.
void CheatPanelHotkeyService::LookAtTheKeys() {
    for (auto& context : m_registeredContexts) {
        if (!context) continue;
        for (auto& entry : context->Entries()) {
            auto button = std::dynamic_pointer_cast<CheatEntryButton>(entry);
            if (!button || button->Hotkey.empty() || !Input::KeyDown(button->Hotkey)) continue;
            // Modifiers only have to be held, and other held keys do not matter: a button on K
            // alone also runs on Ctrl+K.
            if (!std::ranges::all_of(button->HotkeyModifiers, [](auto& key) { return Input::Key(key); })) continue;
            // The copied pointer keeps the button alive until the end of the frame, even if its
            // entry is removed before.
            m_updateDispatcher->DoInLateUpdate([button] { button->InvokeAction(); });
        }
    }
}

// ---- The way in -------------------------------------------------------------------------------------------------------------------------
static CheatPanelContext& Or(const Ref<CheatPanelContext>& context) {
    if (context) return *context;
    if (!CheatPanelService::DefaultContext) throw std::logic_error("there is no default context: CheatPanelService::Reset makes one");
    return *CheatPanelService::DefaultContext;
}

void CheatPanelService::InitAttributedCheats(std::optional<std::vector<std::string>> modules, Ref<CheatPanelContext> context) {
    if (!Enabled) return;
    if (!modules) {
        modules.emplace();
        // Each module goes in once, or its tables would be registered once per mention: tables of
        // A, B and A give A, B.
        for (auto* table : CheatTable::All())
            if (std::ranges::find(*modules, table->module) == modules->end()) modules->push_back(table->module);
    }
    CheatPanelReflectionUtils::InitAttributedCheats(Or(context), *modules);
}
void CheatPanelService::RegisterInstanceCheats(Object& instance, Ref<CheatPanelContext> context) {
    if (Enabled) CheatPanelReflectionUtils::InitAttributedCheats(Or(context), instance);
}
void CheatPanelService::UnregisterInstanceCheats(Object& instance, Ref<CheatPanelContext> context) {
    // The address is the key the entries were registered under; the context must be the same as
    // then.
    if (Enabled) Or(context).UnregisterRequestor(&instance);
}
std::unique_ptr<CheatPanelHotkeyService> CheatPanelService::SubscribeHotkeys(
    std::shared_ptr<IUpdateDispatcher> updateDispatcher, Ref<CheatPanelContext> context) {
    if (!Enabled) return {};
    // The caller has to keep the result, as its destructor stops the dispatcher.
    auto hotkeys = std::make_unique<CheatPanelHotkeyService>(
        updateDispatcher ? updateDispatcher : std::make_shared<TaskUpdateDispatcher>());
    hotkeys->RegisterContext(Or(context));
    return hotkeys;
}

}  // namespace game
