/*
 * Decides whether the level-up dialog opens by itself, and opens it; MissionServices reaches both
 * functions through the hooks filled here.
 */
#include "frontend/cards/LevelUpSequence.h"

#include "cards/HeroExperience.h"
#include "flow/MissionServices.h"
#include "frontend/rewards/ModalDialog_LevelUp.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

bool IsSequenceDue()
{
    constexpr std::int32_t highestQuietLevel = 3; ///< for those who are asked later

    const std::string& mode = MetaConstsManager::metaConsts->exp18Data.Value();
    if (mode == "user" || UIRoot::IsModalActive())
        return false;
    const std::optional<LevelUpInfo> info = GetLevelUpInfo();
    // In "later" mode the level he would reach must be above 3: from level 1, two levels to take
    // lead to 3 and nothing opens, while three lead to 4 and the dialog comes.
    return info && info->levelsToUpgrade > 0 && (mode != "later" || info->currentLevel + info->levelsToUpgrade > highestQuietLevel);
}

const HookFiller<> answers[]{
    {MissionServices::checkLevelUp, [] { return CheckForAutoLevelUp(); }},
    {MissionServices::showLevelUp, &ShowLevelUpSequence},
};

} // namespace

Task<bool> CheckForAutoLevelUp(Callback<void()> beforeSequence)
{
    if (!IsSequenceDue())
        co_return false;
    if (beforeSequence)
        beforeSequence();
    co_await ShowLevelUpSequence();
    co_return true;
}

Task<> ShowLevelUpSequence()
{
    return ModalDialog_LevelUp::TakeLevels();
}
