/*
 * Works out colours by arithmetic on the channels or by looking them up for a rarity or commodity.
 * What concerns rarities goes through GetRarityColours, which keeps the text and both background
 * colours of one rarity together. Look-ups for commodities compare exact names and fall back to
 * white. Nothing is stored here; the chat colours are only pointed to.
 */
#include "ui/shell/Colours.h"

#include "cards/CardDefinition.h"
#include "flow/menus/MenuController.h"
#include "ui/render/UIColourContainers.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

struct RarityColours {
    Color text;
    Color background1;
    Color background2;
};

RarityColours GetRarityColours(CardRarity rarity)
{
    switch (rarity) {
    case CardRarity::Common:
        return {colourRarityCommonText, colourRarityCommonBG1, colourRarityCommonBG2};
    case CardRarity::Rare:
        return {colourRarityRareText, colourRarityRareBG1, colourRarityRareBG2};
    case CardRarity::Epic:
        return {colourRarityEpicText, colourRarityEpicBG1, colourRarityEpicBG2};
    case CardRarity::Legendary:
        return {colourRarityLegendaryText, colourRarityLegendaryBG1, colourRarityLegendaryBG2};
    case CardRarity::Mythical:
        return {colourRarityMythicalText, colourRarityMythicalBG1, colourRarityMythicalBG2};
    // Also catches numbers that no enumerator has, so there is a colour for any value.
    default:
        return {colourRarityUnknownText, colourRarityUnknownBG1, colourRarityUnknownBG2};
    }
}

} // namespace

Color SetToGrey(Color colour)
{
    // The weights for brightness add up to 1, so white and greys stay as they are, while pure
    // green becomes 0.7152.
    const float grey = 0.2126f * colour.r + 0.7152f * colour.g + 0.0722f * colour.b;
    return {grey, grey, grey, colour.a};
}

Color ScaleSaturation(Color colour, float valueScaler)
{
    // The strongest channel stays, and the others move towards it or away. (1, 0.5, 0) scaled by
    // 0.5 gives (1, 0.75, 0.5); a scaler of 2 gives (1, 0, -1), as nothing is clamped.
    const float value = std::max({colour.r, colour.g, colour.b});
    const auto scale = [&](float part) { return value - (value - part) * valueScaler; };
    return {scale(colour.r), scale(colour.g), scale(colour.b), colour.a};
}

Color ScaleValue(Color colour, float valueScaler)
{
    // Puts the old alpha back, whatever the product made of it.
    return SetAlpha(colour * valueScaler, colour.a);
}

std::optional<Color> ConvertArrayToColour(const std::vector<std::int32_t>& rgb, std::uint8_t alpha)
{
    if (rgb.size() != 3)
        return std::nullopt;
    // Clamped before the cast, which would turn 256 into 0. {300, -5, 128} is read as 255, 0 and
    // 128.
    const auto toByte = [](std::int32_t part) { return static_cast<std::uint8_t>(std::clamp(part, 0, 255)); };
    return SetAlpha32({toByte(rgb[0]), toByte(rgb[1]), toByte(rgb[2])}, alpha);
}

Color GetRarityColour(CardRarity rarity, Color* rarityColour2)
{
    const RarityColours colours = GetRarityColours(rarity);
    if (rarityColour2)
        *rarityColour2 = colours.background2;
    return colours.background1;
}

Color GetRarityColourText(CardRarity rarity)
{
    return GetRarityColours(rarity).text;
}

void SetRarityColour(UITextBlock& uiTextBlock, CardRarity rarity, bool threeChannelGradient)
{
    const Color colour = GetRarityColour(rarity);
    // Secondary and tertiary colours that the block already has stay untouched here.
    if (!threeChannelGradient) {
        uiTextBlock.SetFontColour(colour);
        return;
    }
    // Its alpha is 0, so adding or subtracting it leaves that of the colour alone. The red of a
    // common card, 0x35, becomes 0x55 above and 0x15 below.
    constexpr Color step = detail::Rgb(0x202020, 0);
    uiTextBlock.SetFontColour(colour + step);
    uiTextBlock.SetFontSecondaryColour(colour);
    uiTextBlock.SetFontTertiaryColour(colour - step);
}

Color GetCommodityTextColour(std::string_view commodityType)
{
    if (commodityType == "commodityCash")
        return colourCommodityCashText;
    return commodityType == "commodityHard" ? colourCommodityHardText : Color::white;
}

Color GetCommodityImageColour(std::string_view commodityType, bool usePointsColouring, bool useLegacy)
{
    struct Row {
        std::string_view type;
        bool isColoured;
        Color colour;
    };
    // The first row with the name decides, even if it isn't coloured: "commodityGearPts" is white
    // unless points are to be coloured, whereas "commodityClanPoints" always has its colour.
    for (const Row& row :
         {Row{"commodityWpnPts", usePointsColouring, UIPalette::cPntsW}, Row{"commodityWpnPtsT", usePointsColouring, UIPalette::cPntsW},
          Row{"commodityPerkPts", usePointsColouring, UIPalette::cPntsP}, Row{"commodityPerkPtsT", usePointsColouring, UIPalette::cPntsP},
          Row{"commodityHard", true, colourCommodityHardImage}, Row{"commodityCash", true, colourCommodityCashImage},
          Row{"commodityArenaHero", usePointsColouring, UIPalette::cPntsAH},
          Row{"commodityArenaHeroT", usePointsColouring, UIPalette::cPntsAH},
          Row{"commodityGearPts", usePointsColouring, UIPalette::cPntsG}, Row{"commodityGearPtsT", usePointsColouring, UIPalette::cPntsG},
          Row{"commodityClanPoints", true, UIPalette::cPntsC}, Row{"commodityXP", useLegacy, UIPalette::cPntsXP}})
        if (row.type == commodityType)
            return row.isColoured ? row.colour : Color::white;
    return Color::white;
}

const UIColourContainerChat* GetChatColourScheme()
{
    const UIColourContainer* colours = MenuController::uiColours();
    // Points into the container, so it mustn't be kept longer than that exists.
    return colours ? &colours->chatDark : nullptr;
}
