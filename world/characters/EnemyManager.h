// EnemyManager.h: what figures there are for missions and menus, and how they are made.
//
//     SceneObject* enemy = EnemyManager::Instance()->InstantiateEnemy("grunt", "", place, rotation);
#pragma once

#include <string_view>
#include <vector>

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"
#include "flow/sessions/IGameSession.h"

struct EnemyDefinition;
class IDataFileProvider;
class IGameAssetFactory;

/// Decks of enemies. A line "deck:patrol" begins one, and lines such as "enemy:guard|H:100" are its cards: see EnemyCard.
struct EnemyDeckSet {
    REFLECTED(EnemyDeckSet)

    std::string deckSetID;
    std::vector<std::string> decks;
};

struct FactionData {
    REFLECTED(FactionData)

    std::string factionID;
    std::string bgrdAnimPrefab; ///< the path of the template that moves behind its pages
};

/// What an enemy looks like changes from one to the next. The variant key names its clothes for the place, such as snow; empty for the
/// usual ones.
class EnemyManager final : public MonoSingletonAuto<EnemyManager>, public IGameFlow, public IGameSession
{
    REFLECTED_OBJECT(EnemyManager)

public:
    /// Requests the files of enemies, of their decks and of factions.
    void LoadData(IDataFileProvider& provider);

    /// Null if there is none, which is logged.
    std::shared_ptr<EnemyDefinition> GetEnemyDefinition(std::string_view friendlyID) const;
    /// Null if it can't be made.
    SceneObject* InstantiateEnemy(std::string_view enemyID, std::string_view variantKey, Vector3 position, Quaternion rotation);
    /// Something that a figure wears or holds, by an id like those of enemies. Null if it can't be made.
    SceneObject* InstantiateProp(std::string_view id, bool isActive);
    /// Of the look whose turn it is. Null if there is none.
    std::shared_ptr<IGameAssetFactory> GetEnemyAssetFactory(std::string_view name, std::string_view variantKey);
    /// All its looks, or the first so many, if the number is above 0. From then on no others are used.
    std::vector<std::string> AllEnemyAssets(std::string_view enemyID, int maxAssets, std::string_view variantKey);
    /// Gives the figure those parts as its only look. The prefix says who makes it, such as "SK:".
    void SetEnemySkinParts(std::string_view fid, std::string_view factoryPrefix, const std::vector<std::string>& parts);
    /// Gives the figure those parts as its only look: "SK:head+SK:body".
    void SetEnemySkinParts(std::string_view fid, std::string_view parts);

    /// The lines of a set of decks. Null if there is no such set.
    const std::vector<std::string>* GetImportEnemyDeck(std::string_view deckID) const;
    /// The cards of each deck in a set of decks, by the deck's name. Only lines with the pattern and a colon are cards, such as "enemy".
    /// The level is for those that name none. Empty if there is no such set.
    Map<std::string, std::vector<std::string>> GetTokenizedImportEnemyDeck(std::string_view deckID, std::string_view pattern,
                                                                           int level) const;
    static Map<std::string, std::vector<std::string>> TokenizeEnemyDeck(const std::vector<std::string>& lines, std::string_view pattern,
                                                                        int level);

    /// The first one for an unknown id. Null if there are none.
    const FactionData* GetFaction(std::string_view factionID) const;

    /// Replaces the tokens in the key of a look.
    std::string TokenizeAssetInfo(const std::string& info) const;

    void OnSessionStart(GameSession& session) override;
    Task<> OnBootStart(int bootCount) override;
    Task<> OnBootRetry(int attempt) override;

private:
    void ReadDefinitions(const std::string& json);
    void ReadDecks(const std::string& json);
    void ReadFactions(const std::string& json);
    void Forget();

    Map<std::string, std::shared_ptr<EnemyDefinition>> enemyDefinitions; ///< in the order of the file
    Map<std::string, std::vector<std::string>> enemyDeckSets;
    std::vector<FactionData> factionData;
    Map<std::string, std::string> assetTokens;
};
