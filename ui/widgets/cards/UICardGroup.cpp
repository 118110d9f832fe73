/*
 * Shows one group of a card list as a grid under a header. Cards are kept as items in three lists;
 * LayoutCards numbers them and gathers the unhidden ones in cells, whose order fixes line and
 * place. Update creates small cards only for cells in view, and a GridImageQueue loads their
 * pictures and may destroy them again while the items stay. SortAndGlide reads the old places,
 * lays out anew and animates between the two. Adding or hiding items alone doesn't change the
 * cells until the next layout.
 */
#include "ui/widgets/cards/UICardGroup.h"

#include <algorithm>
#include <numeric>

#include "flow/menus/MenuController.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/GameCulture.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/cards/GridImageQueue.h"
#include "ui/widgets/cards/XUICardGroupPanel.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

constexpr float linePadding = 16;          // between the lines, in layout units
constexpr float usualSortDuration = 0.75f; // in seconds
// The limit for one Update of one group, so a view with ten empty cells is filled over five
// frames.
constexpr int cardsPerFrame = 2;
// Lifts a returning card above the others while it glides; the end of the tween in Glide sets it
// back to 0.
constexpr int returningZIndex = 50;

const SceneObject& FindPrefab(const UICardGroup::Settings& settings, bool isVertical)
{
    if (settings.prefab)
        return *settings.prefab;
    const UIPrefabContainer& prefabs = *MenuController::uiPrefabs();
    return isVertical ? *prefabs.prefabMiniCardGroupPanel : *prefabs.prefabMiniCardGroupPanelHorizontal;
}

auto FindCard(const XUIGroupedCardListBase::Items& cards, const MetaID& id)
{
    // Reads metaCard without a test, which relies on items in cardList having one: AddCards skips
    // null cards, and RepopulateCard sets the card when it moves an item there.
    return std::ranges::find_if(cards, [&](const XUIGroupedCardListBase::SharedItem& item) { return item->metaCard->iID == id; });
}

/// All cards that differ only in what follows have the same.
std::string_view GetBaseID(std::string_view friendlyID)
{
    // "AB12_3" and "AB12" both give "AB12": without an underscore, find returns npos and substr
    // takes the whole id.
    return friendlyID.substr(0, friendlyID.find('_'));
}

/// Below zero if the first comes first. The order of their names is given.
int Compare(XUIGroupedCardListBase::SortCriteria criteria, const XUIGroupedCardListBase::ItemSortData& first,
            const XUIGroupedCardListBase::ItemSortData& second, int name)
{
    using enum XUIGroupedCardListBase::SortCriteria;
    // Comparing instead of subtracting keeps values that lie far apart from overflowing.
    const auto compare = [](std::int32_t a, std::int32_t b) { return a < b ? -1 : int(a > b); };
    const int level = compare(first.level, second.level);
    const int rarity = compare(first.rarity, second.rarity);
    std::array order{level, name, rarity};
    if (criteria == Rarity)
        order = {rarity, name, level};
    else if (criteria == Name)
        order = {name, rarity, level};
    // The first difference that isn't zero decides. By Level, two cards of level 3 are ordered by
    // name, and by rarity only if their names are equal too.
    const auto decisive = std::ranges::find_if(order, [](int difference) { return difference != 0; });
    return decisive == order.end() ? 0 : *decisive;
}

} // namespace

UICardGroup::UICardGroup(Settings newSettings, UIScrollViewer& viewer, UIStackPanel& stackPanel)
    : settings(std::move(newSettings)), uiScrollViewer(&viewer), uiStackPanel(&stackPanel)
{
    // The count is a divisor in the layout, so it must be at least 1.
    settings.staticAxisCount = std::max(settings.staticAxisCount, 1);
    // IsVertical reads uiStackPanel, which therefore has to be set in the initialiser list, before
    // the prefab is chosen.
    panel = &Widget::Make<XUICardGroupPanel>(FindPrefab(settings, IsVertical()), stackPanel.GetTransform());
    panel->GetSceneObject().SetName("CardGroup: " + settings.groupName);
    panel->uiTextBlockHeader->SetText(settings.headerText);
    stackPanel.AddChild(&GetUI());
}

void UICardGroup::ConnectButtons()
{
    panel->buttonSort->WhenClicked(Bind<&UICardGroup::SelectNextSortCriteria>(this));
    panel->buttonToggleVisibility->WhenClicked(
        Bind(panel.Get(), [](XUICardGroupPanel& self) { self.Expand(self.uiGridItems->GetVisibility() != VisibilityType::Visible); }));
    // The handlers are emptied as soon as the panel goes, so that the group no longer holds on to
    // what they captured.
    panel->WhenGone(Bind<&UICardGroup::DropHandlers>(this));
}

void UICardGroup::DropHandlers()
{
    onClickCard = onLongClickCard = onPressureTouchCard = postCreateCard = updateCardState = {};
    postSort = {};
    settings.createCard = {};
}

UIElement& UICardGroup::GetUI() const
{
    return panel->GetSceneObject().RequireComponent<UIElement>();
}

UIGrid& UICardGroup::GetItemsGrid() const
{
    return *panel->uiGridItems;
}

// ---- What it has

int UICardGroup::GetCardCount(bool countMetaCards, bool countFIDs, bool countSpecial) const
{
    return int((countMetaCards ? cardList.size() : 0) + (countFIDs ? cardFIDList.size() : 0) + (countSpecial ? specialsList.size() : 0));
}

void UICardGroup::AddCards(const SharedCards& cards)
{
    for (const SharedCard& card : cards)
        if (card)
            cardList.push_back(std::make_shared<Item>(Item{.type = CardItemType::MetaCard, .metaCard = card}));
}

void UICardGroup::AddCardFIDs(const std::vector<std::string>& friendlyIDs)
{
    for (const std::string& friendlyID : friendlyIDs)
        cardFIDList.push_back(std::make_shared<Item>(Item{.type = CardItemType::FriendlyID, .friendlyID = friendlyID}));
}

void UICardGroup::AddSpecials(const std::vector<SpecialType>& types)
{
    for (const SpecialType type : types)
        specialsList.push_back(std::make_shared<Item>(Item{.type = CardItemType::Special, .specialType = type}));
}

void UICardGroup::DestroyCards()
{
    // DestroyCard sets miniCard to null, which is how a GridImageQueue that shares these items
    // knows to drop them in its next Update.
    for (const Items* items : {&cardList, &specialsList, &cardFIDList})
        for (const SharedItem& item : *items)
            GridImageQueue::DestroyCard(*item);
    cardList.clear();
    specialsList.clear();
    cardFIDList.clear();
    // The cells share the same items, so they have to go together with the lists; otherwise Update
    // would create cards for them again.
    cells.clear();
}

void UICardGroup::SetHiddenCards(const std::vector<MetaID>& slots)
{
    hiddenCards = slots;
    // Only marks the items. They keep their cells until LayoutCards runs, and a card without a
    // valid id isn't hidden.
    for (const SharedItem& item : cardList)
        item->isHidden = item->metaCard->iID.Valid() && std::ranges::find(slots, item->metaCard->iID) != slots.end();
}

void UICardGroup::ChangeHiddenCards(const std::vector<MetaID>& slots, float duration)
{
    // The old list is kept for the search below, as SetHiddenCards replaces it.
    const std::vector<MetaID> before = std::exchange(hiddenCards, {});
    SetHiddenCards(slots);
    // Finds the first card that was hidden and no longer is. Its index in the old list is the slot
    // it leaves: from {A, B} to {A, C}, B returns from slot 1. Further returning cards glide like
    // the rest.
    const auto returning = std::ranges::find_if(before, [&](const MetaID& id) {
        const auto item = FindCard(cardList, id);
        return id.Valid() && item != cardList.end() && !(*item)->isHidden;
    });
    if (returning == before.end())
        SortAndGlide(duration, -1, {});
    else
        SortAndGlide(duration, int(returning - before.begin()), *returning);
}

void UICardGroup::RepopulateCard(const SharedCard& card)
{
    if (!card)
        return;
    // A card that is already here is swapped in place, without sorting. Otherwise the first item
    // that waits under the same base id takes the card and moves from cardFIDList to cardList.
    if (const auto owned = FindCard(cardList, card->iID); owned != cardList.end()) {
        (*owned)->metaCard = card;
        Refill(SharedItem(*owned)); // Its handlers may change the list.
        return;
    }
    const auto found =
        std::ranges::find_if(cardFIDList, [&](const SharedItem& item) { return GetBaseID(item->friendlyID) == GetBaseID(card->fID); });
    if (found == cardFIDList.end())
        return;
    // Taken out before the erase, which invalidates the iterator. It's the same item as before, so
    // a small card that it already has is filled anew and not created again.
    const SharedItem item = std::move(*found);
    cardFIDList.erase(found);
    cardList.push_back(item);
    item->type = CardItemType::MetaCard;
    item->metaCard = card;
    item->friendlyID.clear();
    // Until now the item had only a friendly id, which SetHiddenCards doesn't look at, so the
    // hidden ids have to be checked here.
    item->isHidden = card->iID.Valid() && std::ranges::find(hiddenCards, card->iID) != hiddenCards.end();
    Refill(item);
    Sort();
}

// ---- Layout

bool UICardGroup::IsVertical() const
{
    return uiStackPanel->GetOrientation() == UIStackPanel::OrientationType::Vertical;
}

float UICardGroup::GetLineSize() const
{
    // A line lies across the scrolling direction, so its size comes from the card's height in a
    // vertical list and from its width in a horizontal one. A height of 200 gives 216.
    return linePadding + float(IsVertical() ? settings.cardHeight : settings.cardWidth);
}

void UICardGroup::SetLines(std::size_t count) const
{
    // Lines have a fixed size, so Update can work out which cells are in view by division, without
    // asking for the place of each card.
    const UIGridLength length{UIGridUnitType::Pixel, GetLineSize()};
    UIGrid& grid = GetItemsGrid();
    if (IsVertical()) {
        grid.SetColumnDefinitions(std::vector<UIGridColumn>(GetCountAcross()));
        grid.SetRowDefinitions(std::vector(count, UIGridRow{.height = length}));
    } else {
        grid.SetRowDefinitions(std::vector<UIGridRow>(GetCountAcross()));
        grid.SetColumnDefinitions(std::vector(count, UIGridColumn{.width = length}));
    }
}

void UICardGroup::AssignCardOrderIndices()
{
    cells.clear();
    for (const Items* items : {&specialsList, &cardList, &cardFIDList})
        for (const SharedItem& item : *items) {
            // A hidden item gets an index but no cell, so the next visible one has the same index:
            // for A, hidden B and C these are 0, 1 and 1. The index of a hidden item must
            // therefore not be used as its place.
            item->orderIndex = int(cells.size());
            if (!item->isHidden)
                cells.push_back(item);
        }
}

void UICardGroup::LayoutCards()
{
    AssignCardOrderIndices();
    // Hidden cards count here, so a group whose cards are all hidden still shows its header.
    GetUI().SetVisibility(GetCardCount(true, true, true) > 0 ? VisibilityType::Visible : VisibilityType::Collapsed);
    // Rounds up, so that a last line that isn't full is counted: 7 cells with 3 across make (7 +
    // 2) / 3 = 3 lines.
    SetLines((cells.size() + GetCountAcross() - 1) / GetCountAcross());
    for (const SharedItem& item : cells)
        if (item->miniCard)
            PutIntoCell(*item);
}

void UICardGroup::PutIntoCell(const Item& item) const
{
    const auto line = std::uint16_t(item.orderIndex / settings.staticAxisCount);
    const auto place = std::uint16_t(item.orderIndex % settings.staticAxisCount);
    UIElement& element = item.miniCard->GetUIElement();
    element.SetRow(IsVertical() ? line : place);
    element.SetColumn(IsVertical() ? place : line);
}

Vector2 UICardGroup::GetCellOffset(const UIElement& element) const
{
    // Measured from the row and column that the element has now, not from orderIndex; SortAndGlide
    // needs this to read the old place. The result is in layout units: a vertical grid rendered
    // 600 wide, at a scalar of 2 and with 3 across, has cells 100 wide, so column 2 begins at 200.
    const Size grid = GetItemsGrid().GetRenderSize() * (1 / UIManager::GetDefinitionScalar() / float(settings.staticAxisCount));
    const Vector2 cell = IsVertical() ? Vector2{grid.width, GetLineSize()} : Vector2{GetLineSize(), grid.height};
    return {cell.x * float(element.GetColumn()), cell.y * float(element.GetRow())};
}

Rect UICardGroup::GetCellRect(const Item& item) const
{
    // Works from orderIndex in rendered units, so it also gives the place of an item that has no
    // small card yet.
    const Rect grid = UIUtility::CalculateRenderRect2(GetItemsGrid(), false);
    const float lineSize = UIUtility::AdjustForDefinition(GetLineSize());
    const auto line = float(item.orderIndex / settings.staticAxisCount);
    const auto place = float(item.orderIndex % settings.staticAxisCount);
    const Vector2 shares = grid.GetSize() / float(settings.staticAxisCount);
    if (IsVertical())
        return {grid.x + shares.x * place, grid.y + lineSize * line, shares.x, lineSize};
    return {grid.x + lineSize * line, grid.y + shares.y * place, lineSize, shares.y};
}

std::optional<Rect> UICardGroup::GetCardLocation(const MetaID& id) const
{
    const auto found = FindCard(cardList, id);
    // A hidden card has no place of its own, so it's treated like one that isn't found.
    return found == cardList.end() || (*found)->isHidden ? std::nullopt : std::optional(GetCellRect(**found));
}

std::optional<Rect> UICardGroup::GetCardLocationFID(std::string_view friendlyID) const
{
    // Needs the whole friendly id, unlike RepopulateCard, which compares base ids.
    const auto found = std::ranges::find_if(cardFIDList, [&](const SharedItem& item) { return item->friendlyID == friendlyID; });
    return found == cardFIDList.end() ? std::nullopt : std::optional(GetCellRect(**found));
}

// ---- Small cards

void UICardGroup::Update(GridImageQueue& queue)
{
    const UIGrid& grid = GetItemsGrid();
    if (cells.empty() || !grid.GetSceneObject().IsActive() || !grid.GetIsVisibleInHierarchy())
        return;
    const Rect area = UIUtility::CalculateRenderRect2(grid, false);
    const Rect view = UIUtility::CalculateRenderRect2(*uiScrollViewer, false);
    if (area.width <= 0 || area.height <= 0 || !area.Overlaps(view)) // It has no size before its first layout.
        return;
    const float lineSize = UIUtility::AdjustForDefinition(GetLineSize());
    const float begin = IsVertical() ? view.y - area.y : view.x - area.x;
    const float end = begin + (IsVertical() ? view.height : view.width);
    // Rounds outwards to whole lines. With lines of 216, 3 across and a view from 500 to 1300, the
    // lines are 2 to 6, so first is 6 and last is 21. The lower bound of 0 covers a view that
    // begins before the grid.
    const std::size_t first = std::size_t(std::max(std::floor(begin / lineSize), 0.f)) * GetCountAcross();
    const std::size_t last = std::size_t(std::max(std::ceil(end / lineSize), 0.f)) * GetCountAcross();
    int budget = cardsPerFrame;
    for (std::size_t i = first; i < std::min(last, cells.size()); ++i) { // The screen's handlers may change them.
        // A shared copy keeps the item alive if a handler called by CreateCard clears the cells.
        const SharedItem item = cells[i];
        // The loop goes on when the budget is used up, because the cards behind still need their
        // request; without it the queue would take them for unseen.
        if (item->miniCard)
            queue.Request(*item);
        else if (budget-- > 0)
            CreateCard(item, queue);
    }
}

XUIMiniCardBase::Actions UICardGroup::MakeActions(const SharedItem& item)
{
    // The handlers are read when it's touched.
    const auto call = [&](CardHandler UICardGroup::* handler) {
        // Takes the member's address and not its value, so a handler that is set or dropped later
        // counts for existing cards too. The captured item stays valid even after it has left the
        // lists.
        return Bind(this, [item, handler](UICardGroup& self, UIControl&) { self.TellOfTouch(self.*handler, item); });
    };
    return {.onClick = call(&UICardGroup::onClickCard),
            .onLongClick = call(&UICardGroup::onLongClickCard),
            .longClickTime = longClickCardTime,
            .onPressureTouch = call(&UICardGroup::onPressureTouchCard)};
}

void UICardGroup::CreateCard(const SharedItem& item, GridImageQueue& queue)
{
    UIGrid& grid = GetItemsGrid();
    XUIMiniCardBase& card = settings.createCard(grid.GetTransform());
    UIElement& element = card.GetUIElement();
    // Must come before PutIntoCell, which reaches the element through miniCard.
    item->miniCard = &card;
    PutIntoCell(*item);
    grid.AddChild(&element);
    const auto width = float(settings.cardWidth);
    // Specials have no picture to wait for: they fade in at once, take only the click and stay out
    // of the queue, which therefore doesn't destroy them.
    if (item->type == CardItemType::Special) {
        card.SetupAsIcon("MET_Button_Remove", width, MakeActions(item).onClick);
        card.BeginFadeIn(XUIMiniCardBase::defaultCardFadeInOutDuration, {});
    } else {
        // Stays collapsed until the queue finds that its picture is no longer loading.
        element.SetVisibility(VisibilityType::Collapsed);
        if (item->metaCard)
            card.Setup(item->metaCard, width, MakeActions(item));
        else
            card.Setup(item->friendlyID, width, MakeActions(item));
        queue.Add(item);
    }
    Tell(postCreateCard, item);
    Tell(updateCardState, item);
    // Cards are often created long after the last sort, so each is told of the current criteria
    // here.
    if (postSort && item->type != CardItemType::Special)
        postSort(settings.sortCriteria, item);
}

void UICardGroup::Refill(const SharedItem& item) const
{
    // Without a small card there's nothing to fill; CreateCard will use the new metaCard when the
    // cell comes into view.
    if (!item->miniCard)
        return;
    item->miniCard->Populate(item->metaCard, true);
    item->picture = Item::Picture::Waiting; // It may have another one now.
    Tell(postCreateCard, item);
    Tell(updateCardState, item);
}

void UICardGroup::Tell(const CardHandler& handler, const SharedItem& item) const
{
    if (handler)
        handler({item, settings.groupName});
}

void UICardGroup::TellOfTouch(const CardHandler& handler, const SharedItem& item) const
{
    // A hidden card can still have its small card, so a touch that reaches it is dropped here.
    if (item && !item->isHidden)
        Tell(handler, item);
}

void UICardGroup::UpdateCardStates(const CardHandler& handler)
{
    // Stored as well as called, so that cards created or refilled later get it too.
    updateCardState = handler;
    if (!handler)
        return;
    // The braces copy the three lists, so the handler may change the originals. It's also called
    // for items whose miniCard is null.
    for (const Items& items : {cardList, cardFIDList, specialsList})
        for (const SharedItem& item : items)
            handler({item, settings.groupName});
}

// ---- Order

std::vector<XUIGroupedCardListBase::SortCriteria> UICardGroup::ExtractSortCriteria(std::string_view packedSortFields)
{
    std::vector<SortCriteria> found;
    while (!packedSortFields.empty()) {
        const std::string_view field = packedSortFields.substr(0, packedSortFields.find('|'));
        // The last field has no bar after it, so the length is capped: for "R", one character is
        // removed and not two. "L|x|r" gives Level and Rarity; unknown fields are skipped and
        // duplicates kept.
        packedSortFields.remove_prefix(std::min(field.size() + 1, packedSortFields.size()));
        if (field == "L" || field == "l")
            found.push_back(SortCriteria::Level);
        else if (field == "N" || field == "n")
            found.push_back(SortCriteria::Name);
        else if (field == "R" || field == "r")
            found.push_back(SortCriteria::Rarity);
    }
    return found;
}

int UICardGroup::SortCards(SortCriteria criteria, const ItemSortData& first, const ItemSortData& second)
{
    return Compare(criteria, first, second, CompareStringsForGameCulture(first.name, second.name));
}

void UICardGroup::SortItems(Items& items) const
{
    const std::vector<ItemSortData> values = GetSortValues(items);
    // Values belong to items by position, so with another count the order is left as it is.
    if (values.size() != items.size())
        return;
    std::vector<std::string_view> names;
    names.reserve(values.size());
    // The keys are fetched once per item, so that the many comparisons of the sort need only
    // compare plain strings.
    for (const ItemSortData& value : values)
        names.emplace_back(GetSortKeyForGameCulture(value.name));
    std::vector<std::size_t> order(items.size());
    std::iota(order.begin(), order.end(), std::size_t(0));
    // Sorts indices, as values and names must stay in step with the items. Being stable, it leaves
    // items that compare equal in their former order, so they don't swap places at each sort.
    std::ranges::stable_sort(order, [&](std::size_t a, std::size_t b) {
        return Compare(settings.sortCriteria, values[a], values[b], names[a].compare(names[b])) < 0;
    });
    Items sorted;
    for (const std::size_t i : order)
        sorted.push_back(items[i]);
    items = std::move(sorted);
}

void UICardGroup::SelectNextSortCriteria()
{
    const std::vector<SortCriteria>& list = settings.sortCriteriaList;
    if (list.empty())
        return;
    const auto active = std::ranges::find(list, settings.sortCriteria);
    // Goes round: after the last criteria comes the first, which is also taken if the current one
    // isn't in the list.
    settings.sortCriteria = active == list.end() || active + 1 == list.end() ? list.front() : *(active + 1);
    Sort();
    // Runs over a copy, so that postSort may change the list. It's told of cards without a small
    // card too.
    if (postSort)
        for (const SharedItem& item : Items(cardList))
            postSort(settings.sortCriteria, item);
}

void UICardGroup::SortAndGlide(float duration, int slot, const MetaID& returning)
{
    SortItems(cardList);
    SortItems(cardFIDList);

    // Has to be filled before LayoutCards, which overwrites the rows and columns that
    // GetCellOffset reads.
    std::vector<std::pair<SharedItem, Vector2>> moved; // With where they are now.
    for (const Items* items : {&cardList, &cardFIDList})
        for (const SharedItem& item : *items)
            if (item->miniCard)
                moved.emplace_back(item, GetCellOffset(item->miniCard->GetUIElement()));
    LayoutCards();
    for (auto& [item, from] : moved) {
        UIElement& element = item->miniCard->GetUIElement();
        if (item->metaCard && returning.Valid() && item->metaCard->iID == returning) {
            // Starting from its new cell, the card doesn't travel; in the other case it starts
            // where the active card of its slot is, or at the grid's origin if there's no such
            // slot.
            if (sortAnimationHint == AnimationHint::ActiveToCollection)
                from = GetCellOffset(element);
            else if (sortAnimationHint == AnimationHint::CollectionToActive)
                from = std::size_t(slot) < activeCardUIs.size() ? UIUtility::Offset(activeCardUIs[std::size_t(slot)], &GetItemsGrid())
                                                                : Vector2();
            if (sortAnimationHint >= AnimationHint::ActiveToCollection)
                element.SetZIndex(returningZIndex);
        }
        // A duration of 0 or less stands for the usual 0.75 s.
        Glide(*item, from, duration > 0 ? duration : usualSortDuration);
    }
    // The hint holds for one sort only; the next one glides plainly unless it's set again.
    sortAnimationHint = AnimationHint::None;
}

void UICardGroup::Glide(Item& item, Vector2 from, float duration) const
{
    UIElement& element = item.miniCard->GetUIElement();
    if (item.isHidden) {
        // The glide is stopped and the offset cleared, so that the card has no leftover offset
        // when it comes back.
        item.glide.Cancel();
        element.SetOffset({});
        element.SetVisibility(VisibilityType::Collapsed);
        return;
    }
    // Its picture may have finished while it was hidden, when the queue didn't show it. One that
    // is still waiting or loading stays collapsed and is left to the queue.
    if (item.picture == Item::Picture::Ready && element.GetVisibility() != VisibilityType::Visible) {
        element.SetVisibility(VisibilityType::Visible);
        item.miniCard->BeginFadeIn(XUIMiniCardBase::defaultCardFadeInOutDuration, {});
    }
    // The offset that makes the card appear at its old place although it's already in the new
    // cell: from (200, 0) to a cell at (0, 216) it's (200, -216). Adding the current offset lets a
    // card that is still gliding go on from where it's seen.
    const Vector2 start = from - GetCellOffset(element) + element.GetOffset();
    // The former tween has to stop first, or both would write the offset of the same element.
    item.glide.Cancel();
    element.SetOffset(start);
    item.glide = Tween::Start<Vector2>(element.GetSceneObject(), {.from = start,
                                                                  .duration = duration,
                                                                  .ease = Ease::InOutCubic,
                                                                  .step = Bind<&UIElement::SetOffset>(&element),
                                                                  .done = Bind(&element, [](UIElement& self) { self.SetZIndex(0); })});
}
