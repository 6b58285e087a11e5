#pragma once
#include "engine/engine.h"

namespace game {

struct MessageOptions;

// One thing that somebody says to the pilot.
//     TextMessageEntity::CreateLocalized("com_wind", {.character = TextMessageEntity::Character::CoPilot})->Show();
class TextMessageEntity : public std::enable_shared_from_this<TextMessageEntity> {
public:
    INNER_ENUM(MessageUrgency, Normal, Moderate, Priority)
    INNER_ENUM(Character, CoPilot, Tower, Crew, License)                 // the last: the examiner
    static constexpr const char* DefaultExpression = "char_license";

    // By a key, or an already formatted text.
    static std::shared_ptr<TextMessageEntity> CreateLocalized(const std::string& text);
    static std::shared_ptr<TextMessageEntity> CreateLocalized(const std::string& text, const MessageOptions& options);
    static const char* getSpriteNameFromCharacter(Character character);
    static Character Teacher();                                          // who explains things: the examiner in an exam, else the co-pilot

    std::string key, text;
    float duration = 6;                                                  // seconds; 0: until something ends it
    std::string character;                                               // the face
    MessageUrgency urgency = MessageUrgency::Normal;
    bool hideAtEnd = true;
    bool showed = false, isVisible = false;                              // it was on the screen; it is
    std::function<bool()> stillTrue;                                     // asked when its turn comes: somebody may have acted meanwhile

    void Show();
    static void Hide();                                                  // whoever speaks
};

struct MessageOptions {
    TextMessageEntity::Character character = TextMessageEntity::Character::License;
    TextMessageEntity::MessageUrgency urgency = TextMessageEntity::MessageUrgency::Normal;
    float duration = -1;                                                 // seconds; -1: as long as it takes to read
    bool hideAtEnd = true;                                               // the strip goes away behind it
    std::vector<Arg> localizationParams;
};

// Reminders, one after another, each when nobody else speaks. It begins anew after the last one, unless it is told not to.
class TextMessagePool {
public:
    using Messages = std::vector<std::shared_ptr<TextMessageEntity>>;
    float minSecondsBetweenMessage;
    bool repeat;

    TextMessagePool(float minSecondsBetweenMessage, Messages messages, bool repeat = true)
        : minSecondsBetweenMessage(minSecondsBetweenMessage), repeat(repeat), m_messages(std::move(messages)) {}
    // Said by whoever explains things.
    static std::shared_ptr<TextMessagePool> Of(float minSecondsBetweenMessage, const std::vector<std::string>& keys);
    bool ShowIfCan();                                                    // call it each frame; true when one is shown

private:
    Messages m_messages;
    double m_nextValidTimeToShowMessage = 0;                             // of the game's clock; 0: at once
    size_t m_nextMessageIndex = 0;
    bool m_allShown = false;
};

}  // namespace game
