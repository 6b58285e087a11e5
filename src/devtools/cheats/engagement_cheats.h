#pragma once
#include "devtools/cheatpanel/boxed.h"
#include "career/common_player_model.h"
#include "engagement/ads/ad_controller.h"

namespace game {

// What is built, but met by nobody as long as the server has it switched off.
struct EngagementCheats {
    static constexpr const char *CATEGORY_ID = "Engagement", *FILMS = "Films", *LETTERS = "Letters", *FEATURES = "Features";

    static inline std::string Placement = AdPlacements::AFTER_FLIGHT;
    static std::vector<Boxed> GetPlacements();
    static void ShowFilm();                                              // at once
    static bool FilmsBetweenPages() { return AdController::ignoresSwitches; }
    static void SetFilmsBetweenPages(bool on) { AdController::ignoresSwitches = on; }    // wherever there may be one

    static void BringFilm();                                             // with --no-films there is one of each kind: the next, or none
    static void ShowDiagnostics();                                       // of who brings the films

    static inline OfferPlacementType LetterPlace = OfferPlacementType::LevelUp;          // the game itself shows those for its start
    static void ShowLetter();                                            // the most important one for that place
    static void CountLetters();                                          // of all places

    static inline std::string Feature = "AssetBundlesAirplanes";
    static std::vector<Boxed> GetFeatures();
    static void SwitchFeature();                                         // on or off, until the game ends; it begins again with it

    static void ShowOtherGame();                                         // its bubble, at home
    static void ForceCrash();                                            // an error for the reports: nothing breaks
};

}  // namespace game
