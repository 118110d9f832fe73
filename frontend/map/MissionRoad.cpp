/*
 * Leads the player from a chosen mission into playing it. AskForWeapon compares his equipped
 * weapon with what the mission wants and may send him to the armoury; CheckWeapons and
 * ImproveWeapon read its answer differently. LoadAndBegin takes the chosen session from
 * MenuController, loads a remade one behind the menus, waits for his press and hands it to
 * BeginMission. The functions at the end serve the screens around this: they hide a play button
 * during lessons, trim the way back, and replace a level that is loading when he goes elsewhere.
 */
#include "frontend/map/MissionRoad.h"

#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "cards/VIPManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "content/GameAssetManager.h"
#include "content/ProgressData.h"
#include "core/FlowAnalytics.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "frontend/map/ModalDialog_WeaponCriteria.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/ArmoryRequest.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaMissions.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "world/weapons/WeaponSpecTests.h"

namespace
{

using Dialog = ModalDialog_WeaponCriteria;

// ---- Weapons

struct Advice {
    Dialog::Actions actions = Dialog::Actions::Unknown;
    std::string weaponID;   ///< that he should equip, or look at in the armoury
    bool showsStat = false; ///< there he sees what his own weapon lacks, although this is another one
};

/// Those of the type that he could equip instead.
std::vector<std::string> GetOtherWeapons(std::string_view weaponType, std::string_view equipped)
{
    std::vector<std::string> weapons;
    // In this lesson no other weapon of his is offered, so the advice can't be to equip one.
    if (!LessonServices::lessonValue("upgradeWeapon").empty())
        return weapons;
    for (const SharedCard& card : ProfileManager::Instance()->WeaponCards()) {
        const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(card->fID);
        if (weapon && weapon->weaponType == weaponType && !weapon->hideInMenu && card->fID != equipped)
            weapons.push_back(card->fID);
    }
    return weapons;
}

/// Of all that there are, one that would be good enough. Empty if there is none.
std::string FindInCatalogue(const MissionWeaponSpec& required, std::string_view equipped, const std::string& missionType, bool onlyForCash)
{
    // The first fit is kept as a fallback, and after it just recommended weapons are looked at. If
    // A and B fit and C fits and is recommended, the result is C; without C it's A.
    std::string found;
    for (const WeaponCardDefinition& weapon : CardDefinitionManager::CardDefinitions<WeaponCardDefinition>())
        if ((found.empty() || weapon.recommended) && weapon.friendlyID != equipped && !weapon.hideInMenu &&
            (!onlyForCash || (!weapon.purchaseID.empty() && !weapon.GetIsPremiumWeapon())) &&
            (!weapon.vip || VIPManager::Instance()->GetVIPWeapons(false)) && WeaponMatchesMissionType(weapon, missionType) &&
            TestMaxWeaponSpec(weapon.friendlyID, required, missionType).passed) {
            found = weapon.friendlyID;
            if (weapon.recommended)
                break;
        }
    return found;
}

/// In the first region, some players are shown a weapon for cash when they ask what to do about a stat.
bool PrefersCashWeapon(const WeaponNeeds& needs)
{
    // Reads needs.required unchecked, so it may be called only after AskForWeapon has made sure
    // that there is one.
    return needs.hintStat != WeaponStatID::None && MetaConstsManager::metaConsts->exp17Data.Value() == "noPremium" &&
           MissionManager::Instance()->RegionIDToNum(*MissionSelection::regionID) == 0 &&
           (needs.required->type == "rifle" || needs.required->type == "shotgun");
}

/// For a weapon that misses the target. That is only what's required if the weapon isn't even that.
Advice FindAdvice(const MissionWeaponSpec& target, bool isRequired, const std::string& equipped, const std::string& missionType,
                  bool prefersCash)
{
    using enum Dialog::Actions;
    // The cheapest way comes first: improve the equipped weapon, then equip another of his that
    // passes as it is. Weapons he may not own are suggested just for a required target. For a
    // recommended one, the last resort is another of his own that could pass at its maximum.
    if (TestMaxWeaponSpec(equipped, target, missionType).passed)
        return {isRequired ? Upgrade : Upgrade_Proceed, equipped};
    const std::vector<std::string> others = GetOtherWeapons(target.type, equipped);
    for (const std::string& other : others)
        if (TestWeaponSpec(other, target, missionType).passed)
            return {isRequired ? Equip_Armory : Equip_Proceed, other};
    if (isRequired) {
        if (const std::string forCash = prefersCash ? FindInCatalogue(target, equipped, missionType, true) : ""; !forCash.empty())
            return {.actions = Armory, .weaponID = forCash, .showsStat = true};
        const std::string weapon = FindInCatalogue(target, equipped, missionType, false);
        // Without any fit the actions stay Unknown, which AskForWeapon takes as having nothing to
        // ask.
        return weapon.empty() ? Advice() : Advice{Armory, weapon};
    }
    for (const std::string& other : others)
        if (TestMaxWeaponSpec(other, target, missionType).passed)
            return {Armory_Proceed, other};
    return {};
}

void GoToArmory(ArmoryRequest request)
{
    MenuController::TransitionToMode(MenuModes::armory, std::move(request));
}

enum class WeaponAnswer {
    NotAsked, ///< nothing speaks against it, or there is nothing to offer
    GoesOn,
    Leaves ///< for the armoury, or he has thought better of it
};

Task<WeaponAnswer> AskForWeapon(WeaponNeeds needs)
{
    using enum Dialog::Actions;
    using enum WeaponAnswer;
    // A mission without a type is tested as a story mission, and the armoury is told the same.
    const std::string type = needs.missionType.empty() ? std::string(MissionWords::storyMissionType) : needs.missionType;
    if (!needs.required || needs.required->type.empty())
        co_return NotAsked;
    const MissionWeaponSpec& required = *needs.required;
    // A copy, so that merging the required stats doesn't change the mission's own spec. The dialog
    // shares it.
    auto wanted = std::make_shared<MissionWeaponSpec>(needs.recommended ? *needs.recommended : required);
    wanted->MergeWithRequiredSpec(required.stats);

    const std::string equipped = GetEquippedLocalWeaponByType(type, required.type);
    // Two separate tests: this one is about what's required and takes the hinted stat into
    // account, the next one is about everything wanted. He goes on unasked if both pass.
    const bool isRequired = !TestWeaponSpec(equipped, required, type, needs.hintStat).passed;
    const WeaponSpecResult result = TestWeaponSpec(equipped, *wanted, type);
    if (result.passed && !isRequired)
        co_return NotAsked;

    // The armoury should point at one stat. If the fails are A and B and the hint is B, it's B;
    // with a hint that isn't among them it's A. The fails can be empty here, as the required test
    // alone may have failed, and then it's None.
    const bool isHintMissed = std::ranges::count(result.fails, needs.hintStat) > 0;
    ArmoryRequest request{.focusOnWeapon = equipped,
                          .focusOnType = required.type,
                          .focusOnStat = isHintMissed           ? needs.hintStat
                                         : result.fails.empty() ? WeaponStatID::None
                                                                : result.fails.front(),
                          .missionType = type,
                          .mission = needs.mission,
                          .requiredStats = needs.required,
                          .recommendedStats = needs.recommended};
    const Advice advice = FindAdvice(isRequired ? required : *wanted, isRequired, equipped, type, PrefersCashWeapon(needs));
    // Nothing can be offered. A required target still sends him to the armoury, without a dialog,
    // while a merely recommended one doesn't hold him up.
    if (advice.actions == Unknown) {
        if (isRequired)
            GoToArmory(std::move(request));
        co_return isRequired ? Leaves : NotAsked;
    }

    const bool isEquip = advice.actions == Equip_Proceed || advice.actions == Equip_Armory;
    const Dialog::Answer answer = co_await Dialog::Ask({.missionType = type,
                                                        .recommendedStats = wanted,
                                                        .requiredStats = needs.required,
                                                        .recWeaponID = isEquip ? advice.weaponID : "",
                                                        .actions = advice.actions});
    if (answer == Dialog::Answer::None) {
        TutorialManager::Instance()->BlockMissionFinger(); // Or he could touch nothing but this mission.
        co_return Leaves;
    }
    // With Equip_Armory the second button falls through to the armoury below, since his own weapon
    // doesn't meet what's required.
    if (answer == Dialog::Answer::ActionB && advice.actions != Equip_Armory)
        co_return GoesOn; // With the weapon that he has.
    if (answer == Dialog::Answer::ActionA && isEquip) {
        // Equips locally first and then commits to the profile, before the answer lets the mission
        // go on.
        EquipWeaponLocal(type, required.type, advice.weaponID);
        CommitLocalEquippedWeaponsToProfile();
        co_return GoesOn;
    }
    request.focusOnWeapon = advice.weaponID;
    request.equipAfterPurchase = request.playAfterPurchase = true;
    // The stat was found lacking in the equipped weapon, so it says nothing about another one,
    // unless the advice asks to show it all the same.
    if (advice.weaponID != equipped && !advice.showsStat)
        request.focusOnStat = WeaponStatID::None;
    GoToArmory(std::move(request));
    co_return Leaves;
}

} // namespace

bool WeaponMatchesMissionType(const WeaponCardDefinition& weapon, const std::string& missionType)
{
    // A damage bonus for this very mission type settles it, whatever the theme. Without one, a
    // themed mission takes no weapon, and any other takes those without a bonus against a theme.
    // So a weapon with ZombieDamage alone fits neither.
    if (weapon.GetEventBonus(missionType, "Damage") != 0)
        return true;
    constexpr std::array themes{"AlienDamage", "DoboDamage", "PolarDamage", "RobotDamage", "ZombieDamage"};
    return !ThemeManager::GetIsThemedMissionType(missionType) &&
           std::ranges::none_of(themes, [&](const char* theme) { return weapon.GetDamageBonus(theme) != 0; });
}

Task<bool> CheckWeapons(WeaponNeeds needs)
{
    // NotAsked counts as consent: the mission may begin.
    co_return co_await AskForWeapon(std::move(needs)) != WeaponAnswer::Leaves;
}

Task<bool> ImproveWeapon(WeaponNeeds needs)
{
    // Passes a copy, as needs is read again below. If nothing was asked, he is taken to the
    // armoury anyway, since he wanted to improve something. The result is true just if he chose to
    // go on.
    const WeaponAnswer answer = co_await AskForWeapon(needs);
    if (const auto& spec = needs.required ? needs.required : needs.recommended; spec && answer == WeaponAnswer::NotAsked)
        GoToArmory({.focusOnWeapon = GetEquippedLocalWeaponByType(needs.missionType, spec->type),
                    .focusOnType = spec->type,
                    .focusOnStat = needs.hintStat,
                    .missionType = needs.missionType,
                    .mission = needs.mission});
    co_return answer == WeaponAnswer::GoesOn;
}

// ---- Loading

Task<bool> LoadMissions(std::string region)
{
    // Missions that are already there need neither the server nor its wait display.
    if (MissionManager::Instance()->GetRegionMissions(region))
        co_return true;
    const UIHelper::ServerWaitScope wait;
    const Reply reply = co_await Replied(MissionManager::Instance()->LoadRegionData(region));
    co_return reply.outcome == Outcome::Done;
}

Task<> LoadBehindMenus(std::shared_ptr<GameSession> session)
{
    // Ignores its argument, so the level's roots are switched off whatever is reported, and the
    // level doesn't show behind the menus.
    const auto hide = Bind([](bool) { GameAssetManager::Instance()->ActivateLevelRoots(false); });
    co_await GameSessionController::StartSession(session, std::make_shared<ProgressData>(), hide);
}

void BeginMission(const std::shared_ptr<GameSession>& session)
{
    session->PromoteMissionInstance();
    session->PromoteScenarioInstance();
    GameSessionController::SetNextSession(session);
    MenuController::TransitionToMode(MenuModes::inGame);
}

Task<bool> LoadAndBegin(Ref<XUIPanelMissionLoadingScreen> screen)
{
    // Takes the session away from the controller, so that the next visit to the map doesn't begin
    // in Loading because of it. There must be one, as it's used unchecked.
    const std::shared_ptr<GameSession> chosen = std::exchange(MenuController::Instance()->gamePlayGameSession, nullptr);
    for (const auto& mission : {chosen->ReferenceMissionInstance(), chosen->MissionInstance(), chosen->AliasedMissionInstance()})
        if (const auto* shown = dynamic_cast<const MissionInstance*>(mission.get()))
            screen->Populate(*shown); // The last one counts.
    const std::any info = chosen->GetUserData("InfoText");
    // The pointer form of any_cast gives null for missing data or another type, where the other
    // form would throw.
    if (const auto* key = std::any_cast<std::string>(&info); key && !key->empty())
        screen->ShowInfo(TextManager::Msg(*key));
    while (MenuController::IsLeavingScreen()) // The player is still coming.
        co_await NextFrame{};

    const auto session = std::make_shared<GameSession>(*chosen, GameSession::Remake{});
    session->EnableFlowAnalytics();
    {
        // The block ends the wait display before a dialog or the start button appears.
        constexpr float delay = 1; // In seconds.
        const UIHelper::ServerWaitScope wait(delay);
        co_await LoadBehindMenus(session);
    }
    if (session->Error()) {
        co_await GameSessionController::ReleaseSession(true);
        if (!session->RequestError()) // Otherwise he has been told, and the game boots again.
            co_await ModalDialog_GenericConfirmation::Tell("TX_MissionStartFail_Title", "TX_MissionStartFail_Body",
                                                           "TX_MissionStartFail_Btn");
        co_return false;
    }
    // If the change of screen hasn't begun a frame after the press, the button is shown again with
    // a new source, so he can press once more. The source is copied into the handler but shares
    // its state with the one awaited.
    while (!MenuController::IsLeavingScreen()) {
        const TaskSource<> pressed;
        screen->ShowActionButton(TextManager::Msg("TX_MAP_StartMission"), Bind([pressed] { pressed.Set(); }));
        co_await pressed;
        FlowAnalytics::LogAnalyticsEvent("userStartsMission", "");
        BeginMission(session);
        co_await NextFrame{};
    }
    co_return true;
}

// ---- Screens that lead into missions

bool IsPlayHiddenByLesson()
{
    const TutorialManager& lessons = *TutorialManager::Instance();
    if (lessons.IsKeySet("hideContinue"))
        return true;
    const std::string mission = lessons.IsKeySet("hideOtherPlay") ? lessons.GetActiveMissionKey() : "";
    // The key must have the form set:mission, with one colon; otherwise no button is hidden.
    if (std::ranges::count(mission, ':') != 1)
        return false;
    const std::string setID = MissionSelection::GetSetup().setID;
    const auto campaign = MissionManager::Instance()->GetCampaign(*MissionSelection::regionID);
    // Buttons of the lesson's own set stay, and so do the region's cash missions. The colon makes
    // the match exact: for "s1:m2", set "s1" stays visible and set "s" doesn't.
    return (!campaign || campaign->cashMissions != setID) && !mission.starts_with(setID + ":");
}

void ShortenWayBack(MenuModes screen)
{
    std::vector<MenuModeData>& stack = MenuController::GetModeStack();
    if (stack.empty() || stack.back().mode != screen)
        return;
    // Copied first, because the erasing removes this entry too. From home, map, inGame, map it
    // leaves home, map, with the newest data of the map, so going back doesn't lead into a
    // finished mission.
    const MenuModeData own = stack.back();
    std::erase_if(stack, [&](const MenuModeData& each) { return each.mode == screen || each.mode == MenuModes::inGame; });
    stack.push_back(own);
}

void DropLoadingLevel(MenuModes nextMode)
{
    // A level on its way is kept just for the game itself. For any other screen, a menu session
    // becomes the next one instead.
    if (nextMode != MenuModes::inGame && GameSessionController::LoadingSession())
        GameSessionController::SetNextSession(MenuController::CreateUISession(""));
}
