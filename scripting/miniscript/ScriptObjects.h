// ScriptObjects.h: the strings, lists, maps and functions of scripts.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "scripting/miniscript/ScriptHeap.h"

/// It never changes. Scripts count its characters, which are code points.
class ScriptString final : public ScriptObject
{
public:
    static constexpr ScriptType scriptType = ScriptType::String;

    explicit ScriptString(std::pmr::string text, bool isEnciphered = false)
        : ScriptObject(scriptType), text(std::move(text)), isEnciphered(isEnciphered)
    {
    }

    static std::size_t CountCharacters(std::string_view text);
    std::size_t Length() const;
    /// The characters from one index up to another; both are within the length.
    std::string_view Slice(std::size_t from, std::size_t to) const;
    std::size_t Hash() const;
    bool operator==(const ScriptString& other) const;
    /// Less than, equal to or greater than 0.
    int Compare(const ScriptString& other) const;

    const std::pmr::string text;
    const bool isEnciphered; ///< The text is then the enciphered form.

private:
    ScriptHeap& GetHeap() const { return static_cast<ScriptHeap&>(*text.get_allocator().resource()); }
    /// Where the character begins in the text.
    std::size_t OffsetOf(std::size_t character) const;

    mutable std::size_t length = std::string::npos; ///< until it is known
    mutable std::size_t hash = 0;
    // The last character asked for: scripts mostly go from one to the next.
    mutable std::size_t knownCharacter = 0;
    mutable std::size_t knownOffset = 0;
};

class ScriptList final : public ScriptObject
{
public:
    static constexpr ScriptType scriptType = ScriptType::List;

    explicit ScriptList(ScriptHeap& heap) : ScriptObject(scriptType), values(&heap) {}

    std::size_t Size() const { return numbers.count + values.size(); }
    /// The size as scripts know it. Processors convert signed numbers much faster.
    double GetLength() const { return static_cast<double>(static_cast<std::int64_t>(Size())); }
    /// The index is less than the size.
    ScriptValue At(std::size_t index) const
    {
        return numbers.count > 0 ? ScriptValue(numbers.first + numbers.step * static_cast<double>(static_cast<std::int64_t>(index)))
                                 : values[index];
    }

    std::pmr::vector<ScriptValue> values;
    /// In place of values. Only loops meet such a list, which are all that knows of it.
    struct {
        double first = 0, step = 0;
        std::size_t count = 0;
    } numbers;

private:
    void MarkContent(ScriptHeap& heap) override;
};

/// Keeps the order in which its keys were added. The variables of a function are one, too.
class ScriptMap final : public ScriptObject
{
public:
    static constexpr ScriptType scriptType = ScriptType::Map;

    explicit ScriptMap(ScriptHeap& heap) : ScriptObject(scriptType), entries(&heap), buckets(&heap) {}
    /// The variables of a call: those of the pattern, in the same places. They see the variables outside.
    ScriptMap(ScriptHeap& heap, const ScriptMap& pattern, ScriptMap* outer)
        : ScriptObject(scriptType), holdsVariables(!pattern.entries.empty()), outer(outer), entries(pattern.entries, &heap),
          buckets(pattern.buckets, &heap)
    {
    }

    std::size_t Size() const;
    ScriptValue Find(ScriptValue key) const; ///< Unset if the map lacks it
    void Set(ScriptValue key, ScriptValue value);
    bool Remove(ScriptValue key);
    void Clear();

    struct Entry {
        ScriptValue key, value;
    };
    /// By its place in the order, which is less than the size.
    Entry At(std::size_t place) const;
    template<class Visit>
    void ForEach(Visit visit) const
    {
        for (const Entry& entry : entries)
            if (!entry.value.IsUnset())
                visit(entry.key, entry.value);
    }

    const bool holdsVariables = false;
    ScriptMap* const outer = nullptr;
    /// With removed ones, whose value is unset. A variable keeps its place for ever.
    std::pmr::vector<Entry> entries;

private:
    ScriptHeap& GetHeap() const { return static_cast<ScriptHeap&>(*entries.get_allocator().resource()); }
    void MarkContent(ScriptHeap& heap) override;
    /// The number of the key's entry, or of the entries if there is none.
    std::size_t IndexOf(ScriptValue key) const;
    void PutInto(std::pmr::vector<std::uint32_t>& numbers, std::size_t index) const;
    /// Lets go of removed entries and makes the buckets.
    void Pack();

    std::size_t removed = 0;
    /// Entry numbers from 1, each at its key's hash or behind it. Empty while the entries are so few that searching them is faster.
    std::pmr::vector<std::uint32_t> buckets;
};

/// One that a script defines, or an intrinsic one.
class ScriptFunction final : public ScriptObject
{
public:
    static constexpr ScriptType scriptType = ScriptType::Function;

    ScriptFunction(const struct ScriptCode& code, ScriptMap* outer) : ScriptObject(scriptType), code(&code), outer(outer) {}
    ScriptFunction(const struct Intrinsic& intrinsic, std::vector<ScriptValue> defaults)
        : ScriptObject(scriptType), intrinsic(&intrinsic), defaults(std::move(defaults))
    {
    }

    const ScriptCode* const code = nullptr;
    const Intrinsic* const intrinsic = nullptr;
    const std::vector<ScriptValue> defaults; ///< of an intrinsic's parameters
    ScriptMap* const outer = nullptr;        ///< the variables around its definition; null at the top level

private:
    void MarkContent(ScriptHeap& heap) override;
};
