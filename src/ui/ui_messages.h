#pragma once
#include "ui/ui_content.h"

namespace game {

// What the UI manager's ready-made contents are to show. Only what is named differs from the usual:
//     ui->ShowPopupContentKey({.title = "popup_exit_title", .positive = "popup_exit_ok", .positiveCallback = {this, &Home::Quit}});
// An empty button text means no such button. Callbacks run after the content has hidden, at most once.
struct PopupMessage {
    INNER_ENUM(Layout, CUSTOM = -1, INFO, ERROR)                         // ERROR: a failure; CUSTOM: without its picture
    std::string title, message, positive, negative;
    Callback<> positiveCallback, negativeCallback;
    Layout layout = Layout::INFO;
    INNER_ENUM(Answer, POSITIVE, NEGATIVE)
    Answer invitesTo = Answer::POSITIVE;                                 // the yellow key
    bool clickableOnBG = true;                                           // its cross, and a tap beside it, are the last answer
    UIContent::QueuePushMode queuePushMode = UIContent::QueuePushMode::DEFAULT;
    UIContent::QueueBufferId queueBufferId = UIContent::QueueBufferId::DEFAULT;
};

// A banner that goes away by itself.
struct OverlayMessage {
    INNER_ENUM(Layout, CUSTOM = -1, INFO, ERROR, FULLSCREEN, INFO_NOT_SELECTABLE)        // FULLSCREEN: nothing under it can be touched
    std::string message;
    Layout layout = Layout::INFO;
    std::optional<float> autoCloseTime;                                  // seconds, below 0: stays; none: the template's own
    Callback<> selectCallback, dismissCallback;
    UIContent::QueuePushMode queuePushMode = UIContent::QueuePushMode::DEFAULT;
    UIContent::QueueBufferId queueBufferId = UIContent::QueueBufferId::DEFAULT;
};

// A bubble beside whatever it explains, with up to two buttons.
struct ToolTipMessage {
    std::string text, button1Label;
    Callback<> button1Action;
    std::string button2Label, button2Value;                              // the value stands beside the label: a price
    Callback<> button2Action;
};

// Somebody talks to the player, line by line.
struct Dialogue {
    INNER_ENUM(CharacterSide, LEFT, RIGHT)
    INNER_ENUM(CharacterID, MANAGER)
    INNER_ENUM(BackgroundType, DARK_SKIP, CLEAR_SKIP, CLEAR_SKIP_HIGHTLIGHT, CLEAR_NOSKIP)   // SKIP: a tap goes on to the next line
    std::vector<std::string> lines;                                      // localisation keys
    CharacterID character = CharacterID::MANAGER;
    CharacterSide side = CharacterSide::LEFT;
    BackgroundType background = BackgroundType::DARK_SKIP;
    Callback<> endCallback;
    int dialogWidth = -1;                                                // canvas units; -1: as the text needs
    int orderInLayerOffset = 0;                                          // puts the speaker above contents that cover the dialogue
};

}  // namespace game
