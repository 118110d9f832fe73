/*
 * Shows the state of a match on the HUD: timer, heat, health, notices, the boards between rounds
 * and the banner at a round's end. It is driven in two ways. EachFrame() looks up the present
 * match, resets the HUD when that is another one, and refreshes what changes all the time; the
 * events of MatchStage, joined in WhenBound(), bring the steps of a round. Both share a few
 * fields, such as showsHealth, which a round's start sets and each frame reads.
 */
#include "pvp/hud/MatchHUD.h"

#include "ai/brain/AIBrain.h"
#include "cards/buffs/BuffManager.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "flow/MissionServices.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "platform/SettingsManager.h"
#include "pvp/PVPManager.h"
#include "pvp/hud/MatchHeat.h"
#include "pvp/hud/PVPWinLoseHUD.h"
#include "pvp/hud/XUIInGamePvPRound.h"
#include "pvp/match/MatchStage.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/replicas/ReplicaManager.h"
#include "pvp/taunts/TauntManager.h"
#include "pvp/taunts/XUITauntPanel.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/render/text/UITextSpawner.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "world/player/PlayerController.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/player/controls/PlatformInputManager.h"

using enum UIElement::VisibilityType;

namespace
{

Global<Ref<MatchHUD>> instance;

// Without a HUD or a match there is no arrow to point at, so the lesson's message is hidden.
const TutorialTarget direction("pvpDir", [](const TutorialTarget::Request&) -> TutorialPlace {
    const MatchHUD* hud = MatchHUD::Get();
    const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
    return hud && match ? hud->heat->GetArrow(*match) : TutorialPlace{.hidesMessage = true};
});

// Players choose their names, so a tag in one must show as text and not change the look of the
// line.
std::string Escape(const std::string& name)
{
    return UITextBlock::EscapeTags(name, true);
}

void Announce(std::string_view buff, DisplayType type = DisplayType::Percent_1DP_Trim)
{
    GameHUDManager::Instance()->AddBuffPanelIfEquipped(buff, type);
}

// What he has now, read from his figure, while the profile's Health() is the full amount. It
// counts as 0 while there is no replica or brain.
float GetHealth(const MetaPvPProfile& profile)
{
    const IPVPReplica* replica = ReplicaManager::Instance()->ReplicaInterface(profile.ReplicaKey());
    const AIBrain* brain = replica ? replica->Brain() : nullptr;
    return brain ? brain->GetHealth() : 0;
}

/// The banner tells where he was hit, too.
void HideHitTexts()
{
    GameHUDManager::Instance()->ScoreMessages().Clear();
    if (UITextSpawner* spawner = UITextSpawner::GetCurrent())
        spawner->ClearAllParticles();
}

/// First the player himself.
std::vector<const MetaPvPProfile*> GetBoth(const PVPMatch& match)
{
    // A profile that isn't there is left out, so callers need no test for null but must go by the
    // size.
    std::vector<const MetaPvPProfile*> both{match.MyProfile(), match.OpponentProfile1v1()};
    std::erase(both, nullptr);
    return both;
}

} // namespace

MatchHUD* MatchHUD::Get()
{
    return *instance;
}

void MatchHUD::WhenBound()
{
    *instance = this;
    Listen(true);
}

// One list serves for joining and leaving, so an event added here can't be forgotten on the way
// out. Remove() gets a listener bound to the same method and object as Add() did.
void MatchHUD::Listen(bool listen)
{
    const auto change = [listen](auto& event, const auto& listener) { listen ? event->Add(listener) : event->Remove(listener); };
    change(MatchStage::roundPanelShown, Bind<&MatchHUD::ShowRoundPanel>(this));
    change(MatchStage::waitingShown, Bind<&MatchHUD::ShowWaiting>(this));
    change(MatchStage::roundStarted, Bind<&MatchHUD::OnRoundStart>(this));
    change(MatchStage::roundEnded, Bind<&MatchHUD::OnRoundEnd>(this));
    change(MatchStage::resultHidden, Bind<&MatchHUD::OnResultHidden>(this));
    change(MatchStage::roundCleared, Bind<&MatchHUD::OnRoundCleared>(this));
    change(MatchStage::matchEnded, Bind<&MatchHUD::OnMatchEnded>(this));
    change(MatchStage::connectionChanged, Bind<&MatchHUD::OnConnectionChanged>(this));
}

bool MatchHUD::IsPVPRoundShowing() const
{
    // As of the last frame: isInMatch is set in EachFrame().
    return isInMatch && pvpRoundUI->IsShowing();
}

bool MatchHUD::HidesLessons() const
{
    // Only a weak reference is kept, so the HUD doesn't prolong a match; once that is gone,
    // lessons are free to show.
    const std::shared_ptr<PVPMatch> match = current.lock();
    return match && match->MatchMissionStarted() &&
           (IsPVPRoundShowing() || match->IsInMode(PVPMatch::matchMode_missionWaitRoundEnd) ||
            match->IsInMode(PVPMatch::matchMode_missionMatchEnd));
}

// ---- In each frame

void MatchHUD::EachFrame()
{
    const MissionInstance* mission = MissionManager::Current();
    // The session may hold a match while another kind of mission runs; then the HUD stays
    // collapsed.
    const std::shared_ptr<PVPMatch> match = mission && mission->IsPVP() ? PVPManager::Instance()->SessionMatch() : nullptr;
    isInMatch = match != nullptr;
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(isInMatch ? Visible : Collapsed);
    if (!match)
        return;
    // True once for each match, also if one follows another without a pause.
    if (current.lock() != match)
        BeginMatch(*match);
    GameHUDManager::Instance()->ShowHUDElement("OBJECTIVE", false); // A match has none.
    const bool isPlayed = match->MatchPlayModeActive() && GameHUDManager::Instance()->IsHUDVisible();
    uiElementPlay->SetVisibility(isPlayed ? Visible : Hidden);
    if (isPlayed) {
        UpdatePVPTimer(*match);
        heat->UpdateHeatAndDirection(*match);
        if (showsHealth)
            UpdatePVPHealthBar(*match);
    }
    // Outside the test for play, so that news of the opponent's connection also appears between
    // rounds.
    UpdatePVPNotify(*match);
    if (XUITauntPanel* taunts = TauntManager::Instance()->GetPanel(*uiElementPvPTaunts)) // The mouse aims and fires meanwhile.
        taunts->EnableButtons(match->MatchMissionEnded() || PlatformInputManager::Instance()->UsingTouchControls());
    uiElementPvPTaunts->SetVisibility(PlayerController::finalKillShotActive ? Hidden : Visible);
    // This repeats in each frame until the result is shown, so ShowLastShot() must bear being
    // called again and again.
    if (match->IsInMode(PVPMatch::matchMode_missionMatchEnd) && match->IsCompletionShotShown() && !MissionServices::isResultShown())
        ShowLastShot();
}

void MatchHUD::BeginMatch(const PVPMatch& match)
{
    current = PVPManager::Instance()->SessionMatch();
    notifications.clear();
    notificationEnd = 0;
    shownReturn.reset();
    shownSecond = -1;
    uiTextBlockPvPOverlapNotify->SetVisibility(Hidden);
    uiTextBlockPvPMode->SetText(match.Definition()->ResolvedGameHUDInfo());
    // The name is escaped before it goes into the message, since Expand() reads the finished text,
    // name included.
    uiTextBlockPvPEnemyName->SetText(
        UIPalette::Expand(TextManager::Msg("TX_INGAME_PVP_EnemyName", {{"<NAME>", Escape(match.ClientName(match.OpponentKey()))}})));
    // Without a profile of his own the heat begins with a buff of 0.
    heat->Begin(match.MyProfile() ? match.MyProfile()->Buffs().hotCold : 0);
    pvpWinLoseHUD->PlayDefault();
}

/// Texts are made once in a second.
void MatchHUD::UpdatePVPTimer(const PVPMatch& match)
{
    // The limits keep a huge or infinite time within what an int can hold, and below the million
    // that is added next.
    const auto getSecond = [&](MatchTime time) { return static_cast<int>(std::clamp(match.Times().GetSecondsLeft(time), -1.f, 1e5f)); };
    // Two facts in one number: 42 seconds left give 42, or 1000042 while the automatic tag is
    // still to come. So the texts are also made anew when only the second fact changes.
    const int second = getSecond(MatchTime::MaxRound1v1) + (getSecond(MatchTime::AutoTag) < 0 ? 0 : 1'000'000);
    if (std::exchange(shownSecond, second) == second)
        return;
    const PVPMatch::Countdown time = match.MatchDisplayTime();
    uiTextBlockPvPTimerHeader->SetText(time.header);
    uiTextBlockPvPTimer->SetText(time.text);
    timelinePvPTimerPulse->PlayRange(time.isShown ? "Play" : "Default", true);
}

// One line serves two kinds of notice. The countdown for a silent opponent goes first; the queued
// messages take turns when there is none, each for its full time. A notificationEnd of 0 means
// that no queued message is on show.
void MatchHUD::UpdatePVPNotify(const PVPMatch& match)
{
    constexpr double duration = 10; // in seconds
    const std::optional<int> toReturn = match.GetSecondsToReturn();
    // Only a change comes in here: a new second, or the beginning or end of the countdown. The
    // message that it interrupts stays at the front of the queue, so one broken off after 4
    // seconds gets all 10 again.
    if (std::exchange(shownReturn, toReturn) != toReturn) {
        notificationEnd = 0; // The present one begins anew afterwards.
        if (toReturn)
            uiTextBlockPvPNotify->SetText(TextManager::Msg(
                "TX_PVP_OpponentSilent", {{"<NAME>", Escape(match.ClientName(match.OpponentKey()))}, {"<VALUE>", ToText(*toReturn)}}));
    }
    // Real time, so that a slowed game doesn't hold a message longer.
    const double now = Time::RealtimeSinceStart();
    // A set end means that the front message is on show, so there is one to remove. The next one
    // can follow in the same frame.
    if (notificationEnd != 0 && now >= notificationEnd) {
        notifications.pop_front();
        notificationEnd = 0;
    }
    if (notificationEnd == 0 && !notifications.empty() && !toReturn) {
        uiTextBlockPvPNotify->SetText(notifications.front());
        notificationEnd = now + duration;
    }
    constexpr int place = 96, belowBoards = 272; // From the top.
    uiElementPvPNotify->SetVisibility(notificationEnd != 0 || toReturn ? Visible : Hidden);
    // The boards of the round cover the usual place, so the notice moves below them while they
    // show.
    uiElementPvPNotify->SetMargin({.top = pvpRoundUI->IsShowing() ? belowBoards : place});
}

void MatchHUD::OnConnectionChanged(PVPMatch& /*match*/, const std::string& name, bool isConnected)
{
    // A return is always announced. A loss is left out if the countdown has already named him.
    if (isConnected || !shownReturn) // Otherwise he has read it for a while.
        AddPVPNotify(TextManager::Msg(isConnected ? "TX_PVP_OpponentReconnect" : "TX_PVP_OpponentDisconnect", {{"<ID>", Escape(name)}}));
}

// ---- Health

void MatchHUD::InitPVPHealthBar(const PVPMatch& match)
{
    const std::vector<const MetaPvPProfile*> profiles = GetBoth(match);
    // Starting at 1 keeps the division below from ever being by zero.
    float highest = 1;
    for (const MetaPvPProfile* profile : profiles)
        highest = std::max(highest, static_cast<float>(profile->Health()));
    for (std::size_t i = 0; i < std::min(profiles.size(), uiGridsPvPHealth.size()); ++i) {
        // The longer bar stands for the higher full health. With 100 and 80 the columns are 1 to 0
        // and 0.8 to 0.2, so the second bar takes four fifths of its grid.
        const float share = static_cast<float>(profiles[i]->Health()) / highest;
        std::vector<UIGridColumn> columns = uiGridsPvPHealth[i]->GetColumnDefinitions();
        // The code below needs exactly two columns, whatever the layout has: the bar and the empty
        // rest.
        columns.resize(2);
        columns[0].width = {.unit = UIGridUnitType::Star, .value = share};
        columns[1].width = {.unit = UIGridUnitType::Star, .value = 1 - share};
        uiGridsPvPHealth[i]->SetColumnDefinitions(columns);
        uiTextBlocksPvPHealth[i]->SetText(Escape(profiles[i]->ClientName()));
        uiImagesPvPHealth[i]->SetFillAmount(1);
    }
}

void MatchHUD::UpdatePVPHealthBar(const PVPMatch& match)
{
    // Each bar fills by its owner's own full health, as the columns already show the difference
    // between the two: 40 left of 80 is half of the shorter bar. A full health of 0 counts as 1,
    // to avoid dividing by zero.
    const std::vector<const MetaPvPProfile*> profiles = GetBoth(match);
    for (std::size_t i = 0; i < std::min(profiles.size(), uiImagesPvPHealth.size()); ++i)
        uiImagesPvPHealth[i]->SetFillAmount(
            std::clamp(GetHealth(*profiles[i]) / static_cast<float>(std::max(profiles[i]->Health(), 1)), 0.f, 1.f));
}

// ---- Rounds

void MatchHUD::ShowRoundPanel(PVPMatch& match, bool show)
{
    // Hiding brings back the chatter, but not the HUD that showing has switched off.
    if (!show) {
        pvpRoundUI->Hide();
        GameHUDManager::Instance()->ShowChatter(true);
        return;
    }
    GameHUDManager::Instance()->ShowHUD(false);
    GameHUDManager::Instance()->ShowChatter(false);
    // The boards get their contents before the intro plays, or it would begin with those of the
    // round before.
    pvpRoundUI->Populate_1v1_BestOf3(match);
    pvpRoundUI->ShowIntro(match);
}

void MatchHUD::ShowWaiting(PVPMatch& match, bool show)
{
    pvpRoundUI->uiTextBlockWaitingForOpponent->SetText(
        TextManager::Msg("TX_PVP_WaitingForOpponent", {{"<NAME>", Escape(match.ClientName(match.OpponentKey()))}}));
    pvpRoundUI->ShowWaitingForOpponent(show);
}

void MatchHUD::OnRoundStart(PVPMatch& match)
{
    uiTextBlockPvPOverlapNotify->SetVisibility(Hidden);
    const MetaPvPProfile* opponent = match.OpponentProfile1v1();
    GameHUDManager& hud = *GameHUDManager::Instance();
    // The opponent's buff works against this player's thermal sight, so it is his profile that
    // counts; without one the time is 0.
    hud.ShowThermalButton(match.Definition()->IsThermal(), opponent ? opponent->Buffs().thermalScramblerTime : 0);
    hud.ShowReloadProgress(0);
    // Any weapon but a rifle gets health bars. EachFrame() goes by this until the next round
    // starts.
    showsHealth = match.Definition()->WeaponType() != "rifle";
    // Once in each round, which also fills both bars again.
    if (showsHealth)
        InitPVPHealthBar(match);
    uiElementPvPHealth->SetVisibility(showsHealth ? Visible : Hidden);
    if (XUITauntPanel* taunts = TauntManager::Instance()->GetPanel(*uiElementPvPTaunts))
        taunts->Show(true);
}

// A round ends in one of two ways: with a banner, and then nothing else is announced here, or
// without one, when a won round goes on to its last shot. The health and the thermal picture go in
// both cases.
void MatchHUD::OnRoundEnd(PVPMatch& match, const RoundResult& result)
{
    uiElementPvPHealth->SetVisibility(Hidden);
    if (HUD_ZoomSlider* slider = GameHUDManager::Instance()->HUDZoomSlider(); slider && slider->GetIsThermalActive())
        slider->DisableThermalPostProcess();
    // This text outlasts the banner: it goes when the round is cleared, or at the latest when the
    // next one starts.
    if (result.isOverlapped)
        ShowOverlapShot(match.ClientName(match.OpponentKey()));
    if (result.isBannerShown) {
        HideHitTexts();
        // The reason is the key of a text; an empty one isn't looked up, and the banner shows
        // none.
        pvpWinLoseHUD->Show(result.isWon, result.reason.empty() ? "" : TextManager::Msg(result.reason));
        return;
    }
    pvpWinLoseHUD->PlayDefault();
    const MatchTrophies& trophies = match.Trophies();
    // Only if this round has also won the match, and his head shots bring trophies.
    if (match.MatchWon() && trophies.GetHeadShots(match.LocalNumHeadShots()) > 0)
        Announce("buffGear9");
    if (result.isWon)
        ShowLastShot();
}

void MatchHUD::ShowLastShot()
{
    GameHUDManager& hud = *GameHUDManager::Instance();
    hud.ShowKillCamHUD(true);
    // The extra element appears only where the camera's flight may be skipped, and heeds the
    // setting for flipped controls.
    if (PVPManager::CanSkipProjectileCamera(false))
        hud.SetCutsceneElementVisibility(true, true, SettingsManager::Instance()->GetFlipControls());
}

void MatchHUD::ShowOverlapShot(const std::string& opponentName)
{
    uiTextBlockPvPOverlapNotify->SetText(
        UIPalette::Expand(TextManager::Msg("TX_PVP_OverlapShot_Lose", {{"<NAME>", Escape(opponentName)}})));
    uiTextBlockPvPOverlapNotify->SetVisibility(Visible);
}

void MatchHUD::OnResultHidden(PVPMatch& /*match*/)
{
    pvpWinLoseHUD->Hide();
}

void MatchHUD::OnRoundCleared(PVPMatch& /*match*/)
{
    uiTextBlockPvPOverlapNotify->SetVisibility(Hidden);
}

void MatchHUD::OnMatchEnded(PVPMatch& match)
{
    ShowPVPRewardBuffs(match);
}

// Names the buffs that had a part in the trophies, with different ones for a victory and a defeat.
// Whether the player has a buff is left to Announce(), so the tests here only ask whether it made
// a difference.
void MatchHUD::ShowPVPRewardBuffs(const PVPMatch& match)
{
    const MatchTrophies& trophies = match.Trophies();
    if (match.MatchWon()) {
        if (trophies.squadWin > 0)
            Announce("buffGear1");
        // The part that is sure doesn't count: 5 with 3 for sure is announced, 3 with 3 is not.
        if (trophies.perkWin > trophies.perkWinForSure)
            Announce("buffPVPPerk1");
        Announce("buffPVPPerk2", DisplayType::Integer);
    } else {
        // Any change to the loss counts, whichever its sign.
        if (trophies.GetLossChange() != 0)
            Announce("buffPVPPerk5");
        if (trophies.KeepsWinStreak())
            Announce("buffPVPPerk6");
    }
}

#include "pvp/hud/MatchHUD.described.h"
