// LessonServices.h: what the game asks of lessons, and what these hear of it. See Hook.h.
#pragma once

#include <any>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Hook.h"
#include "engine/Task.h"

/// What a lesson tells the player in the mission.
struct LessonMessage {
    bool hidesBars = false; ///< those of a film would stand in front of it
    bool waitsForTouch = false;
};

struct LessonServices {
    static inline Hook<bool()> canAim{[] { return true; }};
    /// The game stands still until the player does what the lesson shows him.
    static inline Hook<bool()> isLessonPausing{[] { return false; }};
    static inline Hook<LessonMessage()> lessonMessage{[] { return LessonMessage(); }};
    /// The player has touched the screen, but no button, while the message waits for that.
    static inline Global<Event<void()>> lessonMessageTouched;
    /// Asks the player with which hand he fires. Whether he has chosen.
    static inline Hook<Task<bool>()> chooseFiringHand{[]() -> Task<bool> { co_return false; }};
    static inline Hook<bool(std::string_view lesson)> isLessonDone{[](std::string_view) { return true; }};
    /// Whether he could do it now.
    static inline Hook<bool(std::string_view lesson)> isLessonAvailable{[](std::string_view) { return false; }};
    /// How many missions he still has to win for it. 0 if it's done, or waits for something else.
    static inline Hook<int(std::string_view lesson)> missionsUntilLesson{[](std::string_view) { return 0; }};
    /// Whether they let him see missions for cash.
    static inline Hook<bool()> showsCashMissions{[] { return true; }};
    /// What the lesson has set under that key, or empty.
    static inline Hook<std::string(std::string_view key)> lessonValue{[](std::string_view) { return std::string(); }};
    /// Another number whenever isLessonDone or lessonValue may answer differently, for who would ask them in each frame.
    static inline Global<std::int32_t> version = 0;
    /// Something that counts only while that lesson goes on.
    static inline Global<Event<void(std::string_view lesson, std::string_view event)>> lessonEventHappened;
    /// He is about to play that mission of the campaign, which he has chosen on a screen.
    static inline Global<Event<void(const std::string& setID, const std::string& missionID)>> missionChosen;
    /// He comes to the map, but his lesson goes on in a mission. If there is one that he can play, it's the next session, and this returns
    /// true: the mode "inGame" plays it.
    static inline Hook<bool()> prepareLessonMission{[] { return false; }};
    /// Begins the lesson in which the player gives himself a name. This is the request with which he then goes to the mode "storyBoard".
    static inline Hook<std::any()> beginNaming{[] { return std::any(); }};
};
