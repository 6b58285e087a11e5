#pragma once
#include "engine/core/type.h"
#include "foundation/net/zandle_connection.h"
#include "foundation/net/zandle_frames.h"

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>

namespace game::ZandleClient {

// Keeps one line of frames to a realtime server. When it breaks, it connects again, later each time, and goes on in the same session.
//     ZandleClient client({.host = "realtime.example", .port = 443, .encrypted = true});
//     client.Start();
//     client.SendRequest(7, 1, "hello");
//     while (auto frame = client.PollNextFrame()) ...                    // once a frame
// May be used on any thread; a thread of its own does the work.
class ZandleClient {
public:
    INNER_ENUM(State, IDLE, CONNECTING, CONNECTED, ERROR)                // ERROR is the end: who wants to try again makes a new one
    struct ZandleState { State state = State::IDLE; std::string Message; };                       // the cause of an error
    struct Settings {
        std::string host;
        uint16_t port = 0;
        bool encrypted = false;
        ZandleConnection::Pins certificatePins;
        std::string path = "/";
        size_t outputBufferSize = 2;                  // so many of the last frames are sent again after a break
        std::map<std::string, std::string> extraHeaders;
    };
    static inline std::chrono::milliseconds HTTP_TIMEOUT{10'000}, REQUEST_TIMEOUT{30'000}, RETRY_SLEEP{1'000};
    static constexpr int MAX_RETRIES = 10;            // in a row

    explicit ZandleClient(Settings settings) : m_settings(std::move(settings)) {}
    ~ZandleClient();
    void Start();                                     // once
    State GetState() const { return GetZandleState().state; }
    ZandleState GetZandleState() const;
    void SendRequest(int code, int requestNo, std::string payload);      // the server has to answer in time
    void SendNotification(int code, std::string payload) { SendRequest(code, 0, std::move(payload)); }
    std::optional<Frame> PollNextFrame();             // the oldest that has come
    void SetUpdateLastSeenSeqOnZero(bool value);
    void Dispose();

private:
    using Clock = ZandleConnection::Clock;
    struct Refused : std::runtime_error { using runtime_error::runtime_error; };      // no use in trying again
    struct Outgoing { Frame frame; bool wasSent = false; };

    void Run();
    void Upgrade(ZandleConnection& connection);
    std::string UpgradeRequest() const;
    bool IsAccepted(std::string_view head);           // false: the answer says nothing
    void Resend();
    void Serve(ZandleConnection& connection);
    void TakeFrames();
    void FrameReceived(Frame frame);
    bool WaitToRetry();                               // false: it is over
    void Fail(const std::string& cause);

    const Settings m_settings;
    std::thread m_thread;
    std::string m_input;                              // what has come and is no whole frame yet; only the thread's

    mutable std::mutex m_lock;                        // of all below
    std::condition_variable m_ended;
    std::shared_ptr<ZandleConnection> m_connection;
    ZandleState m_state;
    std::string m_output;                             // goes out with the next chance, all together
    std::deque<Outgoing> m_outputQueue;
    std::deque<Frame> m_inputQueue;
    std::string m_session, m_cookie;
    int m_lastSeqReceived = 0, m_sequenceNoGen = 0, m_inFlightRequests = 0, m_retry = 0;
    Clock::time_point m_answerBy;                     // while requests are in flight
    bool m_updateLastSeenSeqOnZero = false, m_disposed = false;
};

}  // namespace game::ZandleClient
