#pragma once
#include "engine/scene/template.h"
#include "pages/tutorial/tutorial_content.h"
#include "pages/tutorial/tutorial_step.h"
#include "ui/application_context.h"
#include "ui/ui_manager.h"

namespace game {

// Steps of a tutorial that a test writes itself.
struct SmallLesson {
    Ref<TutorialContent> lesson = ApplicationContext::current()->ui()->LoadContentExtraFromTemplate<TutorialContent>("TutorialContent");
    int ended = 0;                                     // steps

    // All on one template, in its JSON. They begin in the next frame.
    Node& Begin(const std::string& components, const std::string& children = "") {
        Node& made = Instantiate(
            *LoadTemplate("Tutorials/Test", R"({"name": "Step", "components": [)" + components + R"(], "children": [)" + children + "]}"),
            lesson->node);
        ended = 0;
        for (auto& step : made.GetAll<TutorialStep>()) {
            step->Init();
            step->Execute(*lesson, {nullptr, [this] { ++ended; }});
        }
        return made;
    }
};

}  // namespace game
