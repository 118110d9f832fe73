/*
 * Decides what an arena match pays and keeps the pot that the cash comes from. BeginArenaMatch
 * takes the energy and notes the terms in an ArenaPromise, and PromiseArenaPot adds the content of
 * the pot to the same record. When the match ends, the rewards are worked out from that promise,
 * so changes in between can't raise them; then the promise is removed and the streak updated.
 * Numbers that the game reports count only up to what the reward table allows, and cash only up to
 * the pot. The pot isn't counted up by a timer: its content follows from a card and the time.
 */
#include "standin/messages/ArenaPot.h"

#include "cards/ArenaRewardPot.h"
#include "cards/MissionWords.h"
#include "cards/buffs/BuffStats.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "frontend/arena/ArenaManager.h"
#include "missions/data/MetaMissionData.h"
#include "missions/play/Rounding.h"
#include "missions/play/arena/ArenaMatchDefinition.h"
#include "missions/play/arena/ArenaRewardTable.h"
#include "player/CardAmount.h"
#include "player/MissionRequests.h"
#include "standin/AdvertRegistration.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"
#include "standin/messages/MatchTurns.h"
#include "standin/messages/MissionMessages.h"
#include "tuning/LiveTweakItem.h"

namespace
{

constexpr const char* potCard = "commodityArenaPot";
// Head shots and pickups that the game reports are each cut to this.
constexpr std::int32_t maxShots = 200; ///< in the time that a match has

/// Of that type. Nothing if none is active.
std::optional<float> FindTweak(const ServerMessage& message, LiveTweakItem::ItemType type)
{
    const auto file = message.server.GetContent() / "data/LiveTweaks.JSON";
    // A missing file is the same as no tweaks. The first one that is active and of the type wins,
    // so the order in the file matters.
    for (const SSLiveTweakInfo& info :
         std::filesystem::exists(file) ? FromJsonFile<std::vector<SSLiveTweakInfo>>(file) : std::vector<SSLiveTweakInfo>())
        if (const LiveTweakItem tweak(info); tweak.GetItemType() == type && tweak.GetIsActive(message.server.GetTime()))
            return tweak.GetValue(0, 1);
    return std::nullopt;
}

// A live tweak goes before the campaign's own multiplier, and if neither gives anything the factor
// is 1.
float GetRegionFactor(const ServerMessage& message)
{
    using Type = LiveTweakItem::ItemType;

    const std::int64_t region = message.player.GetAmount("commoditySniperRgn");
    // The types for the regions follow each other from ArenaCashMultZ1 on: region 0 takes that
    // one, region 3 the third after it, and everything from 8 on the eighth after it.
    if (const auto tweak = FindTweak(
            message, static_cast<Type>(static_cast<std::int64_t>(Type::ArenaCashMultZ1) + std::clamp<std::int64_t>(region, 0, 8))))
        return *tweak;
    const auto file = message.server.GetContent() / "data/Campaign.JSON";
    const MetaCampaignData* highest = nullptr;
    // The list has to live as long as the function, because highest points into it.
    const auto regions =
        std::filesystem::exists(file) ? FromJsonFile<std::vector<MetaCampaignData>>(file) : std::vector<MetaCampaignData>();
    // The best entry is the highest that isn't beyond the player: with entries for 0, 2 and 5, a
    // player in region 4 gets that of 2.
    for (const MetaCampaignData& each : regions)
        if (each.region <= region && (!highest || each.region > highest->region))
            highest = &each;
    return highest && highest->arenaCashRewardMultiplier2 > 0 ? highest->arenaCashRewardMultiplier2 : 1;
}

/// The kinds of rewards of the match that is on for him: his game doesn't say which one it plays.
std::string GetIncludedRewards(const ServerMessage& message, const MetaConsts& consts)
{
    // He counts as new until he has won arenaBaseContextNumWins matches, and new players have a
    // schedule of their own.
    const bool isNew = message.player.GetAmount("commodityWinArena") < consts.arenaBaseContextNumWins;
    // With commas around both the word and the list, only whole words match: ",a," is in ",a,b,"
    // but not in ",ab,".
    const std::string context = fmt::format(",{},", isNew ? ArenaManager::onboarding : ArenaManager::regular);
    std::vector<MatchScheduleItem> items;
    for (const ArenaMatchScheduleItem& item : ReadRecords<ArenaMatchScheduleItem>(message, "ArenaMatchSchedule.JSON"))
        if (fmt::format(",{},", item.contexts).find(context) != std::string::npos)
            items.push_back(item);
    // Only the items of his context take turns, so they are sorted out before the time decides
    // which one is on.
    if (const std::optional<MatchTurn> turn = FindMatchTurn(std::move(items), message.server.GetTime()))
        for (const ArenaMatchDefinition& match : ReadRecords<ArenaMatchDefinition>(message, "ArenaMatchDefs.JSON"))
            if (match.friendlyID == turn->matchFID)
                return match.includeRewards;
    // Either no match is on now, or its id has no definition.
    return "";
}

ArenaRewardPot GetPot(const ServerMessage& message, const MetaConsts& consts)
{
    // The card is looked up without creating it. Who has none yet gets the pot that follows from
    // the constants, his region and the time.
    const std::vector<MetaCard>& cards = message.player.cards;
    const auto card = std::ranges::find(cards, potCard, &MetaCard::fID);
    return ArenaRewardPot::Get(card == cards.end() ? nullptr : &*card, message.player.GetAmount("commoditySniperRgn"), consts,
                               message.server.GetTime());
}

/// The next top-up comes when it would have come anyway.
void SetPot(ServerMessage& message, const MetaConsts& consts, std::int32_t content)
{
    // The old pot has to be read before the card changes, since the next top-up follows from the
    // old time. If one is due at 12:30 and they come every 60 minutes, the new time is 11:30. If
    // none is due, the interval starts now.
    const ArenaRewardPot before = GetPot(message, consts);
    const DateTime start = before.timeOfNextTopUp ? before.timeOfNextTopUp->Time() - std::chrono::minutes(consts.arenaPotTopUpMinutes)
                                                  : message.server.GetTime();
    MetaCard& card = message.player.GetCard(potCard);
    card.value = content;
    card.timeStamps = {ServerTime(start)};
}

/// How many victories in a row count with the weapon that he has there.
int CountStreak(const ServerMessage& message, const CardRules& rules, int buff)
{
    constexpr std::string_view type = "rifle";
    constexpr int maxBuff = 10;

    const ServerPlayer& player = message.player;
    // It returns the first of his rifles that passes the test, as a definition from the catalogue,
    // so the pointer doesn't depend on his cards.
    const auto findWeapon = [&](auto isRight) -> const WeaponCardDefinition* {
        for (const MetaCard& card : player.cards)
            if (const auto* weapon = rules.GetCatalogue().Find<WeaponCardDefinition>(card.fID);
                weapon && weapon->weaponType == type && isRight(card, *weapon))
                return weapon;
        return nullptr;
    };
    const auto holder = std::ranges::find(player.cards, "equipWeaponArena", &MetaCard::fID);
    const WeaponCardDefinition* weapon = findWeapon([&](const MetaCard& card, const WeaponCardDefinition&) {
        return holder != player.cards.end() && std::ranges::count(holder->assignedIIDs, card.iID) > 0;
    });
    // If none is assigned, the first rifle that the menu shows has to do.
    if (!weapon)
        weapon = findWeapon([](const MetaCard&, const WeaponCardDefinition& each) { return !each.hideInMenu; });
    // These are the victories before this match, as the streak is raised only after the payment.
    // Without any rifle there is no limit to them.
    const auto won = static_cast<int>(player.GetAmount("commodityArenaStreak"));
    if (!weapon)
        return won;
    const int limit = weapon->maxArenaWinStreak + rules.CountBuff(BuffStats::ArenaWinStreakHash, buff, maxBuff);
    // The crown gives the full limit, even to who has won less. With a limit of 5, two victories
    // count as 2, or as 5 with the crown; eight count as 5 either way.
    return rules.IsActive("miscCrown_MaxAStreak") ? limit : std::min(won, limit);
}

// The first time stamp is the end of the shield, so a card without one, or with one that has
// passed, protects nothing.
bool IsStreakShielded(const ServerMessage& message)
{
    return std::ranges::any_of(message.player.cards, [&](const MetaCard& card) {
        return card.fID.starts_with("miscCrown_43374") && !card.timeStamps.empty() &&
               card.timeStamps.front().Time() > message.server.GetTime();
    });
}

/// As much as perks and the best shots could bring in that place.
int GetMostCash(const ArenaRewardTable& table, const MetaEndMissionData& end, int rank, int streak, float factor)
{
    constexpr float perks = 2;
    constexpr int highestTier = 100;

    const float cash = table.GetRank(rank) + (rank == 0 ? table.GetWinStreak(streak) : 0) + table.GetKillingSpree(highestTier) +
                       table.GetZeroDeaths() + table.GetHeadshot() * static_cast<float>(std::clamp(end.headShots, 0, maxShots));
    // The perks double the whole sum: 100 with a factor of 1.5 makes 300 at most.
    return RoundUp(cash * factor * perks);
}

// It needs the promise and the old streak, so it has to run before either is changed.
void Pay(ServerMessage& message, const MetaEndMissionData& end)
{
    constexpr int lastRank = 3, maxPercent = 100;

    CardRules rules(message);
    ServerPlayer& player = message.player;
    const MetaConsts& consts = rules.GetConsts();
    const ArenaRewardTable table(consts);
    const ArenaPromise promise = message.records.Find<ArenaPromise>(player.publicID).value_or(ArenaPromise());
    // Places go from 0 to 3. Anything else is taken for the last one, so a wrong number brings no
    // advantage.
    const int rank = end.place < 0 || end.place > lastRank ? lastRank : end.place;
    const int streak = CountStreak(message, rules, end.winStreakBuff);
    const float energyFactor = table.GetEnergyFactor(promise.energy);
    const std::int64_t plays = player.GetAmount("commodityWinArena") + player.GetAmount("commodityLoseArena") - 1; // This one is counted.

    const ArenaRewardPot pot = GetPot(message, consts);
    // A negative number means that no pot was promised, and the current one counts. Otherwise the
    // smaller one does: promised 300 with 500 there now gives 300, and with 200 there gives 200.
    const int promised = promise.pot < 0 ? pot.current : std::min(promise.pot, pot.current);
    const float factor = promise.regionFactor * energyFactor;
    const int pickups = promise.paysPickups ? std::clamp(end.cashPickups, 0, maxShots) : 0;
    // The game reports bonus and head shots as cash, so that sum is capped. Pickups come as a
    // count and are priced here from the table.
    const int earned = std::min(end.extraCashBonus + end.headShotBase, GetMostCash(table, end, rank, streak, factor)) +
                       RoundUp(factor * (static_cast<float>(pickups) * table.GetPickup()));
    // The pot limits everything, even the bonus for the first plays: 640 earned and 50 of bonus
    // with 500 promised pay 500. If nothing is paid, the pot keeps its card as it is.
    if (const int cash = std::min(earned + table.GetFirstPlayBonus(plays), promised); cash > 0) {
        // The cash is never more than the promise, and that never more than the current content,
        // so the pot can't fall below 0.
        SetPot(message, consts, pot.current - cash);
        rules.Give(CardAmount{"commodityCash", cash}.ToText());
    }
    const auto givePoints = [&](std::string_view points, int count, std::string_view crown) {
        if (count > 0)
            rules.Give(CardAmount{points, count}.ToText(), rules.IsActive(crown) ? 2 : 1);
    };
    const int clanPercent = rules.CountBuff(BuffStats::ClanPointsPercentHash, end.clanPointsBonusPercent, maxPercent);
    const int heroPercent = rules.CountBuff(BuffStats::HeroPointsPercentHash, end.heroPointsBonusPercent, maxPercent);
    givePoints("commodityClanPoints", table.GetClanPoints(rank, streak, energyFactor, clanPercent), "miscCrown_ClanBst");
    // Hero points also depend on whether there was any cash to win: the third argument says that
    // the pot was empty.
    givePoints("commodityArenaHero", table.GetHeroPoints(rank, streak, promised < 1, heroPercent), "miscCrown_HeroBst");
}

const MissionEndRegistration endMatch([](ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end) {
    if (mission.resolvedMissionType != MissionWords::arenaMissionType)
        return;
    const bool hasQuit = end.reason == MetaReason::Quit;
    if (!hasQuit)
        Pay(message, end);
    // A promise serves one match only, and quitting uses it up too, without any payment.
    message.records.Remove<ArenaPromise>(message.player.publicID);
    // The reference is taken only after Pay, which may add cards: they lie in a vector, and if
    // that grows, older references are no longer valid.
    std::int64_t& streak = message.player.GetCard("commodityArenaStreak").value;
    // Only a victory in the first place adds one. Anything else, quitting too, sets the streak
    // back to 0, or leaves it as it is while a shield is active.
    if (!hasQuit && end.win && end.place == 0)
        ++streak;
    else if (!IsStreakShielded(message))
        streak = 0;
});

const AdvertRegistration watchForPot("ArenaPot", &FillArenaPot);

} // namespace

// Only whether there is an active one matters here, not its value.
bool IsTweakActive(const ServerMessage& message, LiveTweakItem::ItemType type)
{
    return FindTweak(message, type).has_value();
}

void BeginArenaMatch(ServerMessage& message, CardRules& rules, std::int32_t energy)
{
    if (energy < 0)
        throw Declined("Nobody can spend less than nothing");
    // 0 is taken as 1, so that the discount below can't make the price negative.
    energy = std::max(energy, 1);
    const int discount = IsTweakActive(message, LiveTweakItem::ItemType::NoArenaEnergyCost) ? 1 : 0;
    // Paying comes before the promise, so if it throws, nothing is promised.
    rules.Pay(CardAmount{"commodityEnergy", energy - discount}.ToText());
    ArenaPromise& promise = message.records.Get<ArenaPromise>(message.player.publicID);
    // The promise holds the energy without the discount: with the tweak, 3 cost 2 but still pay
    // like 3. The pot in the same record isn't touched here.
    promise.energy = energy;
    // The factor is fixed at the start, so a tweak that begins or ends during the match changes
    // nothing for it.
    promise.regionFactor = GetRegionFactor(message);
    promise.paysPickups = ArenaRewardTable::Includes(GetIncludedRewards(message, rules.GetConsts()), "PICKUPS");
}

void PromiseArenaPot(ServerMessage& message, const CardRules& rules)
{
    message.records.Get<ArenaPromise>(message.player.publicID).pot = GetPot(message, rules.GetConsts()).current;
}

// An advert that was watched fills the pot up to its total. SetPot keeps the rhythm of the
// top-ups, so filling doesn't put off the next one that was due.
void FillArenaPot(ServerMessage& message)
{
    const CardRules rules(message, message.player);
    const ArenaRewardPot pot = GetPot(message, rules.GetConsts());
    if (pot.IsFull())
        throw Declined("The pot is full");
    SetPot(message, rules.GetConsts(), pot.total);
}

#include "standin/messages/ArenaPot.described.h"
