/*
 * Keeps titled groups of cards in a scrolling stack panel and passes most requests on to the
 * groups, which lay out their own cards. Bind comes first, then the groups, then the handlers,
 * which reach only groups that exist at that moment, then Populate. Update advances the picture
 * queue that all groups share, lets the groups make what has come into view and retries a scroll
 * that had to wait. Focusing turns the card's place in its group into a new target for the scroll
 * viewer; at most one such request waits.
 */
#include "ui/widgets/cards/XUIGroupedCardList.h"

#include <algorithm>

#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/widgets/cards/XUICardGroupPanel.h"

using SharedGroup = std::shared_ptr<UICardGroup>;

// Must come before AddGroup, which hands both on to the new group by reference.
void XUIGroupedCardList::Bind(UIScrollViewer& newScrollViewer, UIStackPanel& newStackPanel)
{
    uiScrollViewer = &newScrollViewer;
    uiStackPanel = &newStackPanel;
}

// ---- Groups

void XUIGroupedCardList::Add(const SharedGroup& group)
{
    group->ConnectButtons();
    cardGroups.push_back(group);
}

UICardGroup* XUIGroupedCardList::FindGroup(std::string_view name) const
{
    const auto found = std::ranges::find_if(cardGroups, [&](const SharedGroup& group) { return group->GetName() == name; });
    return found == cardGroups.end() ? nullptr : found->get();
}

// Builds a list of child indices: first those of the named groups in the given order, then the
// other children in their present order. With the children {title, A, B} and the names {B, A} it
// is {2, 1, 0}. Names without a group are skipped.
void XUIGroupedCardList::ArrangeGroups(const std::vector<std::string>& orderedGroupList)
{
    if (std::ranges::any_of(cardGroups, [&](const SharedGroup& group) {
            return std::ranges::find(orderedGroupList, group->GetName()) == orderedGroupList.end();
        }))
        return;
    const std::vector<Ref<UIElement>> children(uiStackPanel->GetChildren().begin(), uiStackPanel->GetChildren().end());
    std::vector<int> order;
    for (const std::string& name : orderedGroupList)
        if (const UICardGroup* group = FindGroup(name))
            order.push_back(int(std::ranges::find(children, Ref<UIElement>(&group->GetUI())) - children.begin()));
    for (int i = 0; i < int(children.size()); ++i) // Whatever else is there.
        if (std::ranges::find(order, i) == order.end())
            order.push_back(i);
    uiStackPanel->ReOrderChildren(order);
}

void XUIGroupedCardList::ExpandAllGroups(bool expand)
{
    for (const SharedGroup& group : cardGroups)
        group->GetPanel().Expand(expand);
}

void XUIGroupedCardList::ExpandGroup(std::string_view groupName, bool unique)
{
    // If no group has that name, unique folds all of them.
    for (const SharedGroup& group : cardGroups)
        if (group->GetName() == groupName)
            group->GetPanel().Expand(true);
        else if (unique)
            group->GetPanel().Expand(false);
}

void XUIGroupedCardList::SetClickCardHandler(const CardHandler& handler)
{
    for (const SharedGroup& group : cardGroups)
        group->onClickCard = handler;
}

void XUIGroupedCardList::SetLongClickCardHandler(const CardHandler& handler, float time)
{
    for (const SharedGroup& group : cardGroups) {
        group->onLongClickCard = handler;
        group->longClickCardTime = time;
    }
}

void XUIGroupedCardList::SetPressureTouchCardHandler(const CardHandler& handler)
{
    for (const SharedGroup& group : cardGroups)
        group->onPressureTouchCard = handler;
}

void XUIGroupedCardList::SetPostCreateCardDelegate(const CardHandler& handler)
{
    for (const SharedGroup& group : cardGroups)
        group->postCreateCard = handler;
}

void XUIGroupedCardList::SetPostSortDelegate(const SortHandler& handler)
{
    for (const SharedGroup& group : cardGroups)
        group->postSort = handler;
}

void XUIGroupedCardList::SetSortAnimationHint(AnimationHint hint)
{
    for (const SharedGroup& group : cardGroups)
        group->sortAnimationHint = hint;
}

void XUIGroupedCardList::UpdateCardStates(const CardHandler& handler)
{
    for (const SharedGroup& group : cardGroups)
        group->UpdateCardStates(handler);
}

// ---- What it shows

void XUIGroupedCardList::Populate(const Content& content, bool resetScroll)
{
    // This also forgets a waiting focus, so ask for a focus after Populate, not before it.
    Release();
    for (const auto& [name, cards] : content.cards)
        if (UICardGroup* group = FindGroup(name))
            group->AddCards(cards);
    for (const auto& [name, friendlyIDs] : content.friendlyIDs)
        if (UICardGroup* group = FindGroup(name))
            group->AddCardFIDs(friendlyIDs);
    for (const auto& [name, specials] : content.specials)
        if (UICardGroup* group = FindGroup(name))
            group->AddSpecials(specials);
    for (const SharedGroup& group : cardGroups) {
        // Each group gets the whole list, and before its layout, so that the first layout already
        // leaves those cards out.
        group->SetHiddenCards(content.hiddenCards);
        group->LayoutCards();
    }
    if (resetScroll)
        ResetScrollView();
}

void XUIGroupedCardList::RepopulateCard(const SharedCard& card)
{
    for (const SharedGroup& group : cardGroups)
        group->RepopulateCard(card);
}

void XUIGroupedCardList::RefreshHiddenCards(const std::vector<MetaID>& slots, float sortTransitionDuration)
{
    for (const SharedGroup& group : cardGroups)
        group->ChangeHiddenCards(slots, sortTransitionDuration);
}

int XUIGroupedCardList::GetCardCount(bool countMetaCards, bool countFIDs, bool countSpecial) const
{
    int count = 0;
    for (const SharedGroup& group : cardGroups)
        count += group->GetCardCount(countMetaCards, countFIDs, countSpecial);
    return count;
}

void XUIGroupedCardList::Update()
{
    cardImageQueue.Update();
    // The copied shared pointers keep the groups alive and the loop valid even if Shutdown clears
    // cardGroups midway.
    for (const SharedGroup& group : std::vector(cardGroups)) // A handler of the screen may end them.
        group->Update(cardImageQueue);
    // The request is taken out first. FocusOn stores it again if the viewer still has no size, and
    // drops it if the card has no place any more.
    if (const auto focus = std::exchange(pendingFocus, {}))
        FocusOn(*focus);
}

void XUIGroupedCardList::Release()
{
    cardImageQueue.Clear();
    for (const SharedGroup& group : cardGroups)
        group->DestroyCards();
    pendingFocus.reset();
}

void XUIGroupedCardList::Shutdown()
{
    // Comes before the groups are cleared, as it destroys their cards through them.
    Release();
    cardGroups.clear();
    uiStackPanel->DestroyChildElements();
}

// ---- Scrolling

void XUIGroupedCardList::FocusOnCard(const MetaID& id, FocusOptions options)
{
    if (id.Valid())
        FocusOn({.id = id, .friendlyID = {}, .options = options});
}

void XUIGroupedCardList::FocusOnCardFID(const std::string& friendlyID, FocusOptions options)
{
    if (!friendlyID.empty())
        FocusOn({.id = {}, .friendlyID = friendlyID, .options = options});
}

// The first group that has the card decides. An invalid id means that the focus goes by friendly
// id.
std::optional<Rect> XUIGroupedCardList::FindLocation(const Focus& focus) const
{
    for (const SharedGroup& group : cardGroups)
        if (const auto found = focus.id.Valid() ? group->GetCardLocation(focus.id) : group->GetCardLocationFID(focus.friendlyID))
            return found;
    return {};
}

void XUIGroupedCardList::FocusOn(const Focus& focus)
{
    // Returns before the reset below, so asking for a card that isn't shown leaves an earlier
    // waiting request in place.
    if (!FindLocation(focus))
        return;
    pendingFocus.reset();
    if (!FocusOnCardRect(focus))
        pendingFocus = focus;
}

bool XUIGroupedCardList::FocusOnCardRect(const Focus& focus)
{
    if (UIRoot* root = uiScrollViewer->GetRoot())
        root->UpdateUI(); // The list may just have been filled.
    const Rect view = UIUtility::CalculateRenderRect2(*uiScrollViewer, false);
    if (view.width <= 0 || view.height <= 0)
        return false;
    // FocusOn has made sure that there is a place. It's looked up anew because UpdateUI may have
    // moved the card.
    const Rect card = *FindLocation(focus);
    const FocusOptions& options = focus.options;
    const bool isVertical = uiStackPanel->GetOrientation() == UIStackPanel::OrientationType::Vertical;

    // How far the content must move up or to the left.
    const float before = isVertical ? card.y - view.y : card.x - view.x;
    // Negative before means that the card sticks out at the left or bottom, positive behind that
    // it does at the right or top. With a view from x 0 to 300 and a card from 350 to 460, before
    // is 350 and behind is 160.
    const float behind = isVertical ? card.GetTop() - view.GetTop() : card.GetRight() - view.GetRight();
    const Vector2 position = uiScrollViewer->GetScrollPosition();
    float way = 0;
    if (options.forceCentre) {
        // The mean of both distances brings the middles together: (350 + 160) / 2 = 255 moves that
        // card to 95 to 205, around 150.
        way = (before + behind) / 2;
    } else if (options.forceRight && !isVertical) {
        way = behind;
        // At position 20 with a way of -50 the target is -30, so the lower limit must go down to
        // -30 as well.
        if (position.x + way < 0) // It may then begin further to the right than usual.
            uiScrollViewer->SetHorizontalLimitMin(position.x + way);
    } else if (before < 0) {
        // A card longer than the view can stick out at both ends. As this is asked first, its left
        // or lower edge is the one that gets aligned.
        way = before;
    } else if (behind > 0) {
        way = behind;
    } else {
        if (options.cancelScroll)
            uiScrollViewer->SetTargetPosition(uiScrollViewer->GetTargetPosition(), options.immediate);
        return true;
    }
    // The signs differ because the rectangles' y grows upwards while the scroll position grows
    // downwards: for a card 80 below the view, way is -80 and the position grows by 80.
    uiScrollViewer->SetTargetPosition(isVertical ? Vector2{0, position.y - way} : Vector2{position.x + way, 0}, options.immediate);
    return true;
}

void XUIGroupedCardList::ResetScrollView() const
{
    uiScrollViewer->SetTargetPosition({}, false);
}

void XUIGroupedCardList::EnableVerticalScroll(bool enable) const
{
    using enum UIScrollViewer::ScrollBarVisibilityType;
    // Hidden, not a visible bar, is the state in which the list scrolls.
    uiScrollViewer->SetVerticalScrollBarVisibility(enable ? Hidden : Disabled);
}

void XUIGroupedCardList::EnableHorizontalScroll(bool enable) const
{
    using enum UIScrollViewer::ScrollBarVisibilityType;
    uiScrollViewer->SetHorizontalScrollBarVisibility(enable ? Hidden : Disabled);
}

// ---- Questions

bool XUIGroupedCardList::GetIsVisibleOnScreen(const XUIMiniCardBase* miniCard, bool allowPartial) const
{
    if (!miniCard || miniCard->GetUIElement().GetVisibility() != UIElement::VisibilityType::Visible)
        return false;
    const Rect card = UIUtility::CalculateRenderRect2(miniCard->GetUIElement(), false);
    const Rect view = UIUtility::CalculateRenderRect2(*uiScrollViewer, false);
    // Partly in view means that the rectangles overlap. Otherwise the whole card must lie inside,
    // and edges that just meet still count.
    return allowPartial ? card.Overlaps(view)
                        : card.x >= view.x && card.y >= view.y && card.GetRight() <= view.GetRight() && card.GetTop() <= view.GetTop();
}

std::vector<MetaID> XUIGroupedCardList::FetchSortedCardList(const MetaID& containingCard) const
{
    std::vector<MetaID> found;
    for (const SharedGroup& group : cardGroups) {
        const Items& cards = group->GetCards();
        // If several groups have the card, the cards of each follow one another in the result.
        if (std::ranges::any_of(cards, [&](const SharedItem& item) { return item->metaCard->iID == containingCard; }))
            for (const SharedItem& item : cards)
                found.push_back(item->metaCard->iID);
    }
    return found;
}

UIElement* XUIGroupedCardList::FindCardElement(const MetaID& id) const
{
    // Looks only at the cards that the player has, as the others are known by friendly id alone.
    for (const SharedGroup& group : cardGroups)
        for (const SharedItem& item : group->GetCards())
            if (item->miniCard && item->metaCard->iID == id)
                return &item->miniCard->GetUIElement();
    return nullptr;
}

UIElement* XUIGroupedCardList::FindCardElementByBaseID(std::string_view friendlyID, bool focus)
{
    // Within a group the player's own cards come before those known only by friendly id, and items
    // without a small card are passed over. Only an own card is scrolled to; for the others focus
    // has no effect.
    for (const SharedGroup& group : cardGroups)
        for (const Items* items : {&group->GetCards(), &group->GetCardFIDs()})
            for (const SharedItem& item : *items) {
                if (!item->miniCard || !(item->metaCard ? item->metaCard->fID : item->friendlyID).starts_with(friendlyID))
                    continue;
                UIElement& element = item->miniCard->GetUIElement();
                if (focus && item->metaCard)
                    FocusOnCard(item->metaCard->iID, {});
                return &element;
            }
    return nullptr;
}
