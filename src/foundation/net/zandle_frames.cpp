/*
 * Turns frames and the lines of an HTTP head into bytes and back. Decode is made for a stream: it
 * is given what has come so far, takes at most one frame from the front, and tells in read how
 * much the caller has to drop before the next call. Header names are put in lower case on the way
 * in and when asked for, so that their case doesn't matter.
 */
#include "foundation/net/zandle_frames.h"

#include "engine/text/format.h"

#include <stdexcept>

namespace game::ZandleClient {

using engine::Lower;

// ---- Frames -----------------------------------------------------------------------------------------------------------------------------
static void Put(std::string& to, uint32_t value) { for (int shift = 24; shift >= 0; shift -= 8) to += char(value >> shift); }
// The cast keeps a byte from 0x80 up from turning negative and filling the higher bits with ones.
// Four bytes from offset on have to be there.
static uint32_t Get(std::string_view from, size_t offset) {
    uint32_t value = 0;
    for (size_t i = 0; i < 4; ++i) value = value << 8 | uint8_t(from[offset + i]);
    return value;
}

std::string FrameCodec::Encode(const Frame& frame) {
    const size_t length = FIXED_LENGTH + frame.payload.size();
    if (length > MAX_LENGTH) throw std::invalid_argument("frame payload too long");
    std::string bytes;
    bytes.reserve(length);
    // Payload "hello" with code 7: the length is 12 + 5 = 17, and 17 << 12 | 7 gives the bytes 00
    // 01 10 07. A code above 4095 would spill into the length.
    Put(bytes, uint32_t(length) << 12 | uint32_t(frame.code));
    Put(bytes, uint32_t(frame.sequenceNo));
    Put(bytes, uint32_t(frame.requestNo));
    return bytes += frame.payload;
}
std::optional<Frame> FrameCodec::Decode(std::string_view bytes, size_t& read) {
    read = 0;
    if (bytes.size() < FIXED_LENGTH) return {};
    const size_t length = Get(bytes, 0) >> 12;
    // Otherwise length - FIXED_LENGTH below would wrap round to a huge number, and a length of 0
    // would never move the caller on.
    if (length < FIXED_LENGTH) throw std::runtime_error("a frame is shorter than its own head");
    if (bytes.size() < length) return {};
    read = length;
    return Frame{int(Get(bytes, 0) & 0xFFF), int32_t(Get(bytes, 4)), int32_t(Get(bytes, 8)),
                 std::string(bytes.substr(FIXED_LENGTH, length - FIXED_LENGTH))};
}

// ---- The first lines --------------------------------------------------------------------------------------------------------------------
HttpRequest::HttpRequest(std::string_view method, std::string url) : m_method(engine::Upper(method)), m_url(std::move(url)) {}
void HttpRequest::setHeader(std::string_view name, std::string_view value) { m_headers[Lower(name)] = Lower(value); }
std::string HttpRequest::FormatString() const {
    std::string text = m_method + ' ' + m_url + " HTTP/1.1\r\n";
    for (auto& [name, value] : m_headers) text += name + ": " + value + "\r\n";
    return text + "\r\n";
}

static std::string_view Trim(std::string_view text) {
    const size_t first = text.find_first_not_of(" \t\r\n");
    return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(" \t\r\n") + 1 - first);
}
std::optional<HttpResponse> HttpResponse::Parse(std::string_view text) {
    HttpResponse response;
    for (size_t at = 0; at < text.size();) {
        const size_t end = std::min(text.find('\n', at), text.size());
        const std::string_view line = Trim(text.substr(at, end - at));
        at = end + 1;
        // An empty line is skipped and doesn't end the head, so a body must not be passed along: a
        // line of it without a colon would give none.
        if (line.empty()) continue;
        if (response.ResponseLine.empty()) {
            if (!line.starts_with("HTTP/")) return {};
            response.ResponseLine = line;
            continue;
        }
        const size_t colon = line.find(':');
        if (colon == line.npos) return {};
        // Only the first colon divides: "a: b:c" gives "b:c". A name that comes again replaces the
        // earlier value.
        response.headers[Lower(Trim(line.substr(0, colon)))] = Lower(Trim(line.substr(colon + 1)));
    }
    return response.ResponseLine.empty() ? std::nullopt : std::optional(response);
}
std::optional<std::string> HttpResponse::getHeader(std::string_view name) const {
    auto found = headers.find(Lower(name));
    return found == headers.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace game::ZandleClient
