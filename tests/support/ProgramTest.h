// ProgramTest.h: the whole program, from its first scene on, against the server and the content that ./play starts.
#pragma once

#include "engine/World.h"
#include "tests/support/StandInTest.h"

class ProgramTest : public StandInTest
{
protected:
    ProgramTest();
    ~ProgramTest() override;

    /// As if the program ended, and the player opened it again. What it has kept in its folder is still there.
    void BeginAnew();
    /// Begins to boot. With a scene, that one shows in place of the menus.
    static void Start(const std::string& scene = {});

    /// Frames pass until it is so, but for five minutes at most. The game's time passes ten times as quickly as outside, no more: on a busy
    /// machine, answers would seem to be lost.
    template<class Condition>
    static bool AwaitThat(Condition isSo)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(5);
        while (!isSo() && std::chrono::steady_clock::now() < end) {
            World::Frame(0.01f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return isSo();
    }
    static bool AwaitMenu();
    static bool AwaitQuestion();
};
