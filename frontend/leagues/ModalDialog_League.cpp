/*
 * Builds the ladder of leagues from the highest down and brings the player's place on it into
 * view. Populate fills the list through AddLeagues, which also remembers one row in
 * focusOnLeaguePanel. EachFrame waits until the list has a height, then ScrollToFocus uses that
 * row up. Apart from this, OnShowComplete starts a task that collects waiting rewards and shows
 * them.
 */
#include "frontend/leagues/ModalDialog_League.h"

#include "cards/LeagueManager.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/leagues/LeagueRows.h"
#include "player/CardRequests.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

/// Null if the template is missing.
template<class Row>
Row* AddRow(Ref<SceneObject> UIPrefabContainer::* prefab, const UIStackPanel& list)
{
    // The member pointer picks the template, so one function serves all three kinds of row.
    const SceneObject* original = MenuController::uiPrefabs()->*prefab;
    return original ? &Widget::Make<Row>(*original, list.GetTransform()) : nullptr;
}

} // namespace

void ModalDialog_League::Open(Callback<void()> closeAction)
{
    ModalDialogPrefabBase::Show<ModalDialog_League>(&UIPrefabContainer::prefabDialogLeague, {.closeAction = std::move(closeAction)},
                                                    {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_League::Populate()
{
    SetOnClosedDelegate(payload.closeAction);
    uiTextBlockTrophies->SetText(
        TextManager::Msg("TX_PVP_League_InfoStrip_Trophies", {{"<VALUE>", FormatNumber(LeagueManager::GetPlayerLeagueTrophyCount())}}));
    AddLeagues();
}

void ModalDialog_League::AddLeagues()
{
    // May be null: then no league matches it below, and the row for those in no league is added.
    const LeagueItem* own = LeagueManager::GetPlayerLeague();
    const std::int64_t resetValue = LeagueManager::GetTrophyResetValue();
    // With a count of 5 this visits 4, 3, 2, 1, 0; with none it does nothing.
    for (std::int32_t i = LeagueManager::GetCount(); i-- > 0;) {
        const LeagueItem& league = *LeagueManager::GetAt(i);
        // Such a league also gets no reset row, even if its min is the reset value.
        if (!league.GetIsVisible())
            continue;
        // Without its template a league is left out, but the others still get their rows.
        if (auto* row = AddRow<XUIPanelLeagueItem>(&UIPrefabContainer::prefabPanelLeagueItem, *uiStackPanelLeagues)) {
            row->Populate(league, &league == own, LeagueManager::GetPlayerLeagueTrophyCount());
            if (&league == own)
                focusOnLeaguePanel = row->GetSceneObject().GetComponent<UIElement>();
        }
        // The reset row goes directly beneath the league that begins at that value: with a reset
        // to 4000, under the one whose min is 4000.
        if (league.min != resetValue)
            continue;
        if (const auto* row = AddRow<XUIPanelLeagueResetItem>(&UIPrefabContainer::prefabPanelLeagueResetItem, *uiStackPanelLeagues))
            row->Populate(resetValue);
    }
    // Still empty if the player's league is null or hidden, or got no row.
    if (focusOnLeaguePanel)
        return;
    if (const auto* row =
            AddRow<XUIPanelLeagueNotQualifiedItem>(&UIPrefabContainer::prefabPanelLeagueNotQualifiedItem, *uiStackPanelLeagues)) {
        row->Populate();
        focusOnLeaguePanel = row->GetSceneObject().GetComponent<UIElement>();
    }
}

void ModalDialog_League::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    // Before the layout the height is 0 and the row's offset would mean nothing yet.
    if (focusOnLeaguePanel && uiStackPanelLeagues->GetRenderSize().height > 0)
        ScrollToFocus();
}

/// A little above the middle.
void ModalDialog_League::ScrollToFocus()
{
    // Emptied here so that it scrolls only once; afterwards the player can move the list as he
    // likes.
    const UIElement& row = *std::exchange(focusOnLeaguePanel, {});
    // With a viewport 500 high and a row at 800, y becomes 200 - 800 = -600.
    const Vector2 position{0, uiScrollViewerLeagues->GetViewportSize().height / 2.5f - row.GetRenderOffset().y};
    uiScrollViewerLeagues->ResetVelocity();
    uiScrollViewerLeagues->SetTargetPosition(position, true);
}

// ---- What the last month has brought

void ModalDialog_League::OnShowComplete()
{
    ModalDialogPrefabBase::OnShowComplete();
    if (LeagueManager::GetHasLeagueRewardsToCollect())
        World::StartTask(CollectRewards());
}

Task<> ModalDialog_League::CollectRewards()
{
    // The card is looked up when the request is made; without one there is a null handle instead
    // of a request.
    const std::optional<RewardTable> rewards = co_await Obtain({.request = Bind([]() -> std::shared_ptr<RequestHandle> {
                                                                    const SharedCard card = LeagueManager::GetLeagueCard();
                                                                    return card ? RequestCollectRewards({card->iID}) : nullptr;
                                                                }),
                                                                .received = {.reason = "leagueReward"},
                                                                .tellsIfDeclined = false});
    // Empty if nothing was obtained, and then no rewards are shown.
    if (rewards)
        co_await ShowRewards({.packs = *rewards});
}

#include "frontend/leagues/ModalDialog_League.described.h"
