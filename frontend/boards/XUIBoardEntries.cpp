#include "frontend/boards/XUIBoardEntries.h"

#include "flow/menus/MenuController.h"
#include "player/ProfileManager.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIPanel.h"

namespace
{

using Place = XUIPanelLeaderboardEntryItem::Place;

bool IsPlayers(const MetaLBSlot& slot, LeaderboardCategory category)
{
    const ProfileManager& player = *ProfileManager::Instance();
    return slot.profileID.Valid() &&
           slot.profileID == (category == LeaderboardCategory::Cartel ? player.GetProfile().cartelUID : player.GetAnalID());
}

std::vector<Place> GetPlaces(const MetaLB& page, const Place& look)
{
    std::vector<Place> places;
    const auto add = [&](const MetaLBSlot& slot, std::int32_t position, bool addSpacer) {
        places.push_back(look);
        places.back().slot = slot;
        places.back().position = position;
        places.back().addSpacer = addSpacer;
    };
    for (const MetaLBSlot& slot : page.topN)
        add(slot, static_cast<std::int32_t>(places.size()) + 1, false);
    const auto own = std::ranges::find_if(page.aroundUs, [&](const MetaLBSlot& slot) { return IsPlayers(slot, look.category); });
    if (std::ssize(page.topN) < page.rank && own != page.aroundUs.end())
        add(*own, page.rank, true);
    return places;
}

} // namespace

void XUIBoardEntries::Show(const MetaLB* page, const Place& look, Callback<void(XUIPanelLeaderboardEntryItem& row)> onClick)
{
    playersRow = nullptr;
    rows.Show<XUIPanelLeaderboardEntryItem>(
        page ? GetPlaces(*page, look) : std::vector<Place>(), *uiStackPanel, *MenuController::uiPrefabs()->prefabPanelLeaderboardEntryItem,
        [](const Place& place) { return place.slot.profileID.Text(); },
        [&](XUIPanelLeaderboardEntryItem& row, const Place& place) {
            row.Populate(place, onClick);
            if (row.GetIsHighlighted())
                playersRow = &row;
        });
    ShowTimes();
    ScrollToTop(true);
    inView.Refresh();
}

/// Of those with equal values, how much later each was there than the first.
void XUIBoardEntries::ShowTimes() const
{
    std::size_t first = 0;
    for (std::size_t i = 1; i < rows.GetCount(); ++i) {
        const MetaLBSlot& base = GetRow(first).GetPlace().slot;
        const MetaLBSlot& previous = GetRow(i - 1).GetPlace().slot;
        const MetaLBSlot& slot = GetRow(i).GetPlace().slot;
        if (slot.value != base.value || GetRow(i).GetPlace().addSpacer)
            first = i;
        else if (std::min({base.timeStamp, previous.timeStamp, slot.timeStamp}) > ServerTime() && slot.timeStamp != base.timeStamp)
            GetRow(i).ShowTime(slot.timeStamp, previous.timeStamp, base.timeStamp);
    }
}

void XUIBoardEntries::Select(const XUIPanelLeaderboardEntryItem* selected) const
{
    for (std::size_t i = 0; i < rows.GetCount(); ++i)
        GetRow(i).SetSelected(&GetRow(i) == selected);
}

void XUIBoardEntries::ScrollToPlayer() const
{
    if (playersRow)
        uiScrollViewer->SetTargetPosition({0, -playersRow->GetSceneObject().RequireComponent<UIElement>().GetFinalRect().y}, false);
}

void XUIBoardEntries::ScrollToTop(bool immediate) const
{
    uiScrollViewer->SetTargetPosition({}, immediate);
}

#include "frontend/boards/XUIBoardEntries.described.h"
