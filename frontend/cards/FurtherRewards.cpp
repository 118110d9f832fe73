/*
 * Turns reward strings into one line of text joined by plus signs, in which commodities show as
 * sprite and amount, packs as a sprite alone and other cards by name. The two public functions
 * only choose which rewards go in and leave the wording to Join and Describe.
 */
#include "frontend/cards/FurtherRewards.h"

#include <span>

#include "cards/CardLayoutPackSetup.h"
#include "cards/FriendlyIDData.h"
#include "cards/GachaManager.h"
#include "frontend/cards/CardLook.h"
#include "player/CardStore.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/RewardLists.h"
#include "ui/text/NumberFormats.h"

namespace
{

std::string Describe(const FriendlyIDData& reward)
{
    if (const auto amount = reward.GetCommodityValue())
        return fmt::format("<?{}> {}", GetCommodityAtlasSprite(amount->commodity), FormatNumber(amount->value));
    if (const GachaManager::GachaItem* pack = GachaManager::Get(reward.cardID))
        return fmt::format("<?{}>", CardLayoutPackSetup::GetSpriteForPackType(pack->cardPack));
    const CardLook look = CardLook::Of(reward);
    return look.count == 1 ? look.name : fmt::format("{} {}", look.name, look.GetCountText());
}

std::string Join(std::span<const std::string> rewards)
{
    std::string text;
    for (const std::string& reward : rewards)
        text += (text.empty() ? "" : " + ") + Describe(FriendlyIDData(reward));
    return text;
}

} // namespace

std::string DescribeFurtherRewards(const std::vector<std::string>& rewards)
{
    // The first reward is skipped, so it takes two to give a text: A, B and C become "+ B + C".
    return rewards.size() < 2 ? "" : "+ " + Join(std::span(rewards).subspan(1));
}

std::string DescribeRewardsBeside(std::string_view commodity, const std::vector<std::string>& rewards)
{
    std::vector<std::string> others = rewards;
    // Packs are tested apart, because a pack stays even if ShouldShowCard would refuse it.
    std::erase_if(others, [&](const std::string& reward) {
        const bool isPack = GachaManager::Get(reward) != nullptr;
        return CardStore::TrimFriendly(reward) == commodity || !(isPack || ShouldShowCard(reward));
    });
    return Join(others);
}
