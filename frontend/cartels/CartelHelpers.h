// CartelHelpers.h: the rules of cartels: who may do what, how lists are sorted, and what players are told.
#pragma once

#include <cstdint>
#include <string>

#include "frontend/cartels/CartelData.h"

struct Reply;

/// What a rank may allow. The server's constants have a list for each rank, in which these are the positions.
enum class MetaCartelPermitIndex : std::int32_t {
    PromoteToLeader = 0,
    PromoteToCoLeader = 1,
    PromoteToElder = 2,
    DemoteToMember = 3,
    DemoteToElder = 4,
    KickCoLeader = 5,
    KickElder = 6,
    KickMember = 7,
    Invite = 8,
    ChangeCartelIcon = 9,
    ChangeCartelDescription = 10,
    ChangeCartelAccess = 11,
    ChangeCartelMOTD = 12,
    ChangeCartelLanguage = 13,
    ChatRecipients = 14, ///< to write to some members alone
    ChatPushNotif = 15   ///< to write with a notification
};

namespace CartelHelpers
{

// ---- The player

/// Whether he is in a cartel.
bool GetIsPlayerCartelValid();
/// Not valid if he is in none.
MetaID GetPlayerCartelID();
/// No player is too new for cartels.
constexpr bool CanJoinCartel()
{
    return true;
}
constexpr bool CheckCartelJoinCriteria(std::int64_t trophies, std::int32_t cartelMinTrophies)
{
    return trophies >= cartelMinTrophies;
}
inline bool CheckCartelJoinCriteria(std::int64_t trophies, const CartelData& cartel)
{
    return CheckCartelJoinCriteria(trophies, cartel.cartel.minTrophies);
}
/// Whether he may change its emblem, its motto or who can join. False for null.
bool GetCanEditCartel(const CartelData* cartelData);

// ---- Others, by the id of the cartel that they are in

inline bool GetCanViewCartel(const MetaID& viewedCartelUID)
{
    return viewedCartelUID.Valid();
}
bool GetCanInvitePlayerToCartel(const MetaID& viewedCartelUID);

// ---- Members

bool CheckCartelMemberPermit(MetaCartelRank rank, MetaCartelPermitIndex index);
/// False for null.
bool CheckCartelMemberPermit(const MetaCartelMember* member, MetaCartelPermitIndex index);
/// Whether he has told the server of himself lately. The player himself is always there.
bool GetIsOnline(const MetaCartelMember& member);
/// "Online", or how long ago he was there. Empty if the server doesn't know.
std::string FormatOnlineText(const MetaCartelMember& member);

// ---- Lists of cartels

/// Below zero if the first one comes first: the open ones, then by the trophies that they ask for, then the largest.
int Compare(const MetaCartel& x, const MetaCartel& y);

// ---- Languages, as bits. A cartel has one, or is international.

/// Those that a cartel can have, with 0 for international at the beginning.
std::vector<std::int64_t> GetLanguageChoices();
/// The same bit if it's that of a language in which the game can be played, or else 0, which stands for international.
std::int64_t ResolveSingleLanguage(std::int64_t languageBits);
std::string GetResolvedSingleLanguageName(std::int64_t languageBits);
/// An international one matches everybody.
bool MatchesPlayerLanguage(std::int64_t languageBits);

// ---- What the server says

/// Tells the player why he can't join. False if the server hasn't declined.
bool JoinClanGracefulFailed(const Reply& reply);
/// The same for a cartel of his own.
inline bool CreateClanGracefulFailed(const Reply& reply)
{
    return JoinClanGracefulFailed(reply);
}
/// To be called when the player has joined, left, founded or changed a cartel. All that's known of cartels and boards is fetched anew.
/// Returns his cartel: null if he is in none, or if that failed.
Task<CartelPtr> OnCartelChanged();

} // namespace CartelHelpers
