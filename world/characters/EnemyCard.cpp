/*
 * Reads an enemy's text into the fields of a card, one key at a time, and builds the behaviour
 * from the preset and its modifier. Both constructors parse first and look up the definition last,
 * since the lookup goes by the name.
 */
#include "world/characters/EnemyCard.h"

#include <algorithm>

#include <fmt/core.h>

#include "ai/brain/AIBrainManager.h"
#include "core/StringHelper.h"
#include "world/characters/EnemyManager.h"

EnemyCard::EnemyCard(std::string enemyDef) : definitionString(std::move(enemyDef))
{
    BuildAttributes(definitionString);
    BuildDefinition();
}

EnemyCard::EnemyCard(const EnemyCard& src, std::string archetypeDef)
{
    // The source's text is parsed again, so changes made to its fields since then don't carry
    // over. The name has to be replaced after this, as parsing sets it too.
    BuildAttributes(src.definitionString);
    name = std::move(archetypeDef);
    BuildDefinition();
}

void EnemyCard::BuildAttributes(const std::string& enemyDef)
{
    name = ExtractString(enemyDef, "enemy:");
    aggression = static_cast<float>(ExtractInt(enemyDef, "|AGG:"));
    scale = ExtractFloat(enemyDef, "|SC:");
    frequency = ExtractFloat(enemyDef, "|FRQ:") * 100;
    DPSMin = ExtractFloat(enemyDef, "|DPS:");
    DPSMax = ExtractFloat(enemyDef, "|DPS2:");
    if (DPSMax <= 0)
        DPSMax = DPSMin;
    HPMin = HPMax = ExtractFloat(enemyDef, "|H:");
    armour = ExtractFloat(enemyDef, "|ARM:");
    equipment = ExtractString(enemyDef, "|EQP:");
    audio = ExtractString(enemyDef, "|AUD:");
    damageWeaponString = ExtractString(enemyDef, "|DMG:");
    consumeCount = ExtractInt(enemyDef, "|CSC:");
    // |CSC: wins over |CNS:, so "|CSC:3|CNS:1" gives 3.
    if (consumeCount == 0 && ExtractInt(enemyDef, "|CNS:") == 1)
        consumeCount = 1;
    defDeck = ExtractString(enemyDef, "|DFDK:");
    level = ExtractInt(enemyDef, "|LVL:");
    weaponIDs = ExtractStrings(enemyDef, "|WEP:");

    aiType = ExtractString(enemyDef, "|AI:");
    aiModifier = ExtractString(enemyDef, "|AIMOD:");
    const auto isBlank = [](const std::string& text) { return text.find_first_not_of(" \t") == text.npos; };
    // "|AI:Sniper|AIMOD:brain>hold" becomes "PRESET:sniper brain:hold". The colons are put into a
    // copy, so aiModifier stays as written.
    std::string behaviour = isBlank(aiType) ? "" : "PRESET:" + StringHelper::ToLower(aiType);
    if (!isBlank(aiModifier)) {
        std::string modifier = aiModifier;
        std::ranges::replace(modifier, '>', ':');
        behaviour += " " + modifier;
    }
    expandedAIStrings = {behaviour};
    AIBrainManager::Instance()->DecodeAIStrings(expandedAIStrings, enemyDef);
}

void EnemyCard::BuildDefinition() const
{
    // The result isn't kept: the card holds only the name.
    EnemyManager::Instance()->GetEnemyDefinition(name);
}
