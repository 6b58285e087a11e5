#pragma once
#include "../../engine/draw/picture.h"
#include "../ground/watch.h"
#include "../live_flight.h"
#include "aircraft/collisione.h"
#include "aircraft/systems/wheel.h"
#include "app/player_settings.h"
#include "flight/levels/level_live_base.h"
#include "flight/overlay/gui_message.h"
#include "flight/overlay/manager.h"
#include "flight/steps/level_step.h"
#include "flight/overlay/text_message_entity.h"
#include "flight/traffic/rw_flight_manager_in_game.h"
#include "engine/sound/recording.h"
#include "player.h"
#include "ui/application_context.h"
#include "ui/popups/ui_popup_content.h"
#include "ui/ui_manager.h"
#include "ui/widgets/ui_base_button.h"
#include "world/ground.h"
#include "world/scenery/ground_cover.h"
#include "world/terrain/rw_world_manager.h"

namespace game {

// A flight by the simulated pilot, from its start to the debrief.
template<class Base> struct WholeFlightOf : LiveFlightOf<Base> {
    enum class Others { Fly, StayAway };               // each day's traffic is another one
    std::function<void(float seconds)> meanwhile = [](float) {};         // twice a second
    Manner manner;                                     // of the pilot
    bool skips = std::getenv("FLIGHT_SKIPS");                            // the ways over the airport
    float dreams = 0;                                  // seconds: until then he touches nothing

    WholeFlightOf() {
        Master::InputKeyboard = true;                  // words name the keys
        if (const char* file = std::getenv("FLIGHT_SOUND")) m_sound.emplace(file);
        if (!pictures || Renderer::Get()) return;
        m_window.emplace(1280, 720);
        Renderer::unseen = true;                       // nobody looks while the land is made
    }

    // BEGINNER=keys or phone sends somebody clumsy, ALONE=1 somebody who wants no help from the co-pilot.
    void TakeManner() {
        if (std::getenv("ALONE")) RPlayerSettings::FlightSupport = false;
        if (const char* hands = std::getenv("BEGINNER"))
            manner = Manner::Beginner(std::string_view(hands) == "phone" ? Manner::Phone : Manner::Keys);
    }
    static void StayAlone() {
        auto traffic = RW_FlightManagerInGame::instance;
        if (!traffic) return;
        traffic->RemoveOtherAirplaneInArea(Vec3(0), 1e7f);
        traffic->node->Remove(*traffic);
    }
    // True when it is won. The flight is told in words, or an activity.
    template<class Flight> bool Fly(const Flight& flight, float minutes = 12, Others others = Others::Fly) {
        this->Start(flight);
        return FlyOn(Told(flight), minutes, others);
    }
    // The one that has begun.
    bool FlyOn(const std::string& name, float minutes = 12, Others others = Others::Fly) {
        // trees that nobody sees take as long as all the rest
        if (!pictures) for (auto& cover : Node::FindAll<GroundCover>()) cover->SetEnabled(false);
        const Ref<Level> level = Level::ActiveLevel;
        Aircraft& plane = *level->ActiveAircraft;
        if (others == Others::StayAway) StayAlone();
        if (const char* view = std::getenv("FLIGHT_VIEW")) Master::SetCameraView(std::atoi(view));
        Player player(*level);
        player.manner = manner;
        const char* every = std::getenv("FLIGHT_REPORT");                // seconds
        const int tells = every ? std::max(int(std::atof(every) * 30), 1) : 0;
        std::string hit;
        Collisione::CollisionEvent.Add(level, [&](Collider& other) {
            for (Node* part = other.node; part; part = part->Parent()) hit += " < " + part->name;
        });
        plane.wheelBroke.Add(level, [&](Wheel& wheel) {
            auto ground = Physics::Raycast(wheel.node->Position() + Vec3(0, 1, 0), {0, -1, 0}, 9, OnLayers(Layer::Land, Layer::Asphalt));
            hit += Format(
                " | {0} broke on {1} at {2:0.0} m/s", wheel.node->name, ground ? ground->collider->node->name : "nothing", plane.Velocita);
        });
        GroundWatch watch;
        const int most = int(minutes * 60 * 30);
        for (int i = 0; i < most && !player.Done(); ++i) {
            if (level->LevelTime >= dreams) player.Fly();
            if (auto skip = Manager::instance->SkipButton;
                skips && !level->marks.SkippedTaxi && skip && skip->node->Active() && !plane.Flies()) {
                Live()->SkipTaxi(true);
                EXPECT_LT(glm::distance(plane.node->Position(), Live()->GetLastTaxiWayPoint()), 70) << name << ": still a long way to taxi";
            }
            this->Frames(1, 1 / 30.f);
            const auto& step = level->script.CurrentStep;
            const bool waitsForHim = step && step->pauseWithDarkBGOnExecute;
            if (Master::Paused()) Agree();
            // the land behind a skipped cruise
            if (Time::scale == 0 && !Master::Paused() && !waitsForHim) this->Until([] { return Time::scale > 0; });
            if (i % 15 == 0) watch.Look(0.5f), meanwhile(float(i) / 30);
            if (pictures) {                            // one every 5 seconds
                Renderer::unseen = (i + 1) % 150;
                if (i % 150 == 0) Files::Write(Format("{0}/{1:0000}.png", pictures, i / 30), Renderer::Get()->Picture()->EncodePng());
            }
            if (tells) Follow(float(i) / 30);
            if (tells && i % tells == 0) std::printf("%s\n", player.Report().c_str()), std::fflush(stdout);
        }
        if (pictures) for (int i = 0; i < 4; ++i) {    // the debrief
            Renderer::unseen = true;
            this->Frames(60, 1 / 30.f);
            Renderer::unseen = false;
            this->Frames(2, 1 / 30.f);
            Files::Write(Format("{0}/end{1}.png", pictures, i), Renderer::Get()->Picture()->EncodePng());
        }
        if (tells) std::printf("%s\n", watch.Report().c_str());
        for (auto& control : player.notThere) ADD_FAILURE() << name << ": he was asked for " << control << ", which wasn't on his screen";
        EXPECT_GT(watch.nearest, 0) << name << ": " << watch.who << " touch";
        if (const int jams = Live()->JamsCleared)
            std::printf("%s: others had to be taken out of his way %d times\n", name.c_str(), jams);
        if (Master::GameState == eGameState::WIN) return true;
        ADD_FAILURE() << name << ": " << player.Report() << hit;
        return false;
    }

    int asked = 0;                                     // questions to which he said yes

private:
    // He is asked something, and says yes.
    void Agree() {
        const auto context = ApplicationContext::current();
        const auto popup = context && context->ui() ? context->ui()->FindVisibleContent<UIPopupContent>() : Ref<UIPopupContent>();
        const auto yes = popup ? popup->node->FindBelow("Positive") : Ref<Node>();
        if (yes) yes->Get<UIBaseButton>()->Click();
        if (yes && !m_wasAsked) ++asked;
        m_wasAsked = bool(yes);
    }
    bool m_wasAsked = false;
    std::string m_heard;
    void Follow(float seconds) {                       // what he hears
        const auto& message = Manager::instance->GUIMessage->CurrentMessage();
        if (!message || message->text == std::exchange(m_heard, message->text)) return;
        std::printf("%5.1f s  \"%s\"\n", seconds, message->text.c_str());
    }
    const char* const pictures = std::getenv("FLIGHT_PICTURES");
    std::optional<Unseen> m_window;
    std::optional<Recording> m_sound;
    static std::string Told(const std::string& words) { return words; }
    static std::string Told(const std::shared_ptr<RW_FlightActivity>& activity) { return activity->Flight->flightID; }
};
using WholeFlight = WholeFlightOf<WorldTest>;

}  // namespace game
