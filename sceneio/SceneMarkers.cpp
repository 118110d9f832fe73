/*
 * Builds one static ExcludeComponent for each of four component types: three markers from the
 * header and the collision plane that controls make themselves.
 */
#include "sceneio/SceneMarkers.h"

#include "sceneio/SceneSerialization.h"
#include "ui/framework/view/UICollisionPlane.h"

namespace
{

const ExcludeComponent excluded[] = {
    ExcludeComponent(*reflect::TypeOf<SceneSerializer>()), ExcludeComponent(*reflect::TypeOf<SceneSerializerHint>()),
    ExcludeComponent(*reflect::TypeOf<DontSaveInScene>()),
    ExcludeComponent(*reflect::TypeOf<UICollisionPlane>()), // Controls make it themselves.
};

} // namespace

#include "sceneio/SceneMarkers.described.h"
