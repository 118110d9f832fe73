/*
 * Describes each bar by a row of a constant table, and keeps the rewards that the boot files
 * bring. A usage leads to its row, which names both the reward table it shares with similar bars
 * and the card where collected rewards are noted. Rewards have to be stored before a region can be
 * found, while progress is read afresh from the profile on each question. Bars of events also
 * depend on the findActiveEvent hook: without an active event they have no collection card, so
 * nothing counts as collected.
 */
#include "cards/StarBarManager.h"

#include "core/EnumHelper.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "player/ProfileManager.h"

namespace
{

const BootFiles files(ProfileManager::idBoot4, &StarBarManager::LoadData);

using Usage = StarBarManager::Usage;
using enum StarBarManager::LayoutType;

// Keeping table and card apart lets bars offer the same rewards and still count separately what
// was collected.
struct Kind {
    Usage usage;
    const char* internalName;
    const char* bragText;
    StarBarManager::LayoutType layout;
    Usage table;      ///< under which its rewards are kept
    const char* card; ///< in which the server notes what is collected
};

// Stands in for a usage without a row, so that callers of GetKind needn't check for null.
constexpr Kind unknown{Usage::Unknown, "unknown", "", Proportional, Usage::Unknown, ""};
// Both mission bars share rewards and card, so what is collected on one is collected on the other.
// The four event bars share the rewards of KillCount, but each has a card of its own.
constexpr std::array kinds{
    Kind{Usage::Missions, "starBar", "TX_CARTELMESSAGE_Brag_StarBar", Proportional, Usage::Missions, "miscStarBar"},
    Kind{Usage::MissionsMap, "starBar", "TX_CARTELMESSAGE_Brag_StarBar", Proportional, Usage::Missions, "miscStarBar"},
    Kind{Usage::Friends, "friendBar", "TX_CARTELMESSAGE_Brag_FriendBar", Uniform, Usage::Friends, "miscFriendBar"},
    Kind{Usage::KillCount, "zombBar", "TX_CARTELMESSAGE_Brag_ZombBar", Uniform, Usage::KillCount, "miscEventKCBar"},
    Kind{Usage::RaidBoss, "zombBar", "TX_CARTELMESSAGE_Brag_ZombBar", Uniform, Usage::KillCount, "miscEventRBBar"},
    Kind{Usage::HiddenTarget, "hiddenTarget", "TX_CARTELMESSAGE_Brag_ZombBar", Uniform, Usage::KillCount, "miscEventHTBar"},
    Kind{Usage::PointsTarget, "pointsTarget", "TX_CARTELMESSAGE_Brag_ZombBar", Uniform, Usage::KillCount, "miscEventPTBar"},
    Kind{Usage::WeaponDuplicate, "weaponDuplicate", "", PagedUniform, Usage::WeaponDuplicate, ""},
};

const Kind& GetKind(Usage usage)
{
    const auto kind = std::ranges::find(kinds, usage, &Kind::usage);
    return kind == kinds.end() ? unknown : *kind;
}

// Sharing the table of KillCount is what makes a usage one of an event. A new row with that table
// will therefore also have its card checked against the date of the active event.
bool IsOfEvent(Usage usage)
{
    return GetKind(usage).table == Usage::KillCount;
}

// Shifting by a negative number, or by 64 or more, is undefined, so the range is checked first.
// For bits 5, which is binary 101, indices 0 and 2 are set and 1 isn't.
bool HasBit(std::int64_t bits, std::int32_t index)
{
    return index >= 0 && index < 64 && (static_cast<std::uint64_t>(bits) >> index & 1) != 0;
}

// By the table of a Kind, then by region. Look up through GetKind: MissionsMap, for instance, has
// no entry under its own value.
Global<Map<Usage, Map<std::int32_t, StarBarManager::Rewards>>> tables;

// The data leave out the prefix: "Generic" is looked up as "Cardpack_Generic". An empty or unknown
// name gives no value, which lets HasRewardPack tell a missing look from the generic one that
// GetRewardPackSetup falls back to.
std::optional<CardLayout::PackType> GetPackType(std::string_view cardPack)
{
    return EnumHelper::EnumValue<CardLayout::PackType>(fmt::format("Cardpack_{}", cardPack));
}

} // namespace

CardLayoutPackSetup StarBarManager::RegionRewardInfo::GetRewardPackSetup() const
{
    return {.packType = GetPackType(cardPack).value_or(CardLayout::PackType::Cardpack_Generic), .mergeDuplicates = true};
}

bool StarBarManager::RegionRewardInfo::HasRewardPack() const
{
    return GetPackType(cardPack).has_value();
}

void StarBarManager::LoadData(IDataFileProvider& provider)
{
    struct File {
        const char* name;
        Usage usage;
    };
    // The callback captures the entry by value because the list and the loop variable are gone
    // once the loop ends, and the data may arrive later.
    for (const File file :
         {File{"StarBar.JSON", Usage::Missions}, File{"ZombBar.JSON", Usage::KillCount}, File{"FriendBar.JSON", Usage::Friends}})
        provider.RequestDataFile2(file.name, Bind([file](const std::string& json) {
                                      StarBarManager::StoreRewards(file.usage, ZubJson::ToRecords<RegionRewardInfo>(json, file.name));
                                  }));
}

void StarBarManager::StoreRewards(Usage usage, std::vector<RegionRewardInfo> items)
{
    // Replaces the rewards of every usage that shares this table. Pointers that GetForRegion gave
    // out for it before are no longer valid.
    auto& table = (*tables)[GetKind(usage).table];
    table.clear();
    for (RegionRewardInfo& item : items)
        table[item.region].push_back(std::move(item));
    // The order follows stars, not index, so a reward's position in the list can differ from the
    // index under which it is collected. Rewards that need equally many stars keep the order of
    // the file.
    for (auto& [region, rewards] : table)
        std::ranges::stable_sort(rewards, {}, &RegionRewardInfo::stars);
}

const StarBarManager::Rewards* StarBarManager::GetForRegion(Usage usage, std::int32_t region)
{
    // There is just one list for weapons, whichever is shown, so the region is ignored.
    if (usage == Usage::WeaponDuplicate)
        return &*weaponDuplicateRewards;
    const auto* table = tables->TryGet(GetKind(usage).table);
    return table ? table->TryGet(region) : nullptr;
}

SharedCard StarBarManager::GetCollectionCard(Usage usage)
{
    SharedCard card = ProfileManager::Instance()->FindCard(GetKind(usage).card);
    if (!card || !IsOfEvent(usage))
        return card;
    const std::optional<ActiveEvent> event = findActiveEvent(usage);
    // The card of an event outlives it. It counts only if its first time stamp equals the date of
    // the active event; otherwise old bits would mark rewards of the new event as collected.
    const bool isOfThis = event && !card->timeStamps.empty() && card->timeStamps.front().Time() == event->date;
    return isOfThis ? card : nullptr; // Else it's that of an earlier event.
}

bool StarBarManager::GetHasRewardBeenCollected(Usage usage, std::int32_t regionIndex, std::int32_t rewardIndex)
{
    const SharedCard card = GetCollectionCard(usage);
    if (!card)
        return usage == Usage::WeaponDuplicate; // More copies need no collecting.
    // Only mission bars have bits for each region, in genericIntA. The others keep a single set in
    // genericI, so regionIndex doesn't matter to them.
    if (GetKind(usage).table != Usage::Missions)
        return HasBit(card->genericI, rewardIndex);
    // A negative region becomes a huge number here and fails the size check below, as does one for
    // which the card has no entry yet.
    const auto region = static_cast<std::size_t>(regionIndex);
    return region < card->genericIntA.size() && HasBit(card->genericIntA[region], rewardIndex);
}

std::string_view StarBarManager::GetInternalName(Usage usage)
{
    return GetKind(usage).internalName;
}

std::string StarBarManager::GetCommodityAtlasSprite(Usage usage, ThemeManager::Theme theme)
{
    switch (usage) {
    case Usage::Missions:
    case Usage::MissionsMap:
        return "Star_Gold";
    case Usage::Friends:
        return "MET_Icon_FriendAdd";
    case Usage::KillCount:
        return std::string(ThemeManager::GetAtlasSprite_Medal(theme));
    case Usage::RaidBoss:
        return "MET_Commodity_BossPoints";
    case Usage::HiddenTarget:
    // These two have no fixed picture: it comes from the active event, and the theme plays no
    // part.
    case Usage::PointsTarget: {
        const std::optional<ActiveEvent> event = findActiveEvent(usage);
        return event ? event->trackedCommoditySprite : "";
    }
    default:
        return "";
    }
}

std::string_view StarBarManager::GetBragText(Usage usage)
{
    return GetKind(usage).bragText;
}

StarBarManager::LayoutType StarBarManager::GetLayoutType(Usage usage)
{
    return GetKind(usage).layout;
}

#include "cards/StarBarManager.described.h"
