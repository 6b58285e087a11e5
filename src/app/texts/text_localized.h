#pragma once
#include "engine/ui_kit.h"

namespace game {

// A label that shows a translated text. In a template: {"type": "TextLocalized", "editorKey": "popup_exit_title"}; the label is the
// one on the same node unless `m_text` names another.
class TextLocalizedBase : public Component {
public:
    Ref<Label> TextComponent() const;
    std::string GetText() const;
    virtual void SetText(std::string i_text) = 0;
    void SetText(const std::string& i_text, int max, const std::string& delimiter);          // at most `max` characters, then the delimiter
    virtual void SetKey(std::string nKey) = 0;
    void SetUpperCase(bool toUpperCase);
    void UpdateText() { Show(GetLocalizedText()); }                      // after the language has changed
    void SetSize(float size);
    void SetColor(Color color);
    void SetComponentFontStyle(std::string style);                       // "body", "title"

protected:
    void OnCreate() override;
    virtual std::string GetLocalizedText() const = 0;
    virtual bool HasKey() const = 0;
    void Translate();                                                    // the language has changed
    void Show(std::string text);

    Ref<Label> label;
    bool upperCase = false;
};

class TextLocalized : public TextLocalizedBase {
public:
    using TextLocalizedBase::SetText;
    void SetText(std::string i_text) override;                           // forgets the key
    void SetKey(std::string nKey) override;

protected:
    std::string GetLocalizedText() const override;
    bool HasKey() const override;

private:
    std::string m_editorKey, m_dictionaryKey;
    FIELDS(label, upperCase, m_editorKey, m_dictionaryKey)
};

// The same with an English text for keys that have no translation.
class TextProLocalized : public TextLocalizedBase {
public:
    using TextLocalizedBase::SetText;
    void SetText(std::string i_text) override { Show(std::move(i_text)); }
    void SetKey(std::string nKey) override;

protected:
    std::string GetLocalizedText() const override;
    bool HasKey() const override;
    std::string m_dictionaryKey, m_englishFallback;

private:
    FIELDS(label, upperCase, m_dictionaryKey, m_englishFallback)
};

// And with another key inside the text, "Fly the {airplane_a1}", translated as well.
class TextProLocalizedRegex : public TextProLocalized {
protected:
    std::string GetLocalizedText() const override;
};

// Writes one text into a label as soon as there are texts.
class LocalizeUILabel : public Component {
protected:
    void OnStart() override;

private:
    void Write();
    Ref<TextLocalized> m_labelToLocalize;
    std::string m_key;
    FIELDS(m_labelToLocalize, m_key)
};

}  // namespace game
