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

    static bool AwaitMenu(std::source_location caller = std::source_location::current());
    static bool AwaitQuestion(std::source_location caller = std::source_location::current());
};
