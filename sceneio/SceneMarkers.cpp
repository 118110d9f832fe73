#include "sceneio/SceneMarkers.h"

#include "sceneio/SceneSerialization.h"

namespace
{

const ExcludeComponent excluded[] = {
    ExcludeComponent(*reflect::TypeOf<SceneSerializer>()),
    ExcludeComponent(*reflect::TypeOf<SceneSerializerHint>()),
    ExcludeComponent(*reflect::TypeOf<DontSaveInScene>()),
};

} // namespace

#include "sceneio/SceneMarkers.described.h"
