#include "flight/overlay/text_message_entity.h"

#include "app/master.h"
#include "app/texts/localization.h"
#include "flight/overlay/gui_message.h"
#include "flight/overlay/manager.h"
#include "world/rw_main.h"

namespace game {

const char* TextMessageEntity::getSpriteNameFromCharacter(Character character) {
    switch (character) {
        case Character::CoPilot: return "char_copilot";
        case Character::Tower: return "char_tower";
        case Character::Crew: return "char_crew";
        default: return DefaultExpression;
    }
}

// UTF-16 units, by which the reading time is reckoned.
static int Units(std::string_view text) {
    int units = 0;
    for (uint8_t c : text) units += (c & 0xC0) != 0x80 ? 1 + (c >= 0xF0) : 0;
    return units;
}

std::shared_ptr<TextMessageEntity> TextMessageEntity::CreateLocalized(const std::string& text) { return CreateLocalized(text, {}); }
std::shared_ptr<TextMessageEntity> TextMessageEntity::CreateLocalized(const std::string& text, const MessageOptions& options) {
    auto message = std::make_shared<TextMessageEntity>();
    if (!text.empty()) {
        message->key = text;
        message->text = Localization::Get(text);

        // No blue path is drawn there: what would speak of it has a row of its own.
        if (Master::SimulationMode) message->text = Localization::GetOrDefault(text + "_simulation", message->text);
        if (!options.localizationParams.empty()) message->text = Format(Culture::Device(), message->text, options.localizationParams);
        const int length = Units(message->text);
        message->duration = 0.8f * float(Localization::Instance().CurrentLanguage() == "chinese" ? length / 9 + 6 : length / 15 + 3);
    }
    if (options.hideAtEnd) message->duration += 0.33f;                   // in which it slides out
    if (options.duration != -1) message->duration = options.duration;
    message->character = getSpriteNameFromCharacter(options.character);
    message->urgency = options.urgency;
    message->hideAtEnd = options.hideAtEnd;
    return message;
}

TextMessageEntity::Character TextMessageEntity::Teacher() {
    return RW_Main::Activity && RW_Main::Activity->isExam() ? Character::License : Character::CoPilot;
}

static Ref<GUIMessage> Box() { return Manager::instance ? Manager::instance->GUIMessage : Ref<GUIMessage>(); }
void TextMessageEntity::Show() { if (auto box = Box()) box->DisplayMessage(shared_from_this()); }
void TextMessageEntity::Hide() { if (auto box = Box()) box->HideMessage(); }


std::shared_ptr<TextMessagePool> TextMessagePool::Of(float minSecondsBetweenMessage, const std::vector<std::string>& keys) {
    Messages messages;
    for (auto& key : keys) messages.push_back(TextMessageEntity::CreateLocalized(key, {.character = TextMessageEntity::Teacher()}));
    return std::make_shared<TextMessagePool>(minSecondsBetweenMessage, std::move(messages));
}
bool TextMessagePool::ShowIfCan() {
    auto box = Box();
    if (m_messages.empty() || !box || (!repeat && m_allShown) || Time::now < m_nextValidTimeToShowMessage || box->isProcessingAMessage())
        return false;
    m_messages[m_nextMessageIndex]->Show();
    m_nextMessageIndex = (m_nextMessageIndex + 1) % m_messages.size();
    m_allShown = m_allShown || m_nextMessageIndex == 0;
    m_nextValidTimeToShowMessage = Time::now + minSecondsBetweenMessage;
    return true;
}

}  // namespace game
