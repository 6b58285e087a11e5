#pragma once
#include "ui/update_every_base.h"

namespace engine {
class Image;
class Label;
class Sprite;
}

namespace game {

class SingleControlManager_Hider;
class TextMessageEntity;

// The strip at the top in which the co-pilot, the tower, the crew or the examiner speak: one message at a time, the urgent ones first. Its
// clock stands still while the game is paused.
class GUIMessage : public Component {
public:
    void DisplayMessage(std::shared_ptr<TextMessageEntity> _message);    // at once, or as soon as it is its turn
    void SayAtOnce(std::shared_ptr<TextMessageEntity> message);          // whoever speaks: it saves lives
    bool isProcessingAMessage() const;                                   // somebody speaks, or has just finished
    bool isAvailable() const;                                            // nobody does, and nobody waits
    void HideMessage();                                                  // slides out
    void Stop();                                                         // ends the current message
    void TakeBackWarnings();                                             // urgent ones, and advice: what they speak of hasn't happened
    void skipMessage();                                                  // the same, as the player's wish: the step goes on, too
    void SetSkipButtonEnabled(bool enabled);                             // the strip itself is that button
    const std::shared_ptr<TextMessageEntity>& CurrentMessage() const { return m_currentMessage; }

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void Hided();                                                        // it has slid out
    void Show(std::shared_ptr<TextMessageEntity> message);
    void KeepPace();                                                     // in fast time one reads no faster
    void MakeRoom();                                                     // for more lines than usual
    Task<> LoadFaces();

    Ref<engine::Label> m_Label;
    Ref<engine::Image> m_Face;
    Ref<Component> m_backgroundButton;
    Ref<SingleControlManager_Hider> m_autoHider;
    Ref<AudioSource> m_sound;                                            // of a message without a voice
    // what the radio says to a message: {"com_approach": "RadarApproach"}
    std::unordered_map<std::string, std::string> m_voices;
    std::vector<std::string> m_alwaysWritten;          // without subtitles, too
    double m_timeEnd = -1, m_timeHide = -1;                              // of the scene's clock
    float m_duration = 0;                                                // seconds
    double m_pace = 1;                                                   // of that clock, for who reads
    std::vector<std::shared_ptr<TextMessageEntity>> m_messageList;       // that wait
    std::shared_ptr<TextMessageEntity> m_currentMessage, m_removableTempMessage;
    std::vector<std::shared_ptr<engine::Sprite>> m_faces;                // of all who may speak, there before they do
    FIELDS(m_Label, m_Face, m_backgroundButton, m_autoHider, m_sound, m_voices, m_alwaysWritten)
    METHODS(skipMessage, Hided)
};

// Offers to skip what is long: the way over the airport, the cruise.
class GUI_SkipButton : public UpdateEveryBase {
public:
    void Show();
    void Hide() { node->SetActive(false); }
protected:
    void UpdateEvery() override;
private:
    Ref<Node> m_child;                                                   // on the ground only
    FIELDS(m_child)
};

}  // namespace game
