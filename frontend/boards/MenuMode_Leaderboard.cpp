#include "frontend/boards/MenuMode_Leaderboard.h"

#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/boards/LeaderboardItem.h"
#include "frontend/boards/XUIBoardEntries.h"
#include "frontend/boards/XUIBoardWinner.h"
#include "frontend/boards/XUIPanelLeaderboardRewardItem.h"
#include "frontend/cards/FurtherRewards.h"
#include "frontend/events/EventRequest.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/framework/panels/UIUniformGrid.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/links/LinkTarget.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"
#include "ui/widgets/pictures/XUIRemoteImageLoader.h"

using enum UIElement::VisibilityType;

namespace
{

const MenuModeRegistration<MenuMode_Leaderboard> registration(MenuModes::leaderboard);

constexpr std::array categories{LeaderboardCategory::Personal, LeaderboardCategory::Cartel}; // In the order of the buttons.
constexpr const char* titleOwner = "MenuMode_Leaderboard";

const LinkTarget link("LEADERBOARD", [](const Link& words) -> std::optional<LinkWay> {
    if (words.words.empty() || MenuController::GetMode() == MenuModes::leaderboard || !LinkTarget::CanGoTo(MenuModes::leaderboard))
        return std::nullopt;
    const std::string page(words.GetPage());
    return LinkWay{.onLeave = Bind([page] {
                       if (page == "CLAN" || page == "PERSONAL")
                           MenuMode_Leaderboard::activeCategory =
                               page == "CLAN" ? LeaderboardCategory::Cartel : LeaderboardCategory::Personal;
                       LinkTarget::GoTo({MenuModes::leaderboard});
                   })};
});

} // namespace

// ---- A visit

std::vector<std::string> MenuMode_Leaderboard::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_Leaderboard.prefab"};
}

void MenuMode_Leaderboard::Awake()
{
    MenuMode::Awake();
    imageRewardLoader = std::make_shared<XUIRemoteImageLoader>();
    imageRewardLoader->Bind(elements.uiImageRewardBkgnd, "LeaderboardReward:Reward", true);
    elements.buttonEntriesMe->WhenClicked(Bind(this, [](MenuMode_Leaderboard& self) { self.elements.entries->ScrollToPlayer(); }));
    elements.buttonEntriesTop->WhenClicked(Bind(this, [](MenuMode_Leaderboard& self) { self.elements.entries->ScrollToTop(); }));
    elements.buttonEntriesRefresh->WhenClicked(Bind<&MenuMode_Leaderboard::Refresh>(this));
    for (std::size_t i = 0; i < elements.buttonBoards.size(); ++i)
        elements.buttonBoards[i]->GetButton().WhenClicked(Bind(this, [i](MenuMode_Leaderboard& self) {
            if (i >= self.boards.size() || self.boards[i] != self.board)
                self.ShowBoard(i);
            else if (!self.showsLastSeason && !self.IsLoading())
                self.ShowLastWinner();
        }));
    for (std::size_t i = 0; i < std::min(categories.size(), elements.buttonCategories.size()); ++i)
        elements.buttonCategories[i]->GetButton().WhenClicked(
            Bind(this, [i](MenuMode_Leaderboard& self) { self.ShowCategory(categories[i]); }));
}

void MenuMode_Leaderboard::Begin(int prevMode)
{
    MenuMode::Begin(prevMode);
    eventItem = MenuController::RequestOf<EventRequest>().event;
    GameFlowController::ShowDefaultCamera(false);
    MenuController::ShowBackgroundImage(MenuController::BackgroundImage::Frontend);
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        strip->SetupView(MenuOverlay_TopStrip::View::Title);
        strip->SetupTitle(titleOwner, {.usesState = true});
        strip->Show();
        strip->ShowBackButton(TextManager::Msg("TX_TOPSTRIP_Back"));
    }
    ShowBoards();
    Populate();
}

void MenuMode_Leaderboard::End(int nextMode)
{
    Leave();
    MenuController::HideBackgroundImage();
    MenuMode::End(nextMode);
}

void MenuMode_Leaderboard::Shutdown()
{
    Leave();
    MenuMode::Shutdown();
}

void MenuMode_Leaderboard::Leave()
{
    std::exchange(load, {}).Stop();
    if (elements.winner)
        elements.winner->Hide();
    if (elements.entries)
        elements.entries->Show(nullptr, {});
    if (elements.firstReward)
        elements.firstReward->CleanUp();
    if (imageRewardLoader)
        imageRewardLoader->CleanUp();
}

void MenuMode_Leaderboard::Update()
{
    const std::int64_t second = UnixTimeSeconds(ServerClock::GetServerTime());
    if (std::exchange(shownSecond, second) == second)
        return;
    if (board && board->GetLBFetchDate() != shownSeason)
        Populate();
    else
        ShowTimeLeft();
}

void MenuMode_Leaderboard::ShowTimeLeft()
{
    MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (!strip)
        return;
    std::string text = board ? board->GetTimeRemainingAsText() : "";
    if (eventItem) {
        const ServerTime::Span left = eventItem->GetEnd().SpanToServer();
        text = left > ServerTime::Span::zero()
                   ? TextManager::Msg("TX_LEADERBOARD_EventRewards_TimeRemaining", {{"<VALUE>", FormatTimeCountdown(left)}})
                   : TextManager::Msg("TX_LEADERBOARD_EventRewards_Finished");
    }
    strip->PopulateTitleState(titleOwner, text);
}

// ---- Which board

LeaderboardCategory MenuMode_Leaderboard::GetDisplayCategory() const
{
    return eventItem ? eventItem->cat : *activeCategory;
}

void MenuMode_Leaderboard::ShowCategory(LeaderboardCategory category)
{
    if (category == activeCategory)
        return;
    activeCategory = category;
    ShowBoards();
    Populate();
}

void MenuMode_Leaderboard::ShowBoards()
{
    boards.clear();
    if (!eventItem)
        for (const std::string& code : MetaConstsManager::metaConsts->leaderboardsIDs_List)
            if (const auto each = LeaderboardItem::Find(code); each && each->cat == activeCategory)
                boards.push_back(each);
    boards.resize(std::min(boards.size(), elements.buttonBoards.size()));
    board = boards.empty() ? nullptr : boards.front();
    elements.uiElementBoards->SetVisibility(eventItem ? Collapsed : Visible);
    elements.uiElementBoards->GetSceneObject().RequireComponent<UIUniformGrid>().SetColumns(static_cast<int>(boards.size()));
    for (std::size_t i = 0; i < elements.buttonBoards.size(); ++i) {
        XUIButtonSecondaryA& button = *elements.buttonBoards[i];
        button.SetVisibility(i < boards.size() ? Visible : Collapsed);
        if (i >= boards.size())
            continue;
        button.SetTitle(TextManager::Msg(fmt::format("TX_LEADERBOARD_{}_ButtonText", boards[i]->code)));
        button.SetIcon(GetCommodityAtlasSprite(boards[i]->commodity, {.ensureGreyscale = true}));
    }
    for (std::size_t i = 0; i < std::min(categories.size(), elements.buttonCategories.size()); ++i) {
        elements.buttonCategories[i]->SetVisibility(eventItem ? Collapsed : Visible);
        elements.buttonCategories[i]->ShowHighlighted(categories[i] == activeCategory);
    }
}

void MenuMode_Leaderboard::ShowBoard(std::size_t button)
{
    if (button >= boards.size())
        return;
    board = boards[button];
    Populate();
}

void MenuMode_Leaderboard::Refresh()
{
    const std::shared_ptr<LeaderboardEntries> places = eventItem ? eventItem->leaderboard : board ? board->entries : nullptr;
    if (places)
        places->ForceOutOfDate();
    Populate();
}

void MenuMode_Leaderboard::Populate()
{
    std::exchange(load, {}).Stop();
    shownSeason = board ? board->GetLBFetchDate() : ServerTime();
    lastSeason = nullptr;
    elements.entries->Show(nullptr, {});
    elements.winner->Hide();
    elements.uiElementRewards->SetVisibility(Hidden);
    for (XUIButtonHelper* button : {elements.buttonEntriesMe.Get(), elements.buttonEntriesTop.Get(), elements.buttonEntriesRefresh.Get()})
        if (button)
            button->EnableButton(false);
    for (std::size_t i = 0; i < boards.size(); ++i)
        elements.buttonBoards[i]->ShowHighlighted(boards[i] == board);
    const bool isCartel = GetDisplayCategory() == LeaderboardCategory::Cartel;
    elements.uiTextBlockEntriesHeaderGroup->SetText(
        TextManager::Msg(isCartel ? "TX_LEADERBOARD_Legend_Cartel" : "TX_LEADERBOARD_Legend_Player"));
    const bool isThere = eventItem || board;
    elements.uiTextBlockBoardPrompt->SetText(TextManager::Msg(isThere ? "TX_LEADERBOARD_Fetching" : "TX_LEADERBOARD_EmptyBoard"));
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance())
        strip->PopulateTitle(titleOwner, eventItem ? eventItem->GetResolvedName()
                                         : board   ? TextManager::Msg(fmt::format("TX_LEADERBOARD_{}_HeaderName", board->code))
                                                   : "");
    ShowTimeLeft();
    if (eventItem)
        load = StartCoroutine(LoadEvent(eventItem));
    else if (board)
        load = StartCoroutine(LoadBoard(board));
}

// ---- What is on it

Task<> MenuMode_Leaderboard::LoadBoard(std::shared_ptr<const LeaderboardItem> shown)
{
    const UIHelper::ServerWaitScope wait;
    const std::shared_ptr<const MetaLB> page = co_await shown->RequestTopN(0);
    if (shown->GetMaxHistory() > 0)
        lastSeason = co_await shown->RequestTopN(1);
    ShowEntries(page.get(), shown->commodity, true);
    ShowLastWinner();
}

Task<> MenuMode_Leaderboard::LoadEvent(std::shared_ptr<const EventItem> shown)
{
    const UIHelper::ServerWaitScope wait;
    const std::shared_ptr<const MetaLB> page = shown->leaderboard ? co_await shown->leaderboard->RequestTopN(shown->date) : nullptr;
    const bool hasRewards = LeaderboardManager::Instance()->GetRewardTable(shown->rewardTable) != nullptr;
    ShowEntries(page.get(), shown->GetBoardCommodity(), !hasRewards);
    if (hasRewards)
        ShowRewards(page ? page->rank : -1);
    else if (elements.entries->GetCount() > 0)
        OnClickEntryPanel(elements.entries->GetRow(0));
}

void MenuMode_Leaderboard::ShowEntries(const MetaLB* page, const std::string& commodity, bool isTouchable)
{
    XUIPanelLeaderboardEntryItem::Place look{.category = GetDisplayCategory(), .commodityType = commodity};
    if (eventItem) {
        look.eventType = eventItem->type;
        look.theme = eventItem->theme;
        look.playerDataType = LoadoutPanelType::EventTheme;
    }
    const auto onClick =
        isTouchable ? Bind<&MenuMode_Leaderboard::OnClickEntryPanel>(this) : Callback<void(XUIPanelLeaderboardEntryItem&)>();
    elements.entries->Show(page, look, onClick);
    const bool hasRows = elements.entries->GetCount() > 0;
    const bool hasFailed = !page && (!eventItem || eventItem->leaderboard);
    elements.uiTextBlockBoardPrompt->SetText(
        hasRows ? "" : TextManager::Msg(hasFailed ? "TX_LEADERBOARD_NotFetched" : "TX_LEADERBOARD_EmptyBoard"));
    elements.buttonEntriesMe->EnableButton(elements.entries->GetPlayersRow() != nullptr);
    elements.buttonEntriesTop->EnableButton(hasRows);
    elements.buttonEntriesRefresh->EnableButton();
}

/// Several may have been equally good.
void MenuMode_Leaderboard::ShowLastWinner()
{
    showsLastSeason = true;
    elements.entries->Select(nullptr);
    std::vector<MetaLBSlot> winners;
    if (lastSeason)
        std::ranges::copy_if(lastSeason->topN, std::back_inserter(winners),
                             [&](const MetaLBSlot& slot) { return slot.value == lastSeason->topN.front().value; });
    elements.winner->Show({.slots = std::move(winners),
                           .category = board->cat,
                           .commodity = board->commodity,
                           .prompt = TextManager::Msg("TX_LEADERBOARD_LastSeasonWinner"),
                           .crown = board->ExtractRewardCrownID()});
}

void MenuMode_Leaderboard::OnClickEntryPanel(XUIPanelLeaderboardEntryItem& row)
{
    showsLastSeason = false;
    elements.entries->Select(&row);
    const XUIPanelLeaderboardEntryItem::Place& place = row.GetPlace();
    elements.winner->Show({.slots = {place.slot},
                           .category = place.category,
                           .commodity = eventItem ? eventItem->commodityFID : board->commodity,
                           .prompt = TextManager::Msg("TX_LEADERBOARD_ThisSeasonEntry", {{"<VALUE>", FormatNumber(place.position)}})});
}

/// The first places are shown large.
void MenuMode_Leaderboard::ShowRewards(std::int32_t rank)
{
    const EventRewardTable* table = LeaderboardManager::Instance()->GetRewardTable(eventItem->rewardTable);
    elements.uiElementRewards->SetVisibility(Visible);
    imageRewardLoader->LoadRemoteImage(MetaConstsManager::metaConsts->leaderboardsEvent_RewardBkgndExtPath);
    const EventRewardTable::RewardGroup* first = table->GetGroup(0);
    if (first && !first->rewards.empty())
        elements.firstReward->Populate(first->rewards.front());
    else
        elements.firstReward->CleanUp();
    elements.uiTextBlockFurtherRewards->SetText(first ? DescribeFurtherRewards(first->rewards) : "");
    const std::span all(table->groups);
    rewards.Show<XUIPanelLeaderboardRewardItem>(
        all.subspan(std::min<std::size_t>(all.size(), 1)), *elements.uiStackPanelRewards,
        *MenuController::uiPrefabs()->prefabPanelLeaderboardRewardItem,
        [](const EventRewardTable::RewardGroup& group) { return fmt::format("{}-{}", group.min, group.max); },
        [rank](XUIPanelLeaderboardRewardItem& row, const EventRewardTable::RewardGroup& group) {
            constexpr std::int32_t indent = 16;
            const bool isReached = rank >= 1 && group.GetWithinRange(rank); // Nobody gets those below, too.
            row.Populate(group.max, group.rewards);
            row.ShowHighlighted(isReached);
            const std::int32_t margin = isReached ? 0 : indent;
            row.GetSceneObject().RequireComponent<UIElement>().SetMargin({.left = margin, .right = margin});
            if (isReached)
                row.ShowAnimated();
        });
}

#include "frontend/boards/MenuMode_Leaderboard.described.h"
