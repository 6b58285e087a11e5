/*
 * Tries out films, inbox letters, server features and the bubble for another game from the cheat
 * panel. The table ties the fields and methods to buttons, and the methods hand the work to the ad
 * controller, the inbox, the feature manager or the crosspromo controller. Two pieces of state
 * reach further than one press: the ad controller's ignoresSwitches, which two of the film cheats
 * share, and the map of switched features, which is applied again whenever the features have been
 * set up.
 */
#include "devtools/cheats/engagement_cheats.h"

#include "devtools/cheatpanel/cheat_table.h"
#include "devtools/cheats/cheat_manager.h"
#include "engagement/crosspromo/crosspromo_controller.h"
#include "features/inbox/inbox_manager.h"
#include "foundation/feature_manager.h"
#include "foundation/logger.h"
#include "ui/application_context.h"

namespace game {

CHEATS(EngagementCheats, "Game") {
    Category({.Id = Self::CATEGORY_ID, .SortOrder = 4});
    // The list of choices is found by its name as text, so this string has to change together with
    // the method and its Function entry below.
    Value(MEMBER(Placement), {.GroupId = Self::FILMS, .GetValuesFunctionName = "GetPlacements"});
    Button(MEMBER(ShowFilm), {.Name = "Show A Film", .GroupId = Self::FILMS, .SortOrder = 1, .CloseAfterApply = true});
    Value(MEMBER(FilmsBetweenPages), &Self::SetFilmsBetweenPages, {.Name = "Films Between Pages", .GroupId = Self::FILMS, .SortOrder = 2});
    Button(MEMBER(BringFilm), {.Name = "Another Film", .GroupId = Self::FILMS, .SortOrder = 3});
    Button(MEMBER(ShowDiagnostics), {.Name = "Diagnostics", .GroupId = Self::FILMS, .SortOrder = 4, .CloseAfterApply = true});
    Function(MEMBER(GetPlacements));

    Value(MEMBER(LetterPlace), {.Name = "Place", .GroupId = Self::LETTERS});
    Button(MEMBER(ShowLetter), {.Name = "Show Its Letter", .GroupId = Self::LETTERS, .SortOrder = 1, .CloseAfterApply = true});
    Button(MEMBER(CountLetters), {.Name = "Which Places Have One", .GroupId = Self::LETTERS, .SortOrder = 2});

    Value(MEMBER(Feature), {.GroupId = Self::FEATURES, .GetValuesFunctionName = "GetFeatures"});
    Button(MEMBER(SwitchFeature), {.Name = "Switch It", .GroupId = Self::FEATURES, .SortOrder = 1, .CloseAfterApply = true});
    Function(MEMBER(GetFeatures));

    Button(MEMBER(ShowOtherGame), {.Name = "Another Game's Bubble", .SortOrder = 1, .CloseAfterApply = true});
    Button(MEMBER(ForceCrash), {.Name = "Report An Error", .SortOrder = 2, .CloseAfterApply = true});
}

// ---- Films ------------------------------------------------------------------------------------------------------------------------------
std::vector<Boxed> EngagementCheats::GetPlacements() {
    std::vector<Boxed> all;
    for (auto& placement : AdController::Instance().Placements()) all.push_back(placement.PlacementID);
    return all;
}
void EngagementCheats::ShowFilm() {
    // The old value is kept and put back, because SetFilmsBetweenPages uses the same flag: if it
    // was already on, it stays on after this film, and if it was off, the switches count again.
    const bool before = std::exchange(AdController::ignoresSwitches, true);
    if (!AdController::Instance().TryShowAd(Placement)) CheatManager::ShowError("ShowFilm", "There is none right now");
    AdController::ignoresSwitches = before;
}

void EngagementCheats::BringFilm() {
    // The cast gives null both when there is no service and when it is another kind, so one test
    // covers both.
    auto* local = dynamic_cast<LocalAdService*>(AdController::Instance().Service());
    if (!local) return CheatManager::ShowError("BringFilm", "Real films come by themselves: this is for ./play --no-films");
    // Both kinds are flipped with each press, and the message tells the state of the rewarded one
    // after the flip.
    local->ToggleRewardedAd();
    local->ToggleInterstitialAd();
    CheatManager::ShowInfo("BringFilm", local->IsRewardedReady() ? "There is one" : "There is none");
}
void EngagementCheats::ShowDiagnostics() { if (auto* films = AdController::Instance().Service()) films->ShowTestSuite(); }

// ---- Letters ----------------------------------------------------------------------------------------------------------------------------
void EngagementCheats::ShowLetter() {
    // The letters are asked for first, and whether there is one is decided in the callback.
    // LetterPlace is static and not captured, so the callback uses the place that is chosen when
    // it runs.
    InboxManager::Instance().GetMessagesForPlacement(LetterPlace, {nullptr, [] {
        auto& inbox = InboxManager::Instance();
        if (inbox.HasMessageForPlacement(LetterPlace)) inbox.TryShowMessageForPlacement(LetterPlace);
        else CheatManager::ShowError("ShowLetter", "There is none for " + Name(LetterPlace));
    }});
}
void EngagementCheats::CountLetters() {
    // HasMessageForPlacement is asked only in the callback, once the inbox has got its messages.
    InboxManager::Instance().GetAllMessages({nullptr, [] {
        std::string places;
        // This goes over the values of the enum itself, so a new place is counted without a change
        // here.
        for (auto& place : BoxedType::Of<OfferPlacementType>().all())
            if (InboxManager::Instance().HasMessageForPlacement(place.As<OfferPlacementType>())) places += " " + place.Text();
        // Each name was added with a blank before it, so " LevelUp" becomes "LevelUp". The test
        // for empty has to come first, since substr(1) throws on an empty string.
        CheatManager::ShowInfo("CountLetters", places.empty() ? "None" : places.substr(1));
    }});
}

// ---- Features ---------------------------------------------------------------------------------------------------------------------------
static std::map<std::string, bool> switched;          // against what the server says
// The features are set up anew after a restart, which would bring the server's values back. This
// handler then writes the developer's choices over them. The comma drops what Add returns and
// makes the whole expression true.
ENGINE_AT_START((FeatureManager::FeatureInitFinish.Add(nullptr, [] {
    for (auto& [feature, on] : switched) FeatureManager::Switch(feature, on);
}), true))

std::vector<Boxed> EngagementCheats::GetFeatures() {
    std::vector<Boxed> all;
    // The mark is part of the text that gets chosen, so SwitchFeature has to cut it off again.
    for (auto& feature : FeatureManager::Names()) all.push_back(feature + (FeatureManager::IsOn(feature) ? " (on)" : ""));
    return all;
}
void EngagementCheats::SwitchFeature() {
    // "AssetBundlesAirplanes (on)" is cut at the blank to "AssetBundlesAirplanes". Without a
    // blank, find returns npos and the whole text stays. This relies on feature names having no
    // blank in them.
    const std::string feature = Feature.substr(0, Feature.find(' '));
    // The opposite of the present state is stored, not of the server's, so a second switch after
    // the restart undoes the first. The entry stays in the map even when it agrees with the server
    // again.
    switched[feature] = !FeatureManager::IsOn(feature);
    ApplicationContext::current()->Restart();
}

// ---- Others -----------------------------------------------------------------------------------------------------------------------------
void EngagementCheats::ShowOtherGame() {
    auto place = Node::FindActive("OtherGame");
    if (!place) return CheatManager::ShowError("ShowOtherGame", "Its place is at home");
    // This is set before the icon is asked for, and it stays set afterwards.
    CrosspromoController::offersSample = true;
    CrosspromoController::get()->TryToShowIcon(*place);
}
void EngagementCheats::ForceCrash() { LogError<EngagementCheats>("Test Exception"); }

}  // namespace game
