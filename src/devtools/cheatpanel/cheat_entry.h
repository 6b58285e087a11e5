#pragma once
#include "devtools/cheatpanel/boxed.h"

namespace game {

// How an entry of the cheat panel reads and behaves, whatever its kind.
struct CheatOptions {
    std::string Name, Description;                                       // empty: no such line
    std::optional<std::string> CategoryId;                               // none: the one that its group belongs to
    std::optional<std::string> GroupId;
    float SortOrder = 0;                                                 // within its group
    float HeightMult = 1;                                                // of a row's usual height
    bool CloseAfterApply = false;
    bool AutoUpdate = false;                                             // the value is read again each frame,
    double AutoUpdatePeriod = 0;                                         // or after so many seconds
    std::function<bool()> Enabled;                                       // none: always
    bool SuppressExceptions = true;                                      // an error shows on the entry, and ends there
};

struct CheatEntry {
    CheatOptions Options;
    explicit CheatEntry(CheatOptions options) : Options(std::move(options)) {}
    virtual ~CheatEntry() = default;
    bool IsEnabled() const { return !Options.Enabled || Options.Enabled(); }
};

// Something to read, and to change where it has a setter.
struct CheatEntryValue : CheatEntry {
    using Getter = std::function<Boxed()>;
    using Setter = std::function<void(const Boxed&)>;
    const BoxedType& ValueType;
    Getter GetValue;
    Setter SetValue;                                                     // none: it can only be read
    bool ScrollableByDragging = false;                                   // a long text
    CheatEntryValue(const BoxedType& type, Getter get, Setter set, CheatOptions options)
        : CheatEntry(std::move(options)), ValueType(type), GetValue(std::move(get)), SetValue(std::move(set)) {}
    CheatEntryValue(const BoxedType& type, Getter get, bool scrollable, CheatOptions options)
        : CheatEntry(std::move(options)), ValueType(type), GetValue(std::move(get)), ScrollableByDragging(scrollable) {}

    // as it was typed. False: nothing to change. Throws when it doesn't fit
    bool TrySetValue(const Boxed& newValue);
};

// One of several values.
struct CheatEntrySelectValue : CheatEntry {
    struct Element {
        std::string Name;
        Boxed Value;
        Element(const std::string& name, Boxed value);
    };
    using List = std::function<std::vector<Element>()>;
    const BoxedType& ValueType;
    List Values;
    std::function<std::optional<Element>()> SelectedValue;               // none: there is nothing to choose
    std::function<void(const Element&)> OnValueSelected;
    bool AddDefaultValue = false;                                        // the list begins with what the type is by itself
    CheatEntrySelectValue(const BoxedType& type, CheatOptions options) : CheatEntry(std::move(options)), ValueType(type) {}
};

// Something to do. Keys go by their names: "F5", "LeftShift".
struct CheatEntryButton : CheatEntry {
    std::function<void()> Action;
    std::string Hotkey;                                                  // empty: none
    std::vector<std::string> HotkeyModifiers;                            // held with it; others may be, too
    CheatEntryButton(std::function<void()> action, std::string hotkey, std::vector<std::string> modifiers, CheatOptions options)
        : CheatEntry(std::move(options)), Action(std::move(action)), Hotkey(std::move(hotkey)), HotkeyModifiers(std::move(modifiers)) {}

    void InvokeAction();                                                 // unless it is switched off
};

}  // namespace game
