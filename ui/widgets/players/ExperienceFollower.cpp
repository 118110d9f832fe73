/*
 * Lets a shown level and fill run after the real progress. Begin sets both at once; Follow, called
 * each frame, moves them on and calls Read when the cards change or a second has passed.
 */
#include "ui/widgets/players/ExperienceFollower.h"

#include "data/PlayerPrefsHelper.h"
#include "engine/Time.h"
#include "flow/LessonServices.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

void ExperienceFollower::Begin()
{
    Read();
    level = progress.level;
    fill = std::clamp(progress.GetNormalised(), 0.f, 1.f);
}

bool ExperienceFollower::Follow()
{
    // The frame that uses up the wait already goes on.
    if (waitTime > 0 && (waitTime -= Time::unscaledDelta) > 0)
        return false;
    if (cardsVersion != ProfileManager::CardsVersion() || Time::unscaledTime >= nextReading)
        Read();
    const bool isBehind = level < progress.level;
    // From level 3 at 0.4 to level 5 at 0.25, it fills to 1, empties at 4, fills again, empties at
    // 5 and stops at 0.25.
    const float end = isBehind ? 1 : std::clamp(progress.GetNormalised(), 0.f, 1.f);
    if (fill < end)
        fill = std::min(fill + Time::delta, end);
    else if (isBehind) {
        ++level;
        fill = 0;
    }
    return true;
}

void ExperienceFollower::Read()
{
    cardsVersion = ProfileManager::CardsVersion();
    nextReading = Time::unscaledTime + 1;
    progress = GetHeroXPProgress();

    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::optional<LevelUpInfo> levels = GetLevelUpInfo();
    isRewardWaiting = consts.exp18Data.Value() == "user" && levels && levels->levelsToUpgrade > 0;
    hasNews = isRewardWaiting || (consts.exp38Data.Value() == "skip" && !(*LessonServices::isLessonDone)("enterName2")) ||
              (MetaConstsManager::isLoaded && level >= consts.playerProfilePromptXPLevel &&
               !PlayerPrefsHelper::ReadBool(prefKeyProfileViewed, false));
}
