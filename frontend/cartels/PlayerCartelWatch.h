// PlayerCartelWatch.h: tells the rest of the game which cartel the player is in, by SocialServices, and when that has changed.
#pragma once

#include <optional>

#include "core/Singletons.h"
#include "frontend/cartels/CartelData.h"
#include "player/PlayerCartel.h"
#include "server/ServerPoll.h"

/// Somebody else may change it, too: what the server tells is looked at in each frame.
class PlayerCartelWatch final : public MonoSingletonAuto<PlayerCartelWatch>
{
    REFLECTED_OBJECT(PlayerCartelWatch)

public:
    /// Another player may have come.
    void Forget();

    /// Empty if he is in none, and while it isn't known.
    const PlayerCartel& GetCartel() const { return shown; }
    /// The player's own. Null if he is in none, and while it isn't known.
    const MetaCartelMember* GetMembership() const { return membership ? &*membership : nullptr; }

    void OnCreate() override;
    void EachFrame() override;

private:
    /// Both are null while they aren't known.
    void Look(const MetaID& id, const CartelPtr& cartel, const MetaCartelMember* member);
    void OnMoved(bool isOwnWork);
    void TellThrownOut();
    static Task<bool> FetchMissing();

    // What the server has said, as it was looked at last.
    MetaID playerCartel;
    CartelPtr seenCartel;
    std::shared_ptr<const MetaCartelMember> seenMember;
    int seenPost = 0; ///< see InboxStore::GetVersion

    PlayerCartel shown;
    std::optional<MetaCartelMember> membership; ///< nothing if he is in none, or while it isn't known
    bool isKnown = false;                       ///< the player is logged in, and was looked at
    int ownChanges = 0;                         ///< see OwnCartelChange
    bool isThrownOut = false;                   ///< and doesn't know it yet
    /// For a cartel that hasn't come, as the question failed.
    ServerPoll missing{Bind(&FetchMissing), Bind([] { return ServerPoll::Pace{.min = 10, .max = 300, .delta = 20}; })};
};
