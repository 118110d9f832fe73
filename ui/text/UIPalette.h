// UIPalette.h: the colours of the interface by name, and texts that use them: "Gain <C:Y>500<C:W> gold".
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/Math.h"

namespace detail
{

constexpr Color Rgb(int digits, int alpha = 255)
{
    return {float(digits >> 16) / 255, float(digits >> 8 & 0xFF) / 255, float(digits & 0xFF) / 255, float(alpha) / 255};
}

} // namespace detail

/// "FFB300", with an alpha from 0 to 255. Zeros in front may be missing, and what follows the sixth digit is ignored. Nothing for an empty
/// text, and for one with other letters, such as "#".
std::optional<Color> ConvertHexToColour(std::string_view hexString, std::uint8_t alpha = 255);

class UIPalette
{
public:
    /// The text with colour tags in place of "<C:Y>" and the like, as text elements read them. Unknown colours are taken out. No more than
    /// 100 are replaced.
    static std::string Expand(std::string_view text);

    /// The colour of a short name, such as "Y".
    static Color Fetch(std::string_view colourToken, Color fallback);
    /// Magenta if there is none.
    static Color Get(std::string_view colourToken) { return Fetch(colourToken, {1, 0, 1, 1}); }

    /// "FFB300", without alpha.
    static std::string ToHex(Color colour);
    /// The tag that colours the text behind it: "<#FFB300>"
    static std::string ToTextToken(Color colour);

    // ---- With short names, which leave out the "c"

    static constexpr Color cW = detail::Rgb(0xFFFFFF);
    static constexpr Color cGyL = detail::Rgb(0xCECECE);
    static constexpr Color cGyM = detail::Rgb(0x868789);
    static constexpr Color cGyD = detail::Rgb(0x646567);
    static constexpr Color cGyVD = detail::Rgb(0x1A1A1B);
    static constexpr Color cBk = detail::Rgb(0x000000);
    static constexpr Color cO = detail::Rgb(0xFF7A03);
    static constexpr Color cOD = detail::Rgb(0x944E08);
    static constexpr Color cY = detail::Rgb(0xFFB300);
    static constexpr Color cYL = detail::Rgb(0xFFFF54);
    static constexpr Color cR = detail::Rgb(0xA10606);
    static constexpr Color cRL = detail::Rgb(0xE80046);
    static constexpr Color cG = detail::Rgb(0x05BD4F);
    static constexpr Color cB = detail::Rgb(0x137FBA);
    static constexpr Color cGld = detail::Rgb(0xFADE42);
    static constexpr Color cBN = detail::Rgb(0x44FFFF);
    static constexpr Color cBNl = detail::Rgb(0xB2EFFF);
    static constexpr Color cBNd = detail::Rgb(0x365BFF);
    static constexpr Color cStB = detail::Rgb(0x00C3FE);
    static constexpr Color cStO = detail::Rgb(0xF66900);
    static constexpr Color cStG = detail::Rgb(0x06BB52);
    static constexpr Color cMcG = detail::Rgb(0x78A376);
    static constexpr Color cMcO = detail::Rgb(0xFF7A03);
    static constexpr Color cMcR = detail::Rgb(0xA10606);
    static constexpr Color cTu = detail::Rgb(0x000000);
    static constexpr Color cTuH = detail::Rgb(0x276DA4);
    static constexpr Color cSec = detail::Rgb(0x6FF5FC);
    static constexpr Color cSFa = detail::Rgb(0xA10606);
    static constexpr Color cSky = detail::Rgb(0x5AC0DF); ///< experience, names of rewards
    static constexpr Color cGain = detail::Rgb(0x7BE09A);
    static constexpr Color cLoss = detail::Rgb(0xFF9A8A);

    // ---- Only for code

    // Surfaces, from the darkest to the lightest. The last one is for lines and empty slots.
    static constexpr Color cInk = detail::Rgb(0x0E131D);
    static constexpr Color cGround = detail::Rgb(0x171E2B);
    static constexpr Color cPanel = detail::Rgb(0x232D3F);
    static constexpr Color cRow = detail::Rgb(0x33405A);
    static constexpr Color cEdge = detail::Rgb(0x55678A);

    static constexpr Color cGyLL = detail::Rgb(0xB2B2B2);
    static constexpr Color cBD = detail::Rgb(0x092346);
    static constexpr Color cGN = detail::Rgb(0x00FF54);
    static constexpr Color cMapFOGy = detail::Rgb(0x383D43);
    static constexpr Color cMapFOGyD = detail::Rgb(0x242424);
    static constexpr Color cCp = detail::Rgb(0x1058C4);
    static constexpr Color cCpMax = detail::Rgb(0x10C44B);
    static constexpr Color cPntsAH = detail::Rgb(0xFFFFFF);
    static constexpr Color cPntsC = detail::Rgb(0xFFFFFF);
    static constexpr Color cPntsG = detail::Rgb(0xFFFFFF);
    static constexpr Color cPntsP = detail::Rgb(0xFFFFFF);
    static constexpr Color cPntsW = detail::Rgb(0xFFFFFF);
    static constexpr Color cPntsXP = detail::Rgb(0xFFFFFF);
    static constexpr Color cRank1st = detail::Rgb(0xD4AF37);
    static constexpr Color cRank2nd = detail::Rgb(0xC0C0C0);
    static constexpr Color cRank3rd = detail::Rgb(0xA67D3D);
    static constexpr Color cRank4th = detail::Rgb(0xFF0000);
    static constexpr Color cArenaPlr1 = detail::Rgb(0x1559A9);
    static constexpr Color cArenaEnm1 = detail::Rgb(0xCE0606);
    static constexpr Color cArenaEnm2 = detail::Rgb(0xFFAE00);
    static constexpr Color cArenaEnm3 = detail::Rgb(0x00DD6F);
    static constexpr Color cArenaPlr1Border = detail::Rgb(0x00ABFF);
    static constexpr Color cBtnDesignBlue = detail::Rgb(0x31D3FA, 150);
    static constexpr Color cBtnDesignGreen = detail::Rgb(0x00FF6B, 111);
    static constexpr Color cBtnDesignYellow = detail::Rgb(0xFFCE00);
    static constexpr Color cHudBlue = detail::Rgb(0x00CBFF);
    static constexpr Color cRequired = detail::Rgb(0xF45555);
    static constexpr Color cRecommended = detail::Rgb(0xFFFF54);
};
