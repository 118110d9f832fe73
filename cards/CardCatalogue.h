// CardCatalogue.h: the definitions of all cards, by their friendly ids.
#pragma once

#include <deque>
#include <memory>

#include "cards/CardDefinition.h"
#include "engine/Map.h"

/// Add all definitions, then link them. They live as long as the catalogue, and never move.
class CardCatalogue
{
public:
    /// Of two that are of the same class and have the same id, the first stays, and one without an id is none. Returns whether this one was
    /// added.
    template<class T>
    bool Add(T definition)
    {
        std::shared_ptr<void>& list = lists[reflect::TypeOf<T>()];
        if (!list)
            list = std::make_shared<std::deque<T>>();
        auto& definitions = *static_cast<std::deque<T>*>(list.get());
        definitions.push_back(std::move(definition));
        const bool isNew = Enter(definitions.back());
        if (!isNew)
            definitions.pop_back();
        return isNew;
    }

    /// Makes the chains of definitions. A link is cut if it names nothing, another class or what came before it in its chain. Returns what
    /// was wrong, a line for each: "PerkCards.JSON: perkCalm_2_0: levelUpID: there is no perk perkClam_2_4".
    std::vector<std::string> Link();

    /// Null if there is none.
    const CardDefinition* Find(std::string_view friendlyID) const
    {
        const Entry* entry = byFriendlyID.TryGet(friendlyID);
        return entry ? entry->definition : nullptr;
    }
    /// Null also if it is of another class.
    template<class T>
    const T* Find(std::string_view friendlyID) const
    {
        const Entry* entry = byFriendlyID.TryGet(friendlyID);
        if (!entry)
            return nullptr;
        const reflect::Type& type = *reflect::TypeOf<T>();
        return static_cast<const T*>(entry->type == &type ? entry->definition : FindNamesake(entry->definition, type));
    }
    /// Of all classes, in the order in which they were added.
    std::span<const CardDefinition* const> GetAll() const { return all; }
    /// Those of exactly that class, in the order of their file.
    template<class T>
    const std::deque<T>& GetAll() const
    {
        static const std::deque<T> none;
        const std::shared_ptr<void>* list = lists.TryGet(reflect::TypeOf<T>());
        return list ? *static_cast<const std::deque<T>*>(list->get()) : none;
    }

    /// Squad members, hero levels, boosts, parts of weapons and most commodities have none of their own.
    CardRarity GetRarity(std::string_view friendlyID, CardRarity fallBack) const;

private:
    struct Entry {
        CardDefinition* definition;
        const reflect::Type* type; ///< known without a look at the definition, which may be far away
    };

    bool Enter(CardDefinition& definition);
    /// The definition itself or the first behind it that is of that class.
    static CardDefinition* FindNamesake(CardDefinition* definition, const reflect::Type& type);
    void Link(CardDefinition& definition, std::vector<std::string>& faults);
    void CutCircles(std::vector<std::string>& faults);

    Map<const reflect::Type*, std::shared_ptr<void>> lists; ///< for each class a std::deque of it
    std::vector<CardDefinition*> all;
    Map<std::string_view, Entry> byFriendlyID; ///< the first of each, which leads to its namesakes
};

/// Of "epic", in any case of letters.
CardRarity ReadRarity(std::string_view name, CardRarity fallBack);
