#pragma once
#include "engine/core/ordered_map.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace game::ZandleClient {

// What the realtime line carries. The codes and the payload belong to whoever uses it.
struct Frame {
    int code = 0;                                     // 0 to 4095
    int32_t sequenceNo = 0;
    int32_t requestNo = 0;                            // 0: no request, and no answer to one
    std::string payload;
};

// On the wire: 20 bits for the length of the whole frame, 12 for the code, both numbers, the payload; the highest byte comes first.
struct FrameCodec {
    static constexpr size_t FIXED_LENGTH = 12, MAX_LENGTH = 1'048'575;
    static std::string Encode(const Frame& frame);    // throws when the payload is too long
    // None, and 0 read, until all of it is there. Throws when it can be no frame.
    static std::optional<Frame> Decode(std::string_view bytes, size_t& read);
};

// The few lines with which a line of frames begins.
class HttpRequest {
public:
    HttpRequest(std::string_view method, std::string url);
    void setHeader(std::string_view name, std::string_view value);       // in place of an earlier one of that name. All in lower case
    std::string FormatString() const;
private:
    std::string m_method, m_url;
    engine::OrderedMap<std::string, std::string> m_headers;
};
struct HttpResponse {
    std::string ResponseLine;
    engine::OrderedMap<std::string, std::string> headers;                // all in lower case
    static std::optional<HttpResponse> Parse(std::string_view text);     // none when it is no such thing
    std::optional<std::string> getHeader(std::string_view name) const;
};

}  // namespace game::ZandleClient
