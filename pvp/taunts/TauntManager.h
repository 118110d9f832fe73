// TauntManager.h: what the players of a match say to each other, and when it shows.
//
//     TauntManager::Instance()->Send(3);
#pragma once

#include <deque>

#include "core/Singletons.h"
#include "core/UnixTime.h"
#include "pvp/replicas/ReplicaHash.h"

class PVPMatch;
class UIElement;
class XUITauntPanel;
struct PVPTauntDefinition;
struct PVPTauntEvent;

class TauntManager final : public MonoSingletonAuto<TauntManager>
{
    REFLECTED_OBJECT(TauntManager)

public:
    /// Times are in seconds of real time.
    struct DisplayTaunt {
        const PVPTauntDefinition* definition = nullptr;
        DateTime sent;
        double begin = 0;
        double end = 0;
        int number = 0; ///< no two have the same
    };

    /// To the opponent. The player sees it himself at once. Nothing without a match.
    void Send(int tauntID);
    /// What that player says now, or null.
    const DisplayTaunt* GetCurrent(const ReplicaKey& player);

    /// Of the other one, and until the match is over.
    bool IsMuted() const { return isMuted; }
    void SetMuted(bool muted) { isMuted = muted; }

    /// The row from which the player chooses: one for each match, which goes from screen to screen. Null without a match, while its
    /// templates load, and if the server wants no taunts.
    XUITauntPanel* GetPanel(UIElement& place);

    void EachFrame() override;

private:
    void OnLobbyChanged(PVPMatch& match);
    void Queue(const ReplicaKey& player, const PVPTauntEvent& taunt);

    std::weak_ptr<PVPMatch> current;
    Map<ReplicaKey, std::deque<DisplayTaunt>> queues;
    int nextNumber = 1;
    bool isMuted = false;
    Ref<XUITauntPanel> panel;
};
