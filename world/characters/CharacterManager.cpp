#include "world/characters/CharacterManager.h"

void CharacterManager::LoadData(IDataFileProvider& /*provider*/) {}

std::shared_ptr<const CharacterSkinDefinition> CharacterManager::SkinDefinition(std::string_view /*fid*/)
{
    return {};
}

#include "world/characters/CharacterManager.described.h"
