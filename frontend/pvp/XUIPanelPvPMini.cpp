/*
 * Keeps the match panel on the map up to date and answers a tap on it. DoUpdate compares the
 * versions of the cards and tweaks and the match's id with those last shown, and calls ShowReward
 * only if one differs. ShowReward also counts the waiting rewards, which GetTile then hands to the
 * map as a badge. A tap opens the details, or explains the lock while the pvpUnlock lesson is not
 * done.
 */
#include "frontend/pvp/XUIPanelPvPMini.h"

#include "cards/LeagueManager.h"
#include "flow/LessonServices.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/XUIMapPin.h"
#include "frontend/pvp/PvPChests.h"
#include "frontend/pvp/XUIPanelMapDetails_PvP.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/match/VictoryTrophies.h"
#include "tuning/LiveTweaksManager.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

namespace
{

bool IsUnlocked()
{
    return LessonServices::isLessonDone("pvpUnlock");
}

std::string GetTitle()
{
    return UIPalette::Expand(TextManager::Msg("TX_MAINMENU_Panel_PvP_Title"));
}

std::string DescribeReward()
{
    // The temporary pointer to the match lives until the end of this statement, so Find may read
    // it, but it must not be kept beyond that.
    const VictoryTrophies trophies = VictoryTrophies::Find(PVPManager::costStaminaMin, PVPManager::Instance()->ScheduledMatch1v1().get());
    const std::string low = FormatNumber(trophies.GetSure()), high = FormatNumber(trophies.GetBest());
    // Compares the formatted texts, so amounts that would look the same are shown as one: 30 and
    // 30 give a single number, 30 and 45 give both.
    return low == high ? TextManager::Msg("TX_MAINMENU_Panel_PvP_Reward", {{"<VALUE>", high}})
                       : TextManager::Msg("TX_MAINMENU_Panel_PvP_RewardPlus", {{"<VALUE>", low}, {"<VALUE1>", high}});
}

} // namespace

void XUIPanelPvPMini::WhenBound()
{
    GetSceneObject().RequireComponent<XUIButtonHelper>().WhenClicked(Bind<&XUIPanelPvPMini::OnClick>(this));
    miniEvent.Init(*buttonMiniEvent);
    miniEvent.Track(XUIMapPin::meTracking_PvP);
    notifyIcon->Hide(true);
    uiTextBlockTitle->SetText(GetTitle());
}

MapTile XUIPanelPvPMini::GetTile() const
{
    return {.sprite = IsUnlocked() ? "Match" : "Lock",
            .colour = {0.69f, 0.16f, 0.23f, 1},
            .name = uiTextBlockTitle->GetText(),
            .badge = waitingRewards};
}

// There are two ways to be available: unlocked with a match scheduled, or the mapIconsUnlock
// lesson done. By the second the panel is there even while it is locked or has no match. With
// pvpEnabled off neither counts.
bool XUIPanelPvPMini::IsAvailable() const
{
    return MetaConstsManager::metaConsts->pvpEnabled &&
           ((IsUnlocked() && PVPManager::Instance()->ScheduledMatch1v1()) || LessonServices::isLessonDone("mapIconsUnlock"));
}

void XUIPanelPvPMini::Populate()
{
    // Forgets the shown match. DoUpdate uses "-" for no match, so an empty id counts as a change
    // there and the text is written again.
    shownMatch.clear();
}

void XUIPanelPvPMini::DoUpdate()
{
    const std::int32_t cards = ProfileManager::CardsVersion();
    const std::int64_t tweaks = LiveTweaksManager::Instance()->GetCacheVersion();
    const auto match = PVPManager::Instance()->ScheduledMatch1v1();
    const std::string id = match ? match->friendlyID : "-";
    // The new values are stored first because ShowReward reads shownMatch to tell whether there is
    // a match.
    if (cardsVersion != cards || tweaksVersion != tweaks || shownMatch != id) {
        cardsVersion = cards;
        tweaksVersion = tweaks;
        shownMatch = id;
        ShowReward();
    }
    miniEvent.Update();
}

void XUIPanelPvPMini::ShowReward()
{
    const bool isOpen = IsUnlocked() && shownMatch != "-";
    uiTextBlockText->SetText(isOpen ? "<?MET_commodityTrophy> " + DescribeReward() : TextManager::Msg("TX_LBEVENT_Panel_FutureReward"));
    const auto isReady = [](const PvPChest& chest) { return chest.state == PvPChest::State::Unlocked; };
    // The league's reward is a bool and adds one at most: two open chests and a league reward make
    // 3.
    waitingRewards =
        static_cast<std::int32_t>(std::ranges::count_if(PvPChests::GetAll(), isReady)) + LeagueManager::GetHasLeagueRewardsToCollect();
    notifyIcon->Show(waitingRewards, XUINotifyIcon::Badge::Red);
}

void XUIPanelPvPMini::ShowHighlighted(bool highlighted)
{
    uiElementSelected->SetVisibility(highlighted ? Visible : Hidden);
}

void XUIPanelPvPMini::OnClick()
{
    MenuMode_Map* map = MenuMode_Map::GetInstance();
    // ReopenDetails uses the map without a test, so a missing one has to be caught here.
    if (!map || SocialServices::isSocialOpen())
        return;
    if (IsUnlocked())
        ReopenDetails();
    else
        ExplainLock("pvpUnlock", "TX_LOADOUT_Mode_pvp");
}

// Returns false if the map has no such details under its root. Otherwise they are filled before
// they are shown, so that no old content appears.
bool XUIPanelPvPMini::ReopenDetails()
{
    MenuMode_Map& map = *MenuMode_Map::GetInstance();
    auto* details = map.ModeRoot()->GetComponentInChildren<XUIPanelMapDetails_PvP>(true);
    if (!details)
        return false;
    details->Populate();
    map.ShowDetails(*details, {.miniPanel = this, .name = GetPinName()});
    return true;
}

#include "frontend/pvp/XUIPanelPvPMini.described.h"
