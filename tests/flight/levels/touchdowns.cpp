#include "../live_flight.h"

#include "app/texts/localization.h"
#include "engine/ui_kit.h"
#include "ui/application_context.h"
#include "ui/popups/ui_popup_content.h"
#include "ui/ui_manager.h"

namespace game {

// What the page says that ends a landing.
struct Touchdowns : LiveFlight {
    // That he reads.
    std::string End() {
        level()->ShowWinSummary();
        auto page = [] { return ApplicationContext::current()->ui()->FindVisibleContent<UIPopupContent>(); };
        if (!Until([&] { return bool(page()); })) return "";
        std::string all;
        for (auto& label : page()->node->GetAllBelow<Label>(Node::ActiveOnly)) all += label->Text() + '\n';
        page()->Hide(), Frames(60);
        return all;
    }
};

TEST_F(Touchdowns, ArePraisedOnlyWithGoodMarks) {
    ApplicationContext::MakeSureOfCurrent();
    for (auto [mark, headline] : {std::pair(0.f, "mission_end_weak_title"), {1.f, "mission_end_ok_title"}}) {
        Start("SBGL SBSP S340 landing clear");
        level()->marks.VerticalLandingSpeed = -1;
        level()->marks.Landing = mark;
        const std::string read = End();
        EXPECT_NE(read.find(Localization::Get(headline)), read.npos) << read;
    }
}

}  // namespace game
