// ShaderProgram.h: a pass of a shader as the graphics driver runs it.
#pragma once

#include <array>

#include "engine/graphics/DriverObject.h"
#include "engine/graphics/ShaderValues.h"

struct ObjectLight;
struct ShaderDefinition;
struct ShaderPass;

/// What all shaders know of the camera that is drawing, in the layout of the driver's block "Camera".
struct CameraBlock {
    static constexpr int maximumLights = 8;
    static constexpr int shadowSteps = 4;
    /// In ObjectLight::sources, after a bit for each of the lights.
    static constexpr int sunBit = 1 << maximumLights;
    static constexpr int shadowBit = 2 << maximumLights;

    /// A point or a spot.
    struct PlacedLight {
        Vector4 place; ///< and 1 / its range²
        Vector4 color;
        Vector4 aim; ///< of a spot, and the cosine at the edge of its cone
    };

    Matrix4x4 worldToClip;
    Vector4 cameraPosition;
    Vector4 cameraDirection;
    Vector4 fogColor;
    Vector4 fogRange;     ///< where it begins, and 1 / its depth, in metres from the camera
    Vector4 sunDirection; ///< from the sun
    Vector4 sunColor;
    std::array<PlacedLight, maximumLights> lights;
    /// Near the camera the sun's shadows are finer: each step has a quarter of their picture.
    std::array<Matrix4x4, shadowSteps> worldToShadow;
    Vector4 shadowEnds;  ///< where each step ends, in metres along the view
    Vector4 shadowLift;  ///< of surfaces along their normals, in metres, for each step
    Vector4 shadowRange; ///< 1 / the metres over which the last ones fade, and how dark they are
};

class ShaderProgram
{
public:
    /// What some objects need and others don't: most would only pay for it.
    enum Need : unsigned { Bones = 1, Lamps = 2, Shadows = 4, LightMap = 8 };

    /// The program of a pass for these keywords and needs, compiled when it is first wanted. Null if the driver refuses it, which is
    /// logged.
    static const ShaderProgram* Get(const ShaderDefinition& shader, std::size_t pass, unsigned keywordBits, unsigned needs = 0);

    /// Begins to draw with it. Values are looked up in the first list, then in the second, then among those for all shaders.
    void Use(const ShaderValues& own, const ShaderValues& material) const;
    void SetObject(const Matrix4x4& objectToWorld, const ObjectLight& light) const;
    /// For all programs, until the next call: how far from the sun the nearest things are.
    static void SetShadows(const class Texture& distances);

private:
    struct Uniform {
        int location;
        unsigned type; ///< as the driver calls it
        PropertyId property;
        bool isScaleOffset; ///< of the texture property
        int textureUnit;
    };

    void Compile(const ShaderDefinition& shader, const ShaderPass& pass, unsigned keywordBits, unsigned needs);
    void FindUniforms();

    DriverObject program;
    bool works = false;
    int objectToWorld = -1;
    int ambientLight = -1;
    int lightSources = -1;
    int lightMapArea = -1;
    std::vector<Uniform> uniforms;
};
