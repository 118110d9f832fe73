// MetaCard.h: what a player owns, as the server keeps it: weapons, perks, squad members, money, energy and much else are all cards.
#pragma once

#include <optional>
#include <vector>

#include "server/MetaID.h"
#include "server/ServerTime.h"

/// What a member of a cartel added to a leaderboard.
struct MetaCardLBMember {
    REFLECTED(MetaCardLBMember)

    KEY("I") MetaID profile;
    KEY("V") std::int64_t value = 0;
};

/// A result in one leaderboard event.
struct MetaCardLB {
    REFLECTED(MetaCardLB)

    KEY("C") std::string code;      ///< that of the event
    KEY("T") std::int64_t time = 0; ///< the event's date, in seconds since 1970
    KEY("V") std::int64_t value = 0;
    KEY("M") std::vector<MetaCardLBMember> members;
};

struct MetaCardProductionBoost {
    REFLECTED(MetaCardProductionBoost)

    KEY("T") std::int64_t end = 0; ///< in seconds since 1970
    KEY("V") float multiplier = 0;
};

/// What a card is, its definition tells, which its friendly id names. The card has what is its own; the meaning of the generic members
/// depends on its kind.
struct MetaCard {
    REFLECTED(MetaCard)

    KEY("FID") std::string fID;                     ///< the friendly id
    KEY("IID") MetaID iID;                          ///< no other card of the player has the same
    KEY("J") std::string json;                      ///< in a carrier: see Unwrap
    KEY("V") std::int64_t value = 0;                ///< of money and energy how much there is
    KEY("T") std::optional<ServerTime> levelUpTime; ///< when the upgrade ends that is under way
    KEY("CT") std::optional<ServerTime> lastCollectTime;
    KEY("VS") float valueStore = 0; ///< what had been produced, but not taken, at the last collection
    KEY("R") std::vector<std::string> rewards;
    KEY("TS") std::vector<ServerTime> timeStamps;
    KEY("GSA") std::vector<std::string> genericStringA;
    KEY("GSA2") std::vector<std::string> genericStringA2;
    KEY("GI") std::int64_t genericI = 0;
    KEY("GI2") std::int64_t genericI2 = 0;
    KEY("GI3") std::int64_t genericI3 = 0;
    KEY("GIA") std::vector<std::int64_t> genericIntA;
    KEY("AI") std::vector<MetaID> assignedIIDs; ///< other cards that belong to this one, such as a character's gear
    KEY("LB") std::vector<MetaCardLB> lBValues;
    KEY("BV") std::vector<MetaCardProductionBoost> pBValues;

    /// Messages carry cards in carriers, whose `json` is the whole card. Throws JsonError if it isn't.
    MetaCard Unwrap() const;
    /// A card that the server doesn't know, of the kind that the JSON of another card names.
    static MetaCard MakePlaceholder(std::string_view json);

    /// The kind, as the definition tells it, such as CardStore::WeaponCardType; "Unknown" without a definition.
    std::string Type() const;
    bool IsCommodityCard() const;
    /// Whether it is one of the commodities that playing takes, and time brings back.
    static bool IsEnergy(std::string_view friendlyID);

    /// Whether an upgrade is under way.
    bool ValidTimeTillUpgrade() const { return levelUpTime && *levelUpTime > ServerTime(); }
    /// How long the upgrade still takes; zero if there is none.
    ServerTime::Span TimeTillUpgrade() const;

    struct Production {
        float rate = 0; ///< in a day, without boosts
        std::int32_t cap = 0;
    };
    /// Nothing for a card that doesn't produce.
    std::optional<Production> GetProductionValues() const;
    /// What has been produced since the last collection and can be taken now.
    float ProductionValue() const;
    /// What can be taken now if it is `perDay` without boosts, and `cap` is the most
    /// that the card holds. Energy that the player has counts towards the cap.
    float ProductionValue(float perDay, float cap) const;
    /// The earliest moment if there is no boost.
    ServerTime GetProductionBoostEndTime() const;
};

namespace MetaCardExtensions
{

/// Identifiers in one text, with commas between them. Of equal ones only the first is written.
std::vector<MetaID> CSVToStringArray(std::string_view text);
std::string CSVFromStringArray(const std::vector<MetaID>& ids);

} // namespace MetaCardExtensions
