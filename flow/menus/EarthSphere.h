// EarthSphere.h: the globe that some screens show. There is one.
#pragma once

#include <string>

#include "engine/Ref.h"
#include "engine/Task.h"

class SceneObject;

class EarthSphere
{
public:
    /// That of a region's content, such as "island", in place of the one before. Null if there is none, or if somebody has released it
    /// before it was there.
    static Task<Ref<SceneObject>> LoadAndCreateEarthSphere(std::string root);
    static void ReleaseEarthSphere();
};
