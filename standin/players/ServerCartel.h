// ServerCartel.h: the clans of the players.
#pragma once

#include <deque>

#include "player/MetaProfiles.h"

struct ServerMessage;
struct ServerPlayer;

struct ServerCartelMember {
    REFLECTED(ServerCartelMember)

    MetaCartelRank rank = MetaCartelRank::Member;
    ServerTime joined;
    ServerTime lastActive;
    std::string figure; ///< of one who is no player: who of the squad he looks like, such as "Mila"
    std::string name;   ///< the same; empty if his id has it
};

/// A record by its own id. The file server/Cartels.json has those that there are from the beginning. A player is in the cartel that his
/// profile names as "CartelUID". A cartel of the file may also have members that are only there, and no players: their public ids are its
/// own, a dot and their names. Where these have other letters than ids may have, the server makes ids for them.
struct ServerCartel {
    REFLECTED(ServerCartel)

    std::string id;
    std::string name, motto;
    std::int32_t icon = 0;      ///< the codex of the emblem
    std::int64_t languages = 0; ///< a bit for each
    MetaCartelAccess access = MetaCartelAccess::AnyoneCanJoin;
    std::int32_t minTrophies = 0;                 ///< that a player needs to join
    std::vector<MetaCard> cards;                  ///< what belongs to all members
    Map<std::string, ServerCartelMember> members; ///< by their public ids. A player who isn't there is a member like any other

    /// In the order of the file, then the others.
    static std::vector<ServerCartel> GetAll(const ServerMessage& message);
    /// Nothing for no cartel, too.
    static std::optional<ServerCartel> Find(const ServerMessage& message, const std::string& id);
    /// To change it. Throws a ServerRefusal if there is none.
    static ServerCartel& Get(ServerMessage& message, const std::string& id);

    /// The sender becomes a member. Throws a ServerRefusal if he can't: who is invited needs no trophies.
    static void Join(ServerMessage& message, const std::string& id, bool isInvited);
    /// The player isn't in it any more. If he was its leader, the highest of the others is now; without others, it ends. He may be the
    /// sender, or one whom the message has from GetOther.
    static void Remove(ServerMessage& message, const std::string& id, ServerPlayer& player);

    /// Those who are in it now.
    std::vector<const ServerPlayer*> GetPlayers(const ServerMessage& message) const;
    /// The members that are no players, with what others see of them.
    std::deque<ServerPlayer> GetResidents() const;
    /// By his public id, whichever cartel he is in, with all that his profile shows. Nothing if there is none.
    static std::optional<ServerPlayer> FindResident(const ServerMessage& message, const std::string& member);
    bool IsResident(std::string_view member) const;
    std::size_t CountMembers(const ServerMessage& message) const;
    ServerCartelMember GetMember(const std::string& player) const;
};

/// A player who has asked a closed cartel to let him in, by his public id.
struct ServerCartelRequest {
    REFLECTED(ServerCartelRequest)

    std::string cartel;
};
