#pragma once
#include "engine/ui_kit.h"
#include "ui/ui_messages.h"

namespace game {

class UIBaseButton;

// The standard popup: a title, a message, one or two answers. Ask for it through the UI manager.
class UIPopupContent : public UIContent {
public:
    using Layout = PopupMessage::Layout;
    void InitWithParamsKey(PopupMessage message);                        // texts are localisation keys
    void InitWithParamsStrings(PopupMessage message);
    void SetLayout(Layout layout);
    void SetPositiveIcon(const SpriteAtlas& atlas, std::string_view spriteName);
    void SetNegativeIcon(const SpriteAtlas& atlas, std::string_view spriteName);
    void OnPositiveButtonPressed() { Answer(m_positiveCallback); }
    void OnNegativeButtonPressed() { Answer(m_negativeCallback); }
    bool ContentBackNavigation() override;                               // the back key is the negative answer

protected:
    void ContentWillAppear() override;
    void ContentWillDisappear() override;

private:
    void Answer(const Callback<>& callback);
    void ShowPicture(const std::string& name);
    bool IsBelowAPage() const;
    Ref<Label> m_titleText, m_messageText;
    Ref<UIBaseButton> m_positiveButton, m_negativeButton, m_bgButton, m_closeButton;
    std::vector<Ref<UISceneAnimator>> m_animatorsWillAppear;             // and backwards when it goes
    std::vector<Ref<Node>> m_infoLayoutObjs, m_errorLayoutObjs;
    Ref<Image> m_mainImage;
    std::vector<std::string> m_popupImagesName;                          // in PopupImages/, one for each layout
    std::map<std::string, std::string> m_popupImageOf;                   // in its place, by the key of the message
    FIELDS(m_titleText, m_messageText, m_positiveButton, m_negativeButton, m_bgButton, m_closeButton, m_animatorsWillAppear,
           m_infoLayoutObjs, m_errorLayoutObjs, m_mainImage, m_popupImagesName, m_popupImageOf)
    Callback<> m_positiveCallback, m_negativeCallback;
};

}  // namespace game
