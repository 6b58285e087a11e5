#pragma once
#include <chrono>
#include <thread>

// Lets frames pass until that has happened, however busy the machine is: what works beside the game, or answers from the net, gets the time
// that it needs. Only for what surely comes: after a minute nobody believes in it any more.
//     EXPECT_TRUE(Await([&] { return download.Done(); }, [&] { Frames(1); }));
template<class Happened, class Frame> bool Await(Happened happened, Frame frame) {
    const auto late = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!happened() && std::chrono::steady_clock::now() < late) {
        frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return happened();
}
