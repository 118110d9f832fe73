/*
 * Gathers the rows of numbers that describe a perk or a squad member and what the next rank
 * changes. GatherUpgradeStats picks the path by the card's definition, and both paths go alike:
 * choose the step to show, find the first and last level of its rank, and compare the first with
 * the step after the last. Rows are appended in a fixed order: rewards, then buffs or skills, then
 * details. The chosen type can leave out the latter two, but not the rewards.
 */
#include "frontend/cards/UpgradeStats.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CommodityCalculator.h"
#include "cards/FriendlyIDData.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "engine/NumberText.h"
#include "player/MetaCard.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/UIPalette.h"

namespace
{

using Items = std::vector<UpgradeStatItem>;

constexpr const char* arrow = "MET_Arrow_L2R";

// Nothing is checked here: the caller must know that the step is of this kind, as the gatherers do
// from the card they start with. Null stays null.
template<class Definition>
const Definition* Cast(const EquippableBaseCardDefinition* step)
{
    return static_cast<const Definition*>(step);
}

/// The first step from that one on that has the rank at which the card is unlocked, or the last of all. A card beyond that rank is seen
/// from its base on.
const EquippableBaseCardDefinition* FindUnlockStep(const EquippableBaseCardDefinition* step, const EquippableBaseCardDefinition& base)
{
    // The walk below only goes forward. With an unlock rank of 3, a step of rank 1 walks on to
    // rank 3, while one of rank 5 has to start again at the base.
    if (step->rank > base.unlockRank)
        step = &base;
    while (step->rank != base.unlockRank && step->GetNext())
        step = step->GetNext();
    return step;
}

/// Where the chain begins. A base that names none only holds what all steps have in common.
template<class Definition>
const Definition& GetFirstStep(const Definition& base)
{
    return base.baseID.empty() && base.GetNext() ? static_cast<const Definition&>(*base.GetNext()) : base;
}

bool IsWanted(const UpgradeStatsChoice& choice, UpgradeStatsType type)
{
    return choice.type == UpgradeStatsType::All || choice.type == type;
}

void AddRewards(Items& items, const EquippableBaseCardDefinition& step)
{
    // Totals that aren't commodities yield no item and are left out.
    for (const std::string& total : CommodityCalculator(step.levelUpReward).FetchTotals())
        if (auto item = UpgradeStatItem::Create(total, true))
            items.push_back(std::move(*item));
}

// The lists that are read side by side may differ in length, so a missing value counts as 0
// instead of being read past the end.
float GetValue(const std::vector<float>& values, std::size_t index)
{
    return index < values.size() ? values[index] : 0;
}

std::string GetText(const std::vector<std::string>& texts, std::size_t index)
{
    return index < texts.size() ? texts[index] : "";
}

/// To one decimal. What lies just below one, such as the float nearest to 0.7, counts as that.
float CutToTenths(float value)
{
    // The float 0.7 is about 0.69999999, which would be cut to 0.6. With 0.001 added it comes to
    // 7.0099 tenths and stays 0.7, while 0.79 is cut to 0.7. It goes downwards below zero too:
    // -0.75 becomes -0.8.
    return static_cast<float>(std::floor((double(value) + 0.001) * 10) / 10);
}

/// How good it is, in points of that commodity.
void AddRating(Items& items, const char* commodity, std::int32_t points, std::int32_t change, const char* toolTip)
{
    items.push_back(UpgradeStatItem::Create(commodity, points, change, false));
    // The text names the present points, not the change.
    items.back().toolTip = TextManager::Msg(toolTip, {{"<VALUE>", FormatNumber(points)}});
}

// ---- Perks

void AddBuffs(Items& items, const PerkCardDefinition& base, const PerkCardDefinition& first, const PerkCardDefinition& next,
              bool showUnlockStats)
{
    const std::vector<float> values = first.GetBuffValues(0);
    const std::vector<float> nextValues = next.GetBuffValues(0);
    const std::vector<std::string>& keys = base.buffDescs;
    // A row needs both a description and a next value, so the shorter list sets the end. A current
    // value that is missing counts as 0.
    for (std::size_t i = 0; i < std::min(keys.size(), nextValues.size()); ++i) {
        std::string name = TextManager::Msg(keys[i]);
        // A description may name the other values of the perk besides its own, so all of them are
        // filled in.
        for (std::size_t k = 0; k < values.size(); ++k)
            ReplaceAll(name, fmt::format("<VALUE{}>", k), ToText(values[k]));
        UpgradeStatItem item{.name = UIPalette::Expand(name),
                             .spriteName = GetBuffIcon(base),
                             .spriteColour = Color::white,
                             .value = CutToTenths(GetValue(values, i)),
                             .displayType = base.GetStatType()};
        // Both are cut before they are subtracted, so that the numbers on show add up: from 1.29
        // to 1.51 gives 1.2 and a change of 0.3, not 0.2.
        if (!showUnlockStats)
            item.deltaValue = CutToTenths(nextValues[i]) - item.value;
        if (const std::string key = fmt::format("TX_PerkBuff_InfoTip_{}", i); TextManager::GetHasMessage(key)) {
            item.toolTip = TextManager::Msg(key);
            // The percent sign behind the placeholder is replaced with it, as FormatValue writes
            // the value in the manner of its display type.
            ReplaceAll(item.toolTip, "<VALUE0>%", FormatValue(item.value, item.displayType));
        }
        items.push_back(std::move(item));
    }
}

Items GatherPerkUpgradeStats(const PerkCardDefinition& perk, const UpgradeStatsChoice& choice)
{
    const auto* base = Cast<PerkCardDefinition>(perk.GetBaseDef());
    if (!base)
        return {};
    const auto* shown = choice.maxRank ? Cast<PerkCardDefinition>(&perk.GetMaxRankDef()) : &perk;
    // Looked for from the step chosen above, so with maxRank as well the search begins at the
    // highest rank.
    if (choice.showUnlockStats)
        shown = Cast<PerkCardDefinition>(FindUnlockStep(shown, *base));
    const auto& last = static_cast<const PerkCardDefinition&>(shown->GetLastLevelDef());
    const auto* first = Cast<PerkCardDefinition>(shown->GetRankBaseDef());
    Items items;
    // Rewards come from the last level of the rank, and are listed even if no first level is
    // found.
    AddRewards(items, last);
    if (!first)
        return items;
    // After the highest rank there is no next step. The first level then stands in for it, and
    // each change comes out as 0.
    const auto* next = last.GetNext() ? Cast<PerkCardDefinition>(last.GetNext()) : first;
    if (IsWanted(choice, UpgradeStatsType::BuffsOnly))
        AddBuffs(items, *base, *first, *next, choice.showUnlockStats);
    if (IsWanted(choice, UpgradeStatsType::DetailsOnly)) {
        // With showUnlockStats the rating goes from the start of the chain to the step at which
        // the card is unlocked: 10 points there and 50 here give 10 with a change of 40. Otherwise
        // it goes from this rank to the next.
        const std::int32_t points = choice.showUnlockStats ? GetFirstStep(*base).perkPoints : first->perkPoints;
        const std::int32_t nextPoints = choice.showUnlockStats ? shown->perkPoints : next->perkPoints;
        AddRating(items, "commodityPerkPts", points, nextPoints - points, "TX_LOADOUT_Perk_ToolTip_PerkRating");
    }
    return items;
}

// ---- The squad

/// What explains a skill, with its values.
std::string GetSkillToolTip(const std::string& key, const BuffDefinition& buff, const UpgradeStatItem& item)
{
    std::string text = TextManager::Msg(key);
    // Has to go before the plain placeholder, or an empty line would be left where it stood.
    ReplaceAll(text, "<SOURCE>\n", "");
    ReplaceAll(text, "<SOURCE>", "");
    ReplaceAll(text, "<VALUE0>", FormatValue(item.value, item.displayType));
    // Starts at 1 because the value at 0 has come from the item, which holds that of the rank
    // shown and not the buff's default.
    for (std::size_t i = 1; i < buff.defaultValues.size(); ++i)
        ReplaceAll(text, fmt::format("<VALUE{}>", i), ToText(buff.defaultValues[i]));
    return text;
}

void AddSkills(Items& items, const SquadCardDefinition& base, const SquadCardDefinition& first, const SquadCardDefinition& next)
{
    const auto [values, condition] = first.GetBuffValues(0);
    const std::vector<float> nextValues = next.GetBuffValues(0).values;
    for (std::size_t i = 0; i < nextValues.size(); ++i) {
        const std::string key = GetText(base.skillDescs, i);
        // A value without a description gets no row, but the index moves on, so the lists stay in
        // step.
        if (key.empty())
            continue;
        const float value = GetValue(values, i);
        UpgradeStatItem item{.name = TextManager::Msg(key, {{"<CONDITION>", condition}, {"<VALUE>", ToText(value)}}),
                             .spriteName = arrow,
                             .spriteColour = Color::white,
                             .value = value,
                             .deltaValue = nextValues[i] - value,
                             .displayType = GetDisplayType(GetText(base.skillStatTypes, i))};
        const std::string skill = GetText(first.skills, i);
        // Only what stands before the first colon names the buff, so "a:b" looks up "a". Without a
        // colon, find returns npos and substr takes the whole text.
        const auto buff = BuffManager::Instance()->GetBuff(skill.substr(0, skill.find(':')));
        // Without a buff, or if it has no icon, the row keeps the arrow and has no tooltip.
        if (buff && !buff->buffIcon.empty()) {
            item.spriteName = buff->buffIcon;
            const std::string toolTip = GetText(base.skillToolTips, i);
            // A text of the card's own goes first; the description of the buff is used if there is
            // none.
            item.toolTip = GetSkillToolTip(TextManager::GetHasMessage(toolTip) ? toolTip : buff->desc, *buff, item);
        }
        items.push_back(std::move(item));
    }
}

Items GatherSquadUpgradeStats(const SquadCardDefinition& member, const UpgradeStatsChoice& choice)
{
    const auto* base = Cast<SquadCardDefinition>(member.GetBaseDef());
    if (!base)
        return {};
    const auto* shown = choice.maxRank ? Cast<SquadCardDefinition>(&member.GetMaxRankDef()) : &member;
    const EquippableBaseCardDefinition& last = shown->GetLastLevelDef(); // Of the rank that he has, also with showUnlockStats.
    if (choice.showUnlockStats)
        shown = Cast<SquadCardDefinition>(FindUnlockStep(shown, *base));
    const auto* first = Cast<SquadCardDefinition>(shown->GetRankBaseDef());
    Items items;
    AddRewards(items, last);
    if (!first)
        return items;
    // With showUnlockStats the rank is compared with itself, so the skills show their values
    // without a change.
    const auto* next = !choice.showUnlockStats && last.GetNext() ? Cast<SquadCardDefinition>(last.GetNext()) : first;
    if (IsWanted(choice, UpgradeStatsType::BuffsOnly))
        AddSkills(items, *base, *first, *next);
    if (IsWanted(choice, UpgradeStatsType::DetailsOnly)) {
        // Only the tooltip gets the health rounded down; the row keeps the exact value. It is read
        // from the base, so no change is given.
        const std::string health = FormatNumber(ToInteger<std::int64_t>(std::floor(base->health)));
        items.push_back({.name = TextManager::Msg("TX_Perk_Health"),
                         .spriteName = "MET_Icon_Health",
                         .spriteColour = Color::white,
                         .value = base->health,
                         .toolTip = TextManager::Msg("TX_LOADOUT_Squad_ToolTip_Health", {{"<VALUE>", health}})});
        const std::int32_t points = choice.showUnlockStats ? GetFirstStep(*base).gearPoints : first->gearPoints;
        // With showUnlockStats next is the first level of the unlock rank, so 20 points at the
        // start of the chain and 60 there give 20 with a change of 40.
        AddRating(items, "commodityGearPts", points, next->gearPoints - points, "TX_LOADOUT_Squad_ToolTip_SquadRating");
    }
    return items;
}

} // namespace

UpgradeStatItem UpgradeStatItem::Create(const std::string& commodityType, std::int64_t value, std::int64_t deltaValue, bool isReward)
{
    return {.commodityType = commodityType,
            .name = TextManager::Msg("TX_" + commodityType),
            .spriteName = GetCommodityAtlasSprite(commodityType),
            .spriteColour = GetCommodityImageColour(commodityType, false, false),
            .value = static_cast<float>(value),
            .deltaValue = static_cast<float>(deltaValue),
            .isReward = isReward};
}

std::optional<UpgradeStatItem> UpgradeStatItem::Create(std::string_view commodity, bool isReward)
{
    const auto amount = CardAmount::Read(commodity);
    // What can't be read as an amount, or names a card instead of a commodity, makes no row.
    if (!amount || !amount->friendlyID.starts_with("commodity"))
        return std::nullopt;
    return Create(std::string(amount->friendlyID), amount->count, 0, isReward);
}

std::string GetBuffIcon(const PerkCardDefinition& perk)
{
    // The first buff alone decides the icon, however many the perk has.
    const auto buff = perk.buffs.empty() ? nullptr : BuffManager::Instance()->GetBuff(perk.buffs.front());
    return buff && !buff->buffIcon.empty() ? buff->buffIcon : arrow;
}

// Empty for a null card and for cards that are neither perks nor squad members.
std::vector<UpgradeStatItem> GatherUpgradeStats(const SharedCard& card, const UpgradeStatsChoice& choice)
{
    if (!card)
        return {};
    if (const auto* perk = CardDefinitionManager::CardDefinition<PerkCardDefinition>(card->fID))
        return GatherPerkUpgradeStats(*perk, choice);
    if (const auto* member = CardDefinitionManager::CardDefinition<SquadCardDefinition>(card->fID))
        return GatherSquadUpgradeStats(*member, choice);
    return {};
}
