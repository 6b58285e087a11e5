/*
 * Puts texts into labels and writes them again when localization reports success. The base class
 * finds the label and writes to it in Show, while the derived classes decide through
 * GetLocalizedText and HasKey which text that is. OnCreate shows a first text, then subscribes
 * Translate. LocalizeUILabel stands apart: it writes its text into a TextLocalized and
 * unsubscribes.
 */
#include "app/texts/text_localized.h"

#include "app/texts/localization.h"

namespace game {

COMPONENT(TextLocalized)
COMPONENT(TextProLocalized)
COMPONENT(TextProLocalizedRegex, TextProLocalized)
COMPONENT(LocalizeUILabel)

Ref<Label> TextLocalizedBase::TextComponent() const { return label ? label : node->Get<Label>(); }
void TextLocalizedBase::OnCreate() {
    Show(GetLocalizedText());
    Localization::Instance().InitializationSuccess.Add(this, &TextLocalizedBase::Translate);
}
// A text without a key must stay as it is: UpdateText would look it up as if it were a key, or put
// the English fallback in its place.
void TextLocalizedBase::Translate() { if (HasKey()) UpdateText(); }
std::string TextLocalizedBase::GetText() const {
    auto to = TextComponent();
    return to ? to->Text() : "";
}
void TextLocalizedBase::Show(std::string text) {
    if (auto to = TextComponent()) to->SetText(upperCase ? Upper(text, Culture::Device()) : std::move(text));
}
void TextLocalizedBase::SetText(const std::string& i_text, int max, const std::string& delimiter) {
    // The delimiter comes on top of `max`: "Airport" with 4 and "..." becomes "Airp...". The
    // comparison is signed, so a negative `max` leaves just the delimiter.
    SetText(int(Length(i_text)) > max ? Part(i_text, 0, std::max(max, 0)) + delimiter : i_text);
}
void TextLocalizedBase::SetUpperCase(bool toUpperCase) {
    upperCase = toUpperCase;
    UpdateText();
}
void TextLocalizedBase::SetSize(float size) { if (auto to = TextComponent()) to->SetFontSize(size); }
void TextLocalizedBase::SetColor(Color color) { if (auto to = TextComponent()) to->SetColor(color); }
void TextLocalizedBase::SetComponentFontStyle(std::string style) { if (auto to = TextComponent()) to->SetStyle(std::move(style)); }

void TextLocalized::SetText(std::string i_text) {
    m_dictionaryKey.clear();
    Show(std::move(i_text));
}
void TextLocalized::SetKey(std::string nKey) {
    // The editor key wins in GetLocalizedText, so the new key is stored but not shown.
    if (!m_editorKey.empty() && m_editorKey != nKey)
        LogError("the text " + m_editorKey + " stays: its template has it as editorKey, not as dictionaryKey");
    m_dictionaryKey = std::move(nKey);
    UpdateText();
}
std::string TextLocalized::GetLocalizedText() const {
    // With neither key set, the text already in the label serves as the key.
    return Localization::Get(!m_editorKey.empty() ? m_editorKey : !m_dictionaryKey.empty() ? m_dictionaryKey : GetText());
}

bool TextLocalized::HasKey() const { return !m_editorKey.empty() || !m_dictionaryKey.empty(); }
bool TextProLocalized::HasKey() const { return !m_dictionaryKey.empty(); }
void TextProLocalized::SetKey(std::string nKey) {
    m_dictionaryKey = std::move(nKey);
    UpdateText();
}
std::string TextProLocalized::GetLocalizedText() const {
    std::string text = m_dictionaryKey.empty() ? "" : Localization::Get(m_dictionaryKey);
    // Getting the key itself back counts as having no translation. An empty key compares "" with
    // "" and ends at the fallback too.
    return text == m_dictionaryKey ? m_englishFallback : text;
}
std::string TextProLocalizedRegex::GetLocalizedText() const {
    return m_dictionaryKey.empty() ? m_englishFallback
                                   : Localization::Instance().GetTextWithRegex(m_dictionaryKey).value_or(m_englishFallback);
}

void LocalizeUILabel::OnStart() {
    auto& localization = Localization::Instance();
    if (localization.IsValid()) return Write();
    // Subscribed before Initialize, so that a success reported during that call isn't missed.
    localization.InitializationSuccess.Add(this, &LocalizeUILabel::Write);
    localization.Initialize();
}
void LocalizeUILabel::Write() {
    Localization::Instance().InitializationSuccess.Remove(this, &LocalizeUILabel::Write);
    if (m_labelToLocalize) m_labelToLocalize->SetText(Localization::Get(m_key));
}

}  // namespace game
