// EnemyCard.h: an enemy as a deck has it, with its strength, weapons and behaviour.
//
//     const EnemyCard card("enemy:guard|H:150|WEP:weaponPistol|AI:Sniper|AIMOD:brain>hold");
#pragma once

#include "cards/ItemCard.h"

/// What its text doesn't say is 0 or empty.
class EnemyCard : public ItemCard
{
public:
    std::string name;                           ///< of its EnemyDefinition
    float aggression = 0;                       ///< |AGG:, a whole number
    float scale = 1;                            ///< |SC:
    float DPSMin = 0;                           ///< |DPS:, damage in a second, for authors: in play it's that of his weapon
    float DPSMax = 0;                           ///< |DPS2:, or else the same
    float HPMin = 0;                            ///< |H:, health, for authors: in play the mission's variables tell it
    float HPMax = 0;                            ///< always the same
    float armour = 0;                           ///< |ARM:, for authors: nothing in play goes by it
    std::string equipment;                      ///< |EQP:
    std::string damageWeaponString;             ///< |DMG:
    std::string audio;                          ///< |AUD:
    std::string aiType;                         ///< |AI:, the name of a preset behaviour
    std::string aiModifier;                     ///< |AIMOD:, what is added to its behaviour, with ">" for colons
    std::string defDeck;                        ///< |DFDK:, the deck that it is from
    std::int32_t consumeCount = 0;              ///< |CSC:, or 1 for |CNS:1
    std::vector<std::string> weaponIDs;         ///< |WEP:, those in the first row of them
    std::vector<std::string> expandedAIStrings; ///< its behaviour in full. Of several, one is to be chosen
    std::string definitionString;
    std::int32_t level = 0; ///< |LVL:

    EnemyCard() = default;
    /// |FRQ: is a share of 1, and the card's frequency is in per cent. An unknown name is logged.
    explicit EnemyCard(std::string enemyDef);
    /// A copy for another enemy. It keeps no text.
    EnemyCard(const EnemyCard& src, std::string archetypeDef);

    const std::string& GetEquipmentID() const { return equipment; }
    const std::string& GetAudioID() const { return audio; }
    std::int32_t Level() const { return level; }

private:
    void BuildAttributes(const std::string& enemyDef);
    void BuildDefinition() const;
};
