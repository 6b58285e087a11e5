/*
 * Keeps a framed connection going on its own thread and takes up the same session after a break.
 * The owner starts it, queues requests and polls for frames; the thread connects, upgrades from
 * HTTP, sends the kept frames again and exchanges bytes until the line fails, then retries a
 * limited number of times. Both sides meet in the state, queues and counters under m_lock, while
 * m_input is used by the thread alone. Disposal, a refusal or too many failures in a row end the
 * client for good, because Start accepts only an idle one.
 */
#include "foundation/net/zandle_client.h"

#include "foundation/reporting.h"

#include <csignal>

namespace game::ZandleClient {

ZandleClient::~ZandleClient() {
    if (m_thread.joinable()) {
        // Has to come before the join: it ends the sleep between retries and disposes of the
        // connection, so the thread can leave Run.
        Dispose();
        m_thread.join();
    }
}

// ---- What its owner asks ----------------------------------------------------------------------------------------------------------------
void ZandleClient::Start() {
    Reporting::LogEvent("zandleClientStart");
    std::lock_guard hold(m_lock);
    if (m_state.state != State::IDLE) throw std::invalid_argument("a client starts once");
    m_state.state = State::CONNECTING;
    m_thread = std::thread([this] { Run(); });
}
ZandleClient::ZandleState ZandleClient::GetZandleState() const {
    std::lock_guard hold(m_lock);
    return m_state;
}
std::optional<Frame> ZandleClient::PollNextFrame() {
    std::lock_guard hold(m_lock);
    if (m_inputQueue.empty()) return {};
    Frame frame = std::move(m_inputQueue.front());
    m_inputQueue.pop_front();
    return frame;
}
void ZandleClient::SetUpdateLastSeenSeqOnZero(bool value) {
    std::lock_guard hold(m_lock);
    m_updateLastSeenSeqOnZero = value;
}

// Each frame is kept in m_outputQueue, sent or not, so that Resend can repeat it on a new line.
// Until the client is connected it only waits there; afterwards its bytes also go to m_output and
// the thread is woken.
void ZandleClient::SendRequest(int code, int requestNo, std::string payload) {
    std::lock_guard hold(m_lock);
    Frame frame{code, m_sequenceNoGen + 1, requestNo, std::move(payload)};
    const std::string bytes = FrameCodec::Encode(frame);                 // throws before anything has changed
    ++m_sequenceNoGen;
    // A requestNo of 0 marks a frame that expects no answer.
    if (requestNo) ++m_inFlightRequests;
    const bool isConnected = m_state.state == State::CONNECTED;
    m_outputQueue.push_back({std::move(frame), isConnected});
    // With room for 3, a fourth frame pushes out the oldest, which can't be repeated after a
    // break.
    while (m_outputQueue.size() > m_settings.outputBufferSize) {
        // One that never left is not waited for either.
        const auto& [oldest, wasSent] = m_outputQueue.front();
        if (oldest.requestNo && !wasSent) --m_inFlightRequests;
        m_outputQueue.pop_front();
    }
    if (!isConnected) return;
    m_output += bytes;
    // One deadline serves all open requests. Each send while connected moves it on; an answer does
    // not.
    m_answerBy = Clock::now() + REQUEST_TIMEOUT;
    m_connection->Wake();
}

// Takes m_lock itself, so the caller must not hold it. Frames already received stay and can still
// be polled.
void ZandleClient::Fail(const std::string& cause) {
    Reporting::LogEvent("zandleClientFail");
    std::lock_guard hold(m_lock);
    m_state = {State::ERROR, cause};
    m_outputQueue.clear();
    m_output.clear();
    m_disposed = true;
    if (m_connection) m_connection->Dispose();
    m_ended.notify_all();
}
void ZandleClient::Dispose() { Fail("Dispose"); }

// ---- Its thread -------------------------------------------------------------------------------------------------------------------------
void ZandleClient::Run() {
    // A line that breaks while TLS writes would else end the program.
    sigset_t broken;
    sigemptyset(&broken);
    sigaddset(&broken, SIGPIPE);
    // Blocks the signal for this thread only; the failed write then comes back as an error.
    pthread_sigmask(SIG_BLOCK, &broken, nullptr);

    do {
        auto connection =
            std::make_shared<ZandleConnection>(m_settings.host, m_settings.port, m_settings.encrypted, m_settings.certificatePins);
        {
            std::lock_guard hold(m_lock);
            // Checked under the same lock that stores the connection: Fail either finds the
            // connection and disposes of it, or has set the flag before and the thread stops here.
            if (m_disposed) return;
            m_connection = connection;
        }
        // Half a frame left from the old line would be taken for the start of the new answer.
        m_input.clear();
        const auto began = Clock::now();
        try {
            connection->Connect();
            Upgrade(*connection);
            Reporting::LogEvent("zandleClientConnected", "time",
                                int64_t(std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - began).count()));
            Resend();
            Serve(*connection);
        } catch (const ZandleConnection::Disposed&) {
            // Fail has already set the final state.
            return;
        } catch (const Refused& why) {
            return Fail(why.what());
        } catch (const std::exception& why) {         // the line is broken, or never came to be
            // Unlike a refusal, this leads on to another try.
            LogInfo(std::string("[ZandleClient] ") + why.what());
        }
    } while (WaitToRetry());
}
bool ZandleClient::WaitToRetry() {
    std::unique_lock hold(m_lock);
    if (m_disposed) return false;
    m_connection = nullptr;
    // Resend fills this again from m_outputQueue; anything left here would go out twice.
    m_output.clear();
    // Counts failures since the last successful upgrade. If MAX_RETRIES were 3, three failures
    // would be followed by a wait and the fourth would end the client.
    if (m_retry++ >= MAX_RETRIES) {
        hold.unlock();
        Fail("Max retries reached.");
        return false;
    }
    m_state = {State::CONNECTING, ""};
    Reporting::LogEvent("zandleClientRetry");
    // The wait grows by one RETRY_SLEEP each time: one, then two, then three. Disposal cuts it
    // short and gives false.
    return !m_ended.wait_for(hold, m_retry * RETRY_SLEEP, [this] { return m_disposed; });
}

// ---- The first lines --------------------------------------------------------------------------------------------------------------------
std::string ZandleClient::UpgradeRequest() const {
    std::lock_guard hold(m_lock);
    HttpRequest request("GET", m_settings.path);
    request.setHeader("host", m_settings.host);
    request.setHeader("connection", "upgrade");
    request.setHeader("upgrade", "zandle");
    // The first upgrade has no session to name. Later ones ask for the same session and tell which
    // frame came last.
    if (!m_session.empty()) {
        request.setHeader("zandle-session", m_session);
        if (!m_cookie.empty()) request.setHeader("cookie", m_cookie);
        request.setHeader("zandle-last-seq-received", std::to_string(m_lastSeqReceived));
    }
    for (auto& [name, value] : m_settings.extraHeaders) request.setHeader(name, value);
    return request.FormatString();
}
void ZandleClient::Upgrade(ZandleConnection& connection) {
    std::string out = UpgradeRequest();
    char piece[4096];
    for (const auto until = Clock::now() + HTTP_TIMEOUT; Clock::now() < until;) {
        m_input.append(piece, connection.Exchange(out, piece, sizeof piece, until));
        if (m_input.size() > FrameCodec::MAX_LENGTH) throw std::runtime_error("the answer never ends");
        const size_t end = m_input.find("\r\n\r\n");
        // The head can arrive in several pieces, so they are gathered until its closing blank
        // line.
        if (end == m_input.npos) continue;
        const std::string head = m_input.substr(0, end + 4);
        m_input.erase(0, end + 4);                    // the first frames may come along with it
        if (IsAccepted(head)) return;
    }
    Reporting::LogEvent("zandleClientTimeout");
    throw std::runtime_error("the server doesn't take us in");
}
// A 400 or a changed session throws Refused, which ends the client; an unreadable answer throws an
// error that leads to a retry. Any other unsuitable answer gives false, and Upgrade reads on until
// its time is up.
bool ZandleClient::IsAccepted(std::string_view head) {
    const auto response = HttpResponse::Parse(head);
    if (!response) throw std::runtime_error("this is no answer");
    const std::string& line = response->ResponseLine;
    if (line == "HTTP/1.1 400 Bad Request") throw Refused(line);
    if (line != "HTTP/1.1 101 Switching Protocols" || response->getHeader("connection") != "upgrade" ||
        response->getHeader("upgrade") != "zandle")
        return false;

    std::lock_guard hold(m_lock);
    // A missing header counts as an empty session, which is refused if there was one before.
    const std::string session = response->getHeader("zandle-session").value_or("");
    if (!m_session.empty() && session != m_session) throw Refused(line);                  // what we have said there is lost
    m_session = session;
    if (auto cookie = response->getHeader("set-cookie")) m_cookie = *cookie;
    return true;
}

// ---- Frames -----------------------------------------------------------------------------------------------------------------------------
// The last ones may have been lost with the old line: the server knows by their numbers which it has seen.
void ZandleClient::Resend() {
    std::lock_guard hold(m_lock);
    // Without this, a Dispose during the upgrade would have its final state overwritten by
    // CONNECTED.
    if (m_disposed) throw ZandleConnection::Disposed();
    m_retry = 0;
    // Changed under the same lock that fills m_output: a frame queued earlier is encoded in the
    // loop below, and one queued later lines up behind it.
    m_state = {State::CONNECTED, ""};
    for (auto& [frame, wasSent] : m_outputQueue) {
        m_output += FrameCodec::Encode(frame);
        wasSent = true;
    }
    m_answerBy = Clock::now() + REQUEST_TIMEOUT;
}
void ZandleClient::Serve(ZandleConnection& connection) {
    std::string out;
    std::vector<char> piece(1 << 16);
    // Frames that came along with the upgrade's answer are taken before the first wait.
    for (TakeFrames();; TakeFrames()) {
        // With no request open there is no answer to miss, so the wait may be long.
        auto until = Clock::now() + std::chrono::hours(1);
        {
            std::lock_guard hold(m_lock);
            // Added at the end, so that bytes still unsent from the last round go first.
            out += std::exchange(m_output, {});
            if (m_inFlightRequests > 0) until = m_answerBy;
        }
        if (Clock::now() >= until) {
            Reporting::LogEvent("zandleClientTimeout");
            throw std::runtime_error("a request was not answered");
        }
        m_input.append(piece.data(), connection.Exchange(out, piece.data(), piece.size(), until));
    }
}
void ZandleClient::TakeFrames() {
    size_t at = 0, read = 0;
    while (auto frame = FrameCodec::Decode(std::string_view(m_input).substr(at), read)) {
        at += read;
        FrameReceived(std::move(*frame));
    }
    // Of 10 bytes that hold one frame of 6, the last 4 stay as the start of the next frame.
    m_input.erase(0, at);
}
void ZandleClient::FrameReceived(Frame frame) {
    std::lock_guard hold(m_lock);
    // A frame numbered 0 leaves the last number as it was, unless the owner has asked for zeros to
    // count. The next upgrade request reports this number.
    if (m_updateLastSeenSeqOnZero || frame.sequenceNo) m_lastSeqReceived = frame.sequenceNo;
    const bool isAnswer = frame.requestNo, isExpected = !isAnswer || m_inFlightRequests > 0;
    const int code = frame.code;
    if (isAnswer && isExpected) --m_inFlightRequests;
    m_inputQueue.push_back(std::move(frame));         // can be polled in any case
    // An answer when no request is open means the count no longer fits the server's, so the client
    // ends rather than retries.
    if (!isExpected) throw Refused("inFlightRequests < 0 code: " + std::to_string(code));
}

}  // namespace game::ZandleClient
