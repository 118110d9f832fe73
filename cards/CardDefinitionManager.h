// CardDefinitionManager.h: the catalogue of cards that the game goes by.
//
//     if (const auto* part = CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>(card.fID))
#pragma once

#include <optional>

#include "cards/CardCatalogue.h"
#include "engine/GlobalState.h"

class IDataFileProvider;
class MetaID;
struct MetaCard;

class CardDefinitionManager
{
public:
    /// Requests all files of cards. When they have come, they take the place of what was there.
    static void LoadData(IDataFileProvider& provider);

    static const CardCatalogue& GetCatalogue() { return **catalogue; }
    /// For who needs definitions for longer than two boots.
    static std::shared_ptr<const CardCatalogue> KeepCatalogue() { return *catalogue; }
    /// Links it, too. The one before stays for a boot, as screens that are still closing use it.
    static void SetCatalogue(CardCatalogue newCatalogue);

    /// Null if there is none. What these return is valid until the boot after the next.
    static const ::CardDefinition* CardDefinition(std::string_view friendlyID) { return GetCatalogue().Find(friendlyID); }
    template<class T>
    static const T* CardDefinition(std::string_view friendlyID)
    {
        return GetCatalogue().Find<T>(friendlyID);
    }

    /// Those of a kind, in the order of their file.
    template<class T>
    static const std::deque<T>& CardDefinitions()
    {
        return GetCatalogue().GetAll<T>();
    }
    /// The kind, as CardStore names it. Empty if there is no such card.
    static std::string_view CardTypeFromFriendlyID(std::string_view fid);
    /// Empty if the player has no such card.
    static std::string InternalIDToFriendlyID(const MetaID& id);

    /// A card that the player doesn't have, to show him "weaponRifle:2" or "commodityCash:100". Only a commodity has its amount as its
    /// value: others keep it in their friendly id, and heroes, parts of weapons and equip items have none. Nothing if there is no such
    /// card.
    static std::optional<MetaCard> DummyCardFromFriendlyID(std::string_view id);

    /// See CardCatalogue.
    static CardRarity GetRarity(std::string_view friendlyID, CardRarity fallBack);

    static std::string GenericCardTitleText(const MetaCard& card);
    static std::string GenericCardBodyText(const MetaCard& card);

private:
    static inline Global<std::shared_ptr<const CardCatalogue>> catalogue = std::make_shared<const CardCatalogue>(); ///< never null
    static inline Global<std::shared_ptr<const CardCatalogue>> last;
};
