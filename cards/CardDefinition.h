// CardDefinition.h: what a card is. All cards with the same friendly id share one definition.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Reflect.h"

enum class CardRarity : std::int32_t { Unknown = 0, Common = 1, Rare = 2, Epic = 3, Legendary = 4, Mythical = 5 };

/// The part that all kinds have in common. It stands in a data file and never changes.
struct CardDefinition {
    REFLECTED(CardDefinition)

    virtual ~CardDefinition() = default;
    const reflect::Type& GetType() const { return GetActualType(); }

    std::string friendlyID;
    std::string levelUpID;                  ///< the definition that an upgrade leads to; empty at the end
    std::vector<std::string> levelUpCost;   ///< of that upgrade: "commodityCash:100"
    std::vector<std::string> levelUpReward; ///< the same for what it brings
    std::string produceFID;                 ///< the commodity that such a card produces; empty for none
    float produceRate = 0;                  ///< in a day
    std::int32_t produceCap = 0;            ///< the most that it holds
    std::string cardType;                   ///< the kind, such as CardStore::WeaponCardType

    /// The one that levelUpID names, of the same class. Null at the end of the chain, to which every chain comes.
    const CardDefinition* GetNext() const { return next; }

private:
    friend class CardCatalogue;

    TRANSIENT CardDefinition* next = nullptr;
    TRANSIENT CardDefinition* namesake = nullptr; ///< of another class, but with the same id

    virtual const reflect::Type& GetActualType() const { return reflectedType; }
};
