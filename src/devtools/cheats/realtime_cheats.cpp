/*
 * Opens a line to a realtime server, sends it a text and shows its state with the last answer.
 * Connect replaces the line, Send uses it, and Line, which the panel calls again and again, also
 * takes in the frames that have arrived.
 */
#include "devtools/cheats/realtime_cheats.h"

#include "devtools/cheatpanel/cheat_table.h"
#include "devtools/cheats/cheat_manager.h"
#include "devtools/cheats/playfab_cheats.h"
#include "foundation/net/zandle_client.h"

namespace game {

CHEATS(RealtimeCheats, "Game") {
    Group({.Id = Self::GROUP_ID, .SortOrder = 1, .CategoryId = PlayFabCheats::CATEGORY_ID});
    Value(MEMBER(Server));
    Value(MEMBER(Encrypted), {.SortOrder = 1});
    Button(MEMBER(Connect), {.SortOrder = 2});
    Value(MEMBER(Words), {.SortOrder = 3});
    Button(MEMBER(Send), {.SortOrder = 4});
    Value(MEMBER(Line), {.SortOrder = 5, .AutoUpdate = true});
}

static std::unique_ptr<ZandleClient::ZandleClient> line;
static std::string lastAnswer;
// The line is closed when the world ends and does not wait for the program's statics to be
// destroyed.
ENGINE_AT_START((World::ended.Add(nullptr, [] { line.reset(); }), true))

void RealtimeCheats::Connect() {
    // The last colon divides the text: "localhost:443" gives the host "localhost" and port 443.
    // Without a colon, or without digits after it, the port is 0 and is refused.
    const size_t colon = Server.rfind(':');
    const int port = colon == Server.npos ? 0 : std::atoi(Server.c_str() + colon + 1);
    if (port <= 0 || port > UINT16_MAX) return CheatManager::ShowError("Connect", "Write the server as \"realtime.example:443\"");
    lastAnswer.clear();
    line = std::make_unique<ZandleClient::ZandleClient>(
        ZandleClient::ZandleClient::Settings{.host = Server.substr(0, colon), .port = uint16_t(port), .encrypted = Encrypted});
    line->Start();
}
void RealtimeCheats::Send() {
    constexpr int code = 1, request = 1;
    if (line) line->SendRequest(code, request, Words);
    else CheatManager::ShowError("Send", "There is no line yet: Connect");
}
std::string RealtimeCheats::Line() {
    if (!line) return "none";
    while (auto frame = line->PollNextFrame()) lastAnswer = frame->payload;
    // A cause, when there is one, is shown in place of the last answer.
    const auto [state, cause] = line->GetZandleState();
    return Name(state) + " " + (cause.empty() ? lastAnswer : cause);
}

}  // namespace game
