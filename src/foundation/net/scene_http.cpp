/*
 * Turns a request's fields into a query string or form parts, and sends the finished request in a
 * routine that calls one of two callbacks. The request is built before the routine starts, so the
 * HttpRequest need not outlive the call.
 */
#include "foundation/net/scene_http.h"

namespace game {

COMPONENT(SceneHttp)

std::string HttpRequest::BuildUriForm() const {
    std::string form;
    for (auto& [key, value] : GetFields())
        form += (form.empty() ? "?" : "&") + UrlEncode(GetFieldName(key)) + "=" + UrlEncode(GetFieldValue(value));
    // Without fields a lone "?" remains.
    return form.empty() ? "?" : form;
}
std::vector<WebRequest::Part> HttpRequest::BuildWWWForm() const {
    std::vector<WebRequest::Part> form;
    for (auto& [key, value] : GetFields()) form.push_back({GetFieldName(key), GetFieldValue(value)});
    return form;
}
WebRequest HttpRequest::AsPostRequest() const {
    WebRequest request("POST", Url());
    request.form = BuildWWWForm();
    return request;
}

Routine SceneHttp::Send(WebRequest request, Answer onSuccess, Answer onError) {
    co_await request.Send();
    if (request.Result() == WebResult::Success) onSuccess(request.Text()); else onError(request.Error());
}

}  // namespace game
