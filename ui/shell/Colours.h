// Colours.h: changing colours, reading them from data, and those that rarities, commodities and buttons have on all screens.
//
// Colours may have parts beyond 0 and 1, which all of these keep.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "ui/text/UIPalette.h"

enum class CardRarity : std::int32_t;
struct UIColourContainerChat;
class UITextBlock;

// ---- Changing them. All but the first keep the colour's alpha, if they aren't about that.

constexpr Color SetRGB(Color colour, Color rgb)
{
    return {rgb.r, rgb.g, rgb.b, colour.a};
}
constexpr Color SetAlpha(Color colour, float alpha)
{
    return {colour.r, colour.g, colour.b, alpha};
}
constexpr Color SetAlpha32(Color32 colour, std::uint8_t alpha)
{
    return Color{float(colour.r), float(colour.g), float(colour.b), float(alpha)} / 255;
}
/// A grey that looks as bright.
Color SetToGrey(Color colour);
/// 0 makes it grey.
Color ScaleSaturation(Color colour, float valueScaler);
Color ScaleValue(Color colour, float valueScaler);

// ---- Reading them. Alpha goes from 0 to 255, and isn't part of what is read. See also ConvertHexToColour.

/// Red, green and blue from 0 to 255; what is beyond counts as the nearest. Nothing for more or fewer numbers.
std::optional<Color> ConvertArrayToColour(const std::vector<std::int32_t>& rgb, std::uint8_t alpha = 255);

// ---- What things have in common

/// That of its background. It may be a gradient, which ends with the second colour.
Color GetRarityColour(CardRarity rarity, Color* rarityColour2 = nullptr);
/// On that background.
Color GetRarityColourText(CardRarity rarity);
/// The letters get the background's colour, or a gradient from lighter to darker around it.
void SetRarityColour(UITextBlock& uiTextBlock, CardRarity rarity, bool threeChannelGradient);

/// For an amount of that commodity, such as "commodityCash".
Color GetCommodityTextColour(std::string_view commodityType);
/// For its icon. Points have colours of their own only if asked for, and so has experience.
Color GetCommodityImageColour(std::string_view commodityType, bool usePointsColouring, bool useLegacy);

/// Null while the assets of the menus aren't loaded.
const UIColourContainerChat* GetChatColourScheme();

inline constexpr Color colourCommodityHardImage = detail::Rgb(0xFFFFFF);
inline constexpr Color colourCommodityHardText = detail::Rgb(0xFFF500);
inline constexpr Color colourCommodityCash = detail::Rgb(0x10E74B);
inline constexpr Color colourCommodityCashImage = detail::Rgb(0xFFFFFF);
inline constexpr Color colourCommodityCashText = detail::Rgb(0xFFFFFF);

inline constexpr Color colourRarityCommonText = detail::Rgb(0x000000);
inline constexpr Color colourRarityCommonBG1 = detail::Rgb(0x3588FF);
inline constexpr Color colourRarityCommonBG2 = detail::Rgb(0x35D0FF);
inline constexpr Color colourRarityRareText = detail::Rgb(0xFFFFFF);
inline constexpr Color colourRarityRareBG1 = detail::Rgb(0x7422D4);
inline constexpr Color colourRarityRareBG2 = detail::Rgb(0xAE44EC);
inline constexpr Color colourRarityEpicText = detail::Rgb(0x000000);
inline constexpr Color colourRarityEpicBG1 = detail::Rgb(0xE6C446);
inline constexpr Color colourRarityEpicBG2 = detail::Rgb(0xFFFE78);
inline constexpr Color colourRarityLegendaryText = detail::Rgb(0xFFFFFF);
inline constexpr Color colourRarityLegendaryBG1 = detail::Rgb(0xD90936);
inline constexpr Color colourRarityLegendaryBG2 = detail::Rgb(0xFF4A72);
inline constexpr Color colourRarityMythicalText = detail::Rgb(0xFFFFFF);
inline constexpr Color colourRarityMythicalBG1 = detail::Rgb(0x6029AF);
inline constexpr Color colourRarityMythicalBG2 = detail::Rgb(0x6029AF);
inline constexpr Color colourRarityUnknownText = detail::Rgb(0x000000);
inline constexpr Color colourRarityUnknownBG1 = detail::Rgb(0x808080);
inline constexpr Color colourRarityUnknownBG2 = detail::Rgb(0x808080);

// Behind weapons of a type.
inline constexpr Color colourAutomaticPanel = detail::Rgb(0xFF9600, 254);
inline constexpr Color colourPistolPanel = detail::Rgb(0x4FC74F, 254);
inline constexpr Color colourRiflePanel = detail::Rgb(0x0078C8, 254);
inline constexpr Color colourShotgunPanel = detail::Rgb(0xFF0900, 254);
inline constexpr Color colourBossPanel = detail::Rgb(0x62FF00, 254);

inline constexpr Color colourButtonDisabledBGDefault = detail::Rgb(0x323232, 254);
inline constexpr Color colourButtonPrimaryBGDefault = detail::Rgb(0x00995A, 254);
inline constexpr Color colourButtonPrimaryBGPressed = detail::Rgb(0x00C976, 254);
inline constexpr Color colourButtonSecondaryBGDefault = detail::Rgb(0x0A6DAE, 254);
inline constexpr Color colourButtonSecondaryBGPressed = detail::Rgb(0x0C87D9, 254);
inline constexpr Color colourButtoniAPBGDefault = detail::Rgb(0xD9854A, 254); ///< of purchases for real money
inline constexpr Color colourButtoniAPBGPressed = detail::Rgb(0xFFA463, 254);
inline constexpr Color colourButtonTextDefault = detail::Rgb(0xFFFFFF, 254);
inline constexpr Color colourButtonTextDefaultIAP = detail::Rgb(0x000000, 254);
inline constexpr Color colourButtonTextDisabled = detail::Rgb(0xA0A0A0, 254);
