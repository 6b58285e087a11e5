#pragma once
#include "ui/texture2d_downloader.h"

namespace game {

// A player's face, on an Image: the picture that he has on the web, or one of ours until it is here, and where he has none.
class PlayerFace : public Texture2DDownloader {
public:
    void Show(const std::string& playerId, const std::string& avatarUrl);
protected:
    void Show(std::shared_ptr<Texture> picture) override { node->Get<Image>()->SetSprite(Sprite::Make(std::move(picture))); }
private:
    std::string m_url;                                 // of the picture that it shows or waits for
};

}  // namespace game
