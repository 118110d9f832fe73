/*
 * Fills the details of the match screen on the map and keeps them current while they are open.
 * Populate sets everything once; after that DoUpdate turns the header pages and lets ShowTimes
 * rewrite the texts when a second has passed or the match has changed. The button starts
 * VisitLobby as a task of the map.
 */
#include "frontend/pvp/XUIPanelMapDetails_PvP.h"

#include "cards/LeagueManager.h"
#include "engine/Time.h"
#include "frontend/leagues/XUIPanelPlayerLeague.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/pvp/VisitLobby.h"
#include "frontend/pvp/XUIPvPChestGroup.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/PVPManager.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUIPanelMapDetails_PvP::WhenBound()
{
    buttonLobby->SetManagedText("TX_MISSIONINTRO_Button_Next");
    buttonLobby->WhenClicked(Bind(this, [](XUIPanelMapDetails_PvP& self) {
        // A second tap does nothing while the first visit still runs.
        if (!self.visit.IsRunning())
            self.visit = MenuMode_Map::GetInstance()->DuringVisit(VisitLobby());
    }));
}

void XUIPanelMapDetails_PvP::Populate()
{
    leagueUI->ShowTrophies(LeagueManager::GetPlayerLeagueTrophyCount());
    chestGroupUI->Populate();
    // The seconds in ShowTimes are never negative, so -1 makes it write the texts at once.
    shownSecond = -1;
    ShowTimes();
    ShowHeaderPage(0);
}

/// The match that is on, and for how much longer; and how long the league's month still goes on.
void XUIPanelMapDetails_PvP::ShowTimes()
{
    const std::chrono::milliseconds ofLeague = std::max(LeagueManager::GetPeriodRemaining(), std::chrono::milliseconds(0));
    const auto match = PVPManager::Instance()->ScheduledMatch1v1();
    // Called on each update, but writes only when the whole second or the match differs: 61900 ms
    // and 61050 ms are both 61, so the second call returns here, and 60990 ms gives 60 and writes.
    // The exchange stands first so that the new second is stored in either case.
    if (std::exchange(shownSecond, ofLeague.count() / 1000) == ofLeague.count() / 1000 && match == shownMatch)
        return;
    shownMatch = match;
    uiTextBlockTimer->SetText(TextManager::Msg("TX_PVP_League_TimeRemaining", {{"<VALUE>", FormatTimeCountdown(ofLeague)}}));
    uiTextBlockMatchTitle->SetText(match ? match->ResolvedModeTitle() : UIPalette::Expand(TextManager::Msg("TX_MAINMENU_Panel_PvP_Title")));
    // Without a match, or while a lesson match is set, there is no end to count down to, and the
    // text is emptied.
    const bool isEndless = !match || !PVPManager::lessonMatch().empty();
    uiTextBlockMatchTimer->SetText(isEndless ? "" : DescribeTimeRemaining(*match));
}

void XUIPanelMapDetails_PvP::ShowHeaderPage(int page)
{
    constexpr std::array prompts{"TX_PVP_Foldout_Prompt_Packs", "TX_PVP_Foldout_Prompt_Trophies", "TX_PVP_Foldout_Prompt_Leagues"};

    // Wraps around, so that DoUpdate can just ask for the next page: after page 2 comes 3 % 3 = 0.
    headerPage = page % static_cast<int>(prompts.size());
    headerPageTimer = 0;
    uiTextBlockHeaderPrompt->SetText(TextManager::Msg(prompts[static_cast<std::size_t>(headerPage)]));
    int place = 0;
    // The images must stand in the same order as the prompts above, since the page number picks
    // from both.
    for (UIImage* image : {uiImageSidePanel_Packs.Get(), uiImageSidePanel_Trophies.Get(), uiImageSidePanel_Leagues.Get()})
        SafeUI::SetVisibility(image, place++ == headerPage ? Visible : Hidden);
}

XUIButtonHelper* XUIPanelMapDetails_PvP::GetContinueButton() const
{
    return buttonLobby;
}

void XUIPanelMapDetails_PvP::DoUpdate()
{
    constexpr float duration = 4; // Of each page, in seconds.

    // Unscaled time, so that the pages turn at the same pace when the game's time is slowed or
    // halted. A full round takes 12 seconds.
    headerPageTimer += Time::unscaledDelta;
    if (headerPageTimer >= duration)
        ShowHeaderPage(headerPage + 1);
    ShowTimes();
}

#include "frontend/pvp/XUIPanelMapDetails_PvP.described.h"
