// FigureLook.h: how players look, by their squad and by the crowns and medals that they wear for a time.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Map.h"
#include "player/CardStore.h"

struct SquadCardDefinition;

struct FigureLook {
    Map<std::string, std::string> skinParts;     ///< the assets by their slots
    const SquadCardDefinition* member = nullptr; ///< whose look it is: the base of his chain, or null
};

struct LookOptions {
    bool includeFP = false; ///< as the player sees himself
    bool showCrowns = false;
    bool partner = false; ///< the other figure of the squad
};

/// The player's own, for that type of mission. If he has chosen nobody yet, the game chooses for him.
FigureLook GetGearSkinPartsMap(std::string_view missionType, const LookOptions& options);
/// By the cards of another player, or by a copy.
FigureLook GetGearSkinPartsMap(const SharedCards& cards, std::string_view missionType, const LookOptions& options);
/// The assets alone.
std::vector<std::string> GetGearSkinPartsList(std::string_view missionType, const LookOptions& options);
std::vector<std::string> GetGearSkinPartsList(const SharedCards& cards, std::string_view missionType, const LookOptions& options);

/// Only the crowns and medals of such a look.
std::vector<std::string> GetGearCrownAndMedalPartsList(const FigureLook& look);

struct CrownSkin {
    std::string skinPart;
    std::string slot;
};
/// What a crown or medal such as "miscCrown_3" looks like. Both are empty for other cards.
CrownSkin GetCrownSkinFromID(std::string_view cardID);
/// Whether the card is a medal that the player wears at present.
bool IsActiveMedal(const MetaCard& card);

/// The animations of figures in menus.
constexpr std::string_view uiPlayerAnimController = "EnemyUI_Medals";
/// Those of another player with such skin parts.
std::string_view ResolveUIPlayerAnimController(const std::vector<std::string>& skinParts);
