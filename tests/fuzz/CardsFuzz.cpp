/*
 * Feeds arbitrary text and bytes to the cards' parsers and links: the conditions and effects of
 * buffs, amounts of commodities, and chains of perk definitions.
 */
#include "cards/CardCatalogue.h"
#include "cards/CardProgress.h"
#include "cards/CommodityCalculator.h"
#include "cards/GachaManager.h"
#include "cards/WeaponParts.h"
#include "cards/buffs/BuffStats.h"
#include "cards/buffs/EquippedBuff.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/World.h"
#include "player/MetaCard.h"
#include "tests/fuzz/Fuzz.h"

/// A condition in the first line, an effect in the second.
FUZZ(Buff)
{
    // Being static, it resets the world only on the first input; the comma makes the value true.
    static const bool isReady = (World::Reset(), true);
    const std::size_t end = std::min(input.find('\n'), input.size());
    auto definition = std::make_shared<BuffDefinition>();
    definition->modifyStats = {"PlyDamage"};
    definition->defaultValues = {-1.5f, 20};
    definition->conditions = {std::string(input.substr(0, end))};
    // Without a line break the start is held at the input's size, where substr gives an empty
    // effect instead of throwing.
    definition->effects = {std::string(input.substr(std::min(end + 1, input.size())))};
    EquippedBuff buff(definition, {}, "Rand<%50", EquippedBuff::perk, DisplayType::Integer, "");
    // Whatever the condition and effect say, a damage of 5 must not turn negative.
    if (!isReady || buff.Modify(5, BuffStats::PlyDamageHash, "rifle", RandomType::random) < 0)
        std::abort();
}

FUZZ(CardAmounts)
{
    CommodityCalculator sum;
    sum.Add(input);
    // The sum is added to itself, so Add must cope with a source that changes while it is read.
    sum.Add(sum);
    sum.FetchTotals();
    GachaManager::CommodityItem::Build(input);
    WeaponPartCardDefinition part;
    part.levelUpCost = {std::string(input)};
    part.costIncrement = 1e9f;
    GetPartLevelUpCost(part, -5);
}

/// Each three bytes are a definition: the numbers of its next one and of its base, and its rank.
FUZZ(CardLinks)
{
    CardCatalogue catalogue;
    // One or two bytes left over at the end are ignored: 7 bytes make two definitions.
    for (std::size_t i = 0; i + 2 < input.size(); i += 3) {
        PerkCardDefinition perk;
        perk.friendlyID = std::to_string(i / 3);
        // A number can name the definition itself, an earlier one or none at all, so the links can
        // form rings.
        perk.levelUpID = std::to_string(static_cast<unsigned char>(input[i]));
        perk.baseID = std::to_string(static_cast<unsigned char>(input[i + 1]));
        // The third byte holds both: 14 gives rank 3 and level 2. Where char is signed, bytes from
        // 128 up can make them negative.
        perk.rank = input[i + 2] / 4;
        perk.level = input[i + 2] % 4;
        perk.unlockRank = 3;
        catalogue.Add(std::move(perk));
    }
    catalogue.Link();
    const MetaCard card{.value = 2};
    for (const PerkCardDefinition& perk : catalogue.GetAll<PerkCardDefinition>()) {
        perk.GetRankBaseDef();
        perk.GetUnlockProgress(&card);
        perk.GetUnlockCost();
        perk.GetBuffValues(10);
        // The highest rank must have no next one, even when the input's links form a ring.
        if (perk.GetMaxRankDef().GetNext() || perk.GetMaxLevel() < perk.level)
            std::abort();
    }
}
