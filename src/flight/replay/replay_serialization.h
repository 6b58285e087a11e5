#pragma once
#include "aircraft/replay_object.h"

#include <deque>

namespace game {

struct AirlineRecord;

// A recording as a file: JSON in a raw deflate stream.
struct ReplayAirlineData_Ser {
    std::string Name, C1, C2, C3;
    std::string Skin;                                                    // what the airplane wore over them: "A320.Sunrise"; empty: nothing
    FIELDS(Name, C1, C2, C3, Skin)
};
struct ObjFrames_Ser {
    std::string objName;                                                 // of the object in the scene
    std::shared_ptr<ObjectFrame> frame;
    FIELDS(objName, frame)
};
struct ReplayFrame_Ser {
    std::vector<ObjFrames_Ser> replayFrame;
    FIELDS(replayFrame)
};
// Of a challenge, for others to see.
class Replay_Ser {
public:
    std::vector<ReplayFrame_Ser> replay;
    int tournamentId = 0;
    std::shared_ptr<ReplayAirlineData_Ser> playerAirlineData;
    FIELDS(replay, tournamentId, playerAirlineData)
};
// Of a flight that went wrong, for us.
struct ReplayFail_Ser {
    std::vector<ReplayFrame_Ser> replay;
    std::string AirplaneID, AirportID;
    FIELDS(replay, AirplaneID, AirportID)
};

// Makes files of recordings, and brings them to the backend and back.
class ReplaySerialization {
public:
    using Frames = std::deque<ReplayFrame>;
    static constexpr const char* DefaultFile = "replay.txt";

    static std::shared_ptr<Replay_Ser> SaveReplayInfo(
        const Frames& i_replayFrame, int tournamentId, const AirlineRecord& userAirlineData, std::string skin = {});
    static std::shared_ptr<ReplayFail_Ser> SaveFailReplayInfo(const Frames& i_replayFrame, std::string airplaneID, std::string airportID);
    static std::string StringfyReplay(const Replay_Ser& replay);
    static std::string StringfyReplay(const ReplayFail_Ser& replay);
    static std::string ZipReplay(const std::string& serializedReplay);
    static std::shared_ptr<Replay_Ser> ReadReplay(std::string_view bytes);           // trusts no file: throws what is wrong with it

    // One after the other. `onFinished` comes once, also when it went wrong.
    static void UploadReplay(std::string i_compressedReplay, const std::string& filenameUpload, Callback<> onFinished = {});
    // That player's, into RW_Main::ReplaySer.
    static void DownloadReplay(const std::string& PlayFabId, Callback<> replayLoaded, Callback<> replayLoadedError);
};

// Turns one recording into a file and uploads it, in steps with pauses, so that the end of a flight stays smooth. Its object goes when the
// upload has ended.
class ReplaySerializer : public Component {
public:
    void Init(std::shared_ptr<Replay_Ser> i_replaySer, Callback<> endCbk);
    void Init(std::shared_ptr<ReplayFail_Ser> i_replaySer, Callback<> endCbk);
    void UploadReplay(const std::string& fileName = {});

private:
    Routine Upload(std::string fileName);
    std::shared_ptr<Replay_Ser> m_replaySerialized;
    std::shared_ptr<ReplayFail_Ser> m_replayFailSerialized;
    Callback<> m_serializationComplete;                                  // the upload has begun
    bool m_initialized = false, m_started = false;
    int m_deltaSecBetweenTask = 2;                                       // seconds
    FIELDS(m_deltaSecBetweenTask)
};

}  // namespace game
