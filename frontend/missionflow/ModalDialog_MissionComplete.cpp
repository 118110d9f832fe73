/*
 * Shows how a mission has ended, on top of the game's screen, and leads the player on from there.
 * Populate fills the dialog from the payload, OnShowStart starts sound and titles, and Present
 * plays the tally or the event's score until the buttons may answer. Each way out is a task that
 * yields the next screen, or nothing if the player stays. Leave lets only one such task run at a
 * time, LeaveAfter awaits it, and FadeTo changes the screen. A wish from elsewhere goes the same
 * way and replaces the screen that the task has chosen.
 */
#include "frontend/missionflow/ModalDialog_MissionComplete.h"

#include <algorithm>
#include <array>

#include "analytics/AnalyticsDataManager.h"
#include "cards/EnergyCost.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "core/EventManager.h"
#include "core/Rand.h"
#include "engine/Log.h"
#include "engine/sound/Sound.h"
#include "flow/LessonServices.h"
#include "flow/MissionServices.h"
#include "flow/level/LevelController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/ScreenSteps.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/transitions/TransitionManager.h"
#include "frontend/cards/LevelUpSequence.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/missionflow/MenuMode_MugShot_LineUp.h"
#include "frontend/missionflow/NewRegion.h"
#include "frontend/missionflow/NextScreen.h"
#include "frontend/missionflow/XUIBossResult.h"
#include "frontend/missionflow/XUIEventScore.h"
#include "frontend/missionflow/XUIMissionAdvert.h"
#include "frontend/missionflow/XUIMissionTally.h"
#include "frontend/missionflow/XUIRegionEnd.h"
#include "frontend/store/offers/InterstitialOfferManager.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/ArmoryRequest.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "player/CardAmount.h"
#include "player/MetaMissions.h"
#include "timeline/TimelineController.h"
#include "tuning/LiveTweaksManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/ZubVantorSocialUserMonitor.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"
#include "world/weapons/WeaponSpecTests.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr std::string_view restartLesson = "restart";
// The order is a ranking: StartLesson takes the first one that's available.
constexpr std::array hintsAfterDefeats{"defeatUpgrade", "defeatSlowMo", "defeatScanner", "defeatPerk"};
constexpr const char* offerSpot = "missionComplete";

/// One of those that the language has, which are numbered from 0 on. Empty if there are none.
std::string ChoosePraise()
{
    const auto getKey = [](int index) { return fmt::format("TX_INGAME_Complete_SubTitle_Success_{}", index); };
    int count = 0;
    // The first gap ends the count: with the numbers 0, 1 and 3, count is 2, and number 3 isn't
    // seen.
    while (TextManager::GetHasMessage(getKey(count)))
        ++count;
    return count > 0 ? TextManager::Msg(getKey(Rand::RandomInt(count))) : "";
}

// It names no screen itself. LeaveAfter goes on all the same, because TakeWish has set the wish
// before.
Task<std::optional<MenuModeData>> GoAsWished()
{
    co_return std::nullopt;
}

/// While this lives, the screen fades at half the usual speed.
struct SlowFade {
    SlowFade() { TransitionManager::Instance()->SetTimeScale(0.5f); }
    ~SlowFade()
    {
        // The manager may be gone already when the fade is broken off, so it's asked for in the
        // way that can give null.
        if (TransitionManager* transitions = TransitionManager::NullableInstance())
            transitions->SetTimeScale(1);
    }
};

const HookFiller<> answers[]{
    {MissionServices::showResult, &ModalDialog_MissionComplete::Show},
    {MissionServices::isResultShown, &ModalDialog_MissionComplete::IsShowing},
    {ScreenSteps::takeWish, &ModalDialog_MissionComplete::TakeWish},
};

} // namespace

void ModalDialog_MissionComplete::Show(const std::shared_ptr<MissionInstance>& mission)
{
    const SceneObject* hud = MenuController::ModeRoot(MenuModes::inGame);
    const auto session = GameSessionController::ActiveSession();
    if (!hud || !session || MenuController::GetMode() != MenuModes::inGame) // There may have been a restart meanwhile.
        return;
    // The cast gives null if there's no aliased mission or if it's of another type. Then the
    // played mission takes its place in the payload, too.
    const auto aliased = std::dynamic_pointer_cast<MissionInstance>(session->AliasedMissionInstance());
    ShowInstantiated(*hud->GetComponentInChildren<ModalDialog_MissionComplete>(true), {session, mission, aliased ? aliased : mission},
                     {.fader = DialogBasePayload::FaderType::None, .autoDetectUIFader = false, .autoDetectUIScaler = false});
}

// ---- What it says

void ModalDialog_MissionComplete::WhenBound()
{
    // Three buttons share one handler: the boss's, the usual one, and the one that replaces it
    // when the reminder of the advert comes in. OnClickContinue tells by the state what to do.
    bossResult->buttonGoOn->WhenClicked(Bind<&ModalDialog_MissionComplete::OnClickContinue>(this));
    buttonContinue->WhenClicked(Bind<&ModalDialog_MissionComplete::OnClickContinue>(this));
    buttonRestart->WhenClicked(Bind<&ModalDialog_MissionComplete::OnClickRestart>(this));
    buttonMissOut->WhenClicked(Bind<&ModalDialog_MissionComplete::OnClickContinue>(this));
    // This event ends the block on input that BringReminderIn sets. WhenDestroyed has to remove
    // the listener with the same binding.
    EventManager::AddListener(XUIMissionAdvert::transitionComplete, Bind<&ModalDialog_MissionComplete::EnableWatchAdUI>(this));
    // The titles were set before the score was played. If the boss falls during that, they have to
    // be chosen again.
    eventScore->onBossFallen = Bind<&ModalDialog_MissionComplete::ShowTitles>(this);
    missionAdvert->onClick = Bind(this, [](ModalDialog_MissionComplete& self) {
        // A second click does no harm, as Leave ignores whoever comes while the player is leaving.
        if (self.isReady)
            self.Leave(self.Watch());
    });
    animTitleTimeline->eventCallback.Add(Bind(this, [](ModalDialog_MissionComplete& self, const TimelineEventCallbackData& event) {
        const auto* data = event.thread->GetSceneObject().GetComponent<TimelineEventData>();
        // The layout can open the buttons before Present has finished, so the player needn't wait
        // for the whole tally.
        if (data && data->eventID == "MissionCompleteShowingDialog")
            self.isReady = true;
        return TimelineEventCallbackData::ReturnType::Continue;
    }));
}

void ModalDialog_MissionComplete::WhenDestroyed()
{
    EventManager::RemoveListener(XUIMissionAdvert::transitionComplete, Bind<&ModalDialog_MissionComplete::EnableWatchAdUI>(this));
    ModalDialogPrefabBase::WhenDestroyed();
}

void ModalDialog_MissionComplete::Populate()
{
    isReady = isLeaving = isReminderComing = false; // The last time, it went while the player was leaving.
    GetRoot()->SetBlockInput(false);
    // A wish left from the last time would otherwise replace the next screen that the player
    // chooses.
    wish.reset();
    // Set before everything else is filled, since GetContinueButton, OnShowStart, Present and
    // OnClickContinue all go by it.
    isBossShown = ReviewMission(*payload.missionInstance).isNewBoss && XUIBossResult::HasLastWord(*payload.missionInstance);
    uiElementContent->SetVisibility(isBossShown ? Hidden : Visible);
    bossResult->GetSceneObject().RequireComponent<UIElement>().SetVisibility(isBossShown ? Visible : Hidden);
    if (isBossShown)
        bossResult->Populate(*payload.missionInstance);
    ShowHiddenTarget();
    ShowAdvertAndRestart();
    const bool isEvent = payload.missionInstance->IsEvent();
    // Exactly one of the two is visible: the score for events, the tally for other missions. The
    // other one is collapsed and isn't filled.
    missionTally->GetSceneObject().RequireComponent<UIElement>().SetVisibility(isEvent ? Collapsed : Visible);
    eventScore->GetSceneObject().RequireComponent<UIElement>().SetVisibility(isEvent ? Visible : Collapsed);
    if (isEvent)
        eventScore->Populate(payload.missionInstance);
    else
        missionTally->Populate(*payload.missionInstance);
    // This comes after the score has been filled, because for a raid boss the titles depend on
    // whether the score says that he's dead.
    ShowTitles();
}

void ModalDialog_MissionComplete::ShowTitles()
{
    const MissionInstance& mission = *payload.missionInstance;
    // Events are judged by their score and not by success: above 0 is a success, and 0 has a title
    // of its own. An event that was declined is left to the titles at the end.
    if (mission.IsEvent() && !mission.isDeclined) { // Whatever it has brought counts.
        const bool hasScored = XUIEventScore::GetScore(mission) > 0;
        if (hasScored && mission.IsRaidBossEvent()) {
            const bool isBossDead = eventScore->IsBossDead();
            uiTextBlockHeaderTitle->SetText(
                TextManager::Msg(isBossDead ? "TX_EVENTMISSION_RAIDBOSS_Info_Defeated" : "TX_INGAME_Complete_Title_Raid"));
            SafeUI::SetText(uiTextBlockHeaderTitle2, isBossDead ? ChoosePraise() : TextManager::Msg("TX_INGAME_Complete_SubTitle_Raid"));
            return;
        }
        uiTextBlockHeaderTitle->SetText(
            TextManager::Msg(hasScored ? "TX_INGAME_Complete_Title_Success" : "TX_INGAME_Complete_Title_NoScore"));
        SafeUI::SetText(uiTextBlockHeaderTitle2, hasScored ? ChoosePraise() : TextManager::Msg("TX_INGAME_Complete_SubTitle_NoScore"));
        return;
    }
    uiTextBlockHeaderTitle->SetText(
        TextManager::Msg(mission.missionSuccess ? "TX_INGAME_Complete_Title_Success" : "TX_INGAME_Complete_Title_Failure"));
    // Declining is tested first, so a declined mission never gets praise or the text of a failed
    // objective.
    SafeUI::SetText(uiTextBlockHeaderTitle2, mission.isDeclined ? TextManager::Msg("TX_MISSION_Declined")
                                             : mission.missionSuccess
                                                 ? ChoosePraise()
                                                 : TextManager::Msg(MissionManager::GetObjectiveFailText(mission).text));
}

void ModalDialog_MissionComplete::ShowHiddenTarget()
{
    const MissionInstance& mission = *payload.missionInstance;
    // The key joins both hashes with a colon, so a mission "a" at stage "b" is looked up as "a:b".
    const LiveEvent event = FindHiddenTarget(mission.missionHash + ":" + mission.stageHash).event;
    // The box needs all three: an event that counts such targets, a success, and at least one
    // target hit. After a defeat it stays collapsed even if some were hit.
    const bool isFound = event && mission.missionSuccess && mission.numHiddenTargets > 0;
    uiElementHiddenTarget->SetVisibility(isFound ? Visible : Collapsed);
    if (!isFound)
        return;
    imageHiddenTarget->Show(event->GetTrackedCommodityAtlasSprite(false), "MenuMode_MissionComplete:HiddenTargetImage");
    uiTextBlockHiddenTarget->SetText(FormatNumber(mission.numHiddenTargets));
}

bool ModalDialog_MissionComplete::CanRestart() const
{
    const MissionInstance& mission = *payload.missionInstance;
    const auto region = MissionManager::Instance()->GetCampaign(mission.regionHash);
    // An unknown region has no cash missions, so it doesn't stand in the way of a restart.
    const bool isCash = region && region->cashMissions == mission.missionHash;
    // Only a lost mission can be tried again, and neither an event nor the region's cash mission.
    // A lesson can forbid it as well, by giving "hideRestart" any value.
    return !mission.missionSuccess && !mission.IsEvent() && !isCash && LessonServices::lessonValue("hideRestart").empty();
}

bool ModalDialog_MissionComplete::IsWeaponAdequate() const
{
    const std::string type = payload.missionInstance->MissionType();
    const auto spec = payload.missionInstance->RecommendedWeaponSpec();
    const std::string weapon = spec ? GetEquippedLocalWeaponByType(type, spec->type) : "";
    // Without a recommendation, or without a weapon of its type, there's nothing to compare, and
    // that counts as adequate. The spec is read only if weapon isn't empty, which implies that
    // there is a spec.
    return weapon.empty() || TestWeaponSpec(weapon, *spec, type).passed;
}

void ModalDialog_MissionComplete::ShowAdvertAndRestart()
{
    const MissionInstance& mission = *payload.missionInstance;
    const std::optional<CardAmount> cost = FindEnergyCost(mission.GetMissionData()->costsb);
    // A mission without a price in energy gets 0 here, and the usual energy icon below.
    energyCostSingle = cost ? cost->count : 0;
    uiImageEnergyStatic->SetAtlasSprite(GetCommodityAtlasSprite(cost ? cost->friendlyID : "commodityEnergy"));
    ShowEnergyCost();

    const bool canRestart = CanRestart();
    // The advert is told whether a restart makes sense, which takes a permitted restart and an
    // adequate weapon. Only then is its type asked for, on which the buttons below depend.
    missionAdvert->Populate(mission, canRestart && IsWeaponAdequate(), energyCostSingle);
    // A free retry by advert takes the place of the paid restart, so that the two are never
    // offered together.
    const bool costsEnergy = canRestart && missionAdvert->GetType() != XUIMissionAdvert::AdWatchType::FreeRetry;
    buttonRestart->SetVisibility(costsEnergy ? Visible : Hidden);
    uiElementEnergyStatic->SetVisibility(costsEnergy ? Visible : Hidden);
    // BringReminderIn swaps these two buttons. The dialog is used again, so the swap has to be
    // undone here.
    buttonMissOut->SetVisibility(Hidden);
    buttonContinue->SetVisibility(Visible);
    // The four columns of the buttons.
    UIElement& button = *buttonContinue->GetUI();
    // Beside the restart button it takes the right half, columns 2 and 3. Alone it takes all four,
    // from 0 on.
    button.SetColumn(costsEnergy ? 2 : 0);
    button.SetColumnSpan(costsEnergy ? 2 : 4);
}

UIElement* ModalDialog_MissionComplete::GetContinueButton() const
{
    return (isBossShown ? bossResult->buttonGoOn : buttonContinue)->GetUI();
}

UIElement* ModalDialog_MissionComplete::GetRestartButton() const
{
    // Lessons point at the button which really restarts. With a free retry that's the advert's,
    // since buttonRestart is hidden.
    const bool isFree = missionAdvert->GetType() == XUIMissionAdvert::AdWatchType::FreeRetry;
    return isFree ? &missionAdvert->buttonAdAction->GetSceneObject().RequireComponent<UIElement>() : buttonRestart->GetUI();
}

void ModalDialog_MissionComplete::ShowEnergyCost()
{
    // Only the text changes while energy is free. energyCostSingle keeps the mission's price.
    const bool isFree = LiveTweaksManager::Instance()->GetActiveNoEnergyCost_Campaign();
    uiTextBlockEnergyStatic->SetText(isFree ? TextManager::Msg("TX_GENERIC_FREE") : FormatNumber(energyCostSingle));
}

void ModalDialog_MissionComplete::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    if (IsShowing())
        ShowEnergyCost(); // It may become free at any time.
}

void ModalDialog_MissionComplete::OnShowStart()
{
    GameHUDManager::Instance()->HideSnipedHUD();
    GameHUDManager::Instance()->SetCutsceneElementVisibility(false, false, false); // The kill camera stays.
    if (isBossShown)
        GameHUDManager::Instance()->ShowChatter(false); // It would lie on what he says.
    Sound::Play("Hud/MissionCompleteScreen");
    // OnHideComplete takes this preset away again. Without that, the effects would stay muted
    // after the dialog.
    Sound::AddPreset("Mute_Sfx");
    const MissionInstance& mission = *payload.missionInstance;
    const bool hasWon = mission.missionSuccess || (mission.IsEvent() && !mission.isDeclined); // What it has brought counts all the same.
    Sound::Play(hasWon ? "Music/MissionCompleteScreenSuccess" : "Music/MissionCompleteScreenFailure");
    animTitleTimeline->PlayRange("Play");
    StartRoutine(Present());
}

Task<> ModalDialog_MissionComplete::Present()
{
    // When a boss has the last word, nothing is awaited, and the buttons answer at once.
    if (payload.missionInstance->IsEvent())
        co_await eventScore->Play();
    else if (!isBossShown)
        co_await missionTally->Play();
    isReady = true; // Whatever the timeline has told.
    StartLesson();
}

void ModalDialog_MissionComplete::StartLesson() const
{
    TutorialManager& lessons = *TutorialManager::Instance();
    // Each of these lessons is about trying again, so none starts where a restart isn't possible.
    if (!CanRestart())
        return;
    // The lesson on restarting comes before the hints, but only with an adequate weapon. Otherwise
    // the hints get their turn, and at most one of them starts.
    if (!lessons.IsComplete(restartLesson) && IsWeaponAdequate()) {
        lessons.StartTutorial(restartLesson);
        return;
    }
    const auto hint = std::ranges::find_if(hintsAfterDefeats, [&](const char* id) { return lessons.IsAvailable(id); });
    if (hint != hintsAfterDefeats.end())
        lessons.StartTutorial(*hint);
}

std::string_view ModalDialog_MissionComplete::GetTutorialState() const
{
    // The state is empty until the buttons answer, and again while the player leaves, so it names
    // a result only while he can act on it.
    return !isReady || isLeaving ? "" : payload.missionInstance->missionSuccess ? "missionComplete" : "missionFail";
}

void ModalDialog_MissionComplete::OnHideComplete()
{
    payload.playedMission->AdvanceMissionEnd(); // However it goes, time must go on.
    Sound::RemovePreset("Mute_Sfx");
    bossResult->CleanUp();
    // The payload goes last, as the call that ends the mission still needs it. This also lets go
    // of the session and the missions, which is why Continue and Restart hold the mission
    // themselves.
    payload = {};
    ModalDialogPrefabBase::OnHideComplete();
}

// ---- The ways out

bool ModalDialog_MissionComplete::TakeWish(const MenuModeData& newWish)
{
    auto* dialog = FindOpen<ModalDialog_MissionComplete>();
    // False means that the wish isn't taken and the dialog doesn't change. That goes for the two
    // modes named here, and for a screen that's already being left.
    if (!dialog || MenuController::IsLeavingScreen() || newWish.mode == MenuModes::exit || newWish.mode == MenuModes::errorTrampoline)
        return false;
    // The wish is stored before Leave is called. If the player is leaving already, Leave does
    // nothing, but the running FadeTo still finds the wish and follows it.
    dialog->wish = newWish;
    dialog->Leave(GoAsWished());
    return true;
}

void ModalDialog_MissionComplete::OnClickContinue()
{
    // While the reminder comes in, clicks are ignored. Otherwise a quick second one would skip it.
    if (!isReady || isLeaving || isReminderComing)
        return;
    // The reminder belongs to the usual content, which is hidden while a boss is shown, so then
    // the player leaves at once.
    if (!isBossShown && missionAdvert->ShowAdUI())
        StartRoutine(BringReminderIn());
    else
        Leave(Continue());
}

Task<> ModalDialog_MissionComplete::BringReminderIn()
{
    constexpr float longest = 2; // In seconds. A long frame may leap over the layout's event.

    isReminderComing = true;
    GetRoot()->SetBlockInput(true);
    missionTally->GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed);
    buttonContinue->SetVisibility(Hidden);
    buttonMissOut->SetVisibility(Visible);
    EventManager::BroadcastEvent("MissionCompleteWatchAdTransitionIn");
    co_await RealSeconds{longest};
    // If the layout's event came in time, the flag is cleared already and this call changes
    // nothing.
    EnableWatchAdUI(this, nullptr);
}

void ModalDialog_MissionComplete::EnableWatchAdUI(Component* /*source*/, EventArguments* /*arguments*/)
{
    // Input is freed once, by the event or by the time limit, whichever comes first. If a wish has
    // made the player leave meanwhile, the block is now Leave's and has to stay.
    if (std::exchange(isReminderComing, false) && !isLeaving)
        GetRoot()->SetBlockInput(false);
}

void ModalDialog_MissionComplete::OnClickRestart()
{
    if (!isReady)
        return;
    TutorialManager::Instance()->ConsumeAndClear(restartLesson);
    Leave(Restart());
}

void ModalDialog_MissionComplete::Leave(Task<std::optional<MenuModeData>> steps)
{
    // The first caller wins. Steps handed over while others run are dropped.
    if (std::exchange(isLeaving, true))
        return;
    GetRoot()->SetBlockInput(true);
    // The lesson ends with any way out and not just with a restart, as the button it points at is
    // about to go.
    if (TutorialManager::Instance()->GetActiveTutorialID() == restartLesson)
        TutorialManager::Instance()->ConsumeAndClear(restartLesson);
    StartRoutine(LeaveAfter(std::move(steps)));
}

Task<> ModalDialog_MissionComplete::LeaveAfter(Task<std::optional<MenuModeData>> steps)
{
    payload.playedMission->AdvanceMissionEnd(); // Without time, the dialogs that may come now would never appear.
    std::optional<MenuModeData> next;
    try {
        next = co_await std::move(steps);
    } catch (const std::exception&) {
        // After a failure next stays empty, so the player remains in the dialog, unless there's a
        // wish to follow.
        Log::Exception(GetType().name); // He can try again.
    }
    // With a wish alone, the map only fills the gap: FadeTo puts the wish in its place.
    if (next || wish)
        co_await FadeTo(next.value_or(MenuModeData{MenuModes::map}));
    // This is also reached when he turned back, say in the weapon check. Then the buttons have to
    // answer again.
    GetRoot()->SetBlockInput(false);
    isLeaving = false;
}

Task<> ModalDialog_MissionComplete::FadeTo(MenuModeData next)
{
    {
        // The block ends before the screen changes, so only this fade is slow and the next one has
        // the usual speed.
        const SlowFade slow;
        TransitionManager::StartTransitionOutAndHold(TransitionManager::Type::fade);
        while (!TransitionManager::TransitionComplete())
            co_await NextFrame{};
    }
    // The wish is read only when the screen is dark, so one that comes during the fade still
    // counts. Taking it out keeps it from being followed twice.
    next = std::exchange(wish, {}).value_or(next);
    if (next.mode == MenuModes::inGame) {
        MenuController::ResetModeStack(); // Or each attempt would be a step of the way back.
    } else {
        // Otherwise the same mission would be loaded again behind the menus.
        GameSessionController::SetNextSession(MenuController::CreateUISession(payload.missionInstance->MissionLocation()));
        LevelController::SetMode(LevelController::Mode::ui);
    }
    // A mode without a template can't be shown as a screen, so it leads to the map as well, and
    // its request is passed along.
    if (next.mode == MenuModes::map || !MenuController::HasTemplate(next.mode))
        LeaveForMap(std::move(next.request));
    else
        MenuController::TransitionToMode(std::move(next));
    // The change gets one frame to begin, before the loop asks whether the screen is being left.
    co_await NextFrame{};
    while (MenuController::IsLeavingScreen()) // This ends with the screen.
        co_await NextFrame{};
    // The fade was started so that it holds. If no change of screen has come of it, it would cover
    // the dialog for good.
    TransitionManager::ForceStopTransition(); // He has to stay.
}

Task<std::optional<MenuModeData>> ModalDialog_MissionComplete::Continue()
{
    constexpr float signInDelay = 2; // In seconds.

    // The steps below wait for other dialogs and for the server, so the mission is held here and
    // doesn't depend on the payload.
    const std::shared_ptr<MissionInstance> mission = payload.missionInstance;
    if (!ReviewMission(*mission).isNewBoss) { // The end of a boss is told without a break.
        co_await XUIRegionEnd::CollectLater(mission->regionHash);
        // A discovered raid boss goes first: the offer, the level-up and the choice of the next
        // screen are left out.
        if (auto boss = co_await HandleRaidBossDiscovery(RaidBossDiscoveryLocation::campaign))
            co_return MenuModeData{.mode = MenuModes::eventMission, .request = *std::move(boss)};
        co_await InterstitialOfferManager::ShowOfferSpot(offerSpot);
    }
    co_await CheckForAutoLevelUp();
    if (ZubVantorSocialUserMonitor::CanTryStartSocialLogin())
        ZubVantorSocialUserMonitor::Instance()->TryStartSocialLogin(signInDelay);
    // Reviewed again, because the steps above may have changed what the player has, and with it
    // the screen that's due.
    const MissionReview review = ReviewMission(*mission);
    MenuModeData next = ChooseNextScreen(review);
    // Naming comes before the other cases. It replaces only the request, and the mode stays the
    // one that ChooseNextScreen gave.
    if (review.isNamingDue) {
        next.request = LessonServices::beginNaming();
    } else if (next.mode == MenuModes::mugShotLineUp) {
        next.request = MenuMode_MugShot_LineUp::Story{mission, MenuMode_MugShot_LineUp::StoryType::Win};
    } else if (next.mode == MenuModes::eventMission) {
        next.request = GetEventRequest(*mission);
    } else if (!mission->IsPVP() && !mission->IsArena() && !mission->IsEvent()) {
        using enum ArmoryRequest::Ending;
        if (next.mode == MenuModes::armory)
            next.request =
                ArmoryRequest{.missionType = mission->MissionType(), .mission = mission, .ending = mission->missionSuccess ? Won : Lost};
        // This moves on for each screen that gets here, not just for the armory. Arena, player
        // against player and events leave the selection as it is.
        AdvanceNextMissionSelection(*payload.playedMission);
    }
    co_return next;
}

Task<std::optional<MenuModeData>> ModalDialog_MissionComplete::Restart()
{
    if (auto boss = co_await HandleRaidBossDiscovery(RaidBossDiscoveryLocation::campaign))
        co_return MenuModeData{.mode = MenuModes::eventMission, .request = *std::move(boss)};
    const std::shared_ptr<MissionInstance> mission = payload.missionInstance;
    co_await InterstitialOfferManager::ShowOfferSpot(offerSpot);
    // The weapons are checked before the energy, and the second question isn't asked if the first
    // is answered with no. So nobody is asked for energy for a mission that he then doesn't start.
    if (!co_await CheckWeapons({.missionType = mission->MissionType(),
                                .required = mission->MinimumWeaponSpec(),
                                .recommended = mission->RecommendedWeaponSpec(),
                                .mission = mission}) ||
        !co_await ShopServices::getEnergy(mission->MissionType(), mission->GetMissionData()->costsb))
        co_return std::nullopt;
    co_return PlayAgain();
}

Task<std::optional<MenuModeData>> ModalDialog_MissionComplete::Watch()
{
    // The type is noted before the advert runs, so that the choice below rests on what was offered
    // to him.
    const bool isRetry = missionAdvert->GetType() == XUIMissionAdvert::AdWatchType::FreeRetry;
    if (!co_await missionAdvert->Watch())
        co_return std::nullopt;
    // A free retry goes straight back into the mission, without the weapon check and the energy
    // that Restart asks for. With other adverts he goes on as if he had clicked to continue.
    if (isRetry)
        co_return PlayAgain();
    co_return co_await Continue();
}

MenuModeData ModalDialog_MissionComplete::PlayAgain() const
{
    // If the session had an aliased mission, the whole session is remade, so that the match behind
    // it starts again, too. Otherwise the mission alone is enough for a new one. In both cases the
    // map is named as the mode to fall back on.
    const auto session = payload.gameSession->AliasedMissionInstance()
                             ? std::make_shared<GameSession>(*payload.gameSession, GameSession::Remake{.useMissionInstance = true,
                                                                                                       .startScenario = true,
                                                                                                       .startAliasedMatch = true,
                                                                                                       .failTarget = MenuModes::map})
                             : std::make_shared<GameSession>(*payload.missionInstance, MenuModes::map);
    session->EnableFlowAnalytics();
    // The session has to be queued before FadeTo changes to the game. For this mode FadeTo sets no
    // session of its own.
    GameSessionController::SetNextSession(session);
    return {MenuModes::inGame};
}

#include "frontend/missionflow/ModalDialog_MissionComplete.described.h"
