#pragma once
#include "engine/engine.h"
namespace game { class WebView : public Component { public: void OpenUrl(const std::string&) {} }; }
