/*
 * Fills a list with the day's and the season's challenges and keeps it in order while time passes.
 * Whether uiGridChallengePositioner is set decides the layout: with it there are daily panels and
 * pools side by side, without it a single column. ModeBegin makes the panels, ModeUpdate drives
 * their motion and checks the clock once a second, and ModeEnd destroys them. Each change of order
 * goes through RefreshSeasonGrid, which places existing panels anew and reuses the headers.
 */
#include "frontend/challenges/XUIChallengesPanel.h"

#include "engine/World.h"
#include "frontend/challenges/ChallengeManager.h"
#include "frontend/challenges/MenuMode_Challenge.h"
#include "frontend/challenges/XUIChallengePanel.h"
#include "server/ServerClock.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

constexpr float slideWidth = 480; ///< in layout units

/// What he can collect, what he can do, with the newest pool first, what comes later, and what is over.
int GetColumnKey(const XUIChallengePanel& panel)
{
    // Lower keys come first. With open pools 1 to 3 and a locked pool 4, the keys are -1000 for
    // what can be collected, then -3, -2, -1, then 1004, and 9999 for what is over. Pool numbers
    // have to stay below 1000, or the groups would run into each other.
    constexpr int collectable = -1000, locked = 1000, over = 9999;

    const int pool = panel.GetChallenge().place.pool;
    const ChallengeManager& manager = *ChallengeManager::Instance();
    if (panel.IsLocked())
        return locked + pool;
    // Has to come before the test for completion, since a collected challenge that still counts as
    // complete would otherwise go to the front.
    if (panel.RewardCollected())
        return over;
    return IsComplete(manager.GetCurrent(), panel.GetChallenge().challenge, panel.GetChallenge().place) ? collectable : -pool;
}

// Has to stay above each locked pool's number plus one, or that pool would be taken for finished
// and hidden.
constexpr int overKey = 1000;

/// What is open is a group, and so is each pool that isn't yet.
int GetPoolKey(const XUIChallengePanel& panel)
{
    // The added one keeps a locked pool 0 apart from key 0, which belongs to the open challenges.
    return panel.IsLocked() ? panel.GetChallenge().place.pool + 1 : panel.IsKnownComplete() ? overKey : 0;
}

std::vector<Ref<XUIChallengePanel>> Sort(std::vector<Ref<XUIChallengePanel>> panels, int (*getKey)(const XUIChallengePanel&))
{
    // Works on a copy, so the member list keeps its own order. Being stable, it leaves panels with
    // equal keys in that order.
    std::ranges::stable_sort(panels, {}, [getKey](const Ref<XUIChallengePanel>& panel) { return getKey(*panel); });
    return panels;
}

} // namespace

void XUIChallengePanelPoolInfo::Show(const std::string& title, const std::string& info, bool isLocked) const
{
    const Color colour = isLocked ? UIPalette::cGyLL : UIPalette::cW;
    uiTextBlockTitle->SetText(title);
    uiTextBlockInfo->SetText(info);
    uiTextBlockTitle->SetFontColour(colour);
    uiTextBlockInfo->SetFontColour(colour);
    uiImageIcon->SetVertexColour(colour);
}

// ---- A visit

void XUIChallengesPanel::WhenBound()
{
    // Both buttons are optional, so either may be null.
    for (XUIButtonHelper* button : {buttonCloseList.Get(), buttonBesideList.Get()})
        if (button)
            button->WhenClicked(Bind<&XUIChallengesPanel::Close>(this));
}

void XUIChallengesPanel::Close()
{
    // There is no host before the first ModeBegin.
    if (host)
        host->ShowTab(MenuMode_Challenge::challenges, false);
}

void XUIChallengesPanel::ModeBegin(MenuMode_Challenge& parentMode, const std::optional<ChallengeSeason>& newSeason)
{
    host = &parentMode;
    // No real second matches this, so the first ModeUpdate brings the times up to date.
    shownSecond = -1;
    season = newSeason;
    isShown = false;
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(VisibilityType::Hidden);
    if (!season)
        return;
    if (uiGridChallengePositioner)
        PopulateDaily();
    // Numbers the panels in progress across both lists. If two daily ones are in progress, the
    // first season panel gets 2, and the next one gets 3 only if that first one is in progress as
    // well.
    int counting =
        static_cast<int>(std::ranges::count_if(dailyPanels, &XUIChallengePanel::IsInProgress, &Ref<XUIChallengePanel>::operator*));
    for (SeasonChallenge& challenge : ChallengeManager::GetSeasonChallenges(*season)) {
        auto& panel = Widget::Make<XUIChallengePanel>(*prefabChallengePanel, uiGridSeasonChallengeLayout->GetTransform());
        panel.Show(parentMode, std::move(challenge), counting);
        counting += panel.IsInProgress();
        seasonPanels.emplace_back(&panel);
    }
    RefreshSeasonGrid();
    uiScrollViewerSeason->SetFocusPosition({});
}

void XUIChallengesPanel::PopulateDaily()
{
    // Also runs when the day changes during a visit, so the old panels go first. The exchange
    // leaves the member list empty for the new ones.
    for (XUIChallengePanel* panel : std::exchange(dailyPanels, {}))
        World::Destroy(&panel->GetSceneObject());
    shownDay = ChallengeManager::Instance()->GetDay();
    std::int32_t points = 0;
    for (SeasonChallenge& challenge : ChallengeManager::GetDailyChallenges(*season)) {
        points += challenge.challenge.points;
        const auto number = dailyPanels.size();
        auto& panel = Widget::Make<XUIChallengePanel>(*prefabChallengePanel, uiGridChallengePositioner->GetTransform());
        panel.Show(*host, std::move(challenge), static_cast<int>(number));
        // Two stand in each row: numbers 0 and 1 in row 0, number 2 in row 1. If there are exactly
        // three, the last one spans both columns.
        panel.GetUIElement().SetRow(static_cast<std::uint16_t>(number / 2));
        panel.GetUIElement().SetColumn(number % 2);
        dailyPanels.emplace_back(&panel);
    }
    if (dailyPanels.size() == 3)
        dailyPanels.back()->GetUIElement().SetColumnSpan(2);
    SafeUI::SetText(uiTextBlockInfoDaily, std::to_string(points));
}

void XUIChallengesPanel::ModeUpdate()
{
    // The flag is cleared first and set again by panels that still move, so the loop ends by
    // itself once all have come to rest. BeginMotion starts it again.
    if (std::exchange(isMoving, false))
        for (const auto* panels : {&dailyPanels, &seasonPanels})
            for (XUIChallengePanel* panel : *panels)
                isMoving |= panel->Move();
    // The exchange stores the new second while comparing it with the old one, so the texts are
    // made at most once for each second and not with each update.
    if (const std::int64_t second = UnixTimeSeconds(ServerClock::GetServerTime()); std::exchange(shownSecond, second) != second)
        UpdateTimes();
}

void XUIChallengesPanel::UpdateTimes()
{
    if (uiGridChallengePositioner) { // Or nothing begins anew with the day.
        uiTextBlockTimeRemaining->SetText(
            TextManager::Msg("TX_Chlng_DayRemain", {{"<TIME>", FormatTimeShort(ChallengeManager::DailyChallengeTimeRemaining())}}));
        // The server's day may change while the list is open, and then the daily panels are
        // replaced on the spot.
        if (shownDay != ChallengeManager::Instance()->GetDay())
            PopulateDaily();
    }
    bool hasOpened = false;
    // The |= calls ShowIfOpened on each panel. A short-circuiting || would skip the rest after the
    // first that opened.
    for (XUIChallengePanel* panel : seasonPanels)
        hasOpened |= panel->ShowIfOpened();
    if (hasOpened)
        RefreshSeasonGrid();
}

void XUIChallengesPanel::ModeEnd()
{
    for (const auto* panels : {&dailyPanels, &seasonPanels})
        for (XUIChallengePanel* panel : *panels)
            World::Destroy(&panel->GetSceneObject());
    for (XUIChallengePanelPoolInfo* header : headers)
        World::Destroy(&header->GetSceneObject());
    dailyPanels.clear();
    seasonPanels.clear();
    headers.clear();
}

int XUIChallengesPanel::RewardsWaiting() const
{
    return static_cast<int>(
        std::ranges::count_if(seasonPanels, [](const Ref<XUIChallengePanel>& panel) { return panel->RewardWaiting(); }));
}

// ---- Order

XUIChallengePanelPoolInfo& XUIChallengesPanel::MakeHeader()
{
    // Headers are kept from one refresh to the next, and a new one is made only when all are in
    // use. The reference stays valid when the list grows, as it points to the widget and not to
    // the list's entry.
    if (usedHeaders == headers.size())
        headers.emplace_back(&Widget::Make<XUIChallengePanelPoolInfo>(*prefabPoolInfo, uiGridSeasonChallengeLayout->GetTransform()));
    XUIChallengePanelPoolInfo& header = *headers[usedHeaders++];
    header.GetSceneObject().RequireComponent<UIElement>().SetVisibility(VisibilityType::Visible);
    return header;
}

void XUIChallengesPanel::RefreshSeasonGrid()
{
    // Takes back all headers and collapses them. MakeHeader then shows just those the new
    // arrangement needs, so none is left over from the one before.
    usedHeaders = 0;
    for (XUIChallengePanelPoolInfo* header : headers)
        header->GetSceneObject().RequireComponent<UIElement>().SetVisibility(VisibilityType::Collapsed);
    uiGridChallengePositioner ? ArrangePools() : ArrangeColumn();
}

void XUIChallengesPanel::ArrangeColumn()
{
    std::uint16_t row = 0;
    const XUIChallengePanel* nextLocked = nullptr;
    for (XUIChallengePanel* panel : Sort(seasonPanels, &GetColumnKey)) {
        // Rows are given only to listed panels, so they follow one another without gaps. Of the
        // locked ones, the loop merely remembers which starts first.
        const bool isListed = !panel->IsLocked() && !panel->RewardCollected();
        panel->GetUIElement().SetVisibility(isListed ? VisibilityType::Visible : VisibilityType::Collapsed);
        if (isListed)
            panel->GetUIElement().SetRow(row++);
        else if (panel->IsLocked() && (!nextLocked || panel->GetChallenge().start < nextLocked->GetChallenge().start))
            nextLocked = panel;
    }
    // A single header below the list tells when the next challenge opens, however many are still
    // locked.
    if (nextLocked) {
        XUIChallengePanelPoolInfo& header = MakeHeader();
        header.Show(TextManager::Msg("TX_Chlng_AddedIn"), FormatTimeShort(nextLocked->GetChallenge().TimeToUnlock()), true);
        header.GetSceneObject().RequireComponent<UIElement>().SetRow(row++);
    }
    // After the increments, row is the number of rows used. An empty list still defines one.
    uiGridSeasonChallengeLayout->SetRowDefinitions(
        std::vector<UIGridRow>(std::max<std::size_t>(row, 1), {.height = {.unit = UIGridUnitType::Auto}}));
}

void XUIChallengesPanel::ArrangePools()
{
    constexpr std::uint16_t firstRow = 1; ///< below the headers

    // Sorting brings equal keys together. The loop relies on this, as it begins a new group
    // whenever the key changes.
    const std::vector<Ref<XUIChallengePanel>> panels = Sort(seasonPanels, &GetPoolKey);
    std::vector<UIGridColumn> columns;
    // No key is negative, so the first visible panel begins a group.
    int group = -1;
    std::size_t inGroup = 0;
    for (XUIChallengePanel* panel : panels) {
        const int key = GetPoolKey(*panel);
        panel->GetUIElement().SetVisibility(key == overKey ? VisibilityType::Hidden : VisibilityType::Visible);
        if (key == overKey)
            continue;
        // Three open challenges fill columns 0 and 1. The next group then puts its space in column
        // 2, and its header and first panels in column 3.
        if (key != group) {
            constexpr float space = 32;
            if (!columns.empty())
                columns.push_back({.width = {.unit = UIGridUnitType::Pixel, .value = space}});
            group = key;
            inGroup = 0;
            std::int32_t points = 0;
            // Adds up the whole group in advance, since the header is written at its first panel.
            for (const XUIChallengePanel* other : panels)
                points += GetPoolKey(*other) == key ? other->GetChallenge().challenge.points : 0;
            XUIChallengePanelPoolInfo& header = MakeHeader();
            header.Show(key == 0 ? TextManager::Msg("TX_Chlng_Season_Active")
                                 : fmt::format("{} {}", TextManager::Msg("TX_Chlng_ActiveIn"),
                                               FormatTimeShort(panel->GetChallenge().TimeToUnlock())),
                        std::to_string(points), key != 0);
            // The column doesn't exist yet: it's the one that the group's first panel adds just
            // below. The header's column therefore has to be set before that.
            header.GetSceneObject().RequireComponent<UIElement>().SetColumn(static_cast<std::uint16_t>(columns.size()));
        }
        // Each column holds two panels, one above the other, so each even place in the group opens
        // a new one.
        if (inGroup % 2 == 0)
            columns.push_back({.width = {.unit = UIGridUnitType::Auto}});
        panel->GetUIElement().SetRow(static_cast<std::uint16_t>(firstRow + inGroup % 2));
        panel->GetUIElement().SetColumn(static_cast<std::uint16_t>(columns.size() - 1));
        ++inGroup;
    }
    uiGridSeasonChallengeLayout->SetColumnDefinitions(columns);
}

// ---- Coming and going

void XUIChallengesPanel::OnGainFocus()
{
    // Has to be set before the slide, whose end hides the list if this is false.
    isShown = true;
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(VisibilityType::Visible);
    RefreshSeasonGrid(); // What he has collected is over.
    Slide(true);
}

void XUIChallengesPanel::OnLoseFocus()
{
    isShown = false;
    // With a sliding element the list stays visible until the slide has ended. Without one, Slide
    // does nothing, so it has to be hidden here.
    if (uiElementSlide)
        Slide(false);
    else
        GetSceneObject().RequireComponent<UIElement>().SetVisibility(VisibilityType::Hidden);
}

void XUIChallengesPanel::Slide(bool in)
{
    if (!uiElementSlide)
        return;
    // Opening and closing move the same element, so a slide still running is cancelled before the
    // other direction starts.
    Tween::Cancel(uiElementSlide->GetSceneObject());
    Tween::Start<float>(uiElementSlide->GetSceneObject(),
                        {.from = in ? slideWidth : 0,
                         .to = in ? 0 : slideWidth,
                         .duration = in ? 0.25f : 0.15f,
                         .ease = in ? Ease::OutCubic : Ease::InCubic,
                         .time = TweenTime::Real,
                         .step = Bind(uiElementSlide.Get(), [](UIElement& self, float x) { self.SetOffset({x, 0}); }),
                         .done = Bind(this, [](XUIChallengesPanel& self) {
                             // Asks for the current state and not for the direction, so a list
                             // that is shown stays visible at the end of its slide.
                             if (!self.isShown)
                                 self.GetSceneObject().RequireComponent<UIElement>().SetVisibility(VisibilityType::Hidden);
                         })});
}

#include "frontend/challenges/XUIChallengesPanel.described.h"
