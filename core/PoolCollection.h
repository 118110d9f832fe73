// PoolCollection.h: plain objects that are used again, where work would otherwise make and free many.
#pragma once

#include <algorithm>
#include <deque>
#include <memory>
#include <ranges>
#include <vector>

/// An item learns when it is handed out and when it is back.
class IPoolCollectionItem
{
public:
    virtual ~IPoolCollectionItem() = default;
    virtual void OnAllocate() {}
    virtual void OnRelease() {}
};

/// Lends its items, the last returned first, and must outlive the loans. T has a default constructor and derives from
/// IPoolCollectionItem.
template<class T>
class PoolCollection
{
    struct Item : T {
        bool isBusy = false;
    };
    struct Releaser {
        void operator()(T* item) const { pool->Release(static_cast<Item&>(*item)); }
        PoolCollection* pool;
    };

public:
    /// Gives the item back when it goes.
    using Loan = std::unique_ptr<T, Releaser>;

    /// Whenever no item is left, half as many are added.
    explicit PoolCollection(int warmup) : expansionSize(std::max(warmup / 2, 1)) { Expand(warmup); }
    PoolCollection(const PoolCollection&) = delete;

    Loan Get()
    {
        if (freeItems.empty())
            Expand(expansionSize);
        Loan loan(freeItems.back(), {this});
        freeItems.pop_back();
        static_cast<Item&>(*loan).isBusy = true;
        loan->OnAllocate();
        return loan;
    }

    /// for (T& item : pool.GetBusy()) goes through the items that are lent.
    auto GetBusy() { return items | std::views::filter(&Item::isBusy); }
    int GetCreated() const { return static_cast<int>(items.size()); }

private:
    void Expand(int count)
    {
        freeItems.reserve(items.size() + count); // So that a return never allocates.
        for (int i = 0; i < count; ++i)
            freeItems.push_back(&items.emplace_back());
    }
    void Release(Item& item)
    {
        item.isBusy = false;
        freeItems.push_back(&item);
        item.OnRelease();
    }

    std::deque<Item> items;
    std::vector<Item*> freeItems;
    const int expansionSize;
};

/// Gives a class one pool for all its instances: class Wave : public PoolItemCollection<Wave>, made with Wave::Create().
template<class T>
class PoolItemCollection : public IPoolCollectionItem
{
public:
    static auto Create() { return GetPool().Get(); }

    static PoolCollection<T>& GetPool()
    {
        static auto& pool = *new PoolCollection<T>(32); // Never destructed, as loans may end after main().
        return pool;
    }
};
