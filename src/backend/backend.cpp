#include "backend/backend.h"

#include "backend/envelope.h"

namespace game {

std::string BackendError::Report() const {
    std::string report = CodeName() + " (" + std::to_string(int(code)) + "): " + message;
    for (auto& [name, texts] : details) for (auto& text : texts) report += "\n" + name + ": " + text;
    return report;
}

std::string PlainText(const Json& value) {
    if (value.IsNull()) return {};
    return value.Text().starts_with('"') ? value.As<std::string>() : value.Text();
}

}  // namespace game
