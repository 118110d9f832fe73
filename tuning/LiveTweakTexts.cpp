/*
 * Builds the texts about tweaks for the player. A value first becomes text, as a factor or as a
 * percentage, and then fills a marker in the message that TextManager has under a key; the tips on
 * energy costs need no value and are the bare message.
 */
#include "tuning/LiveTweakTexts.h"

#include "engine/NumberText.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

std::string LiveTweakTexts::GetValueAsText_Multiplier(float value)
{
    return "X" + FormatFPNumber1DP(value, true);
}

std::string LiveTweakTexts::GetValueAsText_TimerMultiplier(float value)
{
    // The clamp comes before the conversion, so 1.5 gives 100% and -0.2 gives 0%.
    return FormatNumberAsPercentage(ToInteger(std::clamp(value, 0.f, 1.f) * 100));
}

std::string LiveTweakTexts::GetToolTipClanPointMult(float value)
{
    return TextManager::Msg("TX_LIVETWEAKS_ClanPointMult", {{"<VALUE>", GetValueAsText_Multiplier(value)}});
}

std::string LiveTweakTexts::GetToolTipFreeChestMult(float value)
{
    // The value is a share of the waiting time, so 0.5 is shown as 50% and not as X0.5.
    return TextManager::Msg("TX_LIVETWEAKS_FreeChestMult", {{"<VALUE>", GetValueAsText_TimerMultiplier(value)}});
}

std::string LiveTweakTexts::GetToolTipPvPChestMult(float value)
{
    return TextManager::Msg("TX_LIVETWEAKS_PvPChestMult", {{"<VALUE>", GetValueAsText_TimerMultiplier(value)}});
}

std::string LiveTweakTexts::GetToolTipPvPTrophyMult(float value)
{
    return TextManager::Msg("TX_LIVETWEAKS_PvPTrophyMult", {{"<VALUE>", GetValueAsText_Multiplier(value)}});
}

std::string LiveTweakTexts::GetToolTipArenaCashMult(int regionIndex, float value)
{
    // The index goes up by one for the text: 0 is shown as 1, and 8 as 9.
    return TextManager::Msg("TX_LIVETWEAKS_ArenaCashMult",
                            {{"<VALUE>", GetValueAsText_Multiplier(value)}, {"<REGION>", FormatNumber(regionIndex + 1)}});
}

std::string LiveTweakTexts::GetToolTipNoEnergyCost_Arena()
{
    return TextManager::Msg("TX_LIVETWEAKS_NoEnergyCost_Arena");
}

std::string LiveTweakTexts::GetToolTipNoEnergyCost_Campaign()
{
    return TextManager::Msg("TX_LIVETWEAKS_NoEnergyCost_Campaign");
}

std::string LiveTweakTexts::GetToolTipNoEnergyCost_Event()
{
    return TextManager::Msg("TX_LIVETWEAKS_NoEnergyCost_Event");
}

std::string LiveTweakTexts::GetToolTipNoEnergyCost_PvP()
{
    return TextManager::Msg("TX_LIVETWEAKS_NoEnergyCost_PvP");
}
