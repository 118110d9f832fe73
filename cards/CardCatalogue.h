// CardCatalogue.h: the definitions of all cards, by their friendly ids.
#pragma once

#include <memory>

#include "cards/CardDefinition.h"
#include "engine/Map.h"

class CardCatalogue
{
public:
    /// Of two with the same id the first stays.
    template<class T>
    void Add(const T& definition)
    {
        definitions.try_emplace(definition.friendlyID, std::make_shared<const T>(definition));
    }

    /// Null if there is none.
    const CardDefinition* Find(std::string_view friendlyID) const;
    /// Null also if it is of another class.
    template<class T>
    const T* Find(std::string_view friendlyID) const
    {
        const CardDefinition* definition = Find(friendlyID);
        return definition && definition->GetType().IsA(*reflect::TypeOf<T>()) ? static_cast<const T*>(definition) : nullptr;
    }

private:
    Map<std::string, std::shared_ptr<const CardDefinition>> definitions;
};
