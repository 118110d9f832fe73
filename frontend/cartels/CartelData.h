// CartelData.h: all that the server has told of a cartel. It never changes: when the cartel is fetched anew, others get the new one.
#pragma once

#include "player/CardStore.h"
#include "player/MetaCartel.h"

struct CartelData {
    MetaCartel cartel;
    std::vector<MetaCartelMember> members; ///< in the server's order
    SharedCards cards;                     ///< that all members have together

    /// By the id under which analytics know him. Null if he isn't in it.
    const MetaCartelMember* FindMember(const MetaID& player) const;
    /// The player himself.
    const MetaCartelMember* GetPlayer() const;
    std::int64_t GetOnlineCount() const;

    /// Null if there is none.
    SharedCard FindCard(std::string_view friendlyID) const;
    /// How long the card goes on, such as "miscCrown_ClnRecruit": of several with that friendly id the longest, and zero if none does.
    ServerTime::Span GetMiscCardTimeSpan(std::string_view cardID) const;
    bool IsMiscCardActive(std::string_view cardID) const { return GetMiscCardTimeSpan(cardID) > ServerTime::Span::zero(); }
};

/// Null for no cartel, and for one that isn't known.
using CartelPtr = std::shared_ptr<const CartelData>;
