/*
 * Drives the lobby of one-against-one matches through its modes: intro, searching, matched and
 * results. Begin chooses between results and intro by the session's match, Show switches the
 * elements and calls the method that fills the new mode, and Update keeps an idle intro in step
 * with schedule, cards and tweaks. Finding a match, leaving the results and moving to the next
 * match are tasks held in `way`, started only while none is running there. On leaving,
 * `isCancelled` asks such a task to finish in order, while `isAsking` marks the stretches in which
 * it may simply be stopped.
 */
#include "frontend/pvp/MenuMode_PvP_1v1_Lobby.h"

#include <cmath>

#include "analytics/AnalyticsDataManager.h"
#include "cards/LeagueManager.h"
#include "cards/MissionWords.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/MissionBuffs.h"
#include "core/ScopedFlag.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/sound/Sound.h"
#include "flow/LessonServices.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/leagues/XUIPanelPlayerLeague.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "frontend/loadout/XUIPanelLoadout_Perks.h"
#include "frontend/loadout/XUIPanelLoadout_Stats.h"
#include "frontend/pvp/VisitLobby.h"
#include "frontend/pvp/XUICharacterPvP.h"
#include "frontend/pvp/XUIPanelPvPWinningStreak.h"
#include "frontend/pvp/XUIPanelVictory.h"
#include "frontend/pvp/XUIPvPChestGroup.h"
#include "frontend/store/offers/InterstitialOfferManager.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "platform/SettingsManager.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/match/VictoryTrophies.h"
#include "pvp/taunts/TauntManager.h"
#include "pvp/taunts/XUITauntPanel.h"
#include "timeline/TimelineController.h"
#include "tuning/LiveTweaksManager.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIPanelEnergyCost.h"

using enum UIElement::VisibilityType;

namespace
{

// The strip is given the same owner when the title is set up and when it is filled, so the three
// calls must agree.
constexpr const char* titleOwner = "MenuMode_PvP_1v1_Lobby";

const MenuModeRegistration<MenuMode_PvP_1v1_Lobby> lobby(MenuModes::pvp1v1Lobby);

// Whatever the value says, it counts as set if it isn't empty; even "0" does.
bool HasLessonValue(std::string_view key)
{
    return !LessonServices::lessonValue(key).empty();
}

// Inside the class the member Show hides this function, so calls there need the leading `::`.
void Show(UIElement& element, bool show)
{
    element.SetVisibility(show ? Visible : Hidden);
}

// An empty code finds nothing, even if some event had an empty code too. Null also means that the
// event is no longer active.
LiveEvent FindShowcase(const std::string& code)
{
    for (const LiveEvent& event : LeaderboardManager::Instance()->GetActiveEvents())
        if (!code.empty() && event->code == code)
            return event;
    return nullptr;
}

} // namespace

std::vector<std::string> MenuMode_PvP_1v1_Lobby::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_PvP_1v1_Lobby.prefab"};
}

// ---- Coming and going

void MenuMode_PvP_1v1_Lobby::Awake()
{
    MenuMode::Awake();
    elements.loadoutSquadAndWeaponUI->getDemands = Bind(&GetMatchDemands);
    // Both buttons lead to the same action, because the results show one or the other depending on
    // the flipped controls.
    elements.buttonActionRight->onClick = Bind<&MenuMode_PvP_1v1_Lobby::OnAction>(this);
    elements.buttonActionLeft->WhenClicked(Bind<&MenuMode_PvP_1v1_Lobby::OnAction>(this));
}

void MenuMode_PvP_1v1_Lobby::Begin(int prevMode)
{
    InitialiseMissionPerks(MissionWords::pvpMissionType);
    BuffManager::Instance()->RegisterMissionType(std::string(MissionWords::pvpMissionType), false);
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    MenuController::ShowBackgroundImage(MenuController::BackgroundImage::Frontend);
    MenuController::Instance()->PushBackButtonDelegate(Bind<&MenuMode_PvP_1v1_Lobby::OnBack>(this));
    // Coming back from a match, the stack isn't read and the code stays as it was, so the lobby
    // returns to the same event.
    if (static_cast<MenuModes>(prevMode) != MenuModes::inGame && !MenuController::GetModeStack().empty())
        showcaseCode = MenuController::GetModeStack().back().userMetaID.Text();
    showcase = FindShowcase(showcaseCode);
    ShowLoadout();
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        strip->SetupView(MenuOverlay_TopStrip::View::PvP);
        strip->SetupTitle(titleOwner,
                          {.usesState = true, .action = Bind(this, [](MenuMode_PvP_1v1_Lobby& self, UIControl&) { self.ShowInfo(); })});
    }
    hasPlayed = false;
    shownSecond = -1; // The title is new.
    const std::shared_ptr<PVPMatch>& match = PVPManager::Instance()->SessionMatch();
    // Results need a match whose mission has ended. Anything else left in the session is given up,
    // so that the intro starts without one.
    const bool isResult = match && match->MatchMissionEnded();
    if (!isResult)
        PVPManager::Instance()->EndPVPSession();
    Show(isResult ? InterfaceMode::Results : InterfaceMode::Intro);
}

bool MenuMode_PvP_1v1_Lobby::CanBeginTransitionIn()
{
    // Holds the transition back until the characters are loaded.
    return !elements.loadoutCharactersUI->IsLoading();
}

/// The server must hear that he leaves. What he is asked belongs to the screen, and goes with it.
Task<> MenuMode_PvP_1v1_Lobby::ProcessExit_Async()
{
    elements.buttonActionRight->Stop();
    isCancelled = true;
    // A task that is asking waits for an answer that the closing screen can no longer give, so it
    // is stopped. Any other is left to notice the cancel and to run to its end, LeaveLobby
    // included, and the loop below waits for that.
    if (isAsking)
        way.Stop();
    while (way.IsRunning())
        co_await NextFrame{};
}

Task<bool> MenuMode_PvP_1v1_Lobby::TryCancelDownload()
{
    return elements.buttonActionRight->TryStop();
}

bool MenuMode_PvP_1v1_Lobby::IsChangeAllowed(MenuModes nextMode)
{
    return elements.buttonActionRight->IsChangeAllowed(nextMode);
}

void MenuMode_PvP_1v1_Lobby::End(int nextMode)
{
    // Only results are finished with here. When the screen ends because the mission begins, the
    // session must go on, as Begin later reads the result from it.
    if (interfaceMode == InterfaceMode::Results)
        PVPManager::Instance()->EndPVPSession();
    // With None, neither Update nor the buttons do anything more.
    interfaceMode = InterfaceMode::None;
    // Takes back what Begin pushed, so both must bind the same method to the same object.
    MenuController::Instance()->PopBackButtonDelegate(Bind<&MenuMode_PvP_1v1_Lobby::OnBack>(this));
    Sound::RemovePreset("Mute_Sfx");
    elements.loadoutCharactersUI->CleanUp();
    elements.loadoutPerksUI->CleanUp();
    elements.leagueInfoPanelPost->Hide();
    MenuController::HideBackgroundImage();
    ShowStrip(true);
    MenuMode::End(nextMode);
}

// Without a match, or with one on foot, it is the rifle. Only a match with vehicles names a type
// of its own.
std::string MenuMode_PvP_1v1_Lobby::GetWeaponType() const
{
    const auto match = PVPManager::Instance()->SelectedMatch1v1();
    return match && match->IsVehicle() ? match->WeaponType() : "rifle";
}

// Collecting a chest goes before unlocking one. If there are chests but nothing can be done with
// them, the answer is empty, and "missionDetails" needs a lobby without chests. A running task
// also gives an empty answer, so no lesson cuts in.
std::string_view MenuMode_PvP_1v1_Lobby::GetTutorialState() const
{
    if (interfaceMode == InterfaceMode::Results)
        return "pvpResults2";
    if (interfaceMode != InterfaceMode::Intro || way.IsRunning())
        return "";
    const XUIPvPChestGroup& chests = *elements.chestGroupUI;
    return chests.AvailableToCollect()  ? "pvpChestCollect"
           : chests.AvailableToUnlock() ? "pvpChests"
           : chests.HasChest()          ? ""
                                        : "missionDetails";
}

// ---- What it shows

void MenuMode_PvP_1v1_Lobby::Show(InterfaceMode newMode)
{
    // Set before anything is filled, because ShowButton takes its width from it.
    interfaceMode = newMode;
    // Lets Update open the taunts anew for this mode.
    showsTaunts = false;
    // ShowResults adds this preset, so each change of mode takes it away first, and End does so
    // for the way out.
    Sound::RemovePreset("Mute_Sfx");
    const bool isIntro = newMode == InterfaceMode::Intro, isResult = newMode == InterfaceMode::Results;
    ::Show(*elements.uiElementPreMatch, isIntro);
    ::Show(*elements.uiElementSearch, newMode == InterfaceMode::Searching);
    ::Show(*elements.uiElementVS, newMode == InterfaceMode::Matched);
    ::Show(*elements.uiElementResult, isResult);
    ::Show(*elements.uiElementTaunts, (isResult || newMode == InterfaceMode::Matched) && !HasLessonValue("hideEmotes"));
    // EnterMatch brings the countdown back for the last seconds, and ShowResults the left button
    // for flipped controls.
    elements.uiElementCountdown->SetVisibility(Hidden);
    elements.buttonActionLeft->SetVisibility(Hidden);
    elements.loadoutCharactersUI->Move(isIntro ? XUIPanelLoadout_Characters::Location::Default : XUIPanelLoadout_Characters::Location::VS);
    elements.characterPlayer->PopulateForPlayer(GetWeaponType());
    // This also hides the back button, which ShowIntro puts back afterwards. The order of the two
    // matters.
    ShowStrip(isIntro);
    ShowTitle();
    const WinStreak streak = FetchWinStreak();
    elements.winningStreakUI->SetValueLimit(streak.max);
    elements.winningStreakUI->SetAllowsInteraction(isIntro);
    elements.winningStreakUI->GetSceneObject().RequireComponent<UIElement>().SetMargin(
        {.left = 16, .top = isIntro ? 380 : 564}); // In the intro, what he takes along stands below it.
    if (isResult || newMode == InterfaceMode::Matched)
        elements.winningStreakUI->GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed); // Results have their own.
    else
        elements.winningStreakUI->Populate();
    if (isIntro)
        ShowIntro();
    else if (isResult)
        ShowResults();
    else if (newMode == InterfaceMode::Matched)
        ShowOpponent();
    else
        ShowSearch();
}

/// For the selected match.
void MenuMode_PvP_1v1_Lobby::ShowLoadout()
{
    const std::string type(MissionWords::pvpMissionType);
    const std::string weaponType = GetWeaponType();
    elements.loadoutCharactersUI->Populate(type, weaponType);
    elements.loadoutPerksUI->Populate(type);
    elements.loadoutSquadAndWeaponUI->Populate(type, weaponType);
    elements.loadoutStatsUI->Populate(type, weaponType);
}

// Compares slots with those noted before the search. With 1 and 2 then, and 1, 2 and 4 now, the
// answer is 4 alone.
std::vector<std::int64_t> MenuMode_PvP_1v1_Lobby::GetNewChestSlots()
{
    const std::vector<std::int64_t> before = PVPManager::Instance()->GetStandingBefore().chestSlots;
    std::vector<std::int64_t> slots;
    for (const PvPChest& chest : PvPChests::GetAll())
        if (std::ranges::count(before, chest.GetSlot()) == 0)
            slots.push_back(chest.GetSlot());
    return slots;
}

void MenuMode_PvP_1v1_Lobby::ShowIntro()
{
    PVPManager& matches = *PVPManager::Instance();
    elements.characterPlayer->Hide();
    elements.characterOpponent->Hide();
    elements.loadoutCharactersUI->ReleaseOpponent();
    elements.loadoutCharactersUI->Animate_Player(XUIPanelLoadout_Characters::Animation::Default);
    elements.leagueInfoPanelPre->ShowTrophies(LeagueManager::GetPlayerLeagueTrophyCount());
    // Chests count as new only if he has played during this visit, since Begin resets hasPlayed.
    elements.chestGroupUI->Populate(hasPlayed ? GetNewChestSlots() : std::vector<std::int64_t>());
    ShowStake();
    const char* const play = hasPlayed ? "TX_PVP_Lobby_ButtonText_PlayAgain" : "TX_PVP_Lobby_ButtonText_Battle";
    ShowButton(play);
    const auto match = matches.SelectedMatch1v1();
    // The intro is shown again after each match and each failed search, so a download from the
    // last time must end before another begins.
    elements.buttonActionRight->Stop();
    // This session is made only to learn whether content is missing; FindMatch's way makes its own
    // for playing. No match or no mission data means nothing to download.
    if (const auto session = match && match->MissionData() ? matches.MakeSession(match) : nullptr;
        session && session->ContentUpdateRequired())
        StartCoroutine([](Ref<XUIDownloadButton> button, std::shared_ptr<GameSession> content, const char* text) -> Task<> {
            // Button, session and text come as parameters because a coroutine keeps those in its
            // frame, while captures would be gone with the lambda. Once the download succeeds, the
            // button gets its play text back.
            if (co_await button->Download(content))
                button->GetButton()->SetManagedText(text);
        }(elements.buttonActionRight, session, play));
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
        strip->ShowBackButton(TextManager::Msg("TX_TOPSTRIP_Back"),
                              Bind(this, [](MenuMode_PvP_1v1_Lobby& self, UIControl&) { self.OnBack(); }));
}

void MenuMode_PvP_1v1_Lobby::ShowSearch()
{
    elements.characterPlayer->Show(false);
    elements.characterOpponent->Hide();
    elements.loadoutCharactersUI->ReleaseOpponent();
    // Grey marks it as the way back: in this mode OnAction takes the press as a cancel.
    ShowButton("TX_GENERIC_CANCEL", false);
}

void MenuMode_PvP_1v1_Lobby::ShowOpponent()
{
    elements.characterPlayer->Show(false);
    // There is nothing to press now, as neither OnAction nor OnBack does anything in this mode.
    elements.buttonActionRight->GetButton()->SetVisibility(Hidden);
    elements.timelineVS->PlayRange("StartRange", true);
    if (const MetaPvPProfile* opponent = PVPManager::Instance()->SessionMatch()->OpponentProfile1v1()) {
        elements.characterOpponent->Populate(*opponent);
        elements.characterOpponent->Show(false);
        elements.loadoutCharactersUI->SpawnOpponent(*opponent);
    }
}

void MenuMode_PvP_1v1_Lobby::ShowResults()
{
    using enum XUIPanelLoadout_Characters::Animation;

    // Begin shows results only after finding a match in the session, so the pointer isn't checked
    // again.
    const PVPMatch& match = *PVPManager::Instance()->SessionMatch();
    const PVPManager::Standing before = PVPManager::Instance()->GetStandingBefore();
    const MetaPvPProfile* me = match.MyProfile();
    elements.characterPlayer->Show(true);
    if (const MetaPvPProfile* opponent = match.OpponentProfile1v1()) {
        // Each side's score is the number of the other's deaths. If the opponent died 7 times and
        // the player 4, it stands 7 to 4.
        elements.characterPlayer->PopulateScore(opponent->deaths);
        elements.characterOpponent->Populate(*opponent);
        elements.characterOpponent->PopulateScore(me ? me->deaths : 0);
        elements.characterOpponent->Show(true);
        elements.loadoutCharactersUI->SpawnOpponent(*opponent);
    }
    const bool isWon = match.MatchWon();
    elements.loadoutCharactersUI->Animate_Player(isWon ? Win : Lose);
    // In a draw both get the losing animation, since neither condition for Win holds.
    elements.loadoutCharactersUI->Animate_Opponent(!isWon && !match.MatchDrawn() ? Win : Lose);
    elements.uiTextBlockResult->SetText(TextManager::Msg(match.MatchDrawn() ? "TX_PVP_Lobby_Result_Draw"
                                                         : isWon            ? "TX_PVP_Lobby_Result_Win"
                                                                            : "TX_PVP_Lobby_Result_Lose"));
    // From 1200 to 1230 trophies this shows "+30". A loss brings its own minus, and no change
    // stands without a sign.
    const std::int64_t change = ProfileManager::Instance()->Trophies() - before.trophies;
    elements.uiTextBlockResultTrophies->SetText((change > 0 ? "+" : "") + FormatNumber(change));
    // The panel is told where the league's count stood before, which is the present count less the
    // change. It stops at 0: with 10 now and a change of 30 it starts from 0, not from -20.
    World::StartTask([](Ref<XUIPanelPlayerLeague> league, std::int64_t trophiesBefore) -> Task<> {
        co_await league->ShowChange(trophiesBefore);
    }(elements.leagueInfoPanelPost, std::max<std::int64_t>(LeagueManager::GetPlayerLeagueTrophyCount() - change, 0)));

    ShowResultStreak(true);

    const std::vector<std::int64_t> newChests = GetNewChestSlots();
    elements.chestResultUI->Populate(newChests);
    elements.chestResultUI->GetSceneObject().RequireComponent<UIElement>().SetVisibility(newChests.empty() ? Collapsed : Visible);
    // Judged by the chests before the match, because a chest just won may have filled the last
    // slot. The note appears only for a win that found every slot taken.
    const bool hadRoom = before.chestSlots.size() < PvPChests::maxChestSlots;
    elements.uiTextBlockNoChest->SetVisibility(isWon && !hadRoom ? Visible : Collapsed);

    const bool isFlipped = SettingsManager::Instance()->GetFlipControls();
    // ShowButton makes the right button visible, so the choice between left and right has to
    // follow it.
    ShowButton("TX_PVP_Lobby_ButtonText_ResultsContinue");
    elements.buttonActionLeft->SetManagedText("TX_PVP_Lobby_ButtonText_ResultsContinue");
    elements.buttonActionLeft->SetVisibility(isFlipped ? Visible : Hidden);
    elements.buttonActionRight->GetButton()->SetVisibility(isFlipped ? Hidden : Visible);

    Sound::Play("Hud/MissionCompleteScreen");
    Sound::Stop("Group/Sfx_Ingame");
    Sound::Stop("Group/Sfx_Ingame_Hud");
    // Stays in force until Show changes the mode or End leaves the screen.
    Sound::AddPreset("Mute_Sfx");
    Sound::Play(isWon ? "Music/MissionCompletePvPWin" : "Music/MissionCompletePvPLoose");
}

// Search calls this before the match and ShowResults after it; only then can the panel be touched.
void MenuMode_PvP_1v1_Lobby::ShowResultStreak(bool isAfterMatch)
{
    XUIPanelPvPWinningStreak& panel = *elements.winningStreakResultUI;
    panel.SetValueLimit(FetchWinStreak().max);
    panel.SetAllowsInteraction(isAfterMatch);
    // A bonus of 0 is set only if the panel still holds one from an earlier stake, which must be
    // replaced. Otherwise the panel goes without.
    if (const int bonus = VictoryTrophies::Find(stake).streak; bonus > 0 || panel.GetBonus())
        panel.SetBonus(fmt::format("commodityTrophy:{}", bonus));
    panel.Populate(isAfterMatch);
}

void MenuMode_PvP_1v1_Lobby::ShowStake()
{
    const bool canChoose = !HasLessonValue("hidePVPEnergy");
    // Without a choice the stake goes back to the minimum, so a higher one chosen earlier can't
    // linger unseen.
    if (!canChoose)
        stake = PVPManager::costStaminaMin;
    elements.energyCost->Populate({.usage = XUIPanelEnergyCost::Usage::PvP,
                                   .spend = stake,
                                   .minimumCost = PVPManager::costStaminaMin,
                                   .onClickCost = Bind(this,
                                                       [](MenuMode_PvP_1v1_Lobby& self, std::int32_t cost) {
                                                           // A new choice fills everything again, because the
                                                           // prizes for victory depend on the stake.
                                                           self.stake = cost;
                                                           self.ShowStake();
                                                       }),
                                   .allowChoice = canChoose});
    if (canChoose)
        elements.energyCost->Show();
    else
        elements.energyCost->Hide();
    // Update compares both versions in each idle frame and calls this method again when either has
    // changed.
    cardsVersion = ProfileManager::CardsVersion();
    tweaksVersion = LiveTweaksManager::Instance()->GetCacheVersion();
    elements.victoryUI->Populate(stake);
    ShowRule();
}

// Joins up to three parts: the match's own rule, the time until players are revealed, and a line
// if the chests are full. Without any of them the text is empty.
void MenuMode_PvP_1v1_Lobby::ShowRule()
{
    const auto match = PVPManager::Instance()->SelectedMatch1v1();
    std::string text = match && !match->uiInfo.empty() ? match->ResolvedUIInfo() : "";
    // Rounded to whole seconds, so 7.6 reads as 8.
    if (match && match->ValidAutoTagTime())
        text += " " + TextManager::Msg("TX_PVP_Lobby_Revealed", {{"<VALUE>", FormatNumber(std::lround(match->AutoTagDuration()))}});
    if (PvPChests::GetAll().size() >= PvPChests::maxChestSlots)
        text += "\n<C:Y>" + TextManager::Msg("TX_PVP_Lobby_ChestsFull");
    // Expanded last, since the colour mark was added just above.
    elements.uiTextBlockRule->SetText(UIPalette::Expand(text));
}

void MenuMode_PvP_1v1_Lobby::ShowButton(const char* text, bool isNext)
{
    constexpr float wide = 480, usual = 248; // In layout units.

    XUIButtonHelper& button = *elements.buttonActionRight->GetButton();
    button.SetManagedText(text);
    button.SetBorderSprite(isNext ? "Button_Orange" : "Button_Grey", false);
    // Follows interfaceMode, so the mode must be set before the button is shown.
    button.GetUI()->SetWidth(interfaceMode == InterfaceMode::Intro ? wide : usual);
    // Undoes the disabling by a cancel or by a full lobby, which would otherwise carry over into
    // the next mode.
    button.EnableButton();
    button.SetVisibility(Visible);
}

void MenuMode_PvP_1v1_Lobby::ShowStrip(bool show)
{
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        strip->HideBackButton();
        strip->Show(show);
    }
}

void MenuMode_PvP_1v1_Lobby::ShowTitle()
{
    const auto match = PVPManager::Instance()->SelectedMatch1v1();
    MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    // Returns before the second is noted, so the title is still filled once there is a strip.
    if (!match || !strip)
        return;
    // Without an event a live phase is made up from the schedule, so the code below can treat both
    // alike.
    const EventPhase phase =
        showcase ? GetPhase(*showcase) : EventPhase{.extended = EventItem::ActiveStateExt::Live, .left = ScheduledTimeRemaining(*match)};
    const std::int64_t second = std::chrono::duration_cast<std::chrono::seconds>(phase.left).count();
    // Update calls this in each idle frame, but the texts are built only once a second: 59.9 and
    // 59.1 seconds both count as 59. Begin sets -1 to force the first time.
    if (std::exchange(shownSecond, second) == second)
        return;
    strip->PopulateTitle(titleOwner, match->ResolvedModeTitle());
    const std::string place = match->ResolvedMapRegion();
    // A lesson's match isn't bound to the schedule, so only the place is shown and no time.
    const bool isEndless = !showcase && !PVPManager::lessonMatch().empty();
    // Held at zero, as the time left may have run below it before the phase is next looked at.
    const std::string time =
        showcase ? GetStateText(phase.extended, std::max(phase.left, ServerTime::Span::zero())) : DescribeTimeRemaining(*match);
    strip->PopulateTitleState(titleOwner, isEndless ? place : fmt::format("{} · {}", place, time));
}

void MenuMode_PvP_1v1_Lobby::Update()
{
    // Only the fraction of the second counts: at 12.25 seconds the picture stands at 90 degrees.
    if (interfaceMode == InterfaceMode::Searching) // A turn in a second.
        elements.uiImageSearch->SetAngle(static_cast<float>(std::fmod(Time::unscaledTime, 1) * 360));
    if ((interfaceMode == InterfaceMode::Matched || interfaceMode == InterfaceMode::Results) && !HasLessonValue("hideEmotes"))
        if (XUITauntPanel* taunts = TauntManager::Instance()->GetPanel(*elements.uiElementTaunts)) {
            // Opens the panel once for each mode. The player can then close it without its being
            // opened again in the next frame.
            if (!std::exchange(showsTaunts, true)) {
                taunts->GetSceneObject().SetActive(true); // Coming from the match's display, it may have been switched off there.
                taunts->Show(true);
            }
            ::Show(elements.characterPlayer->GetSceneObject().RequireComponent<UIElement>(), !taunts->IsPanelOpen()); // It needs his place.
        }
    // What follows may change the match or start a task, so it is only for an intro in which
    // nothing else is going on.
    if (interfaceMode != InterfaceMode::Intro || way.IsRunning() || MenuController::IsLeavingScreen())
        return;
    ShowTitle();
    if (cardsVersion != ProfileManager::CardsVersion() || tweaksVersion != LiveTweaksManager::Instance()->GetCacheVersion())
        ShowStake();
    const auto match = PVPManager::Instance()->SelectedMatch1v1();
    // Once the event is over, the schedule decides again. The code is cleared as well, so that
    // coming back from a match doesn't look for the event.
    if (showcase && showcase->GetEnd().IsInThePast()) {
        showcase = nullptr;
        showcaseCode->clear();
    }
    const bool canPlay = !showcase || GetPhase(*showcase).extended == EventItem::ActiveStateExt::Live; // Or it's still the VIPs' turn.
    // Asked anew in each idle frame, so the button appears by itself when the event goes live.
    elements.buttonActionRight->GetButton()->SetVisibility(canPlay ? Visible : Hidden);
    const auto scheduled = PVPManager::Instance()->ScheduledMatch1v1();
    // An event keeps its match valid; otherwise the match must be the one that the schedule names
    // now. If that has moved on, the lobby follows.
    const bool isOn = match && (showcase || (scheduled && scheduled->friendlyID == match->friendlyID));
    // An open dialog is left to be closed first. Once the task runs, the check at the top keeps
    // later frames from starting another.
    if (!isOn && !UIRoot::IsModalActive())
        way = StartCoroutine(GoToNextMatch());
}

void MenuMode_PvP_1v1_Lobby::ShowInfo()
{
    const auto match = PVPManager::Instance()->SelectedMatch1v1();
    const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (interfaceMode == InterfaceMode::Intro && match && !match->uiInfo.empty() && strip)
        ModalDialog_ToolTip::Show({.uiFocus = strip->uiGridLayout_Title.Get(),
                                   .texts = {match->ResolvedUIInfo()},
                                   .layout = ModalDialog_ToolTip::Layout::BelowItem});
}

// ---- What the player does

void MenuMode_PvP_1v1_Lobby::OnAction()
{
    // FindMatch is still running in `way`, so nothing new is started. It sees the flag in
    // AwaitStart, leaves the match and returns to the intro itself. The button is off so that the
    // press shows an effect at once.
    if (interfaceMode == InterfaceMode::Searching) {
        isCancelled = true;
        elements.buttonActionRight->GetButton()->DisableButton();
    } else if (!way.IsRunning() && interfaceMode == InterfaceMode::Intro) {
        way = StartCoroutine(FindMatch());
    } else if (!way.IsRunning() && interfaceMode == InterfaceMode::Results) {
        way = StartCoroutine(LeaveResults(false));
    }
}

// Going back means something different in each mode: cancelling the search, leaving the screen, or
// leaving the results for the lobby. A match that has been found can't be left this way.
void MenuMode_PvP_1v1_Lobby::OnBack()
{
    if (TransitionInActive() || MenuController::IsLeavingScreen())
        return;
    if (interfaceMode == InterfaceMode::Searching)
        OnAction();
    else if (interfaceMode == InterfaceMode::Intro && !way.IsRunning())
        MenuController::TransitionToPreviousMode();
    else if (interfaceMode == InterfaceMode::Results && !way.IsRunning())
        way = StartCoroutine(LeaveResults(true));
}

// A boss found after the match goes before everything else and leads straight to its mission,
// without offers. Otherwise the offers come over the results if he pressed on, and over the lobby
// if he went back.
Task<> MenuMode_PvP_1v1_Lobby::LeaveResults(bool lobbyFirst)
{
    std::optional<EventRequest> boss;
    {
        const ScopedFlag asks(isAsking);
        boss = co_await HandleRaidBossDiscovery(RaidBossDiscoveryLocation::pvp);
        if (!boss && !lobbyFirst)
            co_await ShowOffers();
    }
    if (boss) {
        PVPManager::Instance()->EndPVPSession();
        MenuController::TransitionToMode(MenuModes::eventMission, *std::move(boss));
        co_return;
    }
    // The session ends and hasPlayed is set before Show, because the intro reads hasPlayed for its
    // button and for the new chests.
    elements.leagueInfoPanelPost->Hide();
    PVPManager::Instance()->EndPVPSession();
    hasPlayed = true;
    Show(InterfaceMode::Intro);
    // Leaving the screen may stop the offers, as the session has already been ended.
    const ScopedFlag asks(isAsking);
    if (lobbyFirst)
        co_await ShowOffers();
}

Task<> MenuMode_PvP_1v1_Lobby::ShowOffers()
{
    return InterstitialOfferManager::ShowAfterMatch(MenuModes::pvp1v1Lobby, "pvpMatchComplete");
}

// Update starts this when the selected match is no longer on. If no scheduled one can be selected,
// the lobby has nothing to offer and gives way to the map.
Task<> MenuMode_PvP_1v1_Lobby::GoToNextMatch()
{
    bool isThere = false;
    {
        const ScopedFlag asks(isAsking);
        isThere = co_await SelectScheduledMatch();
    }
    if (isThere) {
        // The next match may call for another type of weapon, so what he takes along is filled
        // again before the intro is shown.
        ShowLoadout();
        Show(InterfaceMode::Intro);
    } else
        MenuController::TransitionToMode(MenuModes::map);
}

#include "frontend/pvp/MenuMode_PvP_1v1_Lobby.described.h"
