// The shaders that need no artist.
#include "engine/graphics/Shader.h"

namespace
{

using enum ShaderProperty::Kind;
using enum BlendFactor;

constexpr std::string_view litVertex = R"(
out vec2 uv;
out vec2 uv2;
out vec3 baked;
out vec3 normal;
out vec3 place;

void main()
{
    vec4 world = ObjectToWorld * vec4(Position, 1);
    gl_Position = WorldToClip * world;
    uv = Uv * _MainTex_ST.xy + _MainTex_ST.zw;
    uv2 = Uv2;
    baked = VertexColor.rgb;
    // Normals stay upright on surfaces that are stretched, mirrored or flat.
    mat3 axes = mat3(ObjectToWorld);
    normal = mat3(cross(axes[1], axes[2]), cross(axes[2], axes[0]), cross(axes[0], axes[1])) * Normal;
    normal *= determinant(axes) < 0.0 ? -1.0 : 1.0;
    place = world.xyz;
}
)";

constexpr std::string_view litFragment = R"(
uniform samplerCube zubEnvironmentCube;

in vec2 uv;
in vec2 uv2;
in vec3 baked;
in vec3 normal;
in vec3 place;

void main()
{
    vec3 upright = normalize(normal);
    vec3 view = normalize(place - CameraPosition.xyz);
    Result = texture(_MainTex, uv) * _Color;
    Result.rgb *= GetLight(place, upright, uv2, baked);
#ifdef MIRROR_ON
    Result.rgb = mix(Result.rgb, texture(zubEnvironmentCube, reflect(view, upright)).rgb, _Mirror);
#endif
#if defined(HAS_Glint) && defined(LAMPS)
    for (int i = 0; i < 8; ++i) {
        if ((LightSources >> i & 1) == 0)
            continue;
        vec3 toLamp;
        vec3 arriving = GetLamplight(Lights[i], place, toLamp);
        Result.rgb += arriving * _Glint * pow(max(dot(reflect(view, upright), toLamp), 0.0), 20.0);
    }
#endif
    Result.rgb = Fog(Result.rgb, place);
#ifdef HAS_Alpha
    Result.a *= _Alpha;
#else
    Result.a = GetAlpha(place, _Heat);
#endif
}
)";

/// Surfaces in sunlight, ambient light, the light of lamps, and fog. How hot they are and, under the keyword "MIRROR_ON", how much they
/// mirror goes from 0 to 1.
ShaderDefinition DefineLit(std::string_view name, std::vector<ShaderProperty> more = {})
{
    std::vector<ShaderProperty> properties{
        {"_MainTex", Texture}, {"_Color", Color, {1, 1, 1, 1}}, {"_Mirror", Float, {1, 0, 0, 0}}, {"_Heat", Float}};
    properties.insert(properties.end(), more.begin(), more.end());
    return {.name = name,
            .properties = std::move(properties),
            .keywords = {"DOF_ON", "HEAT_ON", "SHVERTBAKE_ON", "MIRROR_ON"},
            .isLit = true,
            .passes = {{.vertexSource = litVertex, .fragmentSource = litFragment}}};
}

const ShaderRegistration lit(DefineLit("Lit"));

/// For levels where it is dark but for torches: these glint in it.
const ShaderRegistration litSpot(DefineLit("LitSpot", {{"_Glint", Float, {0.3f, 0, 0, 0}}}));

/// For things that fade as a whole. First they are drawn without colour, so that nothing of them shines through themselves.
const ShaderRegistration litTwoPassTransparent([] {
    ShaderDefinition definition = DefineLit("LitTwoPassTransparent", {{"_Alpha", Float, {1, 0, 0, 0}}});
    definition.queue = 3000;
    ShaderPass& solid = definition.passes.front();
    ShaderPass seen = solid;
    solid.fragmentSource = "void main() { Result = vec4(0); }";
    solid.source = Zero;
    solid.destination = One;
    seen.source = SourceAlpha;
    seen.destination = OneMinusSourceAlpha;
    definition.passes.push_back(seen);
    return definition;
}());

/// For marks that lie on other surfaces, also one over the other.
const ShaderRegistration litMark([] {
    ShaderDefinition definition = DefineLit("LitMark", {{"_Alpha", Float, {1, 0, 0, 0}}});
    definition.queue = 2900;
    ShaderPass& pass = definition.passes.front();
    pass.source = SourceAlpha;
    pass.destination = OneMinusSourceAlpha;
    pass.writesDepth = false;
    return definition;
}());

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
