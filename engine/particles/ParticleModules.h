// ParticleModules.h: what a particle system can do, a struct for each part of it.
//
// A particle's time goes from 0 at its birth to 1 at its end; that of the system, by which particles are born, from 0 to 1 over its
// duration. Speeds are in metres per second, and rotations in radians, as files have them.
#pragma once

#include "engine/Ref.h"
#include "engine/graphics/Band.h"
#include "engine/particles/MinMaxCurve.h"

class Light;
class Mesh;
class Renderer;
class Transform;

/// What positions and directions count from: the system's object, the world, or another object.
enum class ParticleSpace { Local = 0, World = 1, Custom = 2 };

struct ParticleMain {
    REFLECTED(ParticleMain)

    /// What makes the particles larger: all objects above, the system's own object alone, or none, so that only their places spread.
    enum class ScalingMode { Hierarchy = 0, Local = 1, Shape = 2 };
    /// Whether the listeners beside the system are told when all is over.
    enum class StopAction { None = 0, Callback = 3 };

    KEY("cs") Ref<Transform> customSimulationSpace; ///< without one, Custom is Local
    KEY("du") float duration = 5;                   ///< in seconds, as are all times here
    KEY("lp") bool loop = true;
    KEY("pw") bool prewarm = false; ///< begins as if it had run for its duration; only if it loops
    KEY("sd") MinMaxCurve startDelay;
    KEY("sl") MinMaxCurve startLifetime = 5;
    KEY("ss") MinMaxCurve startSpeed = 5;
    KEY("ss3d") bool startSize3D = false; ///< by axis
    KEY("ssz") MinMaxCurve startSize = 1;
    KEY("sszx") MinMaxCurve startSizeX = 1;
    KEY("sszy") MinMaxCurve startSizeY = 1;
    KEY("sszz") MinMaxCurve startSizeZ = 1;
    KEY("sr3d") bool startRotation3D = false;
    KEY("sr") MinMaxCurve startRotation;
    KEY("srx") MinMaxCurve startRotationX;
    KEY("sry") MinMaxCurve startRotationY;
    KEY("srz") MinMaxCurve startRotationZ;
    KEY("rrd") float flipRotation = 0; ///< the share of particles that turn the other way
    KEY("sc") MinMaxGradient startColor;
    KEY("gm") MinMaxCurve gravityModifier; ///< how much of the world's gravity pulls at them
    KEY("sspc") ParticleSpace simulationSpace = ParticleSpace::Local;
    KEY("sspd") float simulationSpeed = 1;
    KEY("sm") ScalingMode scalingMode = ScalingMode::Local;
    KEY("pa") bool playOnAwake = true; ///< whenever it is enabled
    KEY("mp") int maxParticles = 1000;
    bool useUnscaledTime = false; ///< goes on in real time while the game is slow or stands still
    StopAction stopAction = StopAction::None;
};

struct ParticleEmission {
    REFLECTED(ParticleEmission)

    KEY("e") bool enabled = false;
    KEY("rod") MinMaxCurve rateOverDistance; ///< for each metre that the system moves, unless particles move with it
    KEY("rot") MinMaxCurve rateOverTime = 10;
};

/// Where particles are born and where they fly to. Without it they fly forward from the origin.
struct ParticleShape {
    REFLECTED(ParticleShape)

    /// Shells are surfaces. Cones open forward, circles and rectangles face forward. Where there is no sprite or mesh, all come from the
    /// origin.
    enum class Type {
        Sphere,
        SphereShell,
        Hemisphere,
        HemisphereShell,
        Cone,
        Box,
        Mesh,
        ConeShell,
        ConeVolume,
        ConeVolumeShell,
        Circle,
        CircleEdge,
        SingleSidedEdge,
        MeshRenderer,
        SkinnedMeshRenderer,
        BoxShell,
        BoxEdge,
        Donut,
        Rectangle,
        Sprite,
        SpriteRenderer
    };

    KEY("atd") bool alignToDirection = false; ///< particles face where they fly to
    KEY("ang") float angle = 25;              ///< between the axis of a cone and its side, in degrees
    KEY("arc") float arc = 360;               ///< how much there is of what is round, in degrees
    KEY("box") Vector3 scale { 1, 1, 1 };
    KEY("e") bool enabled = false;
    KEY("l") float length = 5; ///< of a cone that is filled
    KEY("r") float radius = 1;
    KEY("st") Type shapeType = Type::Cone;
    KEY("sda") float sphericalDirectionAmount = 0; ///< from 0 to 1: how much they fly away from the middle instead
    float donutRadius = 0.2f;                      ///< of the ring's own thickness
    Ref<::Mesh> mesh;
    Ref<Renderer> renderer; ///< whose surface it is, as it is at that moment
};

struct ParticleVelocityOverLifetime {
    REFLECTED(ParticleVelocityOverLifetime)

    KEY("e") bool enabled = false;
    KEY("s") ParticleSpace space = ParticleSpace::Local;
    KEY("x") MinMaxCurve x;
    KEY("y") MinMaxCurve y;
    KEY("z") MinMaxCurve z;
};

struct ParticleLimitVelocity {
    REFLECTED(ParticleLimitVelocity)

    KEY("d") float dampen = 0; ///< how much of the excess is lost in each thirtieth of a second, from 0 to 1
    KEY("e") bool enabled = false;
    KEY("l") MinMaxCurve limit = 1;
    KEY("lx") MinMaxCurve limitX = 1;
    KEY("ly") MinMaxCurve limitY = 1;
    KEY("lz") MinMaxCurve limitZ = 1;
    KEY("s") ParticleSpace space = ParticleSpace::Local; ///< of the limits by axis
    bool separateAxes = false;
};

/// Of the system's object, unless particles move with it anyway.
struct ParticleInheritVelocity {
    REFLECTED(ParticleInheritVelocity)

    enum class Mode { Initial = 0, Current = 1 };

    KEY("c") MinMaxCurve curve;
    KEY("e") bool enabled = false;
    KEY("m") Mode mode = Mode::Initial;
};

struct ParticleForceOverLifetime {
    REFLECTED(ParticleForceOverLifetime)

    KEY("e") bool enabled = false;
    KEY("r") bool randomized = false; ///< between two curves, the place changes in each step
    KEY("s") ParticleSpace space = ParticleSpace::Local;
    KEY("x") MinMaxCurve x;
    KEY("y") MinMaxCurve y;
    KEY("z") MinMaxCurve z;
};

struct ParticleColorOverLifetime {
    REFLECTED(ParticleColorOverLifetime)

    KEY("c") MinMaxGradient color;
    KEY("e") bool enabled = false;
};

struct ParticleColorBySpeed {
    REFLECTED(ParticleColorBySpeed)

    KEY("c") MinMaxGradient color;
    KEY("e") bool enabled = false;
    KEY("r") Vector2 range { 0, 1 }; ///< the speeds at which the gradient begins and ends
};

struct ParticleSizeOverLifetime {
    REFLECTED(ParticleSizeOverLifetime)

    KEY("e") bool enabled = false;
    KEY("sa") bool separateAxes = false;
    KEY("s") MinMaxCurve size = 1;
    KEY("x") MinMaxCurve x = 1;
    KEY("y") MinMaxCurve y = 1;
    KEY("z") MinMaxCurve z = 1;
};

struct ParticleSizeBySpeed : ParticleSizeOverLifetime {
    REFLECTED(ParticleSizeBySpeed)

    Vector2 range{0, 1};
};

/// In radians per second. Without separate axes, only z counts.
struct ParticleRotationOverLifetime {
    REFLECTED(ParticleRotationOverLifetime)

    KEY("e") bool enabled = false;
    KEY("sa") bool separateAxes = false;
    KEY("x") MinMaxCurve x;
    KEY("y") MinMaxCurve y;
    KEY("z") MinMaxCurve z = 0.785f;
};

struct ParticleRotationBySpeed : ParticleRotationOverLifetime {
    REFLECTED(ParticleRotationBySpeed)

    KEY("r") Vector2 range { 0, 1 };
};

/// Only kept: there is no wind yet.
struct ParticleExternalForces {
    REFLECTED(ParticleExternalForces)

    KEY("e") bool enabled = false;
    KEY("m") float multiplier = 1;
};

/// Carries particles about as turbulent air does.
struct ParticleNoise {
    REFLECTED(ParticleNoise)

    /// Only kept: it always is the best.
    enum class Quality { Low = 0, Medium = 1, High = 2 };

    KEY("d") bool damping = true; ///< finer noise is weaker, so that particles stray as far
    KEY("e") bool enabled = false;
    KEY("f") float frequency = 0.5f; ///< changes in each metre
    KEY("oc") int octaveCount = 1;
    KEY("om") float octaveMultiplier = 0.5f; ///< how strong each octave is, compared with the one before
    KEY("os") float octaveScale = 2;         ///< how fine it is, compared with the one before
    KEY("q") Quality quality = Quality::High;
    KEY("r") MinMaxCurve remap = AnimationCurve::Linear(0, -1, 1, 1); ///< from 0 to 1, from the weakest noise to the strongest
    KEY("re") bool remapEnabled = false;
    KEY("rx") MinMaxCurve remapX = AnimationCurve::Linear(0, -1, 1, 1);
    KEY("ry") MinMaxCurve remapY = AnimationCurve::Linear(0, -1, 1, 1);
    KEY("rz") MinMaxCurve remapZ = AnimationCurve::Linear(0, -1, 1, 1);
    KEY("ss") MinMaxCurve scrollSpeed; ///< how fast it changes where nothing moves
    KEY("sa") bool separateAxes = false;
    KEY("s") MinMaxCurve strength = 1;
    KEY("sx") MinMaxCurve strengthX = 1;
    KEY("sy") MinMaxCurve strengthY = 1;
    KEY("sz") MinMaxCurve strengthZ = 1;
};

/// The texture is a sheet of frames, which begin in the upper left corner.
struct ParticleTextureSheet {
    REFLECTED(ParticleTextureSheet)

    enum class Animation { WholeSheet = 0, SingleRow = 1 };
    enum class Channels { UV0 = 1, UV1 = 2, UV2 = 4, UV3 = 8 };

    KEY("at") Animation animation = Animation::WholeSheet;
    KEY("cc") int cycleCount = 1;
    KEY("e") bool enabled = false;
    KEY("fu") float flipU = 0; ///< the share of particles that show a mirrored texture
    KEY("fv") float flipV = 0;
    KEY("fot") MinMaxCurve frameOverTime = AnimationCurve::Linear(0, 0, 1, 1); ///< from the first frame (0) to the last (1)
    KEY("ntx") int numTilesX = 1;
    KEY("nty") int numTilesY = 1;
    KEY("ri") int rowIndex = 0;
    KEY("sf") MinMaxCurve startFrame; ///< from 0 to 1, too
    KEY("urr") bool useRandomRow = true;
    KEY("uvcm") Channels uvChannelMask = Channels(15); ///< particles have only the first
};

/// Some particles carry a light.
struct ParticleLights {
    REFLECTED(ParticleLights)

    KEY("aai") bool alphaAffectsIntensity = true;
    KEY("e") bool enabled = false;
    KEY("i") MinMaxCurve intensity = 1; ///< of the light's own
    KEY("l") Ref<Light> light;          ///< what they are like
    KEY("ml") int maxLights = 20;
    KEY("r") MinMaxCurve range = 1; ///< of the light's own
    KEY("ra") float ratio = 0;      ///< the share of particles that have one
    KEY("sar") bool sizeAffectsRange = true;
    KEY("upc") bool useParticleColor = true;
    KEY("urd") bool useRandomDistribution = true; ///< and not each second, or third
};

/// A band that some particles draw behind them.
struct ParticleTrails {
    REFLECTED(ParticleTrails)

    KEY("col") MinMaxGradient colorOverLifetime;
    KEY("cot") MinMaxGradient colorOverTrail; ///< from the particle to the end
    KEY("d") bool dieWithParticles = true;    ///< and don't fade after them
    KEY("e") bool enabled = false;
    KEY("ipc") bool inheritParticleColor = true;
    KEY("l") MinMaxCurve lifetime = 1; ///< how long each piece stays, compared with the particle's life
    KEY("mvd") float minVertexDistance = 0.2f;
    KEY("ra") float ratio = 1; ///< the share of particles that have one
    KEY("sal") bool sizeAffectsLifetime = false;
    KEY("saw") bool sizeAffectsWidth = true;
    KEY("tm") BandTexture textureMode = BandTexture::Stretch;
    KEY("wot") MinMaxCurve widthOverTrail = 1;
    KEY("ws") bool worldSpace = false; ///< the band stays where it was drawn, even if the particles move with the system
};

/// Planes that particles bounce off.
struct ParticleCollision {
    REFLECTED(ParticleCollision)

    bool enabled = false;
    std::vector<Ref<Transform>> planes; ///< through the objects; particles are on the side of their up direction
    float dampen = 0;                   ///< the share of speed that is lost
    float bounce = 1;                   ///< how much of the speed towards the plane comes back
    float lifetimeLoss = 0;             ///< the share of the whole life that a collision costs
    float radiusScale = 1;              ///< how large a particle is for this, compared with its picture
};

/// Numbers that the shader gets beside everything else, as "_CustomData1" and "_CustomData2". They count for the whole system, by its time.
struct ParticleCustomData {
    REFLECTED(ParticleCustomData)

    enum class Mode { Disabled = 0, Vector = 1 };
    struct Stream {
        REFLECTED(Stream)

        Mode mode = Mode::Disabled;
        int componentCount = 4;
        std::array<MinMaxCurve, 4> components;
    };

    bool enabled = false;
    std::array<Stream, 2> streams;
};
