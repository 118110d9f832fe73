// The shaders that need no artist.
#include "engine/graphics/Shader.h"

namespace
{

using enum ShaderProperty::Kind;
using enum BlendFactor;

constexpr std::string_view litVertex = R"(
out vec2 uv;
out vec3 normal;
out vec3 fromCamera;

void main()
{
    vec4 world = ObjectToWorld * vec4(Position, 1);
    gl_Position = WorldToClip * world;
    uv = Uv * _MainTex_ST.xy + _MainTex_ST.zw;
    // Normals stay upright on surfaces that are stretched, mirrored or flat.
    mat3 axes = mat3(ObjectToWorld);
    normal = mat3(cross(axes[1], axes[2]), cross(axes[2], axes[0]), cross(axes[0], axes[1])) * Normal;
    normal *= determinant(axes) < 0.0 ? -1.0 : 1.0;
    fromCamera = world.xyz - CameraPosition.xyz;
}
)";

constexpr std::string_view litFragment = R"(
in vec2 uv;
in vec3 normal;
in vec3 fromCamera;

void main()
{
    Result = texture(_MainTex, uv) * _Color;
    float facing = max(dot(normalize(normal), -LightDirection.xyz), 0.0);
    Result.rgb *= AmbientColor.rgb + LightColor.rgb * facing;
    Result.rgb = mix(Result.rgb, FogColor.rgb, clamp((length(fromCamera) - FogRange.x) * FogRange.y, 0.0, 1.0));
}
)";

/// Solid surfaces in sunlight, ambient light and fog.
const ShaderRegistration lit({
    .name = "Lit",
    .properties = {{"_MainTex", Texture}, {"_Color", Color, {1, 1, 1, 1}}},
    .passes = {{.vertexSource = litVertex, .fragmentSource = litFragment}},
});

constexpr std::string_view flatFragment = R"(
in vec2 uv;
in vec4 color;

void main()
{
    Result = color;
#ifdef HAS_MainTex
    Result *= texture(_MainTex, uv);
#endif
}
)";

/// For fades and all that lies over everything else.
ShaderDefinition DefineFlat(std::string_view name, std::vector<ShaderProperty> properties)
{
    return {.name = name,
            .properties = std::move(properties),
            .queue = 4000,
            .passes = {{.fragmentSource = flatFragment,
                        .source = SourceAlpha,
                        .destination = OneMinusSourceAlpha,
                        .testsDepth = false,
                        .writesDepth = false,
                        .showsBackFaces = true}}};
}

const ShaderRegistration vertexColor(DefineFlat("Zub/Unlit/VertexColourAlpha", {}));
const ShaderRegistration overlay(DefineFlat("Overlay", {{"_MainTex", Texture}}));

/// For Drawing::Copy: the texture as it is, whatever was there.
const ShaderRegistration copy({
    .name = "Copy",
    .properties = {{"_MainTex", Texture}},
    .passes = {{.fragmentSource = flatFragment, .testsDepth = false, .writesDepth = false, .showsBackFaces = true}},
});

} // namespace
