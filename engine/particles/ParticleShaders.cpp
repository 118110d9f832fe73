// The shaders of particles: what glows is added to what lies behind it, and what covers is blended with it.
#include "engine/graphics/Shader.h"

namespace
{

using enum ShaderProperty::Kind;
using enum BlendFactor;

// With the default tint of 0.5 the factor 2 gives 1, so the vertex color stays as it is; a
// brighter tint can go beyond that. The second texture coordinates carry in x whether the vertex
// belongs to a band.
constexpr std::string_view vertexSource = R"(
out vec2 uv;
out vec4 color;
out float isBand;
out vec3 fromCamera;

void main()
{
    vec4 world = ObjectToWorld * vec4(Position, 1);
    gl_Position = WorldToClip * world;
    uv = Uv;
    color = VertexColor * _TintColor * vec4(2, 2, 2, 2);
    isBand = Uv2.x;
    fromCamera = world.xyz - CameraPosition.xyz;
}
)";

// For soft dots, alpha is 1 in the middle and 0 at the rim; halfway out it is (1 - 0.25) squared,
// about 0.56. A band ignores x, so that only its sides fade. With HAS_Glow, fog takes alpha away,
// since mixing in the fog's color would add light to what lies behind.
constexpr std::string_view fragmentSource = R"(
in vec2 uv;
in vec4 color;
in float isBand;
in vec3 fromCamera;

void main()
{
    Result = color;
    // A material without a texture has a single white pixel. Then particles are soft dots, and their trails have soft sides.
    if (textureSize(_MainTex, 0) == ivec2(1, 1)) {
        vec2 fromMiddle = uv * 2.0 - 1.0;
        fromMiddle.x *= 1.0 - isBand;
        float edge = clamp(1.0 - dot(fromMiddle, fromMiddle), 0.0, 1.0);
        Result.a *= edge * edge;
    } else {
        Result *= texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw);
    }
    float fog = clamp((length(fromCamera) - FogRange.x) * FogRange.y, 0.0, 1.0);
#ifdef HAS_Glow
    Result.a *= 1.0 - fog;
#else
    Result.rgb = mix(Result.rgb, FogColor.rgb, fog);
#endif
}
)";

// Depth isn't written, so particles that overlap don't cut holes into each other.
ShaderDefinition Define(std::string_view name, BlendFactor destination, std::vector<ShaderProperty> more)
{
    std::vector<ShaderProperty> properties{{"_MainTex", Texture}, {"_TintColor", Color, {0.5f, 0.5f, 0.5f, 0.5f}}};
    properties.insert(properties.end(), more.begin(), more.end());
    return {.name = name,
            .properties = std::move(properties),
            .queue = 3000,
            .passes = {{.vertexSource = vertexSource,
                        .fragmentSource = fragmentSource,
                        .source = SourceAlpha,
                        .destination = destination,
                        .writesDepth = false,
                        .showsBackFaces = true}}};
}

// Both shaders share their sources and differ in the destination factor and in this property.
const ShaderRegistration added(Define("Zub/Particles/Additive", One, {{"_Glow", Float, {1, 0, 0, 0}}}));
const ShaderRegistration blended(Define("Zub/Particles/Blended", OneMinusSourceAlpha, {}));

} // namespace
