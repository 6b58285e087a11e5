#include "ui/texture2d_downloader.h"

#include "engine/core/background.h"

namespace game {

COMPONENT(Texture2DDownloader)

static constexpr size_t largestPicture = 8u << 20;                       // bytes; a photo of a phone fits

void Texture2DDownloader::Download(const std::string& url) {
    node->SetActive(true);
    if (url.empty()) return;
    ++_orders;
    _downloader.Abort();
    if (IsWebAddress(url)) Load(url); else LogWarning("Failed to download texture from " + url + ": not a web address");
}
Task<> Texture2DDownloader::Load(std::string url) {
    const int order = _orders;
    auto request = WebRequest::Get(url);
    request.most = largestPicture;
    auto sent = request.Send();
    _downloader = request;
    co_await sent;
    if (order != _orders || !Alive()) co_return;
    if (request.Result() != WebResult::Success)
        co_return LogWarning(
            Format("Failed to download texture from {0}. Result: {1}. Error: {2}", url, Name(request.Result()), request.Error()));
    auto picture = co_await InBackground([file = request.Text()] { return Texture::Decode(file); });
    if (picture && order == _orders && Alive()) _target->SetTexture(std::move(picture));
}

}  // namespace game
