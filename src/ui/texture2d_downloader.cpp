#include "ui/texture2d_downloader.h"

#include "engine/core/background.h"

namespace game {

COMPONENT(Texture2DDownloader)

static constexpr size_t largestPicture = 8u << 20;                       // bytes; a photo of a phone fits

void Texture2DDownloader::Download(const std::string& url) {
    node->SetActive(true);
    if (url.empty()) return;
    ++m_orders;
    m_downloader.Abort();
    if (IsWebAddress(url)) Load(url); else LogWarning("Failed to download texture from " + url + ": not a web address");
}
Task<> Texture2DDownloader::Load(std::string url) {
    const int order = m_orders;
    auto request = WebRequest::Get(url);
    request.most = largestPicture;
    auto sent = request.Send();
    m_downloader = request;
    co_await sent;
    if (order != m_orders || !Alive()) co_return;
    if (request.Result() != WebResult::Success)
        co_return LogWarning(
            Format("Failed to download texture from {0}. Result: {1}. Error: {2}", url, Name(request.Result()), request.Error()));
    auto picture = co_await InBackground([file = request.Text()] { return Texture::Decode(file); });
    if (picture && order == m_orders && Alive()) m_target->SetTexture(std::move(picture));
}

}  // namespace game
