#pragma once
#include "engine/engine.h"

namespace game {

// The screen is busy until the server has answered:
//     const ServerWait wait;
//     api.CollectContract(id, wait.Then({this, &Page::Refresh}));
// No answer comes when a call got lost on the way back: it is not sent again, as it may have run. Then the player is told, and the game
// begins again with what the server has.
class ServerWait {
public:
    explicit ServerWait(Callback<> lost = {});         // what the page does in that case; also when nobody was asked in the end
    template<class... A> Callback<A...> Then(Callback<A...> answered) const {
        return {nullptr, [mark = m_mark, answered](A... answer) { if (End(*mark)) answered(answer...); }};
    }
    Callback<> Then(Callback<> answered = {}) const { return Then<>(std::move(answered)); }

private:
    struct Mark;
    static bool End(Mark& mark);                       // false: it was over before
    std::shared_ptr<Mark> m_mark;
};

}  // namespace game
