#pragma once
#include "engine/files/asset.h"
#include "engine/motion/animator.h"

namespace engine {

// Movements by name, written once for all models whose parts have the same names: content/Models/Clips.json moves every airplane.
class ClipSet : public DataAsset {
public:
    struct Move {
        std::vector<std::string> nodes;               // paths below the player, or a group of them; "" is the player's own node
        Sequencer::Change change = Sequencer::Change::Rotate;
        Vec4 from{0}, to{0};                          // x, y, z
        float at = 0, seconds = 1;                    // from the clip's start
        Ease ease = Ease::InOutSine;
        bool relative = false;                        // Move: from where the node rests, and z is ahead for it
        FIELDS(nodes, change, from, to, at, seconds, ease, relative)
    };
    // Things with positions, such as flaps. "flaps" with five positions becomes flaps0 to flaps4, where it stands there, and flaps01 to
    // flaps34, the ways from a lower one to a higher; "flaps" goes all the way.
    struct Notches {
        struct Part { std::vector<std::string> nodes; std::vector<Vec4> places; FIELDS(nodes, places) };
        Sequencer::Change change = Sequencer::Change::Rotate;
        float seconds = 1;                            // from each to the next
        std::vector<Part> parts;
        FIELDS(change, seconds, parts)
    };
    std::map<std::string, std::vector<std::string>> groups;
    std::map<std::string, std::vector<Move>, std::less<>> clips;         // parts that a model lacks are left out
    std::map<std::string, Notches> notches;
    void OnLoaded() override;
    FIELDS(groups, clips, notches)
};

// Plays clips on the model below its node, any number side by side. Names that it does not know do nothing, and are 0 seconds long.
class ClipPlayer : public Component {
public:
    std::shared_ptr<ClipSet> clips;
    std::string start;                                // this one plays when it is enabled

    float Length(std::string_view clip) const;        // seconds
    void Sample(std::string_view clip, float seconds);                   // poses the model at once, and leaves it so
    // Forwards from its beginning or, at a speed below 0, backwards from its end. Blend lets others play on; Play ends them.
    void Blend(std::string_view clip, float speed = 1);
    void Play(std::string_view clip, float speed = 1);
    void Queue(std::string_view clip, float speed = 1);                  // when all others have ended; goes over into it softly
    bool Playing(std::string_view clip = {}) const;                      // this one; without a name: any
    void Stop();                                      // the model stays as it stands

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    struct Pose { Ref<Node> node; Vec3 position, scale; Quat rotation; };
    struct Clip {
        std::string name;
        std::vector<Sequencer::Step> steps;           // of this model
        std::vector<Vec4> starts;
        float length = 0, time = 0, speed = 1;        // seconds
        float soft = 0;                               // seconds left of going over into it
        std::vector<Pose> before;                     // where the model stood then
    };
    Clip* Find(std::string_view name);
    void Begin(Clip& clip, float speed, bool softly = false);
    void Show(Clip& clip);
    std::vector<std::unique_ptr<Clip>> known_;        // those that somebody asked for
    std::vector<Clip*> playing_;                      // in the order in which they began
    std::vector<std::pair<Clip*, float>> queue_;      // with their speeds
    FIELDS(clips, start)
    METHODS(Stop)
};

}  // namespace engine
