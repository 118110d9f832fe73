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

    static const CardCatalogue& GetCatalogue() { return **catalogue; }
    /// Links it, too. The one before stays for a boot, as screens that are still closing use it.
    static void SetCatalogue(CardCatalogue newCatalogue);

    /// Null if there is none. What these return is valid until the boot after the next.
    static const ::CardDefinition* CardDefinition(std::string_view friendlyID) { return GetCatalogue().Find(friendlyID); }
    template<class T>
    static const T* CardDefinition(std::string_view friendlyID)
    {
        return GetCatalogue().Find<T>(friendlyID);
    }

private:
    static inline Global<std::shared_ptr<const CardCatalogue>> catalogue = std::make_shared<const CardCatalogue>(); ///< never null
    static inline Global<std::shared_ptr<const CardCatalogue>> last;
};
