// MatchVisit.h: from the map through the lobby into matches with the made-up opponent, and back.
#pragma once

#include "engine/InBackground.h"
#include "engine/Time.h"
#include "engine/web/WebRequest.h"
#include "flow/menus/MenuController.h"
#include "frontend/map/MapColumn.h"
#include "frontend/map/MapPanels.h"
#include "frontend/pvp/MenuMode_PvP_1v1_Lobby.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "server/ServerClock.h"
#include "tests/support/MissionTest.h"
#include "ui/render/text/UITextBlock.h"

/// From the map into matches with the made-up opponent. The server's clock goes on with the game's.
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

    /// False if that takes too long, in seconds of the game.
    bool Wait(const std::function<bool()>& isSo, float limit)
    {
        constexpr float step = 0.04f;

        for (float time = 0; time < limit; time += step) {
            if (isSo())
                return true;
            AwaitThat([] { return !WebRequest::IsAnyOpen() && !IsWorkInBackground(); });
            World::Frame(step);
            played += step;
            const auto gone = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
            if (const auto ahead = aheadBefore + std::lround(played - gone); std::exchange(secondsAhead, ahead) != ahead)
                SetFaults(fmt::format(R"({{"secondsAhead": {}}})", ahead));
        }
        return isSo();
    }
    void BeginClocks()
    {
        begin = std::chrono::steady_clock::now();
        played = 0;
        aheadBefore = secondsAhead;
        ServerClock::SetServerTime(server->GetTime());
    }

    void PressInMatch(KeyCode key)
    {
        Press(key);
        played += 0.02; // Two frames.
    }

    static MenuMode_PvP_1v1_Lobby& GetLobby() { return *MenuController::RawLogicMode<MenuMode_PvP_1v1_Lobby>(); }
    using InterfaceMode = MenuMode_PvP_1v1_Lobby::InterfaceMode;

    /// From the lobby into the first round. If the last match's result still shows, he first leaves that.
    bool EnterMatch()
    {
        if (!AwaitMode(MenuModes::pvp1v1Lobby))
            return false;
        Run(0.5f);
        if (GetLobby().GetInterfaceMode() == InterfaceMode::Results)
            Touch("Button: Action Right");
        if (!AwaitThat([] { return GetLobby().GetIsValidForPurchaseConsuming(); }))
            return false;
        Run(0.5f);
        BeginClocks();
        Touch("Button: Action Right");
        return Wait([] { return GetMatch() && GetMatch()->MatchPlayModeActive(); }, 60);
    }
    /// Hits the opponent once in each round, if he may, and goes on until the player is back in the lobby. What stands there.
    std::string Finish(int hits)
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

private:
    std::chrono::steady_clock::time_point begin;
    double played = 0;
    long secondsAhead = 0, aheadBefore = 0;
};
