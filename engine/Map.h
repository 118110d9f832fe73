// Map.h: the map and the set of this project: entries are found by a hash of their key, and walked in the order in which they came.
#pragma once

#include <cstddef>
#include <functional>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace detail
{

struct OrderLink {
    OrderLink() = default;
    OrderLink(const OrderLink&) = delete;
    OrderLink* previous = this;
    OrderLink* next = this;
};

struct HashNode : OrderLink {
    HashNode* nextInBucket = nullptr;
    std::size_t hash = 0;
};

/// The part of a map that doesn't depend on its types. It owns the table, but not the nodes.
class HashedNodes
{
protected:
    HashedNodes() = default;
    HashedNodes(HashedNodes&& other) noexcept { Swap(other); }
    void Swap(HashedNodes& other) noexcept;

    /// The first node with that hash, or the next one after the given.
    HashNode* Find(std::size_t hash, const HashNode* after = nullptr) const;
    void Append(HashNode& node, std::size_t hash);
    void Remove(HashNode& node);
    /// Forgets all nodes.
    void Reset();

    OrderLink ends; ///< Its next is the first node, its previous the last.
    std::size_t count = 0;

private:
    void Grow();

    std::size_t bucketCount = 0; ///< 0 while there are so few nodes that a search goes through all; else a power of 2
    std::unique_ptr<HashNode*[]> buckets;
};

/// What Map and Set have in common. An Entry is a key alone, or a pair of it and a value.
template<class Key, class Entry>
class HashedList : protected HashedNodes
{
protected:
    struct Node : HashNode {
        template<class... Arguments>
        explicit Node(Arguments&&... arguments) : entry(std::forward<Arguments>(arguments)...)
        {
        }
        Entry entry;
    };

    static const Key& KeyOf(const Entry& entry)
    {
        if constexpr (std::is_same_v<Entry, const Key>)
            return entry;
        else
            return entry.first;
    }

    template<class E>
    class Iterator
    {
    public:
        using iterator_category = std::bidirectional_iterator_tag;
        using value_type = std::remove_const_t<E>;
        using difference_type = std::ptrdiff_t;
        using pointer = E*;
        using reference = E&;

        Iterator() = default;
        Iterator(const OrderLink* link) : link(const_cast<OrderLink*>(link)) {}
        operator Iterator<const E>() const { return link; }

        E& operator*() const { return static_cast<Node*>(link)->entry; }
        E* operator->() const { return &**this; }
        Iterator& operator++() { return *this = link->next; }
        Iterator& operator--() { return *this = link->previous; }
        Iterator operator++(int) { return std::exchange(*this, link->next); }
        Iterator operator--(int) { return std::exchange(*this, link->previous); }
        bool operator==(const Iterator&) const = default;

    private:
        friend HashedList;
        OrderLink* link = nullptr;
    };

public:
    /// Texts are looked up by anything that is a string_view.
    using Lookup = std::conditional_t<std::is_same_v<Key, std::string>, std::string_view, const Key&>;
    using key_type = Key;
    using value_type = std::remove_const_t<Entry>;
    using iterator = Iterator<Entry>;
    using const_iterator = Iterator<const Entry>;

    HashedList() = default;
    HashedList(std::initializer_list<value_type> entries) : HashedList(entries.begin(), entries.end()) {}
    template<class Other>
    HashedList(Other first, Other last)
    {
        for (; first != last; ++first) {
            if (!contains(KeyOf(*first)))
                Add(*first);
        }
    }
    HashedList(const HashedList& other) : HashedNodes()
    {
        for (const Entry& entry : other)
            Add(entry);
    }
    HashedList(HashedList&&) noexcept = default;
    HashedList& operator=(HashedList other) noexcept
    {
        Swap(other);
        return *this;
    }
    ~HashedList() { clear(); }

    std::size_t size() const { return count; }
    bool empty() const { return count == 0; }
    iterator begin() { return ends.next; }
    iterator end() { return &ends; }
    const_iterator begin() const { return ends.next; }
    const_iterator end() const { return &ends; }

    iterator find(Lookup key) { return FindNode(key); }
    const_iterator find(Lookup key) const { return FindNode(key); }
    bool contains(Lookup key) const { return FindNode(key) != &ends; }

    /// Keeps the entry that is there, if there is one.
    std::pair<iterator, bool> insert(value_type entry)
    {
        const OrderLink* found = FindNode(KeyOf(entry));
        return {found == &ends ? Add(std::move(entry)) : iterator(found), found == &ends};
    }

    /// The others keep their order, and iterators and references to them stay valid. Returns the next entry.
    iterator erase(const_iterator place)
    {
        Node* node = static_cast<Node*>(place.link);
        const iterator next = node->next;
        Remove(*node);
        delete node;
        return next;
    }
    /// How many entries there were: 0 or 1.
    std::size_t erase(Lookup key)
    {
        const const_iterator found = find(key);
        if (found == end())
            return 0;
        erase(found);
        return 1;
    }
    void clear()
    {
        for (OrderLink* link = ends.next; link != &ends;)
            delete static_cast<Node*>(std::exchange(link, link->next));
        Reset();
    }

protected:
    static std::size_t HashOf(Lookup key) { return std::hash<std::remove_cvref_t<Lookup>>()(key); }

    const OrderLink* FindNode(Lookup key) const
    {
        const std::size_t hash = HashOf(key);
        for (HashNode* node = Find(hash); node; node = Find(hash, node)) {
            if (KeyOf(static_cast<Node*>(node)->entry) == key)
                return node;
        }
        return &ends;
    }

    /// For a key that isn't there.
    template<class... Arguments>
    iterator Add(Arguments&&... arguments)
    {
        auto* node = new Node(std::forward<Arguments>(arguments)...);
        Append(*node, HashOf(KeyOf(node->entry)));
        return node;
    }
};

} // namespace detail

/// Its functions are named as in std::unordered_map. for (auto& [key, value] : map) walks it.
/// References to an entry stay valid until it is erased, whatever else comes and goes.
template<class Key, class Value>
class Map : public detail::HashedList<Key, std::pair<const Key, Value>>
{
    using Base = detail::HashedList<Key, std::pair<const Key, Value>>;

public:
    using typename Base::iterator;
    using typename Base::Lookup;
    using mapped_type = Value;
    using Base::Base;

    /// Makes an entry with a default value if there is none.
    Value& operator[](Lookup key)
    {
        Value* value = TryGet(key);
        return value ? *value : Emplace(key)->second;
    }

    /// The value, or null.
    Value* TryGet(Lookup key)
    {
        const iterator found = this->find(key);
        return found == this->end() ? nullptr : &found->second;
    }
    const Value* TryGet(Lookup key) const { return const_cast<Map*>(this)->TryGet(key); }

    Value& at(Lookup key)
    {
        if (Value* value = TryGet(key))
            return *value;
        throw std::out_of_range("A map has no such key.");
    }
    const Value& at(Lookup key) const { return const_cast<Map*>(this)->at(key); }

    /// Makes the value from the arguments if the key is new.
    template<class... Arguments>
    std::pair<iterator, bool> try_emplace(Lookup key, Arguments&&... arguments)
    {
        if (const iterator found = this->find(key); found != this->end())
            return {found, false};
        return {
            this->Add(std::piecewise_construct, std::forward_as_tuple(key), std::forward_as_tuple(std::forward<Arguments>(arguments)...)),
            true};
    }

    /// Whether both have the same entries, in any order.
    bool operator==(const Map& other) const
    {
        if (this->size() != other.size())
            return false;
        for (const auto& [key, value] : *this) {
            const Value* others = other.TryGet(key);
            if (!others || !(*others == value))
                return false;
        }
        return true;
    }

private:
    template<class... Arguments>
    iterator Emplace(Lookup key, Arguments&&... arguments)
    {
        return this->Add(std::piecewise_construct, std::forward_as_tuple(key),
                         std::forward_as_tuple(std::forward<Arguments>(arguments)...));
    }
};

/// Its functions are named as in std::unordered_set.
template<class Key>
class Set : public detail::HashedList<Key, const Key>
{
public:
    using detail::HashedList<Key, const Key>::HashedList;

    /// Whether both have the same keys, in any order.
    bool operator==(const Set& other) const
    {
        if (this->size() != other.size())
            return false;
        for (const Key& key : *this) {
            if (!other.contains(key))
                return false;
        }
        return true;
    }
};
