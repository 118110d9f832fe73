#include "frontend/cards/FurtherRewards.h"

#include <ranges>

#include "cards/CardLayoutPackSetup.h"
#include "cards/FriendlyIDData.h"
#include "cards/GachaManager.h"
#include "frontend/cards/CardLook.h"
#include "ui/shell/NamesAndIcons.h"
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

} // namespace

std::string DescribeFurtherRewards(const std::vector<std::string>& rewards)
{
    std::string text;
    for (const std::string& reward : rewards | std::views::drop(1))
        text += (text.empty() ? "+ " : " + ") + Describe(FriendlyIDData(reward));
    return text;
}
