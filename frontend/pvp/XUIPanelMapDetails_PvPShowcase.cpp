/*
 * Shows one live event in the map's side panel and follows its pin: when another PvP event becomes
 * active there, the panel fills itself anew. Populate stores the event and sets the texts and the
 * picture, and DoUpdate does the countdown. After CleanUp there is no event, and both DoUpdate and
 * the button then do nothing.
 */
#include "frontend/pvp/XUIPanelMapDetails_PvPShowcase.h"

#include "cards/LeagueManager.h"
#include "engine/Time.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/leagues/XUIPanelPlayerLeague.h"
#include "frontend/map/MenuMode_Map.h"
#include "missions/data/MissionManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/MetaMissions.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIPanelMapDetails_PvPShowcase::WhenBound()
{
    imageLoader.Bind(uiImageSidePanelBkgnd, true);
    buttonEnter->SetManagedText("TX_MISSIONINTRO_Button_Next");
    buttonEnter->WhenClicked(Bind(this, [](XUIPanelMapDetails_PvPShowcase& self) {
        // Needs an event, a function that can open it, and no earlier visit that still runs.
        if (self.event && *openEvent && !self.visit.IsRunning())
            self.visit = MenuMode_Map::GetInstance()->DuringVisit((*openEvent)(self.event));
    }));
}

// The event must not be null, as it is read at once.
void XUIPanelMapDetails_PvPShowcase::Populate(LiveEvent newEvent)
{
    event = std::move(newEvent);
    uiTextBlockType->SetText(TextManager::Msg(event->cat == LeaderboardCategory::Personal ? "TX_MAINMENU_Panel_Event_TitleSolo"
                                                                                          : "TX_MAINMENU_Panel_Event_Title"));
    uiTextBlockEventTitle->SetText(event->GetResolvedName());
    leagueUI->ShowTrophies(LeagueManager::GetPlayerLeagueTrophyCount());
    // No running time gives -1, so the DoUpdate below writes the countdown without waiting for the
    // next second.
    shownSecond = -1;
    ShowPicture();
    DoUpdate();
}

void XUIPanelMapDetails_PvPShowcase::ShowPicture()
{
    std::string picture = event->sidePanelImage;
    // The event's own picture comes first. Only if it names none is that of the campaign in the
    // match's region taken.
    if (const auto match = event->GetMatchOverride<PVPMatchDefinition>(); picture.empty() && match)
        if (const auto campaign = MissionManager::Instance()->GetCampaign(match->missionRegion))
            picture = campaign->cardIconSidePanel;
    // With no picture found the loader is emptied, or the one of the event before could stay.
    if (picture.empty())
        imageLoader.CleanUp();
    else
        imageLoader.LoadFromPath(picture);
}

XUIButtonHelper* XUIPanelMapDetails_PvPShowcase::GetContinueButton() const
{
    return buttonEnter;
}

void XUIPanelMapDetails_PvPShowcase::DoUpdate()
{
    const LiveEvent present = event ? LeaderboardManager::Instance()->GetActiveEvent(event->pinIndex) : nullptr;
    // If the pin has no active event, or one of another type, the old one stays. Populate calls
    // DoUpdate again, which ends because the event is then the present one.
    if (present && present != event && present->type == LeaderboardEventType::PvP) {
        Populate(present);
        return;
    }
    // Rewrites the text once in each second of running time, not in each frame.
    if (const auto second = static_cast<std::int64_t>(Time::unscaledTime); event && std::exchange(shownSecond, second) != second)
        uiTextBlockTimer->SetText(GetCountdownText(*event));
}

/// Also a picture that still loads.
void XUIPanelMapDetails_PvPShowcase::CleanUp()
{
    imageLoader.CleanUp();
    event = nullptr;
}

#include "frontend/pvp/XUIPanelMapDetails_PvPShowcase.described.h"
