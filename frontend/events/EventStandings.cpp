/*
 * Reads an event's points out of cards that are already cached; nothing here asks the server.
 * FindCard picks the player's or his cartel's card by the event's category, FindEntry finds this
 * event in it, and GetMembers turns the entry into contributions by player. Arena events go
 * another way: their scores stand with the cartel's members. Missing data gives 0 or an empty
 * result.
 */
#include "frontend/events/EventStandings.h"

#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/events/LeaderboardManager.h"
#include "player/ProfileManager.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/TextManager.h"

namespace
{

/// The card in which the server notes the event's points. Null if there is none.
SharedCard FindCard(const EventItem& event, std::string_view commodity)
{
    if (commodity.empty())
        return nullptr;
    if (event.cat == LeaderboardCategory::Personal)
        return ProfileManager::Instance()->FindCard(commodity);
    // Categories other than Personal and Cartel have no card here and end in null.
    const CartelPtr cartel =
        event.cat == LeaderboardCategory::Cartel ? CartelDataManager::Instance()->GetCached(CartelHelpers::GetPlayerCartelID()) : nullptr;
    return cartel ? cartel->FindCard(commodity) : nullptr;
}

/// Null if the event isn't in it. The same event may have taken place before.
const MetaCardLB* FindEntry(const SharedCard& card, const EventItem& event)
{
    if (!card)
        return nullptr;
    // An event that returns keeps its code, so the start in Unix seconds has to match as well.
    const std::int64_t start = UnixTimeSeconds(event.date.Time());
    const auto entry =
        std::ranges::find_if(card->lBValues, [&](const MetaCardLB& each) { return each.code == event.code && each.time == start; });
    // Points into the card, so the caller must hold the card for as long as it uses the entry.
    return entry == card->lBValues.end() ? nullptr : &*entry;
}

/// Of a member who is there twice the first counts.
EventContributions GetMembers(const MetaCardLB* entry)
{
    EventContributions members;
    if (entry)
        for (const MetaCardLBMember& member : entry->members)
            if (member.profile.Valid())
                members.try_emplace(member.profile, member.value);
    return members;
}

/// The best scores of those who have played in this event.
EventContributions GetArenaScores(const EventItem& event, const CartelPtr& cartel)
{
    EventContributions scores;
    if (!cartel)
        return scores;
    const std::int64_t start = UnixTimeSeconds(event.date.Time());
    // The time stamp tells for which event the best score was made; one from an earlier arena is
    // passed over.
    for (const MetaCartelMember& member : cartel->members)
        if (member.arenaMaxTS == start && member.profileID.Valid())
            scores.try_emplace(member.profileID, member.arenaMax);
    return scores;
}

} // namespace

std::int64_t GetTotalTrackedCommodity(const EventItem& event)
{
    // Kept in a variable because the entry below points into it.
    const SharedCard card = FindCard(event, event.commodityFID);
    const MetaCardLB* entry = FindEntry(card, event);
    return entry ? std::max<std::int64_t>(entry->value, 0) : 0;
}

EventContributions GetPlayerContributions(const EventItem& event)
{
    // Must come before the cards are searched, since arena scores aren't read from them.
    if (event.type == LeaderboardEventType::Arena)
        return GetArenaScores(event, CartelDataManager::Instance()->GetCachedPlayerCartel());
    if (event.type == LeaderboardEventType::PvP)
        return {};
    // The bar's own commodity goes first; the event's counts if there is none.
    const SharedCard card = FindCard(event, event.commodityStarBarFID.empty() ? event.commodityFID : event.commodityStarBarFID);
    const MetaCardLB* entry = FindEntry(card, event);
    // In a personal event the value of the entry is all the player's own, so the list of members
    // isn't needed.
    if (entry && event.cat == LeaderboardCategory::Personal)
        return {{ProfileManager::Instance()->GetAnalID(), entry->value}};
    return GetMembers(entry);
}

EventContributions GetContributions(const EventItem& event, const MetaID& cartel, std::string_view commodity)
{
    const CartelPtr data = CartelDataManager::Instance()->GetCached(cartel);
    if (event.type == LeaderboardEventType::Arena)
        return GetArenaScores(event, data);
    // PvP events have no contributions by member. The check for a missing cartel comes after the
    // arena, where GetArenaScores does it itself.
    if (event.type == LeaderboardEventType::PvP || !data)
        return {};
    const SharedCard card = data->FindCard(commodity.empty() ? std::string_view(event.commodityFID) : commodity);
    return GetMembers(FindEntry(card, event));
}

std::int64_t GetPlayerContribution(const EventItem& event)
{
    // Held in a variable because the pointer from TryGet leads into it.
    const EventContributions contributions = GetPlayerContributions(event);
    const std::int64_t* own = contributions.TryGet(ProfileManager::Instance()->GetAnalID());
    return own ? *own : 0;
}

std::vector<std::pair<std::string, std::int64_t>> GetPlayerContributionToLiveEvents()
{
    std::vector<std::pair<std::string, std::int64_t>> all;
    for (const LiveEvent& event : LeaderboardManager::Instance()->GetActiveEvents(EventItem::ActiveState::Live)) {
        const EventContributions contributions = GetPlayerContributions(*event);
        // Having an entry is what counts, so an event with a value of 0 is listed too.
        if (const std::int64_t* own = contributions.TryGet(ProfileManager::Instance()->GetAnalID()))
            all.emplace_back(event->code, *own);
    }
    return all;
}

std::vector<std::string> GetFoundTargets(const EventItem& event)
{
    const SharedCard card = ProfileManager::Instance()->FindCard("miscHiddenTarg");
    // The card may still hold targets of an earlier event; the first time stamp tells which event
    // it belongs to.
    const bool isOfThis = card && !card->timeStamps.empty() && card->timeStamps.front() == event.date;
    return isOfThis ? card->genericStringA : std::vector<std::string>();
}

bool GetIsPlayer(const MetaLBSlot& slot, LeaderboardCategory category)
{
    if (category == LeaderboardCategory::Personal)
        return slot.profileID == ProfileManager::Instance()->GetAnalID();
    // The cartel's validity is checked first, so a player without a cartel owns no place.
    // Categories other than these two give false.
    return category == LeaderboardCategory::Cartel && CartelHelpers::GetIsPlayerCartelValid() &&
           slot.profileID == CartelHelpers::GetPlayerCartelID();
}

std::optional<CartelViewData> ExtractCartelViewUIData(const EventItem& event)
{
    const std::vector<std::string>& own = event.cartelViewUIOverride;
    // Without an override the view is built from the event's own commodity and theme.
    if (own.empty())
        return CartelViewData{event.commodityFID, event.GetResolvedTrackedCommodity(),
                              GetCommodityAtlasSprite(event.commodityFID, {.theme = event.theme, .eventType = event.type})};
    // The single word none hides the event from these lists.
    if (own.size() == 1 && own.front() == "none")
        return std::nullopt;
    // The order is commodity, text key, sprite, and the last two may be missing: with two entries
    // the sprite is empty. Only the text is looked up in the text manager.
    return CartelViewData{own[0], own.size() > 1 ? TextManager::Msg(own[1]) : "", own.size() > 2 ? own[2] : ""};
}
