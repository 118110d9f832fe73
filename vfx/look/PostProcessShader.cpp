// The steps of post-processing. Alpha tells how far out of focus the picture is at a place, or how hot.
#include "engine/graphics/Shader.h"

namespace
{

using enum ShaderProperty::Kind;

/// The last steps can show the picture upside down.
constexpr std::string_view lastVertex = R"(
uniform vec4 _ZUBProjection;

out vec2 uv;

void main()
{
    gl_Position = WorldToClip * vec4(Position, 1);
    uv = vec2(Uv.x, _ZUBProjection.x < 0.0 ? 1.0 - Uv.y : Uv.y);
}
)";

constexpr std::string_view blurUpwardsVertex = R"(
out vec2 uv;
out vec2 way;

void main()
{
    gl_Position = WorldToClip * vec4(Position, 1);
    uv = Uv;
    way = vec2(0, _Parameter.x);
}
)";
constexpr std::string_view blurSidewaysVertex = R"(
out vec2 uv;
out vec2 way;

void main()
{
    gl_Position = WorldToClip * vec4(Position, 1);
    uv = Uv;
    way = vec2(_Parameter.x, 0);
}
)";
/// Seven samples in a line, weighted like a bell.
constexpr std::string_view blur = R"(
in vec2 uv;
in vec2 way;

void main()
{
    vec2 pixel = way / vec2(textureSize(_MainTex, 0));
    Result = texture(_MainTex, uv) * 0.246;
    Result += (texture(_MainTex, uv + pixel) + texture(_MainTex, uv - pixel)) * 0.205;
    Result += (texture(_MainTex, uv + pixel * 2.0) + texture(_MainTex, uv - pixel * 2.0)) * 0.118;
    Result += (texture(_MainTex, uv + pixel * 3.0) + texture(_MainTex, uv - pixel * 3.0)) * 0.054;
}
)";

constexpr std::string_view copy = "in vec2 uv; void main() { Result = texture(_MainTex, uv); }";
constexpr std::string_view tint = "in vec2 uv; void main() { Result = texture(_MainTex, uv) * _TintColor; }";
constexpr std::string_view findBright = R"(
uniform float _BloomCutoff;

in vec2 uv;

void main()
{
    Result = vec4(max(texture(_MainTex, uv).rgb - _BloomCutoff, 0.0), 1);
}
)";

constexpr std::string_view showBlurred = "in vec2 uv; void main() { Result = texture(_BlurTex, uv); }";
constexpr std::string_view showBloom = R"(
uniform float _BloomStrength;

in vec2 uv;

void main()
{
    Result = vec4(texture(_MainTex, uv).rgb + texture(_BlurTex, uv).rgb * _BloomStrength, 1);
}
)";
constexpr std::string_view showFocusAndBloom = R"(
uniform float _BloomCutoff;
uniform float _BloomStrength;

in vec2 uv;

void main()
{
    vec4 sharp = texture(_MainTex, uv);
    vec4 blurred = texture(_BlurTex, uv);
    // Where much of the surroundings is in focus, its colours would smear over what lies behind it.
    float blur = sharp.a * smoothstep(0.5, 1.0, blurred.a);
    Result = vec4(mix(sharp.rgb, blurred.rgb, blur) + max(blurred.rgb - _BloomCutoff, 0.0) * _BloomStrength, 1);
}
)";
/// From dark blue over red and yellow to white. What is cold can just be told apart by its brightness.
constexpr std::string_view showHeat = R"(
uniform float _BloomCutoff;
uniform float _BloomStrength;

in vec2 uv;

void main()
{
    vec4 seen = texture(_MainTex, uv);
    float glow = max(texture(_BlurTex, uv).a - _BloomCutoff, 0.0) * _BloomStrength;
    float heat = dot(seen.rgb, vec3(0.06, 0.12, 0.02)) + seen.a * 0.8 + glow;
    Result = vec4(clamp(vec3(heat * 2.2 - 0.2, heat * 2.0 - 0.8, heat < 0.4 ? heat + 0.1 : heat * 3.0 - 2.2), 0.0, 1.0), 1);
}
)";

ShaderPass Step(std::string_view fragmentSource, std::string_view vertexSource = plainVertexSource)
{
    return {
        .vertexSource = vertexSource, .fragmentSource = fragmentSource, .testsDepth = false, .writesDepth = false, .showsBackFaces = true};
}

/// Who uses it knows the passes by their numbers. Each gets the picture, the last ones also a small and blurred one.
const ShaderRegistration postProcess({
    .name = "ZUB/PostProcess/DOFBloom",
    .properties = {{"_MainTex", Texture}, {"_BlurTex", Texture}, {"_TintColor", Color, {1, 1, 1, 1}}, {"_Parameter", Vector}},
    .passes = {Step(blur, blurUpwardsVertex), Step(blur, blurSidewaysVertex), Step(copy), Step(copy), Step(showFocusAndBloom, lastVertex),
               Step(findBright), Step(showBloom, lastVertex), Step(showHeat, lastVertex), Step(tint), Step(showBlurred, lastVertex)},
});

} // namespace
