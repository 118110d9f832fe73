// TutorialPrompt.h: what a lesson shows the player at a time: a message, and what the finger points at.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "ui/shell/lessons/TutorialTarget.h"

struct TutorialPrompt {
    std::string id;      ///< for analytics: the key of the text, such as "TX_TUTORIAL_POPUP_playRifle2_missionDetails3"
    std::string message; ///< in the player's language. Empty for none
    int portrait = 0;    ///< who says it: 0 or 1
    /// Ids of TutorialTarget. The finger points at the first that can be touched; while there is none, it and the message are hidden, and
    /// everything can be touched. With no ids at all the message shows alone.
    std::vector<std::string> targets;
    std::optional<FocusOrientation> side; ///< for targets that leave it to the lesson
    bool allowsEverything = false;        ///< the finger is only a hint: other elements can be touched, too
    /// The message waits for a touch, anywhere or on its own button, and the touch calls this.
    Callback<void()> onContinue;

    /// Takes the tags out of a text, which may be anywhere in it: "<Element:back><Side:TopLeft><Icon:1>Go back!". "<Btn:...>" has no value
    /// of its own: it tells that the message waits for a touch, which waitsForTouch answers. Colours such as "<C:TuH>" are expanded.
    static TutorialPrompt Read(std::string text, bool* waitsForTouch = nullptr);
};
