// CharacterPartCompatibility.h: a part of a figure that leaves no room for pieces of others, as a helmet does for hair.
#pragma once

#include <vector>

#include "engine/Component.h"

class PrefabLink;

/// A piece of a part that others may hide.
struct PartMarker {
    REFLECTED(PartMarker)

    std::string partID;
    Ref<PrefabLink> partPrefabLink;      ///< null if the piece isn't a copy of another template
    Ref<SceneObject> partPrefabInstance; ///< then this is it

    /// May be null.
    SceneObject* PartPrefabInstance() const;
};

class CharacterPartCompatibility final : public Component
{
    REFLECTED_OBJECT(CharacterPartCompatibility)

public:
    std::vector<PartMarker> markedParts;
    std::vector<std::string> excludeParts; ///< the ids of pieces that it hides on all other parts

    /// Shows all pieces of these parts, but for those that any of them hides on another.
    static void Refresh(const std::vector<CharacterPartCompatibility*>& parts);

    void ShowAll() const;
    /// Its pieces that the other one excludes.
    void TryShowPart(bool show, const CharacterPartCompatibility& excluding) const;
};
