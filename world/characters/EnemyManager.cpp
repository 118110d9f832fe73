/*
 * Keeps the tables of enemies, decks and factions, and makes scene objects from them. LoadData
 * requests three JSON files, whose readers refill the tables, while a boot start or retry empties
 * those of enemies, decks and tokens. To make a figure, an ID leads to its definition, the
 * definition to the key of a look, and that key to a factory in GameAssetManager's session
 * context. A look set with SetEnemySkinParts therefore counts for figures made after it. Deck
 * lines stay as the file has them until a caller asks for their cards.
 */
#include "world/characters/EnemyManager.h"

#include <fmt/ranges.h>

#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "player/ProfileManager.h"
#include "world/characters/CharacterSkinDefinition.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/EnemyDefinition.h"
#include "world/characters/death/RagdollDeath2.h"

namespace
{

const BootFiles files(ProfileManager::idBoot4, &EnemyManager::LoadData);

constexpr const char* definitionFile = "EnemyDefsNew.JSON";
constexpr const char* deckFile = "EnemyDecks.JSON";
constexpr const char* factionFile = "Faction.JSON";

} // namespace

// ---- What the files say

void EnemyManager::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile2(definitionFile, Bind<&EnemyManager::ReadDefinitions>(this));
    provider.RequestDataFile2(deckFile, Bind<&EnemyManager::ReadDecks>(this));
    provider.RequestDataFile2(factionFile, Bind<&EnemyManager::ReadFactions>(this));
}

// The order of the file matters: each definition is resolved against the one before it, which is
// null for the first. Tokens of all definitions share one table, where the first value of a token
// stays and later ones are only logged. A repeated friendlyID replaces the earlier definition.
void EnemyManager::ReadDefinitions(const std::string& json)
{
    enemyDefinitions.clear();
    assetTokens.clear();
    const EnemyDefinition* previous = nullptr;
    for (EnemyDefinition& record : ZubJson::ToRequiredRecords<EnemyDefinition>(json, definitionFile)) {
        const auto definition = std::make_shared<EnemyDefinition>(std::move(record));
        for (const auto& [token, value] : definition->AssetTokens())
            if (!assetTokens.try_emplace(token, value).second)
                Log::Error(fmt::format("[ENEMY] {} has the token {}, which is there already.", definition->friendlyID, token));
        // Has to come before the storing below. If this record repeats the ID of the previous one,
        // storing it drops the table's hold on that definition, and the pointer would lead
        // nowhere.
        definition->ResolveVariantDecorators(previous);
        enemyDefinitions[definition->friendlyID] = definition;
        previous = definition.get();
    }
}

// If a deckSetID occurs twice, the later decks count. Pointers that GetImportEnemyDeck gave out
// don't survive this.
void EnemyManager::ReadDecks(const std::string& json)
{
    enemyDeckSets.clear();
    for (EnemyDeckSet& set : ZubJson::ToRequiredRecords<EnemyDeckSet>(json, deckFile))
        enemyDeckSets[set.deckSetID] = std::move(set.decks);
}

void EnemyManager::ReadFactions(const std::string& json)
{
    factionData = ZubJson::ToRecords<FactionData>(json, factionFile);
}

// Factions stay until ReadFactions assigns new ones. Definitions are shared, so whoever still
// holds one keeps it alive, though it is no longer found here.
void EnemyManager::Forget()
{
    enemyDefinitions.clear();
    enemyDeckSets.clear();
    assetTokens.clear();
}

Task<> EnemyManager::OnBootStart(int /*bootCount*/)
{
    Forget();
    co_return;
}

Task<> EnemyManager::OnBootRetry(int /*attempt*/)
{
    Forget();
    co_return;
}

// ---- Figures

std::shared_ptr<EnemyDefinition> EnemyManager::GetEnemyDefinition(std::string_view friendlyID) const
{
    if (const auto* definition = enemyDefinitions.TryGet(friendlyID))
        return *definition;
    Log::Error(fmt::format("friendly ID '{}' NOT found in enemy definitions", friendlyID));
    return nullptr;
}

void EnemyManager::OnSessionStart(GameSession& /*session*/)
{
    for (const auto& [id, definition] : enemyDefinitions)
        definition->ResetAssetIndex();
}

std::vector<std::string> EnemyManager::AllEnemyAssets(std::string_view enemyID, int maxAssets, std::string_view variantKey)
{
    const auto definition = GetEnemyDefinition(enemyID);
    return definition ? definition->AllAssetInfo(maxAssets, variantKey) : std::vector<std::string>();
}

// Looks into the table directly, so an unknown name gives null without the log entry that
// GetEnemyDefinition writes. A call asks for the next look, so it isn't a mere query: don't use it
// just to test whether an enemy exists.
std::shared_ptr<IGameAssetFactory> EnemyManager::GetEnemyAssetFactory(std::string_view name, std::string_view variantKey)
{
    const auto* definition = enemyDefinitions.TryGet(name);
    const std::string look = definition ? (*definition)->NextAssetInfo(variantKey) : "";
    return look.empty() ? nullptr : GameAssetManager::Instance()->GetAssetFactory(look, GameAssetManager::assetContextGameSessionAll);
}

SceneObject* EnemyManager::InstantiateEnemy(std::string_view enemyID, std::string_view variantKey, Vector3 position, Quaternion rotation)
{
    const auto factory = GetEnemyAssetFactory(enemyID, variantKey);
    const IGameAssetInstance* instance = factory ? factory->Instantiate() : nullptr;
    if (!instance)
        return nullptr;
    SceneObject& enemy = instance->GetRoot();
    enemy.GetTransform().SetPosition(position);
    enemy.GetTransform().SetLocalRotation(rotation);
    // The instance ID tells figures of the same enemy apart, as in "grunt 1042".
    enemy.SetName(fmt::format("{} {}", enemyID, enemy.GetInstanceId()));
    // A figure without this component is returned as it is. The layers are set first, so that the
    // puppet already has them when it is activated.
    if (auto* bodies = enemy.GetComponentInChildren<Ragwalker_Game>(true)) {
        Helper::SetLayer(bodies->GetSceneObject(), Layers::PuppetCollision, true);
        if (const Transform* figure = bodies->targetRoot)
            Helper::SetLayer(figure->GetSceneObject(), Layers::PuppetCollision, false);
        bodies->ActivatePuppet(true);
    }
    return &enemy;
}

SceneObject* EnemyManager::InstantiateProp(std::string_view id, bool isActive)
{
    const auto factory = GetEnemyAssetFactory(id, "");
    if (!factory)
        return nullptr;
    const IGameAssetInstance* instance = isActive ? factory->Instantiate() : factory->InstantiateDisabled();
    return instance ? &instance->GetRoot() : nullptr;
}

// The prefix stands once, before all parts: "SE0:" with "head" and "body" gives "SE0:head+body".
// An unknown ID is logged and changes nothing.
void EnemyManager::SetEnemySkinParts(std::string_view fid, std::string_view factoryPrefix, const std::vector<std::string>& parts)
{
    if (const auto definition = GetEnemyDefinition(fid))
        definition->SetAssetInfo({fmt::format("{}{}", factoryPrefix, fmt::join(parts, "+"))});
}

void EnemyManager::SetEnemySkinParts(std::string_view fid, std::string_view parts)
{
    // The other overload puts the prefix in front again, so those within the text are replaced by
    // nothing first: "SK:head+SK:body" becomes "head+body", and then "SK:head+body".
    const Map<std::string, std::string> noPrefix{{std::string(CharacterSkinFactory::keyPrefix), ""}};
    SetEnemySkinParts(fid, CharacterSkinFactory::keyPrefix, {ResolveAssetTokens(std::string(parts), noPrefix)});
}

std::string EnemyManager::TokenizeAssetInfo(const std::string& info) const
{
    return ResolveAssetTokens(info, assetTokens);
}

// ---- Decks and factions

const std::vector<std::string>* EnemyManager::GetImportEnemyDeck(std::string_view deckID) const
{
    return enemyDeckSets.TryGet(deckID);
}

Map<std::string, std::vector<std::string>> EnemyManager::GetTokenizedImportEnemyDeck(std::string_view deckID, std::string_view pattern,
                                                                                     int level) const
{
    const auto* lines = GetImportEnemyDeck(deckID);
    return lines ? TokenizeEnemyDeck(*lines, pattern, level) : Map<std::string, std::vector<std::string>>();
}

// Goes through the lines once and remembers the deck it is in. At level 3, "deck:patrol" followed
// by "enemy:guard|H:100" gives the deck "patrol" the card "enemy:guard|H:100|DFDK:patrol|LVL:3".
// Cards before the first deck line belong to no deck and are dropped.
Map<std::string, std::vector<std::string>> EnemyManager::TokenizeEnemyDeck(const std::vector<std::string>& lines, std::string_view pattern,
                                                                           int level)
{
    Map<std::string, std::vector<std::string>> decks;
    const std::string cardMark = fmt::format("{}:", pattern);
    std::string deck;
    std::vector<std::string>* cards = nullptr;
    for (const std::string& line : lines) {
        const std::size_t colon = line.find(':');
        // A deck line has exactly one colon. A card that mentions "deck:" among other fields has
        // more, and so doesn't begin a deck.
        if (line.find("deck:") != line.npos && line.find(':', colon + 1) == line.npos) {
            deck = line.substr(colon + 1);
            // Decks are added only here, where the pointer is renewed too, so it stays valid even
            // if adding moves the others. A deck that occurs twice keeps only the cards after its
            // last line.
            cards = &decks[deck];
            cards->clear();
        }
        if (cards && line.find(cardMark) != line.npos)
            cards->push_back(fmt::format("{}|DFDK:{}|LVL:{}", line, deck, level)); // What the line says itself comes first, and counts.
    }
    return decks;
}

// The pointer leads into the list, so it holds only until ReadFactions fills that anew.
const FactionData* EnemyManager::GetFaction(std::string_view factionID) const
{
    const auto found = std::ranges::find(factionData, factionID, &FactionData::factionID);
    if (found != factionData.end())
        return &*found;
    return factionData.empty() ? nullptr : &factionData.front();
}

#include "world/characters/EnemyManager.described.h"
