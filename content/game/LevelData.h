// LevelData.h: which scenes and templates each level has.
#pragma once

#include <string>
#include <vector>

#include "core/Singletons.h"

class IDataFileProvider;

struct LevelDefinitionData {
    REFLECTED(LevelDefinitionData)

    std::string groupID;                 ///< the level's key
    std::vector<std::string> assetPaths; ///< in the order of loading: see GameAssetManager::LoadLevelDataAsync
};

class LevelData final : public MonoSingletonAuto<LevelData>
{
    REFLECTED_OBJECT(LevelData)

public:
    void LoadData(IDataFileProvider& provider);
    /// Null if there is no such level.
    const LevelDefinitionData* LevelDefinition(std::string_view id) const;

private:
    std::vector<LevelDefinitionData> levelDefinitionData;
};
