// MessageBox.h: questions to the player, for when the game's own interface can't ask them.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Math.h"

/// While one is open it gets all clicks, touches and keys. The newest lies on top.
struct MessageBox {
    std::string title;
    std::string text;
    std::vector<std::string> buttons; ///< one to three
    bool editable = false;            ///< the player may type a text; Return then is the first button, Escape the last
    int mainButton = 0;               ///< the number of that which most players need, and which stands out
    /// The number of the button, from 0, and what was typed. It is called in the frame after the answer.
    Callback<void(int button, std::string typed)> answered = {};
    /// Once nobody holds this any more, the question is off, and the box goes without an answer. Nothing for one that stays.
    std::optional<std::weak_ptr<const void>> asker = {};

    static void Show(MessageBox box);
    /// The first one opens, or the last one is gone, after its answer was heard.
    static inline Global<Event<void(bool isOpen)>> openChanged;
    /// The one on top, or null.
    static const MessageBox* GetTop();
    /// Answers the one on top in the player's place.
    static void Answer(int button);

    /// Input reports clicks and touches here, in pixels from the lower left corner.
    static void Press(Vector2 position);
    /// Once a frame.
    static void Update();
};
