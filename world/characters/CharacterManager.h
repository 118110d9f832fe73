// CharacterManager.h: what skins there are for figures.
#pragma once

#include <string_view>

#include "core/Singletons.h"

class IDataFileProvider;
struct CharacterSkinDefinition;

class CharacterManager final : public MonoSingletonAuto<CharacterManager>
{
    REFLECTED_OBJECT(CharacterManager)

public:
    /// Requests the files of rigs and skins.
    void LoadData(IDataFileProvider& provider);
    /// Several ids with "+" between them make a skin of all their parts. Null if there is none.
    std::shared_ptr<const CharacterSkinDefinition> SkinDefinition(std::string_view fid);
};
