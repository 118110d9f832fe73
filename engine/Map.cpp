/*
 * Links nodes in a ring in order of arrival and, once there are more than a few, also in buckets
 * by hash. It compares only hashes: the caller of Find compares keys and asks on from the last
 * node if they differ. Nodes are made and deleted by the caller.
 */
#include "engine/Map.h"

namespace detail
{

namespace
{

/// Up to this many nodes, comparing all hashes is as fast as a table.
constexpr std::size_t FewNodes = 8;

/// Hashes of numbers are often the numbers, and those of pointers end in zeros: this spreads them over the buckets.
std::size_t BucketOf(std::size_t hash, std::size_t bucketCount)
{
    // The mask works only because bucketCount is a power of 2.
    return (hash * 0x9E3779B97F4A7C15 >> 32) & (bucketCount - 1);
}

void Empty(OrderLink& ends)
{
    ends.previous = ends.next = &ends;
}

} // namespace

void HashedNodes::Swap(HashedNodes& other) noexcept
{
    std::swap(ends.previous, other.ends.previous);
    std::swap(ends.next, other.ends.next);
    std::swap(count, other.count);
    std::swap(bucketCount, other.bucketCount);
    std::swap(buckets, other.buckets);
    // The outer nodes still point to the ends of the other object, and an empty ring would too.
    for (HashedNodes* nodes : {this, &other}) {
        if (nodes->count == 0)
            Empty(nodes->ends);
        else
            nodes->ends.next->previous = nodes->ends.previous->next = &nodes->ends;
    }
}

HashNode* HashedNodes::Find(std::size_t hash, const HashNode* after) const
{
    if (bucketCount == 0) {
        for (OrderLink* link = after ? after->next : ends.next; link != &ends; link = link->next) {
            if (static_cast<HashNode*>(link)->hash == hash)
                return static_cast<HashNode*>(link);
        }
        return nullptr;
    }
    HashNode* node = after ? after->nextInBucket : buckets[BucketOf(hash, bucketCount)];
    while (node && node->hash != hash)
        node = node->nextInBucket;
    return node;
}

void HashedNodes::Append(HashNode& node, std::size_t hash)
{
    // Must come before the node is linked, since Grow puts all linked nodes into buckets and this
    // one would enter twice. The ninth node brings 32 buckets, the 33rd 64.
    if (count >= FewNodes && count >= bucketCount)
        Grow();
    node.hash = hash;
    node.previous = ends.previous;
    node.next = &ends;
    ends.previous->next = &node;
    ends.previous = &node;
    ++count;
    if (bucketCount != 0)
        node.nextInBucket = std::exchange(buckets[BucketOf(hash, bucketCount)], &node);
}

void HashedNodes::Remove(HashNode& node)
{
    node.previous->next = node.next;
    node.next->previous = node.previous;
    --count;
    if (bucketCount == 0)
        return;
    // A pointer to the link, so the first node of a bucket needs no case of its own. The node must
    // be in the list.
    HashNode** place = &buckets[BucketOf(node.hash, bucketCount)];
    while (*place != &node)
        place = &(*place)->nextInBucket;
    *place = node.nextInBucket;
}

void HashedNodes::Reset()
{
    Empty(ends);
    count = 0;
    bucketCount = 0;
    buckets = nullptr;
}

void HashedNodes::Grow()
{
    const std::size_t newCount = bucketCount == 0 ? FewNodes * 4 : bucketCount * 2;
    // Allocated before bucketCount changes, so a failure leaves the old table in use.
    buckets = std::make_unique<HashNode*[]>(newCount);
    bucketCount = newCount;
    for (OrderLink* link = ends.next; link != &ends; link = link->next) {
        auto& node = static_cast<HashNode&>(*link);
        node.nextInBucket = std::exchange(buckets[BucketOf(node.hash, bucketCount)], &node);
    }
}

} // namespace detail
