// ParticlePlaces.h: where on a shape particles are born.
#pragma once

#include "engine/particles/ParticleModules.h"

class ParticleRandom;

struct ParticlePlace {
    Vector3 position;
    Vector3 direction; ///< of length 1
};

/// In the coordinates of the system's object, whose matrix is needed for the surfaces of others.
ParticlePlace FindParticlePlace(const ParticleShape& shape, const Matrix4x4& worldToLocal, ParticleRandom& random);
