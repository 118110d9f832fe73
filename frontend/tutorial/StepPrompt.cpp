#include "frontend/tutorial/StepPrompt.h"

#include <fmt/core.h>

#include "core/StringHelper.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/ProfileManager.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"

namespace
{

using Targets = std::vector<std::string>;

constexpr std::string_view closeChat = "closeChat";

/// The most special key that has a text. Empty if none has.
std::string FindText(const TutorialManager& lessons, std::string_view state)
{
    const std::string base = fmt::format("TX_TUTORIAL_POPUP_{}_{}", lessons.GetActiveTutorialID(), state);
    const std::string* suffix = lessons.GetActiveTutorialKey("suffix");
    for (const std::string& begin : suffix ? std::vector{base + "_" + *suffix, base} : std::vector{base})
        for (const std::string& key : {begin + "_1", begin}) // The number is that of the lessons' variant.
            if (TextManager::GetHasMessage(key))
                return key;
    return "";
}

Targets GetArmoryTargets(const TutorialManager& lessons, std::string_view state)
{
    const bool isAfterMission = state == "armoryPostMission";
    if (lessons.IsKeySet("buyWeapon")) // If his own weapon does for the mission he comes for, or an upgrade of it, that comes first.
        return {"upgradePart", "armoryPlay", "weaponPurchase", "weaponWall"};
    if (lessons.IsKeySet("showWeapon"))
        return {"showBuyWeapon"};
    if (lessons.GetActiveTutorialID() == "arenaIntro")
        return {"back"};
    if (lessons.IsKeySet("highlightUpgrade"))
        return isAfterMission ? Targets{"partPurchase", "postMissionPlay"} : Targets{"upgradePart", "armoryPlay", "back"};
    if (lessons.IsKeySet("mission") || lessons.IsKeySet("arena"))
        return isAfterMission ? Targets{"postMissionPlay"} : Targets{"armoryPlay", "upgradePart", "back"};
    if (lessons.IsKeySet("equipGear"))
        return {"gearCard"};
    return {};
}

/// What the step is about, where no text says what to point at.
Targets GetTargets(const TutorialManager& lessons, std::string_view state, MenuModes screen)
{
    const std::string mission = lessons.GetActiveMissionKey();
    const std::string_view id = lessons.GetActiveTutorialID();
    if (SocialServices::isSocialOpen() && id != "joinClan" && id != "supplyDrop")
        return {std::string(closeChat)};
    switch (screen) {
    case MenuModes::missionComplete:
        return lessons.IsKeySet("hideRestart") ? Targets{"completeContinue"} : Targets();
    case MenuModes::storyBoard:
        return lessons.IsKeySet("enterName") ? Targets{"enterName", "storyContinue"} : Targets();
    case MenuModes::armory:
        return GetArmoryTargets(lessons, state);
    case MenuModes::eventMission:
        return lessons.IsKeySet("highlightEvent") ? Targets{"eventMissionType", "eventMissionPlay"} : Targets();
    case MenuModes::map:
        if (mission.empty())
            return {};
        if (state == "newWeapon")
            return {"showWeapon"};
        return state == "weaponCriteria" ? Targets{"upgradeRequired"} : Targets{"mission:" + mission};
    case MenuModes::squad:
        return mission.empty() ? Targets() : Targets{"back"};
    case MenuModes::campaignMission:
        if (!mission.empty())
            return {"missionSetup:" + mission};
        return id == "joinClan" ? Targets{"joinClan"} : id == "arena" || id == "arenaIntro" ? Targets{"back"} : Targets();
    default:
        return {};
    }
}

} // namespace

std::optional<TutorialPrompt> MakeStepPrompt(const TutorialManager& lessons, std::string_view state, MenuModes screen)
{
    TutorialPrompt prompt;
    if (const std::string key = FindText(lessons, state); !key.empty()) {
        std::string text = TextManager::TokenisedMsg(key);
        ParseControlCodes(text);
        bool waitsForTouch = false;
        prompt = TutorialPrompt::Read(std::move(text), &waitsForTouch);
        if (waitsForTouch) // It was all that the step had to say.
            prompt.onContinue =
                Bind([step = std::string(lessons.GetActiveTutorialID())] { TutorialManager::Instance()->ConsumeAndClear(step); });
        // Last, since a player may have chosen a name that looks like a tag.
        StringHelper::ReplaceAll(prompt.message, "<playername>",
                                 UITextBlock::EscapeTags(ProfileManager::Instance()->GetPlayerName(), false));
        prompt.id = key;
    }
    if (prompt.targets.empty())
        prompt.targets = GetTargets(lessons, state, screen);
    if (lessons.IsKeySet("hidePopupMessage"))
        prompt.message.clear();
    // He may go on with a weapon that is only not recommended, and may have no money for a better one.
    prompt.allowsEverything = lessons.IsKeySet("allowAllButtons") || state == "weaponCriteria" || state == "newWeapon";
    if (std::ranges::count(prompt.targets, closeChat) > 0) // He may first finish what he does there.
        prompt.allowsEverything = true;
    if (prompt.message.empty() && prompt.targets.empty())
        return {};
    return prompt;
}
