/*
 * Shows on the map what the arena's pot holds, or a text about future rewards while there is no
 * match to play, and answers a tap. Populate remembers the state it has drawn: the cards' version,
 * the next top-up and whether there was a match. DoUpdate compares that with the present and
 * populates again on a difference.
 */
#include "frontend/arena/map/XUIPanelArenaMini.h"

#include "cards/ArenaRewardPot.h"
#include "flow/LessonServices.h"
#include "frontend/arena/ArenaManager.h"
#include "frontend/arena/ArenaWay.h"
#include "frontend/arena/map/XUIPanelMapDetails_Arena.h"
#include "frontend/map/MenuMode_Map.h"
#include "player/ProfileManager.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

void XUIPanelArenaMini::WhenBound()
{
    GetSceneObject().RequireComponent<XUIButtonHelper>().WhenClicked(Bind<&XUIPanelArenaMini::OnClick>(this));
    GetSceneObject().GetComponentInChildren<XUINotifyIcon>(true)->Hide(true);
}

MapTile XUIPanelArenaMini::GetTile() const
{
    // The name is read back from the title, so it's the text that Populate has set last.
    return {.sprite = IsArenaOpen() ? "Arena" : "Lock", .colour = {0.61f, 0.37f, 0.05f, 1}, .name = uiTextBlockTitle->GetText()};
}

bool XUIPanelArenaMini::HasMatch()
{
    return IsArenaOpen() && ArenaManager::Instance()->ScheduledMatch();
}

bool XUIPanelArenaMini::IsAvailable() const
{
    // The lesson alone is enough, so the panel can be available while the arena is still locked.
    // OnClick then explains the lock.
    return HasMatch() || LessonServices::isLessonDone("mapIconsUnlock");
}

void XUIPanelArenaMini::Populate()
{
    const ArenaRewardPot pot = ArenaRewardPot::Get();
    cardsVersion = ProfileManager::CardsVersion();
    potTimeOfNextTopUp = pot.timeOfNextTopUp;
    hasMatch = HasMatch();
    uiTextBlockTitle->SetText(UIPalette::Expand(TextManager::Msg("TX_MAINMENU_Panel_Arena_Title")));
    uiTextBlockText->SetText(hasMatch ? TextManager::Msg("TX_ARENA_Map_Pot", {{"<VALUE>", FormatNumber(pot.current)}})
                                      : TextManager::Msg("TX_LBEVENT_Panel_FutureReward"));
}

void XUIPanelArenaMini::DoUpdate()
{
    // A match can begin or end, and a top-up fall due, without a new version of the cards, so each
    // is checked by itself.
    if (cardsVersion != ProfileManager::CardsVersion() || hasMatch != HasMatch() ||
        (potTimeOfNextTopUp && potTimeOfNextTopUp->IsInThePast()))
        Populate();
}

void XUIPanelArenaMini::ShowHighlighted(bool highlighted)
{
    uiElementSelected->SetVisibility(highlighted ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden);
}

void XUIPanelArenaMini::OnClick()
{
    if (!IsArenaOpen())
        ExplainLock("arenaUnlock", "TX_LOADOUT_Mode_arena");
    else if (!SocialServices::isSocialOpen())
        ReopenDetails();
}

bool XUIPanelArenaMini::ReopenDetails()
{
    MenuMode_Map* map = MenuMode_Map::GetInstance();
    // The lock is tested here too, since this can be called without a tap. False means that no
    // details were opened.
    if (!map || !IsArenaOpen())
        return false;
    map->ShowDetails(*map->ModeRoot()->GetComponentInChildren<XUIPanelMapDetails_Arena>(true), {.miniPanel = this, .name = GetPinName()});
    return true;
}

#include "frontend/arena/map/XUIPanelArenaMini.described.h"
