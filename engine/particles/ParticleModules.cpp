#include "engine/particles/ParticleModules.h"

#include "engine/Transform.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Renderer.h"

#include "engine/particles/ParticleModules.described.h"
