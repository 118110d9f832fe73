// HeroExperience.h: the player's level and the experience that leads to the next. He has a card of his level; the server counts his
// experience anew in each, and the total is that of all levels.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/Math.h"
#include "player/CardStore.h"

class CardCatalogue;
struct HeroCardDefinition;

/// Either may be null.
SharedCard GetHeroCard();
const HeroCardDefinition* GetHeroCardDefinition();

struct XPProgress {
    std::int32_t level = 0; ///< that which the experience pays for
    std::int64_t progressToNextLevel = 0;
    std::int64_t requiredXPForNextLevel = 0; ///< at the highest level what that one took
    Color colour = {1, 0, 1, 1};             ///< of the level

    /// 1 if nothing is required.
    float GetNormalised() const;
};
/// The player's.
XPProgress GetHeroXPProgress();
inline std::int32_t GetHeroLevel()
{
    return GetHeroXPProgress().level;
}
/// Of anybody with that total.
XPProgress GetXPProgress(std::int64_t totalXP);
Color GetXPProgressColour(std::int32_t level);

/// The totals: the player's, and those of anybody with so much experience in his level.
std::int64_t GetHeroXP();
std::int64_t GetHeroXP(const MetaCard* heroCard, std::int64_t xpInLevel);
std::int64_t GetTotalXP(std::int32_t level, std::int64_t xpInLevel);
std::int64_t GetTotalXP(std::int32_t level, std::int64_t xpInLevel, const CardCatalogue& catalogue); ///< for who has one of his own

struct LevelUpInfo {
    SharedCard heroCard;
    std::int32_t currentLevel = 0;
    std::int64_t workingXP = 0; ///< what will be left
    std::int32_t levelsToUpgrade = 0;
};
/// The levels that the player's experience pays for, but that he hasn't taken yet. Nothing without a card.
std::optional<LevelUpInfo> GetLevelUpInfo();
