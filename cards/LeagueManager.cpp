/*
 * Keeps the leagues as a ladder in which the place of each is its number, and answers questions
 * about the player's league, the month and the ladder. LoadData fills it through SetLeagues; until
 * then it is empty and searches give null. The player's league comes from a card that is looked up
 * anew for each question, and its numbers lead into the ladder through GetAt. The month follows
 * the server's clock and not that of the device.
 */
#include "cards/LeagueManager.h"

#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"

namespace
{

const BootFiles files(ProfileManager::idBoot4, &LeagueManager::LoadData);

Global<std::vector<LeagueItem>> ladder;

/// Null if there is none.
template<class Condition>
const LeagueItem* FindLeague(Condition condition)
{
    // The first match in the order of the ladder wins. The pointer leads into the ladder itself
    // and holds only until SetLeagues replaces it.
    const auto found = std::ranges::find_if(*ladder, condition);
    return found == ladder->end() ? nullptr : &*found;
}

std::chrono::year_month_day GetToday()
{
    return std::chrono::floor<std::chrono::days>(ServerClock::GetServerTime());
}

} // namespace

// ---- A league

Color LeagueItem::GetColourBG() const
{
    // A text that is no colour shows as magenta.
    return ConvertHexToColour(colour).value_or(Color{1, 0, 1, 1});
}

Color LeagueItem::GetColourText() const
{
    return ConvertHexToColour(colour2).value_or(Color{1, 0, 1, 1});
}

std::string LeagueItem::GetName() const
{
    return TextManager::Msg(fmt::format("TX_LEAGUE_Name_{}", index));
}

std::string LeagueItem::GetIconAtlasSprite() const
{
    return fmt::format("League_Shield_{}", index);
}

std::string LeagueItem::GetTrophyRangeAsText() const
{
    // A league without an upper end has a max of -1, so it isn't above min and only the minimum is
    // named. A min below 0 is shown as 0.
    return TextManager::Msg(min < max ? "TX_LEAGUE_TrophyRange" : "TX_LEAGUE_TrophyMin",
                            {{"<MIN>", FormatNumber(std::max(min, 0))}, {"<MAX>", FormatNumber(max)}});
}

// ---- The player's

SharedCard LeagueManager::GetLeagueCard()
{
    return ProfileManager::Instance()->FindCard("miscLeagueLevel");
}

const LeagueItem* LeagueManager::GetPlayerLeague()
{
    const SharedCard card = GetLeagueCard();
    // The number on the card may lie outside the ladder, for instance before the leagues are
    // loaded; GetAt then gives null.
    return card ? GetAt(card->value) : nullptr;
}

std::int64_t LeagueManager::GetPlayerLeagueTrophyCount()
{
    const SharedCard card = GetLeagueCard();
    return card ? card->genericI : 0;
}

bool LeagueManager::GetHasLeagueRewardsToCollect()
{
    const SharedCard card = GetLeagueCard();
    return card && !card->rewards.empty();
}

const LeagueItem* LeagueManager::GetPlayerRewardsLeague()
{
    const SharedCard card = GetLeagueCard();
    // This place is in genericI2 and not in value, so the league of the rewards can be another
    // than the one that GetPlayerLeague gives.
    return card ? GetAt(card->genericI2) : nullptr;
}

std::int64_t LeagueManager::GetTrophyResetValue()
{
    return MetaConstsManager::metaConsts->leagueTrophyResetValue;
}

// ---- The month

std::int32_t LeagueManager::GetPeriodIndex()
{
    return static_cast<std::int32_t>(static_cast<unsigned>(GetToday().month()));
}

std::chrono::milliseconds LeagueManager::GetPeriodRemaining()
{
    const std::chrono::year_month_day today = GetToday();
    // The month is added to the first day, which every month has; 31 January plus a month would be
    // no valid date. December leads on to January of the next year.
    const auto nextMonth = today.year() / today.month() / 1 + std::chrono::months(1);
    return std::chrono::sys_days(nextMonth) - ServerClock::GetServerTime();
}

// ---- The ladder

std::int32_t LeagueManager::GetCount()
{
    return static_cast<std::int32_t>(ladder->size());
}

const LeagueItem* LeagueManager::GetAt(std::int64_t index)
{
    // The test comes before the cast, which would turn a negative number into a huge one.
    return index >= 0 && index < GetCount() ? &(*ladder)[static_cast<std::size_t>(index)] : nullptr;
}

std::string LeagueManager::GetShield(std::int64_t index)
{
    const LeagueItem* league = GetAt(index);
    // Leagues that aren't visible get the same shield as numbers that the ladder doesn't have.
    return league && league->GetIsVisible() ? league->GetIconAtlasSprite() : "League_Shield_0";
}

const LeagueItem* LeagueManager::GetFirstRewardedLeague()
{
    return FindLeague([](const LeagueItem& league) { return league.GetIsVisible(); });
}

const LeagueItem* LeagueManager::GetFromTrophyCount(std::int64_t leagueTrophyCount)
{
    // Both ends belong to the league. A max of -1 means that it has no upper end.
    return FindLeague(
        [=](const LeagueItem& league) { return league.min <= leagueTrophyCount && (leagueTrophyCount <= league.max || league.max == -1); });
}

void LeagueManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2("Leagues.JSON", Bind([](const std::string& json) {
                                  // If the record at place 2 were dropped, the league from place 3
                                  // would answer to 2 and each later one would be off as well. No
                                  // ladder at all is better than one that names wrong leagues.
                                  std::vector<std::string> leftOut;
                                  std::vector<LeagueItem> leagues = ZubJson::ToRecords<LeagueItem>(json, "Leagues.JSON", &leftOut);
                                  if (!leftOut.empty())
                                      leagues.clear(); // The server means a league by its place.
                                  SetLeagues(std::move(leagues));
                              }));
}

void LeagueManager::SetLeagues(std::vector<LeagueItem> leagues)
{
    // The names, icons and shields are all built from this index, so it has to be set before the
    // leagues go into the ladder.
    for (std::size_t i = 0; i < leagues.size(); ++i)
        leagues[i].index = static_cast<std::int32_t>(i);
    *ladder = std::move(leagues);
}

#include "cards/LeagueManager.described.h"
