// ServerAccount.h: accounts of the platform's game services, by which players get their profiles on other devices.
#pragma once

#include "player/ProfileManager.h"
#include "standin/MessageRegistration.h"

/// An account whose owner nobody vouches for counts as none, whatever a client says: see StandIn::IsProven.
struct ServerAccount {
    REFLECTED(ServerAccount)

    std::string player; ///< whose profile belongs to it; empty for none

    /// Of a record. Empty for no account.
    static std::string GetID(const ServerMessage& message, const std::string& account, const std::string& provider);
    /// Null if it has no profile.
    static const ServerPlayer* FindOwner(ServerMessage& message, const std::string& id);

    using Permutation = ProfileManager::ProfilePermutationEnum;
    /// How the account and the sender's profile belong together. If neither has another, they do from now on.
    static Permutation Link(ServerMessage& message, const std::string& id);
};
