#pragma once
#include "app/loading/loading_content_simple.h"

namespace game {

class WebView;

// Refreshes the remote configuration, shows the privacy policy when there is a new one, and loads the intro scene.
class PrivacyConsent : public Component {
public:
    static inline Event<> RemoteConfigArrived, PrivacyAccepted;          // for whoever measures the start

    void GoToPrivacyLink();
    void AcceptPrivacy();

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    bool DownloadDue() const;
    Routine DownloadRemoteConfig();
    void CheckPrivacyUpdate();
    void LoadIntroScene();

    static constexpr float NetworkTimeout = 5;                           // seconds of frame time
    Ref<LoadingContentSimple> m_loadingContent;
    Ref<Node> m_privacyPanel;
    Ref<WebView> m_webView;                                              // for the whole policy
    Ref<Label> m_titleLabel, m_descriptionLabel, m_linkLabel, m_acceptLabel;
    std::string m_privacyVersion;                                        // that the player accepted, or is asked to
    bool m_introLoadStarted = false;
    FIELDS(m_loadingContent, m_privacyPanel, m_webView, m_titleLabel, m_descriptionLabel, m_linkLabel, m_acceptLabel)
    METHODS(GoToPrivacyLink, AcceptPrivacy)
};

}  // namespace game
