#include "features/inbox/message_texts.h"

#include "foundation/app_utils.h"
#include "foundation/jobs/global_timer.h"

namespace game {

std::map<MessageStringPlacement, std::string> TextsOf(const MessageData& message) {
    using enum MessageStringPlacement;
    std::map<MessageStringPlacement, std::string> texts;
    for (auto& text : message.Strings) texts[text.Type] = text.GetLocalizedText();
    if (!CountsDown(message)) return texts;
    const auto season = message.Data.IsNull() ? FlightPassPayloadData() : message.Data.As<FlightPassPayloadData>();
    const auto left = std::abs(season.seasonEnd - GlobalTimer::Instance().CurrentTimeStamp());
    texts[Subtitle] = Format(texts[Subtitle], season.seasonNumber, AppUtils::FormatPrettyTimeCeil(int(left)));
    texts[CornerBadgeTopLeft] = Format(texts[CornerBadgeTopLeft], season.discount);
    return texts;
}

}  // namespace game
