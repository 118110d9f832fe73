// LobbySearch.cpp: the way from the lobby into a match, as one task.
#include <cmath>

#include "analytics/AnalyticsDataManager.h"
#include "cards/MissionWords.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "core/ScopedFlag.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "frontend/map/MissionRoad.h"
#include "frontend/pvp/MenuMode_PvP_1v1_Lobby.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MetaMissionData.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "timeline/TimelineController.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/weapons/WeaponSpecTests.h"

using enum UIElement::VisibilityType;

// Goes through Prepare, MeetSomebody and LeaveLobby in that order. Once Prepare has succeeded,
// only Entrance::Open leaves the session in place for the mission. Every other ending, an
// exception included, gives the match up and goes back to the intro, unless the screen itself is
// being left.
Task<> MenuMode_PvP_1v1_Lobby::FindMatch()
{
    // A cancel or a complaint left from the last search would end this one at once or be told a
    // second time.
    isCancelled = false;
    complaint.reset();
    bool goesOn = false;
    {
        // While isAsking is set, ProcessExit_Async stops the task outright. The scope ends before
        // MeetSomebody, because from there on the task must live long enough to reach LeaveLobby.
        const ScopedFlag asks(isAsking);
        goesOn = co_await Prepare();
    }
    if (!goesOn) {
        Show(InterfaceMode::Intro);
        co_return;
    }
    try {
        if (co_await MeetSomebody() == Entrance::Open)
            co_return;
    } catch (const std::exception&) { // He must neither wait for good nor stay in the lobby.
        Log::Exception("The way into a match");
    }
    // C++ allows no co_await inside a handler, so this stands after it and serves the ordinary
    // failures as well.
    co_await LeaveLobby();
    if (MenuController::IsLeavingScreen())
        co_return;
    Show(InterfaceMode::Intro);
    const ScopedFlag asks(isAsking);
    // Somebody who has cancelled needs no explanation, even if a complaint was noted on the way.
    if (complaint && !isCancelled)
        co_await ModalDialog_GenericConfirmation::Tell(complaint->title, complaint->prompt, complaint->button);
}

// Searches again only after Entrance::Missed, when the other one left between the start and the
// mission. None and Open both end the loop.
Task<MenuMode_PvP_1v1_Lobby::Entrance> MenuMode_PvP_1v1_Lobby::MeetSomebody()
{
    for (;;) {
        const std::shared_ptr<PVPMatch> match = co_await Search();
        const bool isHere = match && !MenuController::IsLeavingScreen(); // Or nobody sees whom he has met.
        const Entrance entrance = isHere ? co_await EnterMatch(match) : Entrance::None;
        if (entrance != Entrance::Missed)
            co_return entrance;
    }
}

// Weapons come before energy, so nobody is asked for energy for a match that his weapon keeps him
// out of. A false sends FindMatch back to the intro before any lobby exists.
Task<bool> MenuMode_PvP_1v1_Lobby::Prepare()
{
    const std::string type(MissionWords::pvpMissionType);
    if (GetWeaponType() == "rifle") {
        CheckPVPWeaponStats(false, false); // Takes another one of his rifles if only that is good enough.
        if (!co_await CheckWeapons({.missionType = type, .required = PVPManager::Instance()->MinimumWeaponSpec()}))
            co_return false;
    } else {
        // The selected match cannot be null here, since GetWeaponType names something other than a
        // rifle only after looking at one.
        const auto required = PVPManager::Instance()->SelectedMatch1v1()->MissionData()->resolvedMinSpec;
        if (!co_await CheckWeapons({.missionType = type, .required = required}) ||
            GetEquippedLocalWeaponByType(type, GetWeaponType()).empty()) // He would stand there with empty hands.
            co_return false;
    }
    const auto energy = co_await ShopServices::getEnergy(type, {fmt::format("commodityPvPEnergy:{}", stake)});
    if (!energy)
        co_return false;
    // The stake never falls below the minimum: were that 5, an answer of 3 would still stake 5.
    stake = std::max(*energy, PVPManager::costStaminaMin);
    TutorialManager& lessons = *TutorialManager::Instance();
    if (const std::string lesson(lessons.GetActiveTutorialID()); lesson == "pvpPostMatch1" || lessons.IsKeySet("autoCompletePVP"))
        lessons.ConsumeAndClear(lesson); // He does what it wanted.
    co_return true;
}

// ---- The search

Task<std::shared_ptr<PVPMatch>> MenuMode_PvP_1v1_Lobby::Search()
{
    PVPManager& matches = *PVPManager::Instance();
    // Must come before the match, because ShowResults and GetNewChestSlots compare trophies and
    // chests with what is noted here.
    PVPManager::Instance()->NoteStanding();
    ShowResultStreak(false);
    Show(InterfaceMode::Searching);
    searchStart = Time::RealtimeSinceStart();
    // Takes another turn only after Meeting::Missed without a cancel. A refusal, a start and a
    // timeout each return from inside.
    while (!isCancelled) {
        PVPLobbyWish wish = PVPLobbyWish::OfPlayer(matches.SelectedMatch1v1(), stake);
        wish.type = MetaPvPType::TimedTeam;
        wish.create = matches.TutorialBotMatch();
        const Outcome outcome = co_await matches.CreateJoinLobby(std::move(wish));
        if (outcome != Outcome::Done) {
            complaint = {"TX_PVP_Map", "TX_PVP_Declined"};
            co_return nullptr;
        }
        const std::shared_ptr<PVPMatch> match = matches.SessionMatch();
        const Meeting meeting = co_await AwaitStart(match);
        // Asked before the meeting is looked at, so that a cancel wins even if the match started
        // in the same moment. The null match then makes FindMatch leave it.
        if (isCancelled) {
            LogSearch("1v1", "cancel");
            co_return nullptr;
        }
        if (meeting == Meeting::Started) {
            // The opponent's profile is there, as AwaitStart reports Started only when both
            // profiles exist.
            LogSearch(matches.TutorialBotMatch() ? "tut" : match->OpponentProfile1v1()->IsBot() ? "bot" : "1v1", "success");
            co_return match;
        }
        if (meeting == Meeting::TimedOut) {
            LogSearch("1v1", "timeout");
            complaint = {"TX_PVP_Lobby_InvalidMatch_Title", "TX_PVP_Lobby_InvalidMatch_Prompt", "TX_PVP_Lobby_InvalidMatch_ButtonText"};
            co_return nullptr;
        }
    }
    co_return nullptr;
}

// Looks at the match once a frame until it has started. Missed means that he cancelled or that the
// match is finished, and the caller tells the two apart by isCancelled.
Task<MenuMode_PvP_1v1_Lobby::Meeting> MenuMode_PvP_1v1_Lobby::AwaitStart(std::shared_ptr<PVPMatch> match)
{
    constexpr double patience = 30; // In seconds, with the one who is to start the match.

    PVPManager& matches = *PVPManager::Instance();
    // Moves along while a seat is free, so only the time with a full lobby counts. If the second
    // player comes after 12 seconds, patience ends after 42; the wait for him has no limit here.
    double fullSince = Time::RealtimeSinceStart();
    while (!match->LobbyMatchStarted()) {
        if (isCancelled || match->PVPSearch()->state == MetaPvPState::Finished)
            co_return Meeting::Missed;
        const bool isFull = match->EmptySlots() == 0 || matches.TutorialBotMatch(); // A lesson's bot is about to take the other seat.
        if (!isFull)
            fullSince = Time::RealtimeSinceStart();
        else if (Time::RealtimeSinceStart() - fullSince > patience)
            co_return Meeting::TimedOut;
        // In this mode the right button cancels the search, and it can be pressed only while a
        // seat is free.
        elements.buttonActionRight->GetButton()->EnableButton(!isFull);
        // Only the owner closes the lobby, so the two games don't both ask for it.
        if (match->LobbyOwner() && isFull) {
            co_await match->WaitForMessages(); // If they tell that the other one has left, no bot is to take his seat.
            // Counted again, because isFull dates from before the wait for messages.
            const bool isReady = match->EmptySlots() == 0 || matches.TutorialBotMatch();
            if (isReady &&
                co_await matches.FinalizeLobby({.assets = matches.TutorialBotAssets(), .name = matches.TutorialBotName()}) != Outcome::Done)
                co_await RealSeconds{1};
        }
        co_await NextFrame{};
    }
    co_return match->MyProfile() && match->OpponentProfile1v1() ? Meeting::Started : Meeting::TimedOut; // Nobody plays an empty match.
}

// Loads the mission behind the menus, then waits for the start time that both players share.
// Missed sends MeetSomebody back to searching, None ends the search.
Task<MenuMode_PvP_1v1_Lobby::Entrance> MenuMode_PvP_1v1_Lobby::EnterMatch(std::shared_ptr<PVPMatch> match)
{
    Show(InterfaceMode::Matched);
    const std::shared_ptr<GameSession> played = PVPManager::Instance()->MakeSession(match->Definition());
    const auto session = std::make_shared<GameSession>(*played, GameSession::Remake{});
    GameSessionController::SetNextSession(nullptr);
    co_await LoadBehindMenus(session);
    if (session->Error()) {
        co_await GameSessionController::ReleaseSession(true);
        if (!session->RequestError()) // Otherwise he has been told, and the game boots again.
            complaint = {"TX_MissionStartFail_Title", "TX_MissionStartFail_Body", "TX_MissionStartFail_Btn"};
        co_return Entrance::None;
    }
    constexpr float longestCountdown = 3; // In seconds.
    constexpr double patience = 60;       // The server's clock may have changed since the game learnt of it.
    // Taken after loading, so a slow load uses up none of the 60 seconds.
    const double begin = Time::RealtimeSinceStart();
    int shown = -1;
    // The 1 only lets the loop begin; the body reads the real value. If the start has passed
    // during loading, no number is shown and the mission begins after one frame.
    for (float left = 1; left > 0;) {
        if (Time::RealtimeSinceStart() - begin > patience) {
            complaint = {"TX_PVP_Lobby_InvalidMatch_Title", "TX_PVP_Lobby_InvalidMatch_Prompt", "TX_PVP_Lobby_InvalidMatch_ButtonText"};
            co_return Entrance::None;
        }
        if (isCancelled || MenuController::IsLeavingScreen())
            co_return Entrance::None;
        if (match->PVPSearch()->state == MetaPvPState::Finished) // The other one has left. There will be somebody else.
            co_return Entrance::Missed;
        left = match->Times().GetSecondsLeft(MatchTime::Start);
        // Rounded up, so 2.4 seconds show a 3 and 0.3 still a 1. The text is set only when the
        // number changes, and -1 differs from every number that can be shown.
        const int second = static_cast<int>(std::ceil(left));
        if (left > 0 && left <= longestCountdown && std::exchange(shown, second) != second) {
            // Show has hidden the countdown, so its timeline starts with the first number and not
            // again with the later ones.
            if (elements.uiElementCountdown->GetVisibility() != Visible)
                elements.timelineVS->PlayRange("CountdownRange", true);
            elements.uiElementCountdown->SetVisibility(Visible);
            elements.uiTextBlockCountdown->SetText(std::to_string(second));
        }
        co_await NextFrame{};
    }
    BeginMission(session);
    co_return Entrance::Open;
}

Task<> MenuMode_PvP_1v1_Lobby::LeaveLobby()
{
    PVPManager& matches = *PVPManager::Instance();
    // This copy of the pointer keeps the match alive during the wait, whatever the manager does
    // with its own. The session ends only after the server has answered, and also if there was no
    // match.
    if (const std::shared_ptr<PVPMatch> match = matches.SessionMatch()) {
        const UIHelper::ServerWaitScope wait(0);
        co_await match->LeaveMatch();
    }
    matches.EndPVPSession();
}

// A timeout is logged with 0 seconds. Other searches count from searchStart in whole seconds, so
// 12.9 becomes 12.
void MenuMode_PvP_1v1_Lobby::LogSearch(const char* type, const char* info) const
{
    const double seconds = std::string_view(info) == "timeout" ? 0 : Time::RealtimeSinceStart() - searchStart;
    AnalyticsDataManager::Instance()->LogPVPMatchMaking(type, info, static_cast<std::int32_t>(seconds));
}
