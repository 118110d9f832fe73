// MatchVisit.h: from the map through the lobby into matches with the made-up opponent, and back.
#pragma once

#include "engine/InBackground.h"
#include "engine/web/WebRequest.h"
#include "flow/menus/MenuController.h"
#include "frontend/map/MapColumn.h"
#include "frontend/map/MapPanels.h"
#include "frontend/pvp/MenuMode_PvP_1v1_Lobby.h"
#include "player/ErrorManager.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/taunts/XUITauntIcon.h"
#include "tests/support/MissionTest.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextTokens.h"

/// From the map into matches with the made-up opponent.
class MatchVisit : public MissionTest
{
protected:
    static PVPMatch* GetMatch() { return PVPManager::Instance()->SessionMatch().get(); }
    static UIElementCollection_PvP_1v1_Lobby& GetElements()
    {
        return World::FindObject<MenuMode_ElementCollection_PvP_1v1_Lobby>()->elements;
    }
    /// From the map. That match is on, whatever the hour.
    bool OpenLobby(const char* match = "yardStandard")
    {
        PVPManager::Instance()->SetScheduledMatchOverride1v1(match);
        Run(1);
        const auto& panel = World::FindSceneObject("Match")->RequireComponent<XUIMapMiniPanel>();
        Touch(World::FindObject<XUIMapColumn>()->FindElement(panel)->GetSceneObject()); // It may be a tile.
        Run(1);
        Touch("Button: Lobby");
        return AwaitMode(MenuModes::pvp1v1Lobby);
    }
    static std::int64_t Count(std::string_view commodity) { return ProfileManager::Instance()->Commodity(commodity); }
    void Plan(std::string_view json) const { Files::ReplaceInCache(serverFolder.path / "Rival.json", json); }
    /// In what the server has.
    void Change(const std::string& file, std::string_view before, std::string_view after) const
    {
        const std::filesystem::path path = serverFolder.path / "content" / file;
        std::string text = Files::Read(path).value();
        ASSERT_NE(text.find(before), text.npos);
        ReplaceAll(text, before, after);
        Files::ReplaceInCache(path, text);
    }
    /// To a new player.
    void Give(std::string_view card) const
    {
        Change("server/NewPlayer.json", R"({"fID": "weaponRifle"})", fmt::format(R"({{"fID": "weaponRifle"}}, {})", card));
    }
    /// For pictures.
    static void StopTauntButton()
    {
        for (XUITauntIcon* icon : World::FindAllLoaded<XUITauntIcon>())
            icon->SetPlayAlways(false);
    }

    /// False if that takes too long, in seconds of the game.
    static bool Wait(const std::function<bool()>& isSo, float limit)
    {
        constexpr float step = 0.04f;

        for (float time = 0; time < limit; time += step) {
            if (isSo())
                return true;
            AwaitThat([] { return !WebRequest::IsAnyOpen() && !IsWorkInBackground(); });
            World::Frame(step);
        }
        return isSo();
    }
    static void Pass(float seconds)
    {
        Wait([] { return false; }, seconds);
    }
    static bool AwaitRound(int round)
    {
        return Wait([&] { return GetMatch() && GetMatch()->MatchPlayModeActive() && GetMatch()->MatchRound() == round; }, 60);
    }
    /// The game boots anew, and comes back into the round.
    static bool Interrupt()
    {
        const int round = GetMatch()->MatchRound();
        ErrorManager::Instance()->ScheduleRestart({.errorData = "Server refused"});
        return Wait([] { return !GetMatch(); }, 20) && AwaitRound(round) &&
               Wait([] { return MenuController::GetMode() == MenuModes::inGame && !MenuController::GenericTransitionActive(); }, 20);
    }

    static MenuMode_PvP_1v1_Lobby& GetLobby() { return *MenuController::RawLogicMode<MenuMode_PvP_1v1_Lobby>(); }
    using InterfaceMode = MenuMode_PvP_1v1_Lobby::InterfaceMode;

    /// From the lobby into the first round. If the last match's result still shows, he first leaves that.
    static bool EnterMatch()
    {
        if (!AwaitMode(MenuModes::pvp1v1Lobby))
            return false;
        Run(0.5f);
        if (GetLobby().GetInterfaceMode() == InterfaceMode::Results)
            Touch("Button: Action Right");
        if (!AwaitThat([] { return GetLobby().GetIsValidForPurchaseConsuming(); }))
            return false;
        Run(0.5f);
        Touch("Button: Action Right");
        return Wait([] { return GetMatch() && GetMatch()->MatchPlayModeActive(); }, 60);
    }
    /// Hits the opponent once in each round, if he may, and goes on until the player is back in the lobby. What stands there.
    static std::string Finish(int hits)
    {
        const bool isBack = Wait(
            [&] {
                if (GetMatch() && GetMatch()->CanReplicateShots() && hits > 0 &&
                    GetMatch()->Times().GetSecondsLeft(MatchTime::IntroEnd) < -2) {
                    --hits;
                    GetMatch()->ReplicateShot(GetMatch()->MyKey(), GetMatch()->OpponentKey(), MetaPvPShotType::Kill, {.damage = 255});
                }
                return MenuController::GetMode() == MenuModes::pvp1v1Lobby;
            },
            300);
        return isBack && AwaitMode(MenuModes::pvp1v1Lobby) ? GetElements().uiTextBlockResult->GetText() : "";
    }
};
