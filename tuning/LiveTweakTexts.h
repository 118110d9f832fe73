// LiveTweakTexts.h: what the game's screens say about active tweaks, in the player's language.
#pragma once

#include <string>

namespace LiveTweakTexts
{

/// "X2", "X1.5"
std::string GetValueAsText_Multiplier(float value);
/// A part of the usual time: "25%" for 0.25. It is at most all of it.
std::string GetValueAsText_TimerMultiplier(float value);

std::string GetToolTipClanPointMult(float value);
std::string GetToolTipFreeChestMult(float value);
std::string GetToolTipPvPChestMult(float value);
std::string GetToolTipPvPTrophyMult(float value);
/// Regions count from 0, but not in the text.
std::string GetToolTipArenaCashMult(int regionIndex, float value);
std::string GetToolTipNoEnergyCost_Arena();
std::string GetToolTipNoEnergyCost_Campaign();
std::string GetToolTipNoEnergyCost_Event();
std::string GetToolTipNoEnergyCost_PvP();

} // namespace LiveTweakTexts
