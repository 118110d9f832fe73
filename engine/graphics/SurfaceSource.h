// SurfaceSource.h: what lit shaders share, in GLSL. It comes before their fragment source.
//
// A surface writes Result = vec4(Fog(color * GetLight(place, normal, uv2, baked), place), GetAlpha(place, heat)).
#pragma once

#include <string_view>

inline constexpr std::string_view surfaceSource = R"(
uniform vec4 AmbientLight;
uniform vec4 LightMapArea;
uniform int LightSources;
uniform sampler2D LightMap;
uniform highp sampler2DShadow ShadowMap;

// Values for all shaders, which the level sets. Where nobody has set them, their alpha is 0.
uniform vec4 shadowColor;
uniform vec4 shClamp;
uniform vec4 characterAmbient;
uniform vec4 characterDirectional;
uniform float depthFar;
uniform float apatureDOF;

/// How much of the sun's light reaches a place, past what throws shadows.
float GetSunlight(vec3 place, vec3 normal)
{
    float distance = length(place - CameraPosition.xyz);
    if ((LightSources & 512) == 0 || distance > ShadowRange.x)
        return 1.0;
    for (int i = 0; i < 4; ++i) {
        vec3 inStep = (WorldToShadow[i] * vec4(place + normal * ShadowLift[i], 1)).xyz;
        if (any(greaterThan(abs(inStep), vec3(0.99, 0.99, 1))))
            continue;
        vec2 quarter = vec2(i & 1, i >> 1);
        float reaching = texture(ShadowMap, vec3((inStep.xy * 0.5 + 0.5 + quarter) * 0.5, inStep.z * 0.5 + 0.5));
        return mix(1.0, reaching, ShadowRange.z * min((ShadowRange.x - distance) * ShadowRange.y, 1.0));
    }
    return 1.0;
}

/// What a point or spot sends to a place, and from where.
vec3 GetPlacedLight(PlacedLight light, vec3 place, out vec3 toLight)
{
    vec3 way = light.place.xyz - place;
    float nearness = max(1.0 - dot(way, way) * light.place.w, 0.0);
    toLight = normalize(way);
    return light.color.rgb * nearness * nearness * smoothstep(light.aim.w, mix(light.aim.w, 1.0, 0.3), dot(-toLight, light.aim.xyz));
}

/// All light that falls on a surface. Under "SHVERTBAKE_ON", meshes know how much of the ambient light reaches each vertex.
vec3 GetLight(vec3 place, vec3 normal, vec2 uv2, vec3 baked)
{
    float sunlight = GetSunlight(place, normal);
    vec3 light;
    if (LightMapArea.x != 0.0) {
        vec3 shade = max(shadowColor.rgb, AmbientLight.rgb);
        light = texture(LightMap, uv2 * LightMapArea.xy + LightMapArea.zw).rgb * mix(shade, vec3(1), sunlight);
    } else {
        vec3 sun = SunColor.rgb;
        light = max(AmbientLight.rgb, shClamp.rgb);
#ifdef SHVERTBAKE_ON
        light *= baked;
#endif
#ifdef IS_FIGURE
        if (characterAmbient.a > 0.0 && AmbientLight.a == 0.0)
            light = characterAmbient.rgb;
        if (characterDirectional.a > 0.0)
            sun = characterDirectional.rgb;
#endif
        if ((LightSources & 256) != 0)
            light += sun * max(dot(normal, -SunDirection.xyz), 0.0) * mix(shadowColor.rgb, vec3(1), sunlight);
    }
    for (int i = 0; i < 8; ++i) {
        if ((LightSources >> i & 1) == 0)
            continue;
        vec3 toLight;
        vec3 arriving = GetPlacedLight(Lights[i], place, toLight);
        light += arriving * max(dot(normal, toLight), 0.0);
    }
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
