/*
 * Carries out web requests bit by bit between frames. Send makes a State, which a registered
 * server, a local file or curl then feeds, and puts it on the active list that Poll works through.
 * Bytes from all three sources pass through Take, which keeps them as text or, for a good answer
 * with a target, queues them for a Download written in the background. Finish notes the outcome in
 * "end"; a later Poll copies it to "result" and wakes whoever waits. Only Download has a lock, so
 * the States and the list must stay on the thread that calls Poll.
 */
#include "engine/net/web.h"
#include "engine/core/background.h"
#include "engine/files/files.h"
#include "engine/scene/world.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <curl/curl.h>
#include <filesystem>
#include <mutex>
#include <strings.h>
#include <unistd.h>

namespace engine {

FRAME_STAGE(Replies, WebRequest::Poll)

struct File {
    std::FILE* handle = nullptr;
    // Closes what was open before, so that one File can be used again without losing a handle.
    bool Open(const std::string& name, const char* mode) { Close(); return handle = std::fopen(name.c_str(), mode); }
    // False when fclose fails, which is where a full disk may first show, since stdio still holds
    // bytes back until then. The handle is cleared first, so that a second call has nothing left
    // to close.
    bool Close() { return !handle || std::fclose(std::exchange(handle, nullptr)) == 0; }
    ~File() { Close(); }
};

// A file that grows beside the game: no frame waits for the disk. It lies under another name until it is whole.
class Download {
public:
    const std::string name;
    // The ".part" file lies in the same folder as the final one, so that Finish only has to rename
    // it and needn't copy.
    explicit Download(std::string file) : name(std::move(file)), part_(name + ".part") {}
    ~Download() { GiveUp(); }
    // On a thread of its own, one call after the other. False: there is no room, or no such folder.
    bool Write(const std::string& bytes) {
        std::lock_guard hold(lock_);
        // After GiveUp this answers false and doesn't open the file again, so a write that starts
        // late can't bring the removed part back.
        return !gone_ && Open() && std::fwrite(bytes.data(), 1, bytes.size(), file_.handle) == bytes.size();
    }
    bool Finish() {                                   // an empty answer is a file, too
        std::lock_guard hold(lock_);
        // The order matters: stdio's buffer goes to the system, the system's to the disk, and only
        // then is the file closed and renamed. With the rename first, a crash could leave half a
        // file under the final name.
        if (gone_ || !Open() || std::fflush(file_.handle) != 0 || fsync(fileno(file_.handle)) != 0 || !file_.Close()) return false;
        // A successful rename sets gone_, which keeps the destructor's GiveUp from doing anything
        // more. After a failed one gone_ stays false, and GiveUp still removes the part.
        return gone_ = Files::Rename(part_, name);
    }
    void GiveUp() {                                   // at once
        // Waits for a Write or Finish that is under way on the other thread; the file is never
        // closed beneath them.
        std::lock_guard hold(lock_);
        if (std::exchange(gone_, true)) return;
        file_.Close();
        std::remove(part_.c_str());
    }

private:
    // Opens at the first write, so a request that fails before that leaves neither folder nor
    // file. "wb" empties a part left over from an earlier run. A folder that can't be made shows
    // up as a failed fopen.
    bool Open() {
        if (file_.handle) return true;
        std::error_code ignored;
        std::filesystem::create_directories(std::filesystem::path(part_).parent_path(), ignored);
        return file_.Open(part_, "wb");
    }
    const std::string part_;
    std::mutex lock_;
    File file_;
    bool gone_ = false;                               // to its place, or for good
};

// Orders the header map without regard to case, so "content-length", as HTTP/2 sends it, is found
// as "Content-Length".
struct AnyCase {                                      // header names are ASCII
    bool operator()(const std::string& a, const std::string& b) const { return strcasecmp(a.c_str(), b.c_str()) < 0; }
};

// All that belongs to one sending. The active list and the WebRequest share it, so a transfer goes
// on when the request object is gone, and its results stay readable after it has left the list.
// Curl holds raw pointers to it and to its body and reason, so it must not be moved or copied
// while "easy" lives.
struct WebRequest::State {
    std::string url, body;
    size_t most = 0;
    // The frame of the sending. Poll reports nothing in that same frame, so even an answer that is
    // there at once arrives after Send has returned.
    uint64_t since = Time::frame;

    CURL* easy = nullptr;
    curl_slist* sent = nullptr;
    curl_mime* form = nullptr;
    char reason[CURL_ERROR_SIZE] = "";
    std::shared_ptr<File> source;                     // what a file: address reads

    // Of an answer that becomes a file.
    std::shared_ptr<Download> target;
    // Bytes taken but not yet handed to a background write. Only Poll's thread touches it; WriteOn
    // moves the whole string out.
    std::string unwritten;
    Task<bool> writing;                               // all that came before
    Task<std::string> reading;                        // the next piece of the source
    bool whole = false, closing = false;              // no more will come; the last piece is being written

    WebResult result = WebResult::InProgress, end = WebResult::InProgress;       // end: what the next frame will report
    int status = 0;
    std::string statusLine, error, text;
    std::map<std::string, std::string, AnyCase> headers;
    uint64_t received = 0, expected = 0;              // bytes; expected 0: unknown
    Source<> done;

    ~State();
    void Release();
    std::string TooLong() const { return "the answer is longer than " + std::to_string(most) + " bytes"; }
    void Finish(WebResult how, std::string why = {});
    bool Take(const char* bytes, size_t count);
    void Header(std::string_view line);
    void Start(const WebRequest& request);
    void ReadOn();
    void ReadBeside();
    void WriteOn();
};

namespace {
struct Net {
    // The comma makes the global setup run before the first handle is made.
    CURLM* multi = (curl_global_init(CURL_GLOBAL_DEFAULT), curl_multi_init());
    std::vector<std::shared_ptr<WebRequest::State>> active;
    // The end of the world drops the list's hold on every request. Those that nobody else holds
    // are destroyed here, which stops their transfers and removes their partial files.
    Net() { World::ended.Add(nullptr, [this] { active.clear(); }); }
};
// Never deleted, so a State that is destroyed late, while the program exits, still finds the multi
// handle that Release needs.
Net& All() { static auto* net = new Net; return *net; }

// The length 3 is given because the set contains a zero byte, at which a plain literal would end.
bool OneLine(std::string_view text) { return text.find_first_of(std::string_view("\r\n\0", 3)) == text.npos; }
}  // namespace

// ---- One transfer -------------------------------------------------------------------------------------------------------
void WebRequest::State::Release() {
    if (easy) {
        // The handle leaves the multi before it is cleaned up, and the header list and the form go
        // last, because curl reads them as long as the handle lives. The exchanges make a second
        // call harmless.
        curl_multi_remove_handle(All().multi, easy);
        curl_easy_cleanup(std::exchange(easy, nullptr));
    }
    curl_slist_free_all(std::exchange(sent, nullptr));
    curl_mime_free(std::exchange(form, nullptr));
}
WebRequest::State::~State() {
    Finish(WebResult::ConnectionError);
    Release();
}

void WebRequest::State::Finish(WebResult how, std::string why) {
    // The first outcome stands. When Take refuses a piece, curl reports a write error afterwards,
    // and that must not replace the real reason.
    if (end != WebResult::InProgress) return;
    // With a target, success only means that all bytes have arrived. "end" stays open until the
    // last of them are on the disk, and a failed write can still turn it into an error.
    if (how == WebResult::Success && target) { whole = true; return; }   // WriteOn ends it
    if (target) target->GiveUp();
    end = how;
    error = std::move(why);
}

// A piece of the answer. Only good answers become files; what a server says to explain an error is text.
bool WebRequest::State::Take(const char* bytes, size_t count) {
    // The status is needed before the first byte is sorted, since it decides between file and
    // text. Without curl, Start or the server's answer has already set it.
    if (easy) {
        long code = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &code);
        status = int(code);
    }
    received += count;
    // An answer of exactly "most" bytes still passes. The piece that goes beyond it isn't stored.
    if (received > most) return Finish(WebResult::DataProcessingError, TooLong()), false;
    (target && status < 400 ? unwritten : text).append(bytes, count);
    return true;
}

void WebRequest::State::Header(std::string_view line) {
    while (!line.empty() && line.back() <= ' ') line.remove_suffix(1);
    if (line.starts_with("HTTP/")) {                  // another answer, after a redirect: the last one counts
        headers.clear();
        expected = 0;
        // "HTTP/1.1 404 Not Found" has its first space at 8, so the rest from 9 on is kept: "404
        // Not Found". With no space, min gives size - 1, and the result is empty.
        statusLine = line.substr(std::min(line.find(' '), line.size() - 1) + 1);
    } else if (auto colon = line.find(':'); colon != line.npos) {
        auto value = line.substr(colon + 1);
        value.remove_prefix(std::min(value.find_first_not_of(" \t"), value.size()));
        // A name that comes twice keeps its last value only.
        headers[std::string(line.substr(0, colon))] = value;
        auto length = headers.find("Content-Length");
        if (length != headers.end()) expected = std::strtoull(length->second.c_str(), nullptr, 10);
    }
}

void WebRequest::State::Start(const WebRequest& r) {
    if (strncasecmp(url.c_str(), "file://", 7) == 0) {
        // Read in slices by Poll, so that a large file doesn't hold up a frame.
        std::string path = UrlDecode(std::string_view(url).substr(7, url.find_first_of("?#") - 7));
        if (path.starts_with("localhost/")) path.erase(0, 9);
        std::error_code wrong;
        expected = std::filesystem::file_size(path, wrong);
        source = std::make_shared<File>();
        status = !wrong && source->Open(path, "rb") ? 200 : 404;
        // The failure is only noted here. Poll skips the reading, as "end" is set, and reports it
        // in a later frame.
        if (status == 404) Finish(WebResult::ProtocolError, "there is no file " + path);
        else if (expected > most) Finish(WebResult::DataProcessingError, TooLong());
        return;
    }
    easy = curl_easy_init();
    // curl_easy_setopt is variadic and can't convert anything, so each value must already have the
    // type that its option reads: hence 1L, curl_off_t, and the + that turns a lambda into a plain
    // function pointer.
    auto set = [&](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
    set(CURLOPT_URL, url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);                      // else giving it up waits for a name server that never answers
    set(CURLOPT_ERRORBUFFER, reason);
    set(CURLOPT_MAXFILESIZE_LARGE, curl_off_t(most));
    set(CURLOPT_TIMEOUT_MS, ToInt<long>(std::ceil(r.timeout * 1000)));
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t one, size_t count, void* self) -> size_t {
        // Any count other than the one given makes curl break off the transfer.
        return static_cast<State*>(self)->Take(bytes, one * count) ? one * count : 0;
    });
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_HEADERFUNCTION, +[](char* bytes, size_t one, size_t count, void* self) -> size_t {
        static_cast<State*>(self)->Header({bytes, one * count});
        return one * count;
    });

    // A form with a file goes out as multipart. Without one it is added to the body as text: a =
    // "x y" and b = "1" become "a=x%20y&b=1".
    if (!r.form.empty()) {
        bool files = std::any_of(r.form.begin(), r.form.end(), [](const Part& p) { return !p.fileName.empty(); });
        if (files) {
            form = curl_mime_init(easy);
            for (const Part& p : r.form) {
                curl_mimepart* part = curl_mime_addpart(form);
                curl_mime_name(part, p.name.c_str());
                curl_mime_data(part, p.value.data(), p.value.size());
                if (!p.fileName.empty()) curl_mime_filename(part, p.fileName.c_str());
                if (!p.contentType.empty()) curl_mime_type(part, p.contentType.c_str());
            }
            set(CURLOPT_MIMEPOST, form);
        } else {
            for (const Part& p : r.form) body += (body.empty() ? "" : "&") + UrlEncode(p.name) + "=" + UrlEncode(p.value);
        }
    }
    // Curl doesn't copy these bytes, so they lie in the State and must not change from here on. An
    // empty POST or PUT comes here too, so that a body of length 0 is sent.
    if (!form && (!body.empty() || r.method == "POST" || r.method == "PUT")) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
        set(CURLOPT_POSTFIELDS, body.c_str());
    }
    // HEAD needs its own option, or curl would wait for a body that never comes. Otherwise curl
    // picks POST with a body and GET without; only a method that differs, such as PUT or DELETE,
    // is set by name, because a name set that way is kept across redirects.
    if (r.method == "HEAD") set(CURLOPT_NOBODY, 1L);
    else if (r.method != (form || !body.empty() || r.method == "POST" ? "POST" : "GET")) set(CURLOPT_CUSTOMREQUEST, r.method.c_str());

    sent = curl_slist_append(sent, "Expect:");        // large bodies go at once, without asking first
    bool clean = OneLine(r.method);
    for (auto& [name, value] : r.headers) {
        // Curl takes "Name:" with nothing behind it as an order to leave that header out; "Name;"
        // sends it empty.
        sent = curl_slist_append(sent, (name + (value.empty() ? ";" : ": " + value)).c_str());
        // A line break inside a name or value would begin another header, so such a request is
        // never added to the multi.
        clean &= OneLine(name) && OneLine(value);
    }
    set(CURLOPT_HTTPHEADER, sent);
    if (clean) curl_multi_add_handle(All().multi, easy);
    else Finish(WebResult::DataProcessingError, "a header has a line break in it");
}

void WebRequest::State::ReadOn() {
    char bytes[1 << 16];
    for (int i = 0; i < 64 && end == WebResult::InProgress; ++i) {       // 4 MB a frame
        size_t count = std::fread(bytes, 1, sizeof bytes, source->handle);
        if (count && !Take(bytes, count)) return;
        // A full buffer means there may be more. A short one is the end or an error, and a file of
        // exactly 128 KB ends with a third read of 0 bytes.
        if (count == sizeof bytes) continue;
        if (std::ferror(source->handle)) Finish(WebResult::ConnectionError, url + " can't be read");
        else Finish(WebResult::Success);
    }
}

void WebRequest::State::ReadBeside() {
    constexpr size_t most = 1u << 20;                 // bytes at a time
    // One read at a time: the next begins only after the last piece has been taken, so the handle
    // is never used by two threads at once. "whole" stops it after the final piece.
    if (!reading.Finished() || whole) return;
    if (const std::string* piece = reading.Result()) {
        if (!Take(piece->data(), piece->size())) return;
        if (piece->size() < most)
            return std::ferror(source->handle) ? Finish(WebResult::ConnectionError, url + " can't be read") : Finish(WebResult::Success);
    }
    // The task holds the source itself, so the file stays open until the read is over, even if the
    // request is dropped meanwhile.
    reading = InBackground([source = source] {
        std::string piece(most, 0);
        piece.resize(std::fread(piece.data(), 1, piece.size(), source->handle));
        return piece;
    });
}
void WebRequest::State::WriteOn() {
    constexpr size_t enough = 16u << 20;              // bytes; a host may be faster than the disk
    // Runs at every Poll, before the early returns, so that a transfer halted at more than 16 MB
    // resumes once a write has taken the backlog.
    if (easy) curl_easy_pause(easy, unwritten.size() > enough ? CURLPAUSE_RECV : CURLPAUSE_CONT);
    if (!writing.Finished()) return;
    if (const bool* written = writing.Result(); written && !*written)
        return Finish(WebResult::DataProcessingError, target->name + " can't be written");
    // Set directly, because Finish would only mark a request with a target as "whole" again.
    if (closing) { end = WebResult::Success; return; }
    // When all has come, even an empty remainder goes on to a last write, since that is what calls
    // Download's Finish and gives the file its name.
    if (unwritten.empty() && !whole) return;

    closing = whole;
    // One write at a time keeps the pieces in order. The task shares the Download, not the State,
    // so the request may go away while it runs.
    writing = InBackground([target = target, bytes = std::exchange(unwritten, {}), last = whole] {
        return target->Write(bytes) && (!last || target->Finish());
    });
}

// ---- All of them ----------------------------------------------------------------------------------------------------------
WebRequest WebRequest::Post(std::string url, std::string body, std::string contentType) {
    WebRequest request("POST", std::move(url));
    request.body = std::move(body);
    request.headers["Content-Type"] = std::move(contentType);
    return request;
}

// Made at first use, so that Serve can be called while other static objects are still being set
// up.
static std::vector<WebRequest::Server>& Servers() { static std::vector<WebRequest::Server> all; return all; }
bool WebRequest::Serve(Server server) { Servers().push_back(std::move(server)); return true; }

static Task<> Finish(std::shared_ptr<WebRequest::State> request, Task<WebRequest::Answer> answering) {
    // What remains if the server throws: the request ends as an HTTP 500 instead of waiting for
    // ever.
    WebRequest::Answer answer{500, ""};
    try { answer = co_await answering; } catch (...) { LogCaught(request->url); }
    // Must come before Take, which uses it to choose between file and text.
    request->status = answer.status;
    if (!request->Take(answer.body.data(), answer.body.size())) co_return;
    if (answer.status < 400) request->Finish(WebResult::Success);
    else request->Finish(WebResult::ProtocolError, "HTTP " + std::to_string(answer.status));
}

Task<void> WebRequest::Send() {
    // Each sending gets a fresh State. An earlier one that is still active runs to its end, but
    // this object no longer shows it.
    state_ = std::make_shared<State>();
    State& s = *state_;
    s.url = url;
    s.body = body;
    s.most = most;
    if (!saveTo.empty()) s.target = std::make_shared<Download>(Files::Path(saveTo));
    std::optional<Task<Answer>> answer;
    // Servers are asked in the order they were added, and the first that returns an answer gets
    // the request; curl is used only if none does.
    for (auto& server : Servers()) if ((answer = server(*this))) break;
    if (answer) Finish(state_, *answer); else s.Start(*this);
    All().active.push_back(state_);
    return s.done.Result();
}

void WebRequest::Poll() {
    auto& [multi, active] = All();
    if (active.empty()) return;
    int left;
    curl_multi_perform(multi, &left);
    while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
        State* s;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &s);
        long status = 0;
        curl_easy_getinfo(s->easy, CURLINFO_RESPONSE_CODE, &status);
        s->status = int(status);
        // Read before Release, since the message is no longer valid once its handle has been
        // removed.
        CURLcode code = message->data.result;
        if (code == CURLE_FILESIZE_EXCEEDED) s->Finish(WebResult::DataProcessingError, s->TooLong());
        else if (code != CURLE_OK) s->Finish(WebResult::ConnectionError, *s->reason ? s->reason : curl_easy_strerror(code));
        else if (status >= 400) s->Finish(WebResult::ProtocolError, "HTTP " + s->statusLine);
        else s->Finish(WebResult::Success);
        s->Release();
    }
    std::vector<std::shared_ptr<State>> over;
    for (auto& s : active) {
        const bool reads = s->source && s->source->handle && s->end == WebResult::InProgress;
        if (reads && s->target) s->ReadBeside();
        else if (reads) s->ReadOn();
        if (s->target && s->end == WebResult::InProgress) s->WriteOn();
        if (s->end != WebResult::InProgress && s->since != Time::frame) over.push_back(s);
    }
    // The list is settled and every result set before anyone is woken: a waiter may send again,
    // which adds to "active" and would upset a loop over it. "over" keeps the States alive until
    // then.
    std::erase_if(active, [&](auto& s) { return std::find(over.begin(), over.end(), s) != over.end(); });
    for (auto& s : over) s->result = s->end;
    for (auto& s : over) s->done.Set();               // whoever waited goes on inside this call, and may send more
}

void WebRequest::Abort() {
    if (!state_ || Done()) return;
    // Has no effect if the outcome was already noted and only waited for its frame; the caller
    // then sees that outcome. Waiters are woken by the next Poll that reports it, not here.
    state_->Finish(WebResult::ConnectionError, "aborted");
    state_->result = state_->end;
    state_->Release();
}

bool WebRequest::Done() const { return state_ && state_->result != WebResult::InProgress; }
WebResult WebRequest::Result() const { return state_ ? state_->result : WebResult::InProgress; }
int WebRequest::Status() const { return state_ ? state_->status : 0; }
static const std::string none;
const std::string& WebRequest::Error() const { return Done() ? state_->error : none; }
const std::string& WebRequest::Text() const { return state_ ? state_->text : none; }
uint64_t WebRequest::Received() const { return state_ ? state_->received : 0; }
float WebRequest::Progress() const {
    // Gives 1 when done, whether well or badly, and 0 when nothing was sent.
    if (!state_ || Done()) return Done();
    double got = double(state_->received);
    // With an unknown length the value starts just above 0.5: 64 KB give 1 - 1/3, about 0.67, and
    // 1 MB gives 1 - 1/18, about 0.94.
    if (!got) return 0;
    // Without a known length it comes closer and closer to the end, so that nobody takes it for a standstill.
    return float(state_->expected ? std::min(got / double(state_->expected), 0.999) : 1 - 1 / (2 + got / (1 << 16)));
}
std::string WebRequest::Header(std::string_view name) const {
    if (!state_) return {};
    auto it = state_->headers.find(std::string(name));
    return it == state_->headers.end() ? "" : it->second;
}

// ---- Addresses --------------------------------------------------------------------------------------------------------------
bool IsWebAddress(std::string_view url) {
    // Refuses blanks and control characters, line breaks among them. Bytes above 127 pass, and the
    // scheme must be in lower case.
    auto odd = [](unsigned char c) { return c <= ' ' || c == 127; };
    return (url.starts_with("https://") || url.starts_with("http://")) && std::none_of(url.begin(), url.end(), odd);
}
bool IsWebPage(std::string_view text) {
    // Skips white space and the three bytes of a UTF-8 byte order mark, in whatever order they
    // come.
    const size_t first = text.find_first_not_of(" \t\r\n\xEF\xBB\xBF");
    return first != text.npos && text[first] == '<';
}
std::string UrlEncode(std::string_view text) {
    std::string out;
    for (unsigned char c : text) {
        // The test for zero is needed because strchr also finds the zero that ends its string. "a
        // b/" becomes "a%20b%2F".
        if ((c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c && std::strchr("-_.~", c))) out += char(c);
        else { out += '%'; out += "0123456789ABCDEF"[c >> 4]; out += "0123456789ABCDEF"[c & 15]; }
    }
    return out;
}
std::string UrlDecode(std::string_view text) {
    auto digit = [](char c) {
        if (c >= '0' && c <= '9') return c - '0';
        // Sets the bit that makes an ASCII letter lower case, so "%2F" and "%2f" read the same.
        c |= 32;
        return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
    };
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        // A percent sign without two hex digits behind it stays as it is: "100%" comes out
        // unchanged. So does a plus sign, which isn't turned into a space.
        bool escaped = text[i] == '%' && i + 2 < text.size() && digit(text[i + 1]) >= 0 && digit(text[i + 2]) >= 0;
        out += escaped ? char(digit(text[i + 1]) << 4 | digit(text[i + 2])) : text[i];
        if (escaped) i += 2;
    }
    return out;
}

std::string UrlJoin(const std::string& page, const std::string& link) {
    std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), curl_url_cleanup);
    char* whole = nullptr;
    // Setting an address on a handle that already has one resolves it against the first: "z.html"
    // on a page at "/x/y.html" gives "/x/z.html", and a full address replaces it. Any error code
    // gives an empty string.
    if (curl_url_set(url.get(), CURLUPART_URL, page.c_str(), 0) || curl_url_set(url.get(), CURLUPART_URL, link.c_str(), CURLU_URLENCODE) ||
        curl_url_get(url.get(), CURLUPART_URL, &whole, 0)) return {};
    std::string joined = whole;
    curl_free(whole);
    return joined;
}

}  // namespace engine
