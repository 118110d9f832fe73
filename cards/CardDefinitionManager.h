// CardDefinitionManager.h: the catalogue of cards that the game goes by.
//
//     if (const auto* part = CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>(card.fID))
#pragma once

#include "cards/CardCatalogue.h"
#include "engine/GlobalState.h"

class IDataFileProvider;

class CardDefinitionManager
{
public:
    /// Requests all files of cards. When they have come, they take the place of what was there.
    static void LoadData(IDataFileProvider& provider);

    /// Never null.
    static std::shared_ptr<const CardCatalogue> GetCatalogue() { return *catalogue; }
    static void SetCatalogue(std::shared_ptr<const CardCatalogue> newCatalogue) { catalogue = std::move(newCatalogue); }

    /// Null if there is none. What these return is valid until the next boot.
    static const ::CardDefinition* CardDefinition(std::string_view friendlyID) { return catalogue->get()->Find(friendlyID); }
    template<class T>
    static const T* CardDefinition(std::string_view friendlyID)
    {
        return catalogue->get()->Find<T>(friendlyID);
    }

private:
    static inline Global<std::shared_ptr<const CardCatalogue>> catalogue = std::make_shared<const CardCatalogue>();
};
