// LessonServices.h: what the game asks of lessons, and what these hear of it. Whoever has an answer says so.
#pragma once

#include <any>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"

/// What a lesson tells the player in the mission.
struct LessonMessage {
    bool hidesBars = false; ///< those of a film would stand in front of it
    bool waitsForTouch = false;
};

/// Until then a callback has the answer that holds without them, and nobody listens to the events.
struct LessonServices {
    static inline Global<Callback<bool()>> canAim{Bind(+[] { return true; })};
    /// The game stands still until the player does what the lesson shows him.
    static inline Global<Callback<bool()>> isLessonPausing{Bind(+[] { return false; })};
    static inline Global<Callback<LessonMessage()>> lessonMessage{Bind(+[] { return LessonMessage(); })};
    /// The player has touched the screen, but no button, while the message waits for that.
    static inline Global<Event<void()>> lessonMessageTouched;
    /// Asks the player with which hand he fires. Whether he has chosen. Without an answer he isn't asked.
    static inline Global<Callback<Task<bool>()>> chooseFiringHand;
    static inline Global<Callback<bool(std::string_view lesson)>> isLessonDone{Bind(+[](std::string_view) { return true; })};
    /// Whether he could do it now.
    static inline Global<Callback<bool(std::string_view lesson)>> isLessonAvailable{Bind(+[](std::string_view) { return false; })};
    /// How many missions he still has to win for it. 0 if it's done, or waits for something else.
    static inline Global<Callback<int(std::string_view lesson)>> missionsUntilLesson{Bind(+[](std::string_view) { return 0; })};
    /// Whether they let him see missions for cash.
    static inline Global<Callback<bool()>> showsCashMissions{Bind(+[] { return true; })};
    /// Whether he is one of those players whose first lessons are the other ones.
    static inline Global<Callback<bool()>> beginsOtherwise{Bind(+[] { return false; })};
    /// What the lesson has set under that key, or empty.
    static inline Global<Callback<std::string(std::string_view key)>> lessonValue{Bind(+[](std::string_view) { return std::string(); })};
    /// Another number whenever isLessonDone or lessonValue may answer differently, for who would ask them in each frame.
    static inline Global<std::int32_t> version = 0;
    /// Something that counts only while that lesson goes on.
    static inline Global<Event<void(std::string_view lesson, std::string_view event)>> lessonEventHappened;
    /// He is about to play that mission of the campaign, which he has chosen on a screen.
    static inline Global<Event<void(const std::string& setID, const std::string& missionID)>> missionChosen;
    /// He comes to the map, but his lesson goes on in a mission. If there is one that he can play, it's the next session, and this returns
    /// true: the mode "inGame" plays it.
    static inline Global<Callback<bool()>> prepareLessonMission{Bind(+[] { return false; })};
    /// Begins the lesson in which the player gives himself a name. This is the request with which he then goes to the mode "storyBoard".
    /// Without an answer he is never asked.
    static inline Global<Callback<std::any()>> beginNaming;
};
