#pragma once
#include "engine/ui_kit.h"
#include "features/events/event_model.h"
#include "foundation/i_setupable.h"

namespace game {

// Shows what an event asks of those who want to enter. Which one shows which condition is told by the lobby's tile.
class EventEntryConditionViewer : public Component {
public:
    virtual void Display(const std::shared_ptr<EventModel>& event) = 0;
};

class EventEntryInfoConditionViewer : public EventEntryConditionViewer { // always the same words
public:
    void Display(const std::shared_ptr<EventModel>&) override {}
};

// An airplane of the event: one that the player can't use yet is dim.
class EventEntryAirplanePreview : public Component, public ISetupable<std::shared_ptr<PlaneStateModel>> {
public:
    void Setup(const std::shared_ptr<PlaneStateModel>& plane) override;
private:
    Ref<Node> m_checkMark;
    Ref<Label> m_airplaneName;
    FIELDS(m_checkMark, m_airplaneName)
};

// One of these airplanes must be the player's own: those that he has wear a tick.
class EventEntryAirplaneConditionViewer : public EventEntryConditionViewer {
public:
    void Display(const std::shared_ptr<EventModel>& event) override;
private:
    Ref<Node> m_airplanes;
    Ref<EventEntryAirplanePreview> m_template;
    FIELDS(m_airplanes, m_template)
};

// Nothing is asked: these airplanes can be flown in it.
class EventEntryNoneConditionViewer : public EventEntryConditionViewer {
public:
    static constexpr size_t LINE_MAX_PLANES_TO_SHOW = 2;               // on each of two lines
    void Display(const std::shared_ptr<EventModel>& event) override;
private:
    Ref<Node> m_parentFirstLine, m_parentSecondLine, m_secondLine;       // the last: with the number of those that have no room
    Ref<EventEntryAirplanePreview> m_template;
    Ref<Label> m_moreIndicator;
    Ref<Node> m_moreIndicatorHolder;
    float m_lineWidth = 504;                           // units
    FIELDS(m_lineWidth, m_parentFirstLine, m_parentSecondLine, m_secondLine, m_template, m_moreIndicator, m_moreIndicatorHolder)
};

// ---- The key below ----------------------------------------------------------------------------------------------------------------------

class EventEntryConditionButtonViewer : public EventEntryConditionViewer {
public:
    void Display(const std::shared_ptr<EventModel>&) override {}
protected:
    void OnCreate() override { node->Get<Button>()->clicked.Add(this, &EventEntryConditionButtonViewer::Enter); }
    virtual void Enter() = 0;
};

// Into the event. The page's yellow key is that of the first one in which the player is under way, or else of the most important one.
class EventEntryNoneConditionButtonViewer : public EventEntryConditionButtonViewer {
public:
    void Display(const std::shared_ptr<EventModel>& event) override;
protected:
    void Enter() override;
private:
    std::shared_ptr<EventModel> m_currentModel;
};

// To what is missing, each to its page.
class EventEntryFlightPassConditionButtonViewer : public EventEntryConditionButtonViewer { void Enter() override; };
class EventEntryHangarConditionButtonViewer : public EventEntryConditionButtonViewer { void Enter() override; };
class EventEntryShopConditionButtonViewer : public EventEntryConditionButtonViewer { void Enter() override; };

// The first condition, and a key that leads into the event or to what is still missing.
class LiveOpsEventTileConditionViewer : public Component {
public:
    void Refresh(const std::shared_ptr<EventModel>& event);
private:
    struct View {
        EntryConditionType type = EntryConditionType::None;
        Ref<EventEntryConditionViewer> viewer;         // a template
        FIELDS(type, viewer)
    };
    static void Show(Node& place, const std::vector<View>& views, EntryConditionType type, const std::shared_ptr<EventModel>& event);
    std::vector<View> m_tags, m_buttons;               // the first one also for conditions that have none
    Ref<Node> m_conditionViewerParent, m_buttonParent;
    FIELDS(m_tags, m_buttons, m_conditionViewerParent, m_buttonParent)
};

}  // namespace game
