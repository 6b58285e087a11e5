#include "engagement/crosspromo/crosspromo_controller.h"

#include "backend/client/server_playfab.h"
#include "backend/client/server_request.h"
#include "backend/requests/advertisements.h"
#include "engagement/crosspromo/crosspromo_icon_dragger.h"
#include "engagement/crosspromo/crosspromo_overload.h"
#include "engine/core/background.h"
#include "foundation/core_service.h"
#include "foundation/jobs/common_jobs.h"
#include "foundation/net/engine_web_request.h"
#include "services/consent_form.h"
#include "services/service_settings.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

COMPONENT(CrosspromoController)

// ---- Our service --------------------------------------------------------------------------------------------------------

namespace {
struct Question {
    std::string method, id = "foo";
    struct Params { std::string app, platform = "android", playerId; FIELDS(app, platform, playerId) } params;
    FIELDS(method, id, params)
};
struct Reply {
    Json error;
    struct Result {
        Json enabled, imageUrl, hrefUrl, campaignId, bannerId, duration;
        FIELDS(enabled, imageUrl, hrefUrl, campaignId, bannerId, duration)
    };
    std::optional<Result> result;
    FIELDS(error, result)
};
WebRequest Ask(const char* method) {
    auto server = ServerPlayFab::current();
    const std::string player = server && Consent::IsGiven() ? server->GetUserPlayFabId() : "";
    auto& settings = ServiceSettings::Get();
    const std::string question = ToJson(Question{method, "foo", {settings.game, "android", player}});
    LogInfo("Crosspromo request: " + question);
    return WebRequest::Post(CoreService::Endpoint(settings.promotions, settings.promotionsDebug), question);
}

// The embedded one has no other games, but for developers who want to see how one would look.
std::optional<Task<WebRequest::Answer>> Answer(const WebRequest& request) {
    constexpr const char *host = "https://promotions.localhost/", *picture = "https://promotions.localhost/sample.png";
    if (!request.url.starts_with(host)) return {};
    std::string text;
    if (request.url == picture) text = Resources::Load<Sprite>("Pictures/Seasons/TradeWinds")->texture->EncodePng();
    else {
        constexpr const char* result = R"({{"result": {{"enabled": "{0}", "imageUrl": "{1}", "hrefUrl": "{2}",
                                                        "campaignId": "", "bannerId": "", "duration": 600}}}})";
        text = Format(result, CrosspromoController::offersSample ? "true" : "false", picture, host);
    }
    return [](std::string text) -> Task<WebRequest::Answer> { co_return WebRequest::Answer{200, text}; }(std::move(text));
}
ENGINE_AT_START(WebRequest::Serve(Answer))
}  // namespace

Task<std::optional<CrosspromoDefinition>> CrosspromoController::Download() const {
    auto view = Ask("view");
    co_await view.Send();
    if (view.Result() != WebResult::Success)
        co_return LogWarning("Crosspromo: downloading definition WWW Error: " + view.Error()), std::nullopt;
    if (view.Text().empty()) co_return LogWarning("Crosspromo: server sent empty response!"), std::nullopt;
    LogInfo("Crosspromo response: " + view.Text());
    Reply reply;
    try {
        reply = ParseJson<Reply>(view.Text());
    } catch (const std::exception& error) {
        co_return LogWarning(std::string("Crosspromo parse exception: ") + error.what()), std::nullopt;
    }
    if (!reply.result) co_return LogWarning("Crosspromo parse exception: Crosspromo response error: " + reply.error.Text()), std::nullopt;
    auto& result = *reply.result;
    for (auto* needed : {&result.imageUrl, &result.hrefUrl, &result.campaignId, &result.bannerId, &result.duration})
        if (needed->IsNull()) co_return LogWarning("Crosspromo parse exception: something is missing"), std::nullopt;
    if (PlainText(result.enabled) == "false" && result.enabled.Text().starts_with('"')) co_return std::nullopt;
    CrosspromoDefinition definition{
        PlainText(result.hrefUrl), PlainText(result.campaignId), PlainText(result.bannerId), std::atof(PlainText(result.duration).c_str())};
    if (definition.clickUrl.find("://") == std::string::npos) definition.clickUrl = "http://" + definition.clickUrl;

    auto picture = EngineWebRequestTexture::GetTexture(PlainText(result.imageUrl));
    if (IsWebAddress(picture.url)) {
        co_await picture.SendWebRequest();
        if (picture.Result() != WebResult::Success) LogWarning("Crosspromo: downloading texture WWW Error: " + picture.Error());
    }
    auto texture = co_await InBackground(
        [file = picture.url.empty() || !picture.Done() ? "" : picture.Text()] { return file.empty() ? nullptr : Texture::Decode(file); });
    if (!texture || !IsWebAddress(definition.clickUrl))
        co_return LogWarning("Crosspromo: non-valid texture downloaded!"), std::nullopt;
    definition.picture = Sprite::Make(std::move(texture), Vec2(0.5f), 100);
    co_return definition;
}
Task<> CrosspromoController::AskServerForDefinition() {
    if (std::exchange(m_isAsking, true)) co_return;
    const Ref<CrosspromoController> self(this);
    auto definition = co_await Download();
    if (!self) co_return;
    m_isAsking = false;
    m_definition = std::move(definition);
    if (m_definition && m_place && !m_bubble) Start();
}

// ---- The bubble ---------------------------------------------------------------------------------------------------------

void CrosspromoController::TryToShowIcon(Node& place) {
    Dispose();
    m_place = &place;
    if (m_definition) Start(); else AskServerForDefinition();
}
void CrosspromoController::Start() {
    m_bubble = &Instantiate<CrosspromoIconDragger>("Crosspromo/Prefab", m_place.Get());
    m_bubble->Show(m_definition->picture);
    m_bubble->onClick.Add(this, [this] { if (!OpenWindow()) Clicked(); });
    // Also when a window comes before the link: an offer that has ended may lead nowhere.
    DeferredExecutionJob::Start(float(m_definition->duration), {this, [this, number = ++m_shown] { if (number == m_shown) Dispose(); }});
}
void CrosspromoController::Dispose() {
    if (!m_bubble) return;
    m_bubble->node->Destroy();
    m_bubble = nullptr;
    m_place = nullptr;
    m_definition.reset();
    AskServerForDefinition();                          // the next one: kept until a page wants one again
}

void CrosspromoController::OpenOnce() { if (m_bubble && !std::exchange(m_hasOpened, true)) OpenWindow(); }
struct PromotionWindow { std::string id, content; FIELDS(id, content) };
// The first whose id is in the link.
static std::string WindowFor(const std::string& link) {
    std::vector<PromotionWindow> windows;
    Resources::Read("Crosspromo/Windows", windows);
    auto found = std::ranges::find_if(windows, [&](auto& window) { return link.find(window.id) != link.npos; });
    return found == windows.end() ? "" : found->content;
}
bool CrosspromoController::OpenWindow() {
    const std::string content = WindowFor(m_definition->clickUrl);
    if (content.empty()) return false;
    Track("BubbleClicked");
    auto window = ApplicationContext::current()->ui()->LoadContentExtraFromTemplate<CrosspromoOverload>(content);
    if (!window) return false;
    ++m_shown;                                         // he is looking at it: its time stands still
    window->Setup(m_definition->picture, {this, &CrosspromoController::Clicked});
    window->Show();
    return true;
}
void CrosspromoController::Clicked() {
    if (!m_definition) return;
    Ask("click").Send();
    App::OpenLink(m_definition->clickUrl);
    Dispose();
}

void CrosspromoController::Track(const std::string& action) {
    if (auto server = ServerPlayFab::current())
        ServerRequestReadOnlyData<>(*server).Execute("Analytics.TrackBubbleAction", Json(TrackBubbleActionRequest{action}));
}

}  // namespace game
