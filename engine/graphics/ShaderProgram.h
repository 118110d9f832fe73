// ShaderProgram.h: a pass of a shader as the graphics driver runs it.
#pragma once

#include "engine/graphics/DriverObject.h"
#include "engine/graphics/ShaderValues.h"

struct ShaderDefinition;
struct ShaderPass;

/// What all shaders know of the camera that is drawing, in the layout of the driver's block "Camera".
struct CameraBlock {
    Matrix4x4 worldToClip;
    Vector4 cameraPosition;
    Vector4 fogColor;
    Vector4 fogRange; ///< where it begins, and 1 / its depth, in metres along the view
    Vector4 ambientColor;
    Vector4 lightDirection; ///< from the light
    Vector4 lightColor;
};

class ShaderProgram
{
public:
    /// The program of a pass for these keywords, for meshes that bend or for others, compiled when it is first wanted. Null if the driver
    /// refuses it, which is logged.
    static const ShaderProgram* Get(const ShaderDefinition& shader, std::size_t pass, unsigned keywordBits, bool bends = false);

    /// Begins to draw with it. Values are looked up in the first list, then in the second, then among those for all shaders.
    void Use(const ShaderValues& own, const ShaderValues& material) const;
    void SetObjectToWorld(const Matrix4x4& matrix) const;

private:
    struct Uniform {
        int location;
        unsigned type; ///< as the driver calls it
        PropertyId property;
        bool isScaleOffset; ///< of the texture property
        int textureUnit;
    };

    void Compile(const ShaderDefinition& shader, const ShaderPass& pass, unsigned keywordBits, bool bends);
    void FindUniforms();

    DriverObject program;
    bool works = false;
    int objectToWorld = -1;
    std::vector<Uniform> uniforms;
};
