#include "frontend/pvp/MenuMode_PvP_1v1_Lobby.h"

#include <cmath>

#include "cards/MissionWords.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/PVPManager.h"
#include "pvp/match/PVPMatch.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

void Show(XUIButtonHelper& button, bool show)
{
    button.SetVisibility(show ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
}

class MenuMode_PvP_1v1_Lobby final : public MenuModeWith<UIElementCollection_PvP_1v1_Lobby>
{
public:
    void Awake() override
    {
        MenuMode::Awake();
        elements.buttonFind->SetManagedText("TX_PVP_Find");
        elements.buttonCancel->SetManagedText("TX_PVP_Cancel");
        elements.buttonFind->WhenClicked(Bind(this, [](MenuMode_PvP_1v1_Lobby& self) { self.Find(); }));
        elements.buttonCancel->WhenClicked(Bind(this, [](MenuMode_PvP_1v1_Lobby& self) { self.isCancelled = true; }));
    }
    void Begin(int prevMode) override
    {
        MenuMode::Begin(prevMode);
        const auto match = PVPManager::Instance()->SelectedMatch1v1();
        elements.uiTextBlockTitle->SetText(match ? match->ResolvedModeTitle() : TextManager::Msg("TX_PVP_Map"));
        ShowRest(DescribeLastMatch());
        PVPManager::Instance()->EndPVPSession();
    }
    /// He may be in a lobby, of which the server must hear first.
    bool IsChangeAllowed(MenuModes nextMode) override { return !search.IsRunning() || nextMode == MenuModes::inGame; }
    bool GetIsValidForPurchaseConsuming() const override { return !search.IsRunning(); }

protected:
    std::vector<std::string> DoEnumerateAssets() const override
    {
        return {"Assets/Interface/ModePrefabs/PF_MenuScene_PvP_1v1_Lobby.prefab"};
    }

private:
    static std::string DescribeLastMatch()
    {
        const std::shared_ptr<PVPMatch>& last = PVPManager::Instance()->SessionMatch();
        const auto selected = PVPManager::Instance()->SelectedMatch1v1();
        if (!last || !last->MatchMissionEnded())
            return selected ? selected->ResolvedUIInfo() : "";
        return TextManager::Msg(last->MatchWon() ? "TX_PVP_Won" : last->MatchDrawn() ? "TX_PVP_Drawn" : "TX_PVP_Lost");
    }

    /// Nobody is being looked for.
    void ShowRest(const std::string& text)
    {
        elements.uiTextBlockState->SetText(text);
        Show(*elements.buttonFind, true);
        Show(*elements.buttonCancel, false);
        if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
            strip->ShowBackButton(TextManager::Msg("TX_MENU_Back"),
                                  Bind([](UIControl&) { MenuController::TransitionToMode(MenuModes::map); }));
            strip->SetupView(MenuOverlay_TopStrip::View::Title);
        }
    }

    void Find()
    {
        if (search.IsRunning())
            return;
        isCancelled = false;
        Show(*elements.buttonFind, false);
        Show(*elements.buttonCancel, true);
        elements.uiTextBlockState->SetText(TextManager::Msg("TX_PVP_Searching"));
        if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
            strip->ShowBackButton(TextManager::Msg("TX_PVP_Cancel"),
                                  Bind(this, [](MenuMode_PvP_1v1_Lobby& self, UIControl&) { self.isCancelled = true; }));
        search = StartCoroutine(Search());
    }

    /// All of it, until the match begins or the player gives up.
    Task<> Search()
    {
        PVPManager& matches = *PVPManager::Instance();
        const std::string cost = fmt::format("commodityPvPEnergy:{}", PVPManager::costStaminaMin);
        bool isStarting = false;
        if (!co_await (*ShopServices::getEnergy)(std::string(MissionWords::pvpMissionType), {cost})) { // He has been told.
            ShowRest(DescribeLastMatch());
            co_return;
        }
        while (!isStarting && !isCancelled) {
            const Outcome outcome =
                co_await matches.CreateJoinLobby(PVPLobbyWish::OfPlayer(matches.SelectedMatch1v1(), PVPManager::costStaminaMin));
            if (outcome != Outcome::Done) {
                ShowRest(TextManager::Msg("TX_PVP_Declined"));
                co_return;
            }
            isStarting = co_await AwaitStart(matches.SessionMatch());
        }
        if (!isStarting) {
            matches.EndPVPSession();
            ShowRest(DescribeLastMatch());
            co_return;
        }
        co_await CountDown(matches.SessionMatch());
        GameSessionController::SetNextSession(matches.MakeSession(matches.SelectedMatch1v1()));
        MenuController::TransitionToMode(MenuModes::inGame);
    }

    /// False if he has left the lobby, or if it is no more.
    Task<bool> AwaitStart(std::shared_ptr<PVPMatch> match)
    {
        constexpr double patience = 30; // In seconds, with the one who is to start the match.

        double fullSince = Time::RealtimeSinceStart();
        while (!match->LobbyMatchStarted()) {
            if (isCancelled) {
                co_await match->LeaveMatch();
                co_return false;
            }
            if (match->PVPSearch()->state == MetaPvPState::Finished)
                co_return false;
            if (match->EmptySlots() > 0)
                fullSince = Time::RealtimeSinceStart();
            else if (!match->LobbyOwner() && Time::RealtimeSinceStart() - fullSince > patience) {
                co_await match->LeaveMatch();
                co_return false;
            }
            if (match->LobbyOwner() && match->EmptySlots() == 0) {
                co_await match->WaitForMessages(); // If they tell that the other one has left, no bot is to take his seat.
                if (match->EmptySlots() == 0 && co_await PVPManager::Instance()->FinalizeLobby({}) != Outcome::Done)
                    co_await RealSeconds{1};
            }
            co_await NextFrame{};
        }
        co_return true;
    }

    Task<> CountDown(std::shared_ptr<PVPMatch> match)
    {
        Show(*elements.buttonCancel, false);
        if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
            strip->HideBackButton();
        const std::string name = UITextBlock::EscapeTags(match->ClientName(match->OpponentKey()), true);
        int shown = -1;
        for (float left = 1; left > 0;) {
            left = match->Times().GetSecondsLeft(MatchTime::Start);
            if (const int seconds = static_cast<int>(std::ceil(left)); seconds >= 0 && std::exchange(shown, seconds) != seconds)
                elements.uiTextBlockState->SetText(
                    TextManager::Msg("TX_PVP_Found", {{"<NAME>", name}, {"<TIME>", std::to_string(seconds)}}));
            co_await NextFrame{};
        }
    }

    TaskHandle search;
    bool isCancelled = false;
};

const MenuModeRegistration<MenuMode_PvP_1v1_Lobby> lobby(MenuModes::pvp1v1Lobby);

} // namespace

#include "frontend/pvp/MenuMode_PvP_1v1_Lobby.described.h"
