// ProgramTest.h: the whole program, from its first scene on, against the server and the content that ./play starts.
#pragma once

#include "core/MenuModes.h"
#include "engine/World.h"
#include "engine/input/KeyCode.h"
#include "tests/support/StandInTest.h"

class ProgramTest : public StandInTest
{
protected:
    ProgramTest();
    ~ProgramTest() override;

    /// As if the program ended, and the player opened it again. What it has kept in its folder is still there.
    void BeginAnew();
    /// Begins to boot. With a scene, that one shows in place of the menus. Players have no lessons unless the test sets
    /// TutorialManager::enableTutorial.
    static void Start(const std::string& scene = {});

    static bool AwaitMenu(std::source_location caller = std::source_location::current());
    static bool AwaitQuestion(std::source_location caller = std::source_location::current());
    /// And the player can touch it.
    static bool AwaitMode(MenuModes mode, std::source_location caller = std::source_location::current());

    // ---- The player

    /// In the middle of an element, which must be there.
    static void Touch(const SceneObject& object);
    /// What shows, if there are several of that name.
    static void Touch(std::string_view name);
    static void Press(KeyCode key);
    /// Lets time pass, but none while an answer or work in the background is missing, unless the server is late on purpose.
    static void Run(float seconds);

    // ---- Pictures

    /// A small one, off the screen. What is drawn there takes most of a frame's time, so only DrawFrame draws, unless each frame does:
    /// some faults only show while things move.
    static void OpenWindow(bool drawsEachFrame = false);
    /// One of no time.
    static void DrawFrame();
};
