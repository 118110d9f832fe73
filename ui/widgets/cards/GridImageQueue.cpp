/*
 * Keeps track of small cards that have been created. Requests stamp the items in view with the
 * frame number, and the next Update reads these stamps: it starts at most one picture, shows cards
 * whose picture has finished and destroys the longest unseen beyond the limit. The number rises
 * last, so that stamps set since the previous Update still count as current.
 */
#include "ui/widgets/cards/GridImageQueue.h"

#include <algorithm>

#include "engine/World.h"
#include "ui/framework/element/UIElement.h"
#include "ui/widgets/cards/XUIMiniCardBase.h"

using Picture = XUIGroupedCardListBase::Item::Picture;
using VisibilityType = UIElement::VisibilityType;

void GridImageQueue::Add(const SharedItem& item)
{
    item->picture = Picture::Waiting;
    item->lastSeen = frame;
    items.push_back(item);
}

void GridImageQueue::Update()
{
    std::erase_if(items, [](const SharedItem& item) { return !item->miniCard; });
    StartNext();
    for (const SharedItem& item : items) {
        if (item->picture != Picture::Loading || item->miniCard->GetIsImageLoading())
            continue;
        item->picture = Picture::Ready;
        UIElement& element = item->miniCard->GetUIElement();
        // A hidden item becomes Ready without being shown; UICardGroup::Glide fades it in when it
        // returns.
        if (item->isHidden || element.GetVisibility() == VisibilityType::Visible)
            continue;
        element.SetVisibility(VisibilityType::Visible);
        item->miniCard->BeginFadeIn(XUIMiniCardBase::defaultCardFadeInOutDuration, {});
    }
    MakeRoom();
    ++frame;
}

void GridImageQueue::StartNext() const
{
    const auto next = std::ranges::find_if(
        items, [&](const SharedItem& item) { return item->picture == Picture::Waiting && !item->isHidden && IsInView(*item); });
    if (next == items.end())
        return;
    (*next)->picture = Picture::Loading;
    (*next)->miniCard->LoadImage();
}

void GridImageQueue::MakeRoom()
{
    while (items.size() > loadedLimit) {
        // Hidden items rank as if just seen. If even the lowest rank is the current frame, nothing
        // may go and the list stays above its limit.
        const auto rank = [&](const SharedItem& item) { return item->isHidden ? frame : item->lastSeen; };
        const auto longestUnseen = std::ranges::min_element(items, {}, rank);
        if (rank(*longestUnseen) == frame)
            return;
        DestroyCard(**longestUnseen);
        items.erase(longestUnseen);
    }
}

void GridImageQueue::DestroyCard(Item& item)
{
    if (!item.miniCard)
        return;
    item.miniCard->CleanUp();
    UIElement& element = item.miniCard->GetUIElement();
    // The item outlives its card: with miniCard null, UICardGroup::Update can create another when
    // the cell is in view again.
    item.miniCard = nullptr;
    if (UIElement* parent = element.GetParent())
        parent->DestroyChild(&element);
    else
        World::Destroy(&element.GetSceneObject());
}
