// OfferRules.h: whether an offer may come to the player now, as a plain function of him and the time.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/UnixTime.h"
#include "player/MetaOffers.h"

/// Which rules an offer needn't keep.
struct OfferSkip {
    bool coolDown = false;
    bool tutorial = false;
    bool repeatCount = false;
};

/// The last offer of a type. Times are those of the server's clock.
struct KeptOffer {
    REFLECTED(KeptOffer)

    std::string type;
    std::optional<MetaOffer> offer; ///< nothing once it was withdrawn: then the next one still has to wait
    DateTime received;
    DateTime onSaleUntil;
    DateTime notAgainBefore;      ///< until then no other one is asked for
    std::int32_t reshowCount = 1; ///< how often it was asked for since it was shown
};

struct OfferSituation {
    DateTime now;
    DateTime lastOfferTime = {};          ///< when any offer was shown last
    std::int32_t coolDownMinutes = 0;     ///< that have to pass from then on
    std::int32_t repeatCount = 0;         ///< the kept offer is shown again when it's asked for so often
    bool allowsPersonalisedOffers = true; ///< the player's consent
    bool isLearning = false;              ///< he still has his first lessons
    bool isContentThere = true;           ///< what the kept offer needs
    OfferSkip skip = {};
};

struct OfferRuling {
    enum class Step {
        Ask,    ///< the server for another one; a kept one is over
        Repeat, ///< show the kept one
        Count,  ///< nothing, but the kept one may be shown another time
        Decline,
    };
    Step step = Step::Decline;
    std::string reason = {}; ///< for analytics, if nothing is shown
};

/// The kept offer is null if there is none of that type.
OfferRuling RuleOffer(const OfferSituation& situation, const KeptOffer* kept);

/// Of which the player has spent some.
struct Spending {
    std::int64_t amount = 0;
    DateTime time;
};
/// Whether it was at least so much within the last minutes. Forgets what is older.
bool HasSpent(std::vector<Spending>& spendings, std::int64_t amount, std::int32_t minutes, DateTime now);

/// The number of "type:count" for that type, or 5.
std::int32_t GetRepeatCount(const std::vector<std::string>& counts, std::string_view type);
