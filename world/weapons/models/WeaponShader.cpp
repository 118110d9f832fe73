// The shader of weapons: lacquer, wood and metal, which mirror what the level has for that, and the skins that players choose.
#include "engine/graphics/Shader.h"

namespace
{

using enum ShaderProperty::Kind;

// Passes uv on unscaled, because the fragment stage tiles it differently for the plain texture and
// for a skin. The normal may have any length here and is normalized there.
constexpr std::string_view weaponVertex = R"(
out vec2 uv; // in metres on the surface
out vec2 uv2;
out vec3 normal;
out vec3 place;

void main()
{
    vec4 world = ObjectToWorld * vec4(Position, 1);
    gl_Position = WorldToClip * world;
    uv = Uv;
    uv2 = Uv2;
    normal = mat3(ObjectToWorld) * Normal;
    place = world.xyz;
}
)";

constexpr std::string_view weaponFragment = R"(
uniform samplerCube zubWeaponCube;

in vec2 uv;
in vec2 uv2;
in vec3 normal;
in vec3 place;

void main()
{
    vec3 surface = _Color.rgb * texture(_MainTex, uv * _MainTex_ST.xy + _MainTex_ST.zw).rgb;
    vec2 metalAndRoughness = vec2(_Metal, _Roughness);
#ifdef SKIN_ON
    surface = _SkinColor.rgb * texture(_SkinTex, uv * _SkinTile).rgb;
    if (_SkinMROverride > 0.5)
        metalAndRoughness = _SkinMRValues.xy;
#endif
    vec3 upright = normalize(normal);
    vec3 view = normalize(place - CameraPosition.xyz);
    vec3 mirrored = texture(zubWeaponCube, reflect(view, upright)).rgb * mix(vec3(1), surface, metalAndRoughness.x);
    float flatness = pow(1.0 - max(-dot(view, upright), 0.0), 4.0); // Everything mirrors more when seen from the side.
    float mirroring = (1.0 - metalAndRoughness.y) * mix(0.05 + 0.5 * flatness, 0.9, metalAndRoughness.x);
    Result.rgb = Fog(mix(surface, mirrored, mirroring) * GetLight(place, upright, uv2, vec3(1)), place);
    Result.a = GetAlpha(place, _Heat);
}
)";

/// Metal and roughness go from 0 to 1. A skin has its pictures per metre, and for "_SkinMROverride" 1 these two as "_SkinMRValues".
const ShaderRegistration weapon({.name = "Zub/Weapons/Weapon",
                                 .properties = {{"_MainTex", Texture},
                                                {"_Color", Color, {1, 1, 1, 1}},
                                                {"_Metal", Float},
                                                {"_Roughness", Float, {1, 0, 0, 0}},
                                                {"_Heat", Float},
                                                {"_SkinTex", Texture},
                                                {"_SkinColor", Color, {1, 1, 1, 1}},
                                                {"_SkinMROverride", Float},
                                                {"_SkinMRValues", Vector, {0, 1, 0, 0}},
                                                {"_SkinTile", Float, {1, 0, 0, 0}}},
                                 .keywords = {"DOF_ON", "HEAT_ON", "SKIN_ON"},
                                 .isLit = true,
                                 .passes = {{.vertexSource = weaponVertex, .fragmentSource = weaponFragment}}});

} // namespace
