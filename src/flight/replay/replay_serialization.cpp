/*
 * Turns recordings into compressed JSON and moves them to the backend and back. On the way out
 * SaveReplayInfo or SaveFailReplayInfo picks the objects, StringfyReplay thins them and writes
 * text, ZipReplay packs it, and UploadReplay puts it in the queue that SendWaiting empties.
 * ReplaySerializer drives the last three in that order, and needs Init before its own
 * UploadReplay. On the way in Download hands the bytes to ReadReplay, and a replay that passes its
 * checks and fits the current challenge lands in RW_Main::ReplaySer.
 */
#include "flight/replay/replay_serialization.h"

#include "aircraft/aircraft.h"
#include "aircraft/object_frame_aircraft.h"
#include "aircraft/systems/engine.h"
#include "aircraft/systems/wheel.h"
#include "backend/backend.h"
#include "backend/client/player_utils_api.h"
#include "backend/client/server_playfab.h"
#include "engine/files/raw_deflate.h"
#include "flight/base_level.h"
#include "flight/replay/replay_cameras.h"
#include "flight/replay/replay_packing.h"
#include "services/r_analytics.h"
#include "world/rw_main.h"

#include <set>

namespace game {

COMPONENT(ReplaySerializer)

// Of a file that is read, unpacked. A small one may unfold into more than a device can hold, and these bound it from the start.
static constexpr size_t kLargestText = 64u << 20;      // bytes
static constexpr ptrdiff_t kMostRecords = 2'000'000, kMostValues = 8'000'000;
static constexpr size_t kMostObjects = 400, kMostParts = 64;             // in a frame; of the airplane
static void Note(const char* step) { RAnalytics::DesignEvents("TOURNAMENT", "ReplayCheck", step); }

// ---- The file ---------------------------------------------------------------------------------------------------------------------------
template<class F> static std::vector<ReplayFrame_Ser> Frames(const ReplaySerialization::Frames& recording, F wanted) {
    // Gives one frame for each frame of the recording, even if no object in it is wanted, so the
    // index still tells the time.
    std::vector<ReplayFrame_Ser> all;
    all.reserve(recording.size());
    for (const ReplayFrame& frame : recording) {
        auto& objects = all.emplace_back().replayFrame;
        for (size_t i = 0; i < frame.ObjectFrames.size(); ++i)
            if (auto& was = frame.ObjectFrames[i].second; was && wanted(*was)) objects.push_back({(*frame.Names)[i], was});
    }
    return all;
}
std::shared_ptr<Replay_Ser> ReplaySerialization::SaveReplayInfo(
    const Frames& i_replayFrame, int tournamentId, const AirlineRecord& airline, std::string skin) {
    auto replay = std::make_shared<Replay_Ser>();
    replay->replay = game::Frames(i_replayFrame, [](const ObjectFrame&) { return true; });
    replay->tournamentId = tournamentId;
    replay->playerAirlineData = std::make_shared<ReplayAirlineData_Ser>(
        ReplayAirlineData_Ser{airline.Name, airline.C1, airline.C2, airline.C3, std::move(skin)});
    return replay;
}
static bool IsOfTheAirplane(const ObjectFrame& was) {
    return dynamic_cast<const ObjectFrameAircraft*>(&was) || dynamic_cast<const ObjectFrameEngine*>(&was) ||
        dynamic_cast<const WheelObjectFrame*>(&was) || dynamic_cast<const ObjectFrameCameraGroup*>(&was);
}
std::shared_ptr<ReplayFail_Ser> ReplaySerialization::SaveFailReplayInfo(
    const Frames& i_replayFrame, std::string airplaneID, std::string airportID) {
    auto replay = std::make_shared<ReplayFail_Ser>();
    replay->replay = game::Frames(i_replayFrame, IsOfTheAirplane);
    replay->AirplaneID = std::move(airplaneID);
    replay->AirportID = std::move(airportID);
    return replay;
}

template<class Replay> static std::string Write(const Replay& replay) {
    // The copy brings the other fields along, such as tournamentId, and leaves the caller's replay
    // as it is; its frames are shared until the list from ThinOut replaces them.
    Replay thin = replay;
    thin.replay = ReplayPacking::ThinOut(replay.replay);
    return ToJson(thin);
}
std::string ReplaySerialization::StringfyReplay(const Replay_Ser& replay) { return Write(replay); }
std::string ReplaySerialization::StringfyReplay(const ReplayFail_Ser& replay) { return Write(replay); }
std::string ReplaySerialization::ZipReplay(const std::string& serializedReplay) { return DeflateRaw(serializedReplay); }

std::shared_ptr<Replay_Ser> ReplaySerialization::ReadReplay(std::string_view bytes) {
    const auto text = InflateRaw(bytes, kLargestText);
    if (!text) throw std::runtime_error("the replay is damaged");
    // Counted before parsing, which would already use the memory. An object needs a '{' and values
    // are parted by ','; those inside texts count too, so the count may be too high but not too
    // low.
    if (std::ranges::count(*text, '{') > kMostRecords || std::ranges::count(*text, ',') > kMostValues)
        throw std::runtime_error("the replay has too many objects");
    auto replay = std::make_shared<Replay_Ser>(ParseJson<Replay_Ser>(*text));
    if (replay->replay.size() > size_t(BaseLevel::MaxFrames)) throw std::runtime_error("the replay is too long");
    // Checked before the other objects are dropped, so one bad number in an object that isn't
    // shown still rejects the file.
    for (auto& frame : replay->replay) {
        if (frame.replayFrame.size() > kMostObjects) throw std::runtime_error("the replay has too many objects");
        for (auto& object : frame.replayFrame)
            if (object.frame && !ReplayPacking::IsSound(*object.frame)) throw std::runtime_error("the replay shows what can't be");
    }
    // Nobody else is shown.
    for (auto& frame : replay->replay)
        std::erase_if(frame.replayFrame, [](auto& object) { return !object.frame || !IsOfTheAirplane(*object.frame); });
    const bool shown = std::ranges::any_of(replay->replay, [](auto& frame) {
        return std::ranges::any_of(
            frame.replayFrame, [](auto& object) { return dynamic_cast<const ObjectFrameAircraft*>(object.frame.get()); });
    });
    if (!shown) throw std::runtime_error("the replay shows no airplane");
    // The views point into the objName of the replay, so the set must not be read after FillIn,
    // whose pushes can move those strings. A name counts once however many frames it is in, and
    // FillIn adds at most one object per name to a frame, so kMostParts bounds that growth.
    std::set<std::string_view> parts;
    for (auto& frame : replay->replay) for (auto& object : frame.replayFrame) parts.insert(object.objName);
    if (parts.size() > kMostParts) throw std::runtime_error("the replay has too many objects");
    ReplayPacking::FillIn(replay->replay);
    return replay;
}

// ---- To the backend, and back -----------------------------------------------------------------------------------------------------------
struct Upload {
    std::string name, bytes;
    Callback<> onFinished;
};
static std::deque<Upload> waiting;

static Task<> SendWaiting() {
    while (!waiting.empty()) {
        try {
            co_await Backend::Get().UploadFile(waiting.front().name, waiting.front().bytes);
        } catch (const std::exception& error) {
            LogError("ReplaySerialization: " + std::string(error.what()));
        }
        // A failed upload gets here too. The callback is copied first, because pop_front destroys
        // the entry that holds it.
        const Callback<> finished = waiting.front().onFinished;
        waiting.pop_front();
        if (finished) finished();
    }
}
void ReplaySerialization::UploadReplay(std::string i_compressedReplay, const std::string& filenameUpload, Callback<> onFinished) {
    waiting.push_back({filenameUpload.empty() ? DefaultFile : filenameUpload, std::move(i_compressedReplay), std::move(onFinished)});
    // An upload under way still stands at the front of the queue, so a second file makes the size
    // 2 and waits for the running loop.
    if (waiting.size() == 1) SendWaiting();
}

static Task<> Download(std::string url, Callback<> loaded, Callback<> failed) {
    auto request = WebRequest::Get(std::move(url));
    request.timeout = 60;
    co_await request.Send();
    if (request.Result() != WebResult::Success) {
        LogError("ReplaySerialization: " + request.Error());
        co_return failed();
    }
    // Stays false unless the whole way succeeds, so a damaged file or another challenge ends in
    // failed. The callbacks are called after the try, so what they throw isn't logged as trouble
    // with the replay.
    bool current = false;
    try {
        Note("StartUnzip"), Note("StartDeserialize");                    // in one go, beside the game
        auto replay = co_await InBackground([bytes = request.Text()] { return ReplaySerialization::ReadReplay(bytes); });
        Note("EndUnzip"), Note("EndDeserialize");
        // Asked for after the work in the background, as the player or the challenge may have
        // changed meanwhile. A replay that doesn't fit leaves RW_Main::ReplaySer untouched.
        auto server = ServerPlayFab::current();
        auto* subscription = server && server->playerState() ? server->playerState()->Subscription() : nullptr;
        current = subscription && subscription->ChallengeID == replay->tournamentId;         // of another challenge: nobody wants it here
        if (current) RW_Main::ReplaySer = std::move(replay);
    } catch (const std::exception& error) {
        LogError("ReplaySerialization: " + std::string(error.what()));
    }
    current ? loaded() : failed();
}
void ReplaySerialization::DownloadReplay(const std::string& PlayFabId, Callback<> replayLoaded, Callback<> replayLoadedError) {
    auto server = ServerPlayFab::current();
    if (!server) return replayLoadedError();
    auto fetch = [=](const std::string& url) { Download(url, replayLoaded, replayLoadedError); };
    server->playerUtilsAPI->GetPlayerReplayUrl(PlayFabId, DefaultFile, {server, fetch}, replayLoadedError);
}

// ---- One step after the other -----------------------------------------------------------------------------------------------------------
void ReplaySerializer::Init(std::shared_ptr<Replay_Ser> i_replaySer, Callback<> endCbk) {
    // A second recording is dropped while one is on its way, and its endCbk isn't called. Upload
    // resets both flags, after which Init works again.
    if (m_initialized || m_started) return;
    m_replaySerialized = std::move(i_replaySer);
    m_serializationComplete = std::move(endCbk);
    m_initialized = true;
}
void ReplaySerializer::Init(std::shared_ptr<ReplayFail_Ser> i_replaySer, Callback<> endCbk) {
    if (m_initialized || m_started) return;
    m_replayFailSerialized = std::move(i_replaySer);
    m_serializationComplete = std::move(endCbk);
    m_initialized = true;
}
void ReplaySerializer::UploadReplay(const std::string& fileName) {
    // Without Init there is nothing to write, and a second call would start a second routine on
    // the same recording.
    if (!m_initialized || m_started) return;
    m_started = true;
    Resources::ReleaseUnused();
    StartRoutine(Upload(fileName));
}
Routine ReplaySerializer::Upload(std::string fileName) {
    const auto pause = [this] { return Seconds(float(m_deltaSecBetweenTask)); };
    co_await pause();
    Note("StartSerialize");
    // The work takes the recordings by shared pointer and not this, so it touches no member in the
    // background and they live until it is done. The text comes back behind a pointer, so the next
    // step can capture it without a copy.
    const auto text = co_await InBackground([challenge = m_replaySerialized, failure = m_replayFailSerialized] {
        return std::make_shared<std::string>(
            challenge ? ReplaySerialization::StringfyReplay(*challenge) : ReplaySerialization::StringfyReplay(*failure));
    });
    Note("EndSerialize");
    // An empty name makes UploadReplay take DefaultFile, the one that DownloadReplay asks for.
    if (m_replaySerialized) fileName.clear();                            // each player has one challenge to show
    co_await pause();
    Note("StartZip");
    std::string bytes = co_await InBackground([text] { return ReplaySerialization::ZipReplay(*text); });
    Note("EndZip");
    co_await pause();
    ReplaySerialization::UploadReplay(std::move(bytes), fileName, {this, [this] { node->Destroy(); }});
    // The bytes no longer need the recordings, so these are let go here. The callback below tells
    // that the file was handed to the queue, not that it has arrived.
    m_replaySerialized = nullptr;
    m_replayFailSerialized = nullptr;
    m_initialized = m_started = false;
    m_serializationComplete();
}

}  // namespace game
