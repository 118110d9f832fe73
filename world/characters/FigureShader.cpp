// The shader of figures: their colours, what shines on them or marks them, and how they vanish.
#include "engine/graphics/Shader.h"

namespace
{

using enum ShaderProperty::Kind;

// With bones, Position moves with the pose, but RestPosition doesn't. The fragment shader takes
// its grain, height and rings from the latter, so that these patterns stick to the body instead of
// swimming through it as it moves. The normal isn't of length 1 here, since scaling and
// interpolation change it; the fragment shader normalizes it. "sight" is for the slopes between
// neighbouring pixels, which give the flat facets and would be ragged with coarse numbers. "place"
// is for light, fog and the spot of a hit, which need world coordinates.
constexpr std::string_view bodyVertex = R"(
out vec3 atRest; // where it is on a figure that stands still, in metres
out vec2 uv;
out vec2 uv2;
out vec4 color;
out vec3 normal;
out vec3 sight; // From the camera. Figures may stand kilometres from the origin, where the place is coarse.
out vec3 place;

void main()
{
    vec4 world = ObjectToWorld * vec4(Position, 1);
    gl_Position = WorldToClip * world;
#ifdef BONES
    atRest = RestPosition;
#else
    atRest = Position;
#endif
    uv = Uv;
    uv2 = Uv2;
    color = VertexColor;
    normal = mat3(ObjectToWorld) * Normal;
    sight = world.xyz - CameraPosition.xyz;
    place = world.xyz;
}
)";

// GetEnd gives each part its moment, and main discards it once "gone" reaches that. With
// FREEZE_ON, a white map, half the height and a grain of 0.4, the end is 0.85 * 0.5 + 0.15 * 0.4 =
// 0.485, so the part vanishes at a _DissolveValue of 0.01 + 0.99 * 0.485 = 0.49. Ends don't exceed
// 1, so at 1 nothing is left. The test for gone > 0 keeps parts with an end of 0 on a resting
// figure. GetGrain converts through ivec3 because negative floats have no defined uint value. A
// _BloodCenter.w of 0 means no spot.
constexpr std::string_view bodyFragment = R"(
// CharacterShaderController sets these for all figures. Directions go from the figure to the light, as the camera sees it: to the right,
// up and ahead.
uniform vec4 _RimDir;
uniform vec4 _RimColor;
uniform vec4 _SpecDir;
uniform vec4 _UISpecDir;
uniform float _IsMenu; // The camera only shows figures of menus.
uniform vec4 zubUnscaledTime;

in vec3 atRest;
in vec2 uv;
in vec2 uv2;
in vec4 color;
in vec3 normal;
in vec3 sight;
in vec3 place;

/// From 0 to 1, the same all over a block of a figure.
float GetGrain(float blockSize)
{
    uvec3 block = uvec3(ivec3(floor(atRest / blockSize + 0.5)));
    uint mixed = block.x * 73856093u ^ block.y * 19349663u ^ block.z * 83492791u;
    mixed = (mixed ^ mixed >> 15) * 2246822519u;
    return float((mixed ^ mixed >> 13) & 65535u) / 65536.0;
}

/// At which value from 0 to 1 this part of the figure vanishes.
float GetEnd()
{
    float height = clamp(atRest.y / 1.9, 0.0, 1.0);
#if defined(FREEZE_ON)
    float end = mix(1.0 - height, GetGrain(0.02), 0.15); // It melts from above.
#elif defined(PETRIFY_ON)
    float end = GetGrain(0.12); // Stones fall out of it.
#elif defined(SPLAT_ON)
    float end = mix(height, GetGrain(0.03), 0.2); // It runs down.
#elif defined(HOLO_ON)
    float end = mix(height, GetGrain(0.02), 0.4); // It becomes sparks, from the feet on.
#else
    float end = mix(GetGrain(0.025), GetGrain(0.1), 0.4); // Like feathers that fly off.
#endif
    return end * texture(_DissolveMap, atRest.xy).r;
}

vec3 GetSurface()
{
    vec3 surface = _Color.rgb * texture(_MainTex, uv).rgb * color.rgb;
#ifdef OVERLAY_ON
    vec4 overlay = texture(_MainTex, uv2);
    surface = mix(surface, overlay.rgb, overlay.a);
#endif
    surface = mix(mix(surface, _TintColor1.rgb, _Tint1), _TintColor2.rgb, _Tint2);
#if defined(FREEZE_ON)
    surface = mix(surface, vec3(0.7, 0.88, 1), 0.8);
#elif defined(PETRIFY_ON)
    surface = vec3(0.35 + 0.4 * dot(surface, vec3(0.3, 0.6, 0.1))) * (0.85 + 0.15 * GetGrain(0.12));
#elif defined(SPLAT_ON)
    surface = mix(surface, _DissolveColor.rgb, 0.85);
#endif
    float spot = 0.5 * _BloodCenter.w * (0.75 + 0.25 * GetGrain(0.03));
    return distance(place, _BloodCenter.xyz) < spot ? mix(surface, _BloodColor.rgb, _BloodColor.a) : surface;
}

void main()
{
    // Figures that have just come back keep a rest of 0.01, at which nothing is missing yet.
    float gone = clamp((_DissolveValue - 0.01) / 0.99, 0.0, 1.0);
    float left = GetEnd() - gone;
    if (gone > 0.0 && left <= 0.0)
        discard;

    vec3 upright = normalize(normal) * (gl_FrontFacing ? 1.0 : -1.0); // Through holes one sees the other side.
    vec3 facet = cross(dFdx(sight), dFdy(sight));
    if (_Facets > 0.0 && dot(facet, facet) > 0.0)
        upright = normalize(mix(upright, normalize(facet) * -sign(dot(facet, sight)), _Facets));
    vec3 view = normalize(place - CameraPosition.xyz);
    vec3 result = GetSurface() * GetLight(place, upright, uv2, vec3(1));

    vec3 right = normalize(cross(vec3(0, 1, 0), CameraDirection.xyz) + vec3(0.00001, 0, 0));
    mat3 toWorld = mat3(right, cross(CameraDirection.xyz, right), CameraDirection.xyz);
    float rim = 1.0 - max(-dot(view, upright), 0.0);
    result += _RimColor.rgb * rim * rim * max(dot(upright, toWorld * _RimDir.xyz), 0.0);
    result += _Shine * pow(max(dot(reflect(view, upright), toWorld * (_IsMenu > 0.0 ? _UISpecDir : _SpecDir).xyz), 0.0), 12.0);
    result = mix(result, _FresnelColor.rgb, _FresnelColor.a * pow(rim, max(_FresnelPower, 0.01)));
#ifdef HOLO_ON
    result = mix(result, _DissolveColor.rgb, 0.3 + 0.5 * rim);
#endif
#ifdef WAVE_ON
    // Rings of 2 cm run up the figure.
    result = mix(result, _WaveColor.rgb, _WaveColor.a * step(fract(atRest.y / 0.2 - zubUnscaledTime.y * 2.0), 0.1));
#endif
#ifdef FLASH_ON
    result = mix(result, _FlashColor.rgb, _FlashColor.a);
#endif
    if (gone > 0.0)
        result = mix(result, _DissolveColor.rgb, _DissolveColor.a * (1.0 - smoothstep(0.0, 0.06, left)));
    Result = vec4(Fog(result, place), GetAlpha(place, _ThermalHeat));
}
)";

/// A larger figure, of which only the far side is seen. Its border is as wide on the screen wherever the figure stands, up to 6 cm.
constexpr std::string_view outlineVertex = R"(
out vec3 place;

void main()
{
    vec4 world = ObjectToWorld * vec4(Position, 1);
    float zoom = length(vec3(WorldToClip[0][1], WorldToClip[1][1], WorldToClip[2][1]));
    float width = min(0.008 * (WorldToClip * world).w / zoom, 0.06);
    world.xyz += normalize(mat3(ObjectToWorld) * Normal) * width;
    place = world.xyz;
    bool isSeen = _OutlineColor.a > 0.0 && _DissolveValue <= 0.01;
    gl_Position = isSeen ? WorldToClip * world : vec4(2, 2, 2, 1);
}
)";

// Front faces must go, or the enlarged shell would cover the figure; its far side lies behind the
// body and shows only around it. The vertex shader sends all corners to one point outside the view
// if the outline's alpha is 0 or the figure is vanishing, so nothing reaches this shader then, and
// no border shows through the holes. Otherwise alpha has no effect on the colour. The width grows
// with distance: at a depth of 3 and a zoom of 1.5 it is 0.008 * 3 / 1.5 = 0.016 m, and from a
// depth of 11.25 on it stays at 0.06.
constexpr std::string_view outlineFragment = R"(
in vec3 place;

void main()
{
    if (gl_FrontFacing)
        discard;
    Result = vec4(_OutlineColor.rgb, GetAlpha(place, _ThermalHeat));
}
)";

/// "_Tint1" and "_Tint2" say from 0 to 1 how much a surface takes on of the two colours that differ from one figure to the next.
/// "_Facets" says from 0 to 1 how flat the triangles look.
/// "_BloodCenter" is the place of the spot that a hit leaves, and its diameter. "_DissolveValue" goes from 0 to 1 while the figure
/// vanishes, in ways that the keywords tell; where "_DissolveMap" is dark, it does so earlier.
const ShaderRegistration figure({
    .name = "Zub/Characters/Figure",
    .properties = {{"_MainTex", Texture},
                   {"_Color", Color, {1, 1, 1, 1}},
                   {"_TintColor1", Color, {1, 1, 1, 1}},
                   {"_TintColor2", Color, {1, 1, 1, 1}},
                   {"_Tint1", Float},
                   {"_Tint2", Float},
                   {"_Shine", Float},
                   {"_Facets", Float},
                   {"_OutlineColor", Color},
                   {"_FlashColor", Color, {1, 1, 1, 1}},
                   {"_WaveColor", Color, {0.5f, 1, 0.95f, 0.8f}},
                   {"_BloodCenter", Vector},
                   {"_BloodColor", Color, {0.72f, 0.56f, 0.95f, 0.9f}},
                   {"_DissolveValue", Float},
                   {"_DissolveMap", Texture},
                   {"_DissolveColor", Color, {0.84f, 0.74f, 1, 1}},
                   {"_FresnelPower", Float, {3, 0, 0, 0}},
                   {"_FresnelColor", Color},
                   {"_ThermalHeat", Float, {1, 0, 0, 0}},
                   {"_SrcBlend", Float, {static_cast<float>(BlendFactor::One), 0, 0, 0}},
                   {"_DstBlend", Float, {static_cast<float>(BlendFactor::Zero), 0, 0, 0}},
                   {"_Culling", Float, {2, 0, 0, 0}},
                   {"_ZWrite", Float, {1, 0, 0, 0}},
                   {"_ZTest", Float, {4, 0, 0, 0}},
                   {"_ColorMask", Float, {15, 0, 0, 0}}},
    .keywords = {"DOF_ON", "HEAT_ON", "FLASH_ON", "WAVE_ON", "OVERLAY_ON", "FREEZE_ON", "PETRIFY_ON", "SPLAT_ON", "HOLO_ON"},
    .isLit = true,
    .passes = {{.vertexSource = bodyVertex, .fragmentSource = bodyFragment},
               {.vertexSource = outlineVertex, .fragmentSource = outlineFragment, .showsBackFaces = true, .name = "Always"}},
});

} // namespace
