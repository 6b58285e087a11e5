#pragma once
#include "devtools/cheatpanel/cheat_panel_context.h"

namespace game {

// Tells once a frame that it is there.
class IUpdateDispatcher : public Object {
public:
    Event<> OnUpdate;
    virtual void DoInLateUpdate(std::function<void()> action) = 0;       // once, at the end of this frame
    virtual void Stop() = 0;                                             // no frame is told from here on
};
class TaskUpdateDispatcher : public IUpdateDispatcher {
public:
    TaskUpdateDispatcher() { Loop(this, m_stopped); }
    ~TaskUpdateDispatcher() override { Stop(); }
    void DoInLateUpdate(std::function<void()> action) override { AtTheEnd(std::move(action)); }
    void Stop() override { m_stopped.Cancel(); }
private:
    static Task<> Loop(Ref<TaskUpdateDispatcher> self, Token stopped);
    static Task<> AtTheEnd(std::function<void()> action);
    Token m_stopped;
};

// Runs buttons whose hotkey goes down. Its contexts are looked through in the order in which they came.
class CheatPanelHotkeyService : public Object {
public:
    explicit CheatPanelHotkeyService(std::shared_ptr<IUpdateDispatcher> updateDispatcher);
    ~CheatPanelHotkeyService() override { Dispose(); }
    void RegisterContext(CheatPanelContext& context);                    // throws when it is disposed
    void UnregisterContext(const CheatPanelContext& context);
    void Dispose();
private:
    void LookAtTheKeys();
    std::shared_ptr<IUpdateDispatcher> m_updateDispatcher;               // null once it is disposed
    std::vector<Ref<CheatPanelContext>> m_registeredContexts;
};

// What code outside the library calls. A context that is not named is the default one.
//     CheatPanelService::RegisterInstanceCheats(*this);                  its class has a table: CHEATS, in cheat_table.h
//     CheatPanelService::UnregisterInstanceCheats(*this);                before it goes
class CheatPanelService {
public:
    static inline bool Enabled = true;                                   // off: nothing is registered, changed or run
    static inline std::shared_ptr<CheatPanelContext> DefaultContext;     // none before the first Reset
    static void Reset() { DefaultContext = std::make_shared<CheatPanelContext>(); }

    // none: all
    static void InitAttributedCheats(std::optional<std::vector<std::string>> modules = {}, Ref<CheatPanelContext> context = {});
    static void RegisterInstanceCheats(Object& instance, Ref<CheatPanelContext> context = {});
    static void UnregisterInstanceCheats(Object& instance, Ref<CheatPanelContext> context = {});
    static std::unique_ptr<CheatPanelHotkeyService> SubscribeHotkeys(
        std::shared_ptr<IUpdateDispatcher> updateDispatcher = {}, Ref<CheatPanelContext> context = {});
};

}  // namespace game
