// The shaders of effects: puddles, things that leave a trail, portals, pictures that move, and dust in a beam of light. MaterialFeeders.h
// and others tell them about their objects.
#include "engine/graphics/Shader.h"

namespace
{

using enum ShaderProperty::Kind;
using enum BlendFactor;

constexpr std::string_view surfaceVertex = R"(
out vec3 corner; // in the object's own space
out vec2 uv;
out vec4 color;
out vec3 normal;
out vec3 place;

void main()
{
    vec4 world = ObjectToWorld * vec4(Position, 1);
    corner = Position;
    uv = Uv;
    color = VertexColor;
    normal = normalize(mat3(ObjectToWorld) * Normal);
#ifdef HAS_MotionVector
    // What looks back stays behind.
    vec3 heading = _MotionVector.xyz / max(length(_MotionVector.xyz), 0.00001);
    world.xyz -= _MotionVector.xyz * _Lag * max(-dot(normal, heading), 0.0);
#endif
    gl_Position = WorldToClip * world;
    place = world.xyz;
}
)";

/// Water in a hollow with a wavy rim, seen from above on a flat object of the size 1. Its middle is the deepest.
constexpr std::string_view puddleFragment = R"(
in vec3 corner;
in vec3 normal;
in vec3 place;

void main()
{
    float angle = atan(corner.z, corner.x);
    float rim = 0.44 + 0.04 * sin(angle * 3.0 + 1.0) + 0.02 * sin(angle * 7.0);
    float height = 1.0 - length(corner.xz) / rim;
    if (height < _EdgeMin)
        discard;
    vec3 view = normalize(place - CameraPosition.xyz);
    float mirrored = pow(1.0 - abs(dot(view, normal)), 3.0);
    vec3 color = mix(_Color.rgb * GetLight(place, normal, vec2(0), vec3(1)), FogColor.rgb, mirrored);
    Result = vec4(Fog(color, place), _Alpha * _Color.a * smoothstep(0.0, 0.08, height - _EdgeMin));
}
)";

constexpr std::string_view trailFragment = R"(
in vec3 normal;
in vec3 place;

void main()
{
    Result = vec4(Fog(_Color.rgb * GetLight(place, normalize(normal), vec2(0), vec3(1)), place), GetAlpha(place, 0.0));
}
)";

/// Only what is before the plane is there. Its edge glows.
constexpr std::string_view portalFragment = R"(
in vec3 normal;
in vec3 place;

void main()
{
    float distance = dot(place - _planePosition.xyz, _planeNormal.xyz);
    if (distance < 0.0)
        discard;
    vec3 color = _Color.rgb * GetLight(place, normalize(normal), vec2(0), vec3(1));
    color += _EdgeColor.rgb * (1.0 - smoothstep(0.0, 0.12, distance)) * length(_planeNormal.xyz);
    Result = vec4(Fog(color, place), GetAlpha(place, 0.0));
}
)";

/// The texture holds the pictures in rows, the first at the top left. They keep their size on larger objects, and follow the player's
/// clock: whoever slows them down changes their pace.
constexpr std::string_view picturesFragment = R"(
uniform vec4 zubUnscaledTime;

in vec2 uv;
in vec3 place;

void main()
{
    vec2 part = fract((uv * _MainTex_ST.xy + _MainTex_ST.zw) * _ObjectScale + vec2(zubUnscaledTime.y * _AnimationSpeed, 0));
    float index = mod(floor(zubUnscaledTime.y * _fps), _Columns * _Rows);
    vec2 cell = vec2(mod(index, _Columns), _Rows - 1.0 - floor(index / _Columns));
    Result = texture(_MainTex, (cell + part) / vec2(_Columns, _Rows)) * _Color;
    Result.rgb = Fog(Result.rgb, place);
}
)";

/// Particles that are seen only in the beam of a lamp where they come from. PassParticleCentreToSystem tells its place and direction.
constexpr std::string_view dustFragment = R"(
in vec2 uv;
in vec4 color;
in vec3 place;

void main()
{
    vec3 fromLamp = place - _CustomData1.xyz;
    float distance = max(length(fromLamp), 0.001);
    float nearness = dot(fromLamp, _CustomData2.xyz) / distance;
    float light = smoothstep(cos(radians(_BeamAngle)), cos(radians(_BeamAngle * 0.5)), nearness) / (1.0 + distance * distance * 0.2);
    vec2 fromMiddle = uv * 2.0 - 1.0;
    Result = _Color * color;
    Result.a *= light * clamp(1.0 - dot(fromMiddle, fromMiddle), 0.0, 1.0);
    Result.rgb = Fog(Result.rgb, place);
}
)";

ShaderDefinition DefineSolid(std::string_view name, std::string_view fragment, std::vector<ShaderProperty> more)
{
    std::vector<ShaderProperty> properties{{"_Color", Color, {1, 1, 1, 1}}};
    properties.insert(properties.end(), more.begin(), more.end());
    return {.name = name,
            .properties = std::move(properties),
            .keywords = {"DOF_ON", "HEAT_ON"},
            .isLit = true,
            .passes = {{.vertexSource = surfaceVertex, .fragmentSource = fragment}}};
}

ShaderDefinition DefineClear(std::string_view name, std::string_view fragment, std::vector<ShaderProperty> more)
{
    ShaderDefinition definition = DefineSolid(name, fragment, std::move(more));
    definition.queue = 3000;
    ShaderPass& pass = definition.passes.front();
    pass.source = SourceAlpha;
    pass.destination = OneMinusSourceAlpha;
    pass.writesDepth = false;
    return definition;
}

const ShaderRegistration puddle(DefineClear("Zub/Effects/Puddle", puddleFragment, {{"_EdgeMin", Float}, {"_Alpha", Float, {1, 0, 0, 0}}}));
const ShaderRegistration trail(DefineSolid("Zub/Effects/Trail", trailFragment, {{"_MotionVector", Vector}, {"_Lag", Float, {3, 0, 0, 0}}}));
const ShaderRegistration
    portal(DefineSolid("Zub/Effects/Portal", portalFragment,
                       {{"_planePosition", Vector}, {"_planeNormal", Vector}, {"_EdgeColor", Color, {0.3f, 0.8f, 1, 1}}}));
const ShaderRegistration pictures(DefineClear("Zub/Effects/Pictures", picturesFragment,
                                              {{"_MainTex", Texture},
                                               {"_Columns", Float, {1, 0, 0, 0}},
                                               {"_Rows", Float, {1, 0, 0, 0}},
                                               {"_fps", Float, {8, 0, 0, 0}},
                                               {"_AnimationSpeed", Float},
                                               {"_ObjectScale", Float, {1, 0, 0, 0}}}));
/// The beam's angle is that from its middle to its rim, in degrees.
const ShaderRegistration dust(DefineClear("Zub/Effects/Dust", dustFragment,
                                          {{"_CustomData1", Vector}, {"_CustomData2", Vector}, {"_BeamAngle", Float, {20, 0, 0, 0}}}));

} // namespace
