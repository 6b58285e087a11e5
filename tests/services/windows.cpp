/*
 * Tests two windows by working them like a player: finding nodes by name or caption, typing,
 * clicking and letting frames pass. The support desk must not lose a letter that can't be stored.
 * The rating prompt is taken through many starts of the game, for which a new prompt is made a day
 * later each time, so what it knows of earlier starts has to come from storage.
 */
#include "engine/ui/blocks.h"
#include "services/event_log.h"
#include "services/rating_prompt.h"
#include "services/service_settings.h"
#include "services/support_desk.h"
#include "../ui/ui_test.h"

using namespace game;

namespace {
TEST_F(UITest, SupportDeskAnswersAndKeepsLetters) {
    SupportDesk::Get().ShowConversation({{"customIssueFields", Json(OrderedMap<std::string, std::string>{{"player_level", "12"}})},
                                         {"supportMail", Json("help@example.com")}});
    // Waits up to 1000 rounds of real time, since the rows come from another thread; the frame in
    // each round lets the window take them in.
    for (int i = 0; i < 1000 && Node::FindActive("Rows")->Children().empty(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));       // the answers are read beside the game
        Run(0.1f);
    }
    EXPECT_GT(Node::FindActive("Rows")->Children().size(), 5u);
    auto field = Node::FindFirst<InputField>();
    auto send = Node::FindActive("Send")->Get<Button>();
    EXPECT_TRUE(field->Focused());
    EXPECT_FALSE(send->Interactable());
    field->SetText("My airplane is pink.");
    EXPECT_TRUE(send->Interactable());
    Input::Events::Key("Escape", true);               // leaves the field, and not the desk with the letter in it
    Run(0.1f);
    Input::Events::NewFrame();
    Input::Events::Key("Escape", false);
    Run(0.1f);
    EXPECT_FALSE(field->Focused());

    // A file with the name of the folder makes writing a letter fail.
    Files::Write("support", "in the way of the letters");
    send->Click();
    EXPECT_TRUE(Logged("cannot be written"));
    // The letter stays in the field after the failure, so the player can send it again.
    EXPECT_EQ(field->Text(), "My airplane is pink.");
    ASSERT_TRUE(Node::FindActive("Trouble"));
    EXPECT_TRUE(Node::FindActive("Trouble")->Get<Label>()->Text().ends_with("You can also write to help@example.com."));
    // With the file gone the same letter can be stored: the trouble disappears, the field is
    // emptied and one letter lies in the folder.
    Files::Delete("support");
    send->Click();
    EXPECT_FALSE(Node::FindActive("Trouble"));
    EXPECT_EQ(field->Text(), "");
    ASSERT_EQ(Files::List("support").size(), 1u);
    std::string letter = *Files::ReadText("support/" + Files::List("support")[0]);
    EXPECT_NE(letter.find(R"("text":"My airplane is pink.","about":{"player_level":"12"})"), letter.npos) << letter;
    Node::FindActive("Close")->Get<Button>()->Click();
    Run(0.1f);
    EXPECT_FALSE(Node::FindActive("SupportDesk"));
}

TEST_F(UITest, RatingPromptAsksThoseWhoKnowTheGameOnce) {
    auto start = [&] {                                // of the game, on another day
        Time::utc = Time::utc.AddSeconds(86400);
        RatingPrompt::Set(RatingPrompt::Make());
        RatingPrompt::Get().SetTexts({"Do you like it?", "Tell others.", "Rate", "Later", "No"});
        // Read before Show, so that it tells what this start found and not what showing the prompt
        // changed.
        bool asks = RatingPrompt::Get().ConditionsMet();
        RatingPrompt::Get().Show();
        Run(0.5f);
        return asks;
    };
    // Clicks the nearest button above the label with this caption. Labels with the same words but
    // no button above them are passed over, and the search ends with the first click.
    auto answer = [&](const std::string& word) {
        for (auto& caption : Node::FindAll<Label>())
            if (caption->Text() == word)
                if (auto button = caption->node->GetAbove<Button>()) {
                    button->Click();
                    break;
                }
        Run(0.5f);
    };
    for (int i = 1; i < 5; ++i) EXPECT_FALSE(start()) << i;
    EXPECT_FALSE(start()) << "there is no place to rate it";
    // The first five starts had no page to send the player to; with one set, the sixth asks.
    ServiceSettings::Get().storePage = "https://example.com/flight";
    EXPECT_TRUE(start());
    answer("Later");
    // "Later" buys two quiet starts, and the third asks again.
    EXPECT_FALSE(start());
    EXPECT_FALSE(start());
    EXPECT_TRUE(start());
    std::string log;
    // The sink refers to a local string, so the usual one must be back before this test ends.
    auto usual = std::exchange(engine::logSink, [&](engine::Severity, const std::string& line) { log += line; });
    answer("Rate");
    engine::logSink = usual;
    EXPECT_NE(log.find("would open https://example.com/flight"), log.npos) << log;
    // Once rated, it stays quiet for longer than the two starts that "Later" gave.
    for (int i = 0; i < 5; ++i) EXPECT_FALSE(start());
    EXPECT_NE(EventLog::Read().find(R"("service":"rating","event":"rated")"), std::string::npos);
    // The settings are shared with other tests, which would otherwise find a page to rate.
    ServiceSettings::Get().storePage.clear();
}
}  // namespace
