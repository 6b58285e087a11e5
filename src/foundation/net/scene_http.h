#pragma once
#include "engine/core/ordered_map.h"
#include "engine/engine.h"

namespace game {

// A call to a web service: its address and its fields, in their order.
class HttpRequest {
public:
    virtual ~HttpRequest() = default;
    virtual std::string Url() const = 0;              // without the fields
    virtual OrderedMap<std::string, Arg> GetFields() const { return {}; }

    static std::string GetFieldName(std::string key) { return key; }
    static std::string GetFieldValue(const Arg& value) { return ToText(value); }
    std::string BuildUriForm() const;                 // "?a=1&b=x%20y"
    std::vector<WebRequest::Part> BuildWWWForm() const;
    WebRequest AsGetRequest() const { return {"GET", Url() + BuildUriForm()}; }
    WebRequest AsPostRequest() const;
    WebRequest AsHeadRequest() const { return {"HEAD", Url() + BuildUriForm()}; }
};

// Sends such requests. One of the two callbacks follows in a later frame: with the answer's text, or with what went wrong.
// Neither does once the component has been switched off.
class SceneHttp : public Component {
public:
    using Answer = Callback<const std::string&>;
    void SendGetRequest(const HttpRequest& request, Answer onSuccess, Answer onError) {
        StartRoutine(Send(request.AsGetRequest(), onSuccess, onError));
    }
    void SendPostRequest(const HttpRequest& request, Answer onSuccess, Answer onError) {
        StartRoutine(Send(request.AsPostRequest(), onSuccess, onError));
    }
    void SendHeadRequest(const HttpRequest& request, Answer onSuccess, Answer onError) {
        StartRoutine(Send(request.AsHeadRequest(), onSuccess, onError));
    }

protected:
    void OnDisable() override { StopRoutines(); }
private:
    Routine Send(WebRequest request, Answer onSuccess, Answer onError);
};

}  // namespace game
