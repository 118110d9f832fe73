// Messager.h: runs the commands that a level's script has tied to an object's messages.
//
//     marker->RequireComponent<Messager>().MessageSend("DEATH");
//
// A script is a set of links between markers, each with a text of items such as these, separated by spaces:
//
//     ON:DEATH->COUNTER:-1                    once this object gets the message DEATH, the link's target counts down
//     ON:DEATH->2_5->SOURCE_SPAWN:SPAWN|GO    from 2 to 5 seconds later, this object does one thing, and the target another
//     TIMER_INIT:10                           this object does it while the level is built, as all commands with INIT in their names
//     DEST_COUNTER_INIT:3                     the target does it while the level is built
//
// "tools/words.py SPAWN" tells what there is besides SPAWN_ALERT, and "tools/words.py" alone which other words begin commands.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/Component.h"

class Messager final : public Component
{
    REFLECTED_OBJECT(Messager)

public:
    /// Links of these groups count only then, all others always.
    struct Groups {
        static constexpr int NonReplayOnly = -1;
        static constexpr int ReplayOnly = -2; ///< the player has played the mission before
    };

    /// That of the object, which gets one if it has none.
    static Messager& Get(SceneObject& object);

    /// Whether a script can say that, such as "SOURCE_SPAWN_ALERT" or "ON".
    static bool IsCommand(std::string_view name);

    /// Adds a link that begins here. Its target may be null. A mistake in the text is logged, and costs only the action that it is in.
    void SetTriggerMessage(std::string_view text, SceneObject* target, int group = 0);
    /// Runs the commands, or lets their delays begin. The case of letters doesn't matter.
    void MessageSend(std::string_view message);
    /// Its condition is met from now on. Then as MessageSend.
    void SetConditionMet(std::string_view message);
    /// Commands with a delay can run again, which they do only once until then.
    void ResetActionMessages();
    /// Its condition isn't met any more, and all links are forgotten, with the actions that they have added to the object and below it. The
    /// level itself stays for the next scenario.
    void Clear();

    void EachFrame() override;

    TRANSIENT bool messagerConditionMet = false; ///< figures that pause at the object until then go on

private:
    struct Link;
    struct AMessage;

    void DecodeItem(const std::shared_ptr<const Link>& link, std::string_view item);
    /// Returns its parameters: those of a trigger name the message. What a trigger has set off acts on the link's target by default, other
    /// actions on this object, and without a message their parameters name it.
    std::string DecodeAction(const std::shared_ptr<const Link>& link, std::string_view action, bool isTriggered, std::string_view message,
                             float delay);
    void Run(AMessage& binding);

    std::vector<std::shared_ptr<AMessage>> actionMessages;  ///< in the order of the links
    std::vector<std::shared_ptr<AMessage>> delayedMessages; ///< those whose delays are running
};
