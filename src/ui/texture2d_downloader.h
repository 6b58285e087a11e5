#pragma once
#include "engine/ui_kit.h"

namespace game {

// Shows a picture from the web, such as the face that a player has chosen. Until it is there, and when it can't be had, the old one stays.
class Texture2DDownloader : public Component {
public:
    void Download(const std::string& url);                               // a later call takes over; empty: only shows itself

protected:
    void OnDestroy() override { Stop(); }
    void Stop();                                                         // what is on its way isn't wanted any more
    virtual void Show(std::shared_ptr<Texture> picture) { m_target->SetTexture(std::move(picture)); }

private:
    Task<> Load(std::string url);
    Ref<RawImage> m_target;
    WebRequest m_downloader;
    int m_orders = 0;
    FIELDS(m_target)
};

}  // namespace game
