// SceneMarkers.h: components that tell how the objects with them are saved and loaded.
#pragma once

#include "engine/Component.h"

/// How an author saves the hierarchy below this object.
class SceneSerializer final : public Component
{
    REFLECTED_OBJECT(SceneSerializer)

public:
    enum class Formatting { None = 0, Indented = 1 };
    enum class SerializeFrom {
        ThisNode = 0, ///< the document begins with this object
        Children = 1  ///< and here with those directly below it
    };

    std::string layoutID; ///< under which the document is stored
    Formatting formatting = Formatting::None;
    bool remapNames = true;
    SerializeFrom serializeFrom = SerializeFrom::ThisNode;
};

/// What SceneSerialization leaves out.
class SceneSerializerHint final : public Component
{
    REFLECTED_OBJECT(SceneSerializerHint)

public:
    bool doNotSerialize = false;         ///< this object, but not those below it
    bool doNotSerializeChildren = false; ///< all below this object
};

/// Is there only while an author works, and in no document.
class DontSaveInScene final : public Component
{
    REFLECTED_OBJECT(DontSaveInScene)
};

/// Only a mark, for who looks for it.
class DestroyOnSave final : public Component
{
    REFLECTED_OBJECT(DestroyOnSave)
};

/// A root that stays inactive when its scene collection activates the others.
class DisabledOnLoad : public Component
{
    REFLECTED_OBJECT(DisabledOnLoad)
};
