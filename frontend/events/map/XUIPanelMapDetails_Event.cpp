/*
 * Fills the side panel of the map for one event: title, picture, leaderboard, countdown, frenzy
 * and the button that leads on. Populate sets what stays the same for the event and ends with
 * ShowState, which DoUpdate repeats once a second for what changes with time. Both work on the
 * stored event, so Populate needs one that isn't null, and CleanUp clears it, after which DoUpdate
 * and the button do nothing until the next Populate.
 */
#include "frontend/events/map/XUIPanelMapDetails_Event.h"

#include "engine/Time.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/map/EventToast.h"
#include "frontend/events/screen/XUIEventMissionLeaderboard.h"
#include "frontend/map/MenuMode_Map.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "player/MetaMissions.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using State = EventItem::ActiveState;

namespace
{

/// Its own, or that of the region in which it's played. Empty if there is none.
std::string FindPicture(const EventItem& event)
{
    // The event's own picture comes before any region.
    if (!event.sidePanelImage.empty())
        return event.sidePanelImage;
    std::vector<std::string> regions = event.Regions();
    // The match definition is only asked for when the event names no regions. With several regions
    // the first one decides, and with none or an unknown campaign the path stays empty.
    if (const auto match = regions.empty() ? event.GetMatchDefinition() : nullptr)
        regions.push_back(match->missionRegion);
    const auto campaign = regions.empty() ? nullptr : MissionManager::Instance()->GetCampaign(regions.front());
    return campaign ? campaign->cardIconSidePanel : "";
}

/// Empty before the event and after it, as its points count no more.
std::string GetFrenzy(const EventItem& event)
{
    if ((event.type != LeaderboardEventType::KillCount && event.type != LeaderboardEventType::RaidBoss) ||
        GetPhase(event).state != State::Live)
        return "";
    const OverkillPoints points = GetOverkillPoints(event);
    // Nothing is shown if there are neither points nor a running frenzy; one of the two is enough.
    if (!points.exists && !GetIsOverkillActive(event))
        return "";
    // A running frenzy comes before the points. Otherwise, with a threshold of 50, 30 points are
    // still filling and 50 are ready.
    const char* state = GetIsOverkillActive(event)               ? "TX_EVENTMISSION_Overkill_FrenzyState_On"
                        : points.GetClamped() < points.threshold ? "TX_EVENTMISSION_Overkill_FrenzyState_Filling"
                                                                 : "TX_EVENTMISSION_Overkill_FrenzyState_Ready";
    const std::string value = TextManager::Msg(state, {{"<IMG>", fmt::format("<?{}>", event.GetTrackedCommodityAtlasSprite(false))},
                                                       {"<VALUE>", FormatNumber(points.GetClamped())},
                                                       {"<MAX>", FormatNumber(points.threshold)}});
    // The state's text is put into the prompt first and expanded together with it, so the icon's
    // tag inside it is handled in the same pass.
    return UIPalette::Expand(TextManager::Msg("TX_EVENTMISSION_Overkill_FrenzyPrompt", {{"<VALUE>", value}}));
}

} // namespace

void XUIPanelMapDetails_Event::WhenBound()
{
    // Bound once here, as Populate loads pictures through it.
    imageLoader.Bind(uiImageSidePanelBkgnd, true);
    buttonOpen->WhenClicked(Bind<&XUIPanelMapDetails_Event::OnContinue>(this));
}

void XUIPanelMapDetails_Event::Populate(LiveEvent newEvent)
{
    event = std::move(newEvent);
    uiBorderColour->SetVertexColour(GetToast(*event).background);
    uiTextBlockTitle->SetText(event->GetResolvedName());
    uiTextBlockType->SetText(TextManager::Msg(event->cat == LeaderboardCategory::Personal ? "TX_MAINMENU_Panel_Event_TitleSolo"
                                                                                          : "TX_MAINMENU_Panel_Event_Title"));
    imageLoader.LoadFromPath(FindPicture(*event));
    leaderboardUI->Populate(event);
    ShowState();
}

XUIButtonHelper* XUIPanelMapDetails_Event::GetContinueButton() const
{
    return buttonOpen;
}

void XUIPanelMapDetails_Event::DoUpdate()
{
    // The check for an event comes first, because ShowState dereferences it.
    if (event && static_cast<std::int64_t>(Time::unscaledTime) != shownSecond)
        ShowState();
}

void XUIPanelMapDetails_Event::ShowState()
{
    // Noted here and not in DoUpdate, so that the call from Populate counts too and isn't repeated
    // within the same second.
    shownSecond = static_cast<std::int64_t>(Time::unscaledTime);
    const EventPhase phase = GetPhase(*event);
    // The leaderboard is given its event in Populate; here it only follows that event's state.
    leaderboardUI->Follow(*event);
    uiTextBlockTimer->SetText(GetCountdownText(*event));
    uiTextBlockFrenzy->SetText(event->showcase ? "" : GetFrenzy(*event)); // That is for events with missions of their own.
    // Taken from the extended state, so an event that isn't Live there offers information,
    // whatever the plain state says. The results come first in the choice below.
    const bool canPlay = phase.extended == EventItem::ActiveStateExt::Live;
    buttonOpen->SetManagedText(phase.state == State::Finished ? "TX_GENERIC_VIEWRESULTS"
                               : canPlay                      ? "TX_MISSIONINTRO_Button_Next"
                                                              : "TX_GENERIC_INFO");
}

void XUIPanelMapDetails_Event::OnContinue()
{
    // The map is looked up at the click and may be null; then the click has no effect.
    if (MenuMode_Map* map = MenuMode_Map::GetInstance(); map && event)
        map->DuringVisit(OpenEvent(event));
}

void XUIPanelMapDetails_Event::CleanUp()
{
    // Cleared along with the leaderboard's event, so that neither keeps showing an event whose
    // picture is released below.
    event = nullptr;
    leaderboardUI->Populate(nullptr);
    imageLoader.CleanUp();
}

#include "frontend/events/map/XUIPanelMapDetails_Event.described.h"
