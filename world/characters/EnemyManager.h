// EnemyManager.h: what figures there are for missions and menus, and how they are made.
//
//     SceneObject* enemy = EnemyManager::Instance()->InstantiateEnemy("grunt", "", place, rotation);
#pragma once

#include <string_view>
#include <vector>

#include "core/Singletons.h"
#include "engine/Map.h"

class IDataFileProvider;
struct EnemyDefinition;

/// What an enemy looks like changes from one to the next. The variant key names its clothes for the place, such as snow; empty for the
/// usual ones.
class EnemyManager final : public MonoSingletonAuto<EnemyManager>
{
    REFLECTED_OBJECT(EnemyManager)

public:
    /// Requests the files of enemies, of their decks and of factions.
    void LoadData(IDataFileProvider& provider);

    /// Null if there is none, which is logged.
    std::shared_ptr<const EnemyDefinition> GetEnemyDefinition(std::string_view friendlyID) const;
    /// Null if it can't be made.
    SceneObject* InstantiateEnemy(std::string_view enemyID, std::string_view variantKey, Vector3 position, Quaternion rotation);
    /// Something that a figure wears or holds, by an id like those of enemies. Null if it can't be made.
    SceneObject* InstantiateProp(std::string_view id, bool isActive);
    /// All its looks, or the first so many, if the number is above 0. From then on no others are used.
    std::vector<std::string> AllEnemyAssets(std::string_view enemyID, int maxAssets, std::string_view variantKey);
    /// The cards of each deck in a set of decks, by the deck's name. Only lines that begin with the pattern are cards, such as "enemy". The
    /// level is for those that name none. Empty if there is no such set.
    Map<std::string, std::vector<std::string>> GetTokenizedImportEnemyDeck(std::string_view deckID, std::string_view pattern,
                                                                           int level) const;
    /// Gives the figure those parts as its only look. The prefix says who makes it, such as "SK:".
    void SetEnemySkinParts(std::string_view fid, std::string_view factoryPrefix, const std::vector<std::string>& parts);
};
