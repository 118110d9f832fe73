// SurfaceSource.h: what lit shaders share, in GLSL. It comes before their fragment source.
//
// A surface writes Result = vec4(Fog(color * GetLight(place, normal, uv2, baked), place), GetAlpha(place, heat)).
#pragma once

#include <string_view>

// GetLight adds up the light and asks GetSunlight how much of the sun gets through. That picks the
// shadow step from the distance along the view: past the first two ends but before the third, it
// is index 2. The place is lifted along its normal, read through ReadShadow, and the shadow fades
// out towards the last end. LightSources holds lamps in bits 0 to 7 and the sun in bit 8. With a
// light map, the sun is not added again; its shadow only dims the map, down to the ambient light
// at the lowest. A lamp's light falls to 0 at its range.
inline constexpr std::string_view surfaceSource = R"(
uniform vec4 AmbientLight;
uniform vec4 LightMapArea;
uniform int LightSources; // A bit for each of the lamps, then one for the sun.
uniform sampler2D LightMap;
uniform highp sampler2DShadow ShadowMap;

// Values for all shaders, which the level sets. Where nobody has set them, their alpha is 0.
uniform vec4 shadowColor;
uniform vec4 shClamp;
uniform vec4 characterAmbient;
uniform vec4 characterDirectional;
uniform vec4 _AmbientColor; // These two go before those of the level.
uniform vec4 _DirectionalColor;
uniform float depthFar;
uniform float apatureDOF;

#ifdef SHADOWS
/// How much nearer to the sun or farther from it a lit surface gets, for each step to the side in the shadows' map.
vec2 GetSlope(mat3 toMap, vec3 normal)
{
    vec3 across = vec3(toMap[0].x, toMap[1].x, toMap[2].x), ahead = vec3(toMap[0].z, toMap[1].z, toMap[2].z);
    float steepness = min(dot(ahead, normal), -0.15 * length(ahead)); // What the sun only grazes would rise without end.
    return (toMap * normal).xy * (dot(ahead, ahead) / (-steepness * dot(across, across)));
}

/// How much pixels of the map count that lie so many pixels beside a place: those three away not at all, and all in a row together 3.2.
vec2 GetWeight(vec2 away)
{
    vec2 fall = 1.0 - away * away / 9.0;
    return fall * fall;
}

/// How much of the sun's light reaches a place in the map. Nine readings between its pixels weigh 36 of them: edges in the map have steps,
/// which fewer would show.
float ReadShadow(vec3 inMap, vec2 slope)
{
    vec2 size = vec2(textureSize(ShadowMap, 0));
    vec2 part = fract(inMap.xy * size - 0.5);
    vec2 aside[3], weights[3];
    for (int pair = 0; pair < 3; ++pair) {
        vec2 first = float(2 * pair - 2) - part, second = GetWeight(first + 1.0);
        weights[pair] = GetWeight(first) + second;
        aside[pair] = (first + second / weights[pair]) / size;
    }
    float reaching = 0.0;
    for (int i = 0; i < 9; ++i) {
        vec2 offset = vec2(aside[i % 3].x, aside[i / 3].y);
        reaching += weights[i % 3].x * weights[i / 3].y * texture(ShadowMap, inMap + vec3(offset, dot(offset, slope)));
    }
    return smoothstep(0.2, 0.8, reaching / (3.2 * 3.2));
}
#endif

/// How much of the sun's light reaches a place, past what throws shadows.
float GetSunlight(vec3 place, vec3 normal)
{
#ifdef SHADOWS
    float distance = dot(place - CameraPosition.xyz, CameraDirection.xyz);
    if (distance < ShadowEnds.w) {
        int index = int(dot(step(ShadowEnds.xyz, vec3(distance)), vec3(1)));
        mat4 toMap = WorldToShadow[index];
        vec3 inMap = (toMap * vec4(place + normal * ShadowLift[index], 1)).xyz;
        float reaching = ReadShadow(inMap, GetSlope(mat3(toMap), normal));
        return mix(1.0, reaching, ShadowRange.y * min((ShadowEnds.w - distance) * ShadowRange.x, 1.0));
    }
#endif
    return 1.0;
}

/// What a lamp, which is a point or a spot, sends to a place, and from where.
vec3 GetLamplight(PlacedLight lamp, vec3 place, out vec3 toLamp)
{
    vec3 way = lamp.place.xyz - place;
    float nearness = max(1.0 - dot(way, way) * lamp.place.w, 0.0);
    toLamp = normalize(way);
    return lamp.color.rgb * nearness * nearness * smoothstep(lamp.aim.w, mix(lamp.aim.w, 1.0, 0.3), dot(-toLamp, lamp.aim.xyz));
}

/// All light that falls on a surface. Under "SHVERTBAKE_ON", meshes know how much of the ambient light reaches each vertex.
vec3 GetLight(vec3 place, vec3 normal, vec2 uv2, vec3 baked)
{
    vec3 sunlight = mix(shadowColor.rgb, vec3(1), GetSunlight(place, normal));
#ifdef LIGHT_MAP
    vec3 light = texture(LightMap, uv2 * LightMapArea.xy + LightMapArea.zw).rgb * max(sunlight, AmbientLight.rgb);
#else
    vec3 light = max(AmbientLight.rgb, shClamp.rgb);
    vec3 sun = SunColor.rgb;
#ifdef SHVERTBAKE_ON
    light *= baked;
#endif
#ifdef BONES
    if (AmbientLight.a == 0.0)
        light = _AmbientColor.a > 0.0 ? _AmbientColor.rgb : characterAmbient.a > 0.0 ? characterAmbient.rgb : light;
    sun = _DirectionalColor.a > 0.0 ? _DirectionalColor.rgb : characterDirectional.a > 0.0 ? characterDirectional.rgb : sun;
#endif
    if ((LightSources >> 8 & 1) != 0)
        light += sun * sunlight * max(dot(normal, -SunDirection.xyz), 0.0);
#endif
#ifdef LAMPS
    for (int i = 0; i < 8; ++i) {
        if ((LightSources >> i & 1) == 0)
            continue;
        vec3 toLamp;
        vec3 arriving = GetLamplight(Lights[i], place, toLamp);
        light += arriving * max(dot(normal, toLamp), 0.0);
    }
#endif
    return light;
}

vec3 Fog(vec3 color, vec3 place)
{
    return mix(color, FogColor.rgb, clamp((length(place - CameraPosition.xyz) - FogRange.x) * FogRange.y, 0.0, 1.0));
}

/// See Shader::AlphaMeaning. Heat goes from 0 to 1.
float GetAlpha(vec3 place, float heat)
{
#if defined(HEAT_ON)
    return heat;
#elif defined(DOF_ON)
    float distance = length(place - CameraPosition.xyz);
    return clamp(apatureDOF * abs(distance - depthFar) / distance, 0.0, 1.0);
#else
    return 1.0;
#endif
}
)";
