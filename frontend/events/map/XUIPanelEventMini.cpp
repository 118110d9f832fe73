/*
 * Keeps one pin on the map in step with the event at its place. Once a second Refresh looks the
 * event up, renews the count of waiting rewards, redraws the look if the event is another one, and
 * lets ShowPhase write the texts. What was found is kept in standing, toast and shownPhase, which
 * save repeated work and from which GetTile builds the small form, so a tile tells the state of
 * the last Refresh. A tap goes to a details panel if the event has one, and otherwise into the
 * event.
 */
#include "frontend/events/map/XUIPanelEventMini.h"

#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/map/EventToast.h"
#include "frontend/events/map/XUIPanelMapDetails_Event.h"
#include "frontend/events/points/RewardTrack.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/pvp/XUIPanelMapDetails_PvPShowcase.h"
#include "player/ProfileManager.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIGradient.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"

using State = EventItem::ActiveState;

namespace
{

/// Lessons may keep events from him.
bool KnowsEvents()
{
    // Two lessons must be done, and the value of a third must be empty: any text in it hides the
    // events.
    const auto isDone = [](std::string_view lesson) { return LessonServices::isLessonDone(lesson); };
    return isDone("eventUnlock") && isDone("mapIconsUnlocked") && LessonServices::lessonValue("hideAllButCampaign").empty();
}

LiveEvent FindEvent(int pinIndex)
{
    LiveEvent event = LeaderboardManager::Instance()->GetActiveEvent(pinIndex);
    // Without an event the state is Unknown, which isn't among the shown ones, so the result is
    // null as well.
    const State state = event ? GetPhase(*event).state : State::Unknown;
    const bool isShown = state == State::Preview || state == State::Live || state == State::Finished;
    return isShown && KnowsEvents() ? event : nullptr;
}

/// For places without room for "21 Std 49 Min".
std::chrono::milliseconds GetLargestUnit(std::chrono::milliseconds time)
{
    using namespace std::chrono;
    // 21 hours and 49 minutes become 21 hours, and 90 seconds become one minute. Less than a
    // minute is returned unchanged.
    return time >= days(1) ? floor<days>(time) : time >= hours(1) ? floor<hours>(time) : time >= minutes(1) ? floor<minutes>(time) : time;
}

} // namespace

void XUIPanelEventMini::WhenBound()
{
    GetSceneObject().RequireComponent<XUIButtonHelper>().WhenClicked(Bind<&XUIPanelEventMini::Open>(this));
    notifyIcon = GetSceneObject().GetComponentInChildren<XUINotifyIcon>(true);
    // Hidden until RenewStanding has counted the rewards for an event.
    notifyIcon->Hide(true);
    ShowHighlighted(false);
}

void XUIPanelEventMini::EachFrame()
{
    // Compares whole seconds, so a change from 12.9 to 13.0 refreshes and one from 13.0 to 13.9
    // doesn't. The initial -1 makes the first frame refresh.
    if (static_cast<std::int64_t>(Time::unscaledTime) != shownSecond)
        Refresh();
}

void XUIPanelEventMini::Refresh()
{
    shownSecond = static_cast<std::int64_t>(Time::unscaledTime);
    LiveEvent found = FindEvent(pinIndex);
    // Renewed before the event is replaced, and from the found one, as the member still holds the
    // last event here.
    if (found)
        RenewStanding(found);
    const LiveEvent last = std::exchange(event, std::move(found));
    // Without an event the old texts and colours stay on the elements; IsAvailable then returns
    // false.
    if (!event)
        return;
    // An event that was gone for a while counts as new when it comes back, as the member was null
    // in between.
    if (event != last) {
        ShowLook();
        if (event->type == LeaderboardEventType::RaidBoss && !LeaderboardManager::GetPlayerIsRaidBossAware())
            LeaderboardManager::SetPlayerIsRaidBossAware();
    }
    ShowPhase();
}

void XUIPanelEventMini::RenewStanding(const LiveEvent& found)
{
    const std::int32_t cardsVersion = ProfileManager::CardsVersion();
    // Only events for cartels depend on the cartel. For others it stays null, so that joining or
    // leaving one doesn't cause a new count.
    CartelPtr cartel = found->cat == LeaderboardCategory::Cartel ? CartelDataManager::Instance()->GetCachedPlayerCartel() : nullptr;
    // Counting is skipped as long as the event, the version of the cards and the cartel are the
    // same. Whatever else CountWaitingRewards comes to depend on has to be added to this
    // comparison, or the badge will go stale.
    if (standing.event == found && standing.cardsVersion == cardsVersion && standing.cartel == cartel)
        return;
    standing = {.event = found, .cardsVersion = cardsVersion, .cartel = std::move(cartel), .waitingRewards = CountWaitingRewards(*found)};
    notifyIcon->Show(standing.waitingRewards, XUINotifyIcon::Badge::Red, XUINotifyIcon::ShowOptions());
}

void XUIPanelEventMini::ShowLook()
{
    toast = GetToast(*event);
    // The reset value has left = -1, which ShowPhase can't produce because it clamps at zero. So
    // the texts are written for the new event even if its phase equals that of the last one.
    shownPhase = {};
    uiGradientBackground->SetGradient1({.colorKeys = {{toast.background, 0}, {Color::black, 1}}});
    uiBorderOutline->SetVertexColour(toast.foreground);
    ShowIcon(*imageIcon, toast);
    imageIcon->GetImage()->SetVertexColour(toast.foreground);
    uiTextBlockTitle->SetText(event->GetResolvedName());
    uiTextBlockTitle->SetFontColour(toast.foreground);
    uiTextBlockPrompt->SetFontColour(toast.foreground);
    ColourGlow();
}

void XUIPanelEventMini::ColourGlow() const
{
    constexpr float highlightSaturation = 0.8f;

    SafeUI::SetRGBGeneric(uiBorderGlowHighlight, ScaleSaturation(toast.foreground, highlightSaturation));
    SafeUI::SetRGBGeneric(uiBorderGlow, toast.foreground);
    // This border and the two images below are optional and are used directly, so each is checked
    // here. SetRGB takes their present colour as its base.
    if (uiBorderGlowHi)
        uiBorderGlowHi->SetColour(SetRGB(uiBorderGlowHi->GetColour(), toast.foreground));
    for (UIImage* image : {uiImageGlowTop.Get(), uiImageGlowBottom.Get()})
        if (image)
            image->SetTintColour(SetRGB(image->GetTintColour(), toast.foreground));
}

/// In most seconds there is nothing new to write.
void XUIPanelEventMini::ShowPhase()
{
    const State state = GetPhase(*event).state;
    // VIPs may be in it before others, but it ends for all at once.
    const ServerTime until = state == State::Live ? event->GetEnd() : event->date;
    // If the moment has passed but the phase hasn't changed yet, it shows zero and no negative
    // time.
    const ServerTime::Span left = std::max(until.SpanToServer(), ServerTime::Span::zero());
    const bool hasSeconds = left < std::chrono::hours(1);
    // 21:49:20 are 78560 seconds and are floored to 78540, so the phase stays equal for a whole
    // minute. Below one hour each second counts, as 59:30 gives 3570.
    const std::chrono::seconds counted =
        hasSeconds ? std::chrono::floor<std::chrono::seconds>(left) : std::chrono::floor<std::chrono::minutes>(left);
    const bool isOver = state == State::Finished;
    const Phase phase{.state = state,
                      .left = isOver ? 0 : counted.count(),
                      .needsCartel = event->cat == LeaderboardCategory::Cartel && !CartelHelpers::GetIsPlayerCartelValid()};
    // Stores the new phase and compares it with the old one in one step. Everything that the texts
    // below depend on must be part of Phase, otherwise a change of it isn't shown.
    if (std::exchange(shownPhase, phase) == phase)
        return;
    const bool isLive = state == State::Live;
    // The end comes first, so a missing cartel no longer matters then. A player without one is
    // asked to join during the event, and before it to join in time.
    const char* prompt = isOver                        ? "TX_MAINMENU_Panel_MiniEvent_Ended"
                         : isLive && phase.needsCartel ? "TX_MAINMENU_Panel_MiniEvent_JoinCartel"
                         : isLive                      ? "TX_MAINMENU_Panel_MiniEvent_Live"
                         : phase.needsCartel           ? "TX_MAINMENU_Panel_MiniEvent_JoinCartelIn"
                                                       : "TX_MAINMENU_Panel_MiniEvent_StartsIn";
    SafeUI::ShowText(uiTextBlockPrompt, UIPalette::Expand(TextManager::Msg(prompt)));
    SafeUI::ShowText(uiTextBlockAction, isOver ? UIPalette::Expand(TextManager::Msg("TX_MAINMENU_Panel_MiniEvent_CollectRewards"))
                                               : "<?MET_Icon_Clock> " + FormatTimeCountdown(left));
}

MapTile XUIPanelEventMini::GetTile() const
{
    // Made from the stored phase and not from the clock: 78540 seconds give 21 hours.
    const std::string left = FormatTimeShort(GetLargestUnit(std::chrono::seconds(shownPhase.left)));
    return {.sprite = toast.icon,
            .colour = toast.background,
            .name = uiTextBlockTitle->GetText(),
            .time = shownPhase.state == State::Finished ? GetStateText(State::Finished)
                    : shownPhase.needsCartel            ? TextManager::Msg("TX_MAINMENU_Panel_MiniEvent_ForCartels")
                    : shownPhase.state == State::Preview
                        ? TextManager::Msg("TX_MAINMENU_Panel_MiniEvent_StartsInShort", {{"<VALUE>", left}})
                        : left,
            .badge = standing.waitingRewards};
}

void XUIPanelEventMini::ShowHighlighted(bool highlighted)
{
    if (goGlow)
        goGlow->SetActive(highlighted);
}

std::string XUIPanelEventMini::GetPinName() const
{
    // The first place gives "event:-1", so the name belongs to the place and stays when the event
    // there changes.
    return "event:" + ToText(pinIndex);
}

void XUIPanelEventMini::Open()
{
    MenuMode_Map* map = MenuMode_Map::GetInstance();
    // ReopenDetails shows the panel itself when it returns true. Only if it returns false is the
    // event opened.
    if (event && map && !ReopenDetails())
        map->DuringVisit(OpenEvent(event));
}

bool XUIPanelEventMini::ReopenDetails()
{
    MenuMode_Map* map = MenuMode_Map::GetInstance();
    if (!event || !map)
        return false;
    const SceneObject& root = *MenuController::ModeRoot(MenuModes::map);
    // A PvP showcase has a panel of its own. If that isn't found, hasDetails below is false for
    // PvP, so the result is false and Open leads into the event.
    if (auto* match = root.GetComponentInChildren<XUIPanelMapDetails_PvPShowcase>(true);
        match && event->showcase && event->type == LeaderboardEventType::PvP) {
        match->Populate(event);
        map->ShowDetails(*match, {.miniPanel = this, .name = "pvpshowcase"});
        return true;
    }
    using enum LeaderboardEventType;
    // Among showcases only Arena has this panel, among the others KillCount and RaidBoss.
    const bool hasDetails = event->showcase ? event->type == Arena : event->type == KillCount || event->type == RaidBoss;
    auto* details = hasDetails ? root.GetComponentInChildren<XUIPanelMapDetails_Event>(true) : nullptr;
    if (!details)
        return false;
    // Filled before it's shown, so that it doesn't appear with the content of an earlier event.
    details->Populate(event);
    map->ShowDetails(*details, {.miniPanel = this, .name = event->showcase ? "arenashowcase" : "event"});
    return true;
}

void XUIPanelEventMini::CleanUp()
{
    // With the event forgotten, the next Refresh that finds one calls ShowLook again, which also
    // brings back the icon released here.
    event = nullptr;
    imageIcon->CleanUp();
}

#include "frontend/events/map/XUIPanelEventMini.described.h"
