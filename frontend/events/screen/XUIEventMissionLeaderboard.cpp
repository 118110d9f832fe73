/*
 * Shows an event's reward at once and its places when the server has answered. Populate resets
 * everything, shows the reward and starts FetchRows, which hands the board to ShowRows or sets the
 * time before which NeedsPlaces stays false. The reward depends on isOver and playerRank, so
 * ShowReward runs again when the places of a finished event arrive, and when Follow sees the event
 * end. Configure has to come before Populate, since the rows take their handlers, colours and
 * empty look from the setup while they are filled.
 */
#include "frontend/events/screen/XUIEventMissionLeaderboard.h"

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/MissionWords.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "cards/loadouts/PointBoosters.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/cards/FurtherRewards.h"
#include "frontend/cards/XUICardInfoTypeA.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/LeaderboardManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr float cardWidth = 80; ///< in layout units

// Empty if the table isn't there or has no group for the place, which callers take as "nothing to
// win here".
std::vector<std::string> FindRewards(const EventItem& event, std::int32_t place)
{
    const EventRewardTable* table = LeaderboardManager::Instance()->GetRewardTable(event.rewardTable);
    const EventRewardTable::RewardGroup* group = table ? table->GetGroupForPosition(place) : nullptr;
    return group ? group->rewards : std::vector<std::string>();
}

/// That which stands for all steps of it: the first level, which not every chain has, or else its base.
std::string FindBoosterCard(const std::string& booster)
{
    // For a booster "X" this is "X_1_1".
    const std::string firstLevel = booster + "_1_1";
    const EquippableBaseCardDefinition* base = FindPointBoosterBase(CardDefinitionManager::GetCatalogue(), booster);
    // The base is used only if it exists and the first level doesn't. With neither, the first
    // level's ID is returned all the same, so the result is never null or missing.
    return base && !CardDefinitionManager::CardDefinition(firstLevel) ? base->friendlyID : firstLevel;
}

bool GetIsOver(const EventItem& event)
{
    return GetPhase(event).state == EventItem::ActiveState::Finished;
}

Task<> ExplainPointBooster()
{
    co_await ModalDialog_GenericConfirmation::Tell("TX_EVENTMISSION_Leaderboard_PointBooster_InfoTitle",
                                                   "TX_EVENTMISSION_Leaderboard_PointBooster_InfoBody");
}

} // namespace

void XUIEventMissionLeaderboard::WhenBound()
{
    // Runs as a task of the World, not as a routine of this widget, as it needs nothing from it.
    if (buttonInfo)
        buttonInfo->WhenClicked(Bind([] { World::StartTask(ExplainPointBooster()); }));
    if (miniCard)
        miniCard->SetSizeFromWidth(cardWidth);
}

void XUIEventMissionLeaderboard::Configure(Setup newSetup)
{
    // Rows that are already filled keep their old handlers and colours until they are filled
    // again.
    setup = std::move(newSetup);
    if (buttonReward)
        buttonReward->WhenClicked(setup.onClickReward);
}

void XUIEventMissionLeaderboard::Populate(const LiveEvent& event)
{
    // The old fetch has to end first, or its answer could fill the rows with the places of the
    // event shown before.
    fetching.Stop();
    // Has to be reset before ShowReward, which would otherwise look up the new event's reward with
    // the old event's place.
    playerRank = -1;
    nextTry = 0;
    HideRows();
    ShowReward(event.get());
    // An event without a board, or one that hasn't begun, keeps its empty rows, and the player's
    // rank stays -1.
    if (event && event->leaderboard && !event->date.IsInTheFuture())
        fetching = StartRoutine(FetchRows(event));
}

void XUIEventMissionLeaderboard::Follow(const EventItem& event)
{
    // ShowReward stores the new isOver, so this redraws once per change and can be called as often
    // as one likes.
    if (GetIsOver(event) != isOver)
        ShowReward(&event);
}

bool XUIEventMissionLeaderboard::NeedsPlaces() const
{
    // Once a board has come the rank is 0 or more, so this stays false until the next Populate.
    return playerRank < 0 && !fetching.IsRunning() && Time::unscaledTime >= nextTry;
}

// ---- The reward

void XUIEventMissionLeaderboard::ShowReward(const EventItem* event)
{
    // Picks one of four things to show: the point booster while the event isn't over, the player's
    // own reward afterwards, the winner's reward, or just a text on the contest if there is no
    // reward at all.
    const bool isForVIPs = event && event->vipOnlyLeaderboard;
    SafeUI::SetText(uiTextBlockEntriesHeader, isForVIPs ? TextManager::Msg("TX_EVENTMISSION_Leaderboard_VIPOnlyEntries") : "");
    SafeUI::SetVisibility(uiTextBlockEntriesHeader, isForVIPs ? Visible : Collapsed);
    // Stored before the rest, as the choices below go by it, and Follow and ShowRows compare with
    // it later.
    isOver = event && GetIsOver(*event);
    const bool hasBooster = event && !event->pointBoosterGear.empty() && !isOver;
    if (buttonInfo)
        buttonInfo->SetVisibility(hasBooster ? Visible : Collapsed);
    std::vector<std::string> rewards;
    // With rank 3 after the end, these are the rewards for place 3. With -1 or 0, or if his place
    // wins nothing, the list stays empty and the first place is looked up below.
    if (event && isOver && playerRank > 0)
        rewards = FindRewards(*event, playerRank);
    const bool isOwn = !rewards.empty();
    if (event && !hasBooster && !isOwn)
        rewards = FindRewards(*event, 1);
    SafeUI::ShowText(uiTextBlockFurtherRewards, DescribeFurtherRewards(rewards));
    // With a booster the list is empty, yet the card is needed, hence both conditions.
    if (miniCard)
        miniCard->GetSceneObject().RequireComponent<UIElement>().SetVisibility(hasBooster || !rewards.empty() ? Visible : Collapsed);
    if (hasBooster) {
        ShowPointBooster(event->pointBoosterGear);
        return;
    }
    if (rewards.empty()) {
        const LeaderboardCategory category = event ? event->cat : LeaderboardCategory::Unknown;
        SafeUI::SetText(uiTextBlockTitle, TextManager::Msg("TX_EVENTMISSION_Leaderboard_Challenge"));
        if (cardInfo)
            cardInfo->PopulateAsText(
                event ? event->GetResolvedName() : "",
                category == LeaderboardCategory::Personal ? TextManager::Msg("TX_EVENTMISSION_Leaderboard_ContestPersonal")
                : category == LeaderboardCategory::Cartel ? TextManager::Msg("TX_EVENTMISSION_Leaderboard_ContestCartel")
                                                          : "");
        return;
    }
    // The event can't be null here, since rewards are only looked up for an event.
    SafeUI::SetText(uiTextBlockTitle, isOwn ? TextManager::Msg("TX_EVENTMISSION_YourPlace", {{"<VALUE>", FormatNumber(playerRank)}})
                                            : TextManager::Msg(event->showcase ? "TX_EVENTMISSION_Leaderboard_HighScoreReward"
                                                                               : "TX_EVENTMISSION_Leaderboard_EventAward"));
    if (miniCard) {
        miniCard->Populate(FriendlyIDData(rewards.front()));
        miniCard->HideOverlay(); // The amount stands beside it.
        miniCard->HideFooter();
        miniCard->HideCount();
        miniCard->HideIconRank();
        miniCard->EnablePreviewOnClick(XUIMiniCard::DisplayFlags::None);
    }
    if (cardInfo)
        cardInfo->Populate(rewards.front());
}

void XUIEventMissionLeaderboard::ShowPointBooster(const std::string& booster) const
{
    const std::string card = FindBoosterCard(booster);
    // Asked for the arena's mission type; a result below 1 gets the text for no bonus.
    const std::int32_t bonus = GetEventPointBoosterBonus(booster, MissionWords::arenaMissionType);
    SafeUI::SetText(uiTextBlockTitle, TextManager::Msg("TX_EVENTMISSION_Leaderboard_PointBooster"));
    if (miniCard) {
        miniCard->Populate(card);
        miniCard->HideEquipped();
        miniCard->HideFooter();
        miniCard->HideCount();
        miniCard->HideIconRank();
        miniCard->HideNew();
        miniCard->EnablePreviewOnClick(XUIMiniCard::DisplayFlags::ShowPointBoosterLevels);
    }
    if (cardInfo)
        cardInfo->Populate(FriendlyIDData(card),
                           UIPalette::Expand(bonus < 1 ? TextManager::Msg("TX_EVENTMISSION_Leaderboard_PointBooster_None")
                                                       : TextManager::Msg("TX_EVENTMISSION_Leaderboard_PointBooster_Equipped",
                                                                          {{"<VALUE>", FormatNumber(bonus)}})));
}

// ---- The places

void XUIEventMissionLeaderboard::HideRows()
{
    // Goes through all rows, the player's at the end included, so none keeps a place of an earlier
    // event.
    for (const XUIPanelLeaderboardEntryItem* row : rows)
        row->GetSceneObject().RequireComponent<UIElement>().SetVisibility(setup.emptyRows);
}

// Takes the event by value, so that it lives on while the request is waited for.
Task<> XUIEventMissionLeaderboard::FetchRows(LiveEvent event)
{
    // After a failure at 100, NeedsPlaces says no until 120. The rank stays -1, so that it can say
    // yes from then on.
    constexpr double pauseAfterFailure = 20;

    const UIHelper::ServerWaitScope wait;
    if (const std::shared_ptr<const MetaLB> board = co_await event->leaderboard->RequestTopN(event->date))
        ShowRows(*event, *board);
    else
        nextTry = Time::unscaledTime + pauseAfterFailure;
}

void XUIEventMissionLeaderboard::ShowRows(const EventItem& event, const MetaLB& board)
{
    // From "not known yet" to "has none". The lambda raises it again if it comes across the
    // player.
    playerRank = 0;
    const auto show = [&](XUIPanelLeaderboardEntryItem& row, const MetaLBSlot& slot, std::int32_t position) {
        row.Populate({.slot = slot,
                      .position = position,
                      .category = event.cat,
                      .commodityType = event.GetBoardCommodity(),
                      .eventType = event.type,
                      .theme = event.theme,
                      .showMenu = false,
                      .playerDataType = LoadoutPanelType::EventTheme},
                     setup.onClickEntry);
        row.GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
        // Place 1 is odd and takes the first colour, place 2 the second.
        if (setup.colours)
            row.SetBackgroundColour(position % 2 == 1 ? setup.colours->first : setup.colours->second);
        if (GetIsPlayer(slot, event.cat))
            playerRank = position;
    };
    // The last row is kept free for the player: with 4 rows and 10 places, only places 1 to 3 are
    // shown. Adding 1 to i, rather than taking 1 from the size, keeps the unsigned count from
    // wrapping if there are no rows.
    for (std::size_t i = 0; i + 1 < rows.size() && i < board.topN.size(); ++i)
        show(*rows[i], board.topN[i], static_cast<std::int32_t>(i) + 1);
    const auto own = std::ranges::find_if(board.aroundUs, [&](const MetaLBSlot& slot) { return GetIsPlayer(slot, event.cat); });
    // Only if the rows above don't have him already. If he is fifth and they end at 3, he gets the
    // last row with board.rank as his place; otherwise that row stays as HideRows left it.
    if (playerRank == 0 && board.rank > 0 && own != board.aroundUs.end() && !rows.empty())
        show(*rows.back(), *own, board.rank);
    if (isOver) // What he has won is known only now.
        ShowReward(&event);
}

#include "frontend/events/screen/XUIEventMissionLeaderboard.described.h"
