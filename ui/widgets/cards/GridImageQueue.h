// GridImageQueue.h: lets the small cards of a list load their pictures one after the other, and destroys those that nobody sees any more.
#pragma once

#include "ui/widgets/cards/XUIGroupedCardListBase.h"

/// Cards appear when their picture is there, or if there is none.
class GridImageQueue
{
public:
    using Item = XUIGroupedCardListBase::Item;
    using SharedItem = XUIGroupedCardListBase::SharedItem;

    /// So many stay while they are out of view, with those in view. Hidden ones do anyway, as they come back.
    static constexpr std::size_t loadedLimit = 44;

    /// An item that has just got its small card.
    void Add(const SharedItem& item);
    /// In each frame in which the item is in view.
    void Request(Item& item) const { item.lastSeen = frame; }
    /// Once a frame, before the requests of that frame.
    void Update();
    void Clear() { items.clear(); }

    static void DestroyCard(Item& item);

private:
    bool IsInView(const Item& item) const { return item.lastSeen == frame; }
    void StartNext() const;
    void MakeRoom();

    XUIGroupedCardListBase::Items items;
    std::uint64_t frame = 1;
};
