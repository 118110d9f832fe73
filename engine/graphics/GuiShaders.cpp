// The shaders of the user interface. They are drawn far to near without leaving their distance behind, so that what lies in one plane
// covers what comes before it, while solid things that stand nearer still hide them.
#include "engine/graphics/Shader.h"

namespace
{

using enum ShaderProperty::Kind;
using enum BlendFactor;

constexpr int guiQueue = 3000;
/// Elements write their tint and their vertex colours at half strength, which leaves room to brighten a picture.
constexpr Vector4 halfStrength{0.5f, 0.5f, 0.5f, 0.5f};

constexpr std::string_view elementVertex = R"(
out vec2 uv;
out vec2 place;
out vec4 color;
#ifdef HAS_PatternTex
out vec2 patternUv;
#endif

void main()
{
    vec4 world = ObjectToWorld * vec4(Position, 1);
    gl_Position = WorldToClip * world;
#ifdef HAS_PatternTex
    patternUv = _PatternScaleU > 0.0 ? vec2(Uv2.x, -Uv2.y) * vec2(_PatternScaleU, _PatternScaleV) : world.xy / (25.0 * _UIScale);
#endif
#ifdef HAS_MainTex
    uv = Uv * _MainTex_ST.xy + _MainTex_ST.zw;
#endif
    place = Uv2 * vec2(2, -2) + vec2(-1, 1); // From -1 to 1, the second coordinates count from the upper left corner.
    color = _TintColor * 2.0;
#ifdef VERTEX_COLOUR_ON
    color *= VertexColor * 2.0;
#endif
}
)";

constexpr std::string_view elementFragment = R"(
in vec2 uv;
in vec2 place;
in vec4 color;
#ifdef HAS_PatternTex
in vec2 patternUv;
#endif

#ifdef HAS_XFill
// What is filled lies before two edges or, for more than half a turn, before one of them.
bool IsFilled()
{
    vec2 from = place + vec2(_XFill, _YFill);
    bool first = dot(from, _P1.xy) >= 0.0;
    bool second = dot(from, _P2.xy) >= 0.0;
    return _AGTPI > 0.5 ? first && second : first || second;
}
#endif

void main()
{
#ifdef HAS_XFill
    if (!IsFilled())
        discard;
#endif
    Result = color;
#ifdef HAS_SrcBlend
    if (_SrcBlend == 1.0) // The texture's colours come multiplied by their alpha, so these must be, too.
        Result.rgb *= Result.a;
#endif
#ifdef HAS_MainTex
    Result *= texture(_MainTex, uv);
#endif
#ifdef HAS_PatternTex
    Result *= texture(_PatternTex, patternUv);
#endif
    Result.rgb *= 1.0 - 0.25 * _Pressed;
}
)";

ShaderDefinition DefineElement(std::string_view name, bool blended, std::vector<ShaderProperty> properties)
{
    properties.insert(properties.end(), {{"_TintColor", Color, halfStrength}, {"_Pressed", Float}});
    return {.name = name,
            .properties = std::move(properties),
            .keywords = {"VERTEX_COLOUR_ON"},
            .queue = guiQueue,
            .passes = {{.vertexSource = elementVertex,
                        .fragmentSource = elementFragment,
                        .source = blended ? SourceAlpha : One,
                        .destination = blended ? OneMinusSourceAlpha : Zero,
                        .writesDepth = false,
                        .showsBackFaces = true}}};
}

const ShaderRegistration transparent(DefineElement("Zub/GUI/Transparent", true,
                                                   {{"_MainTex", Texture},
                                                    {"_SrcBlend", Float, {float(SourceAlpha)}},
                                                    {"_DstBlend", Float, {float(OneMinusSourceAlpha)}},
                                                    {"_XFill", Float},
                                                    {"_YFill", Float},
                                                    {"_P1", Vector},
                                                    {"_P2", Vector},
                                                    {"_AGTPI", Float}}));
const ShaderRegistration diffuse(DefineElement("Zub/GUI/Diffuse", false, {{"_MainTex", Texture}}));
const ShaderRegistration transparentSolid(DefineElement("Zub/GUI/TransparentSolid", true, {}));
const ShaderRegistration diffuseSolid(DefineElement("Zub/GUI/DiffuseSolid", false, {}));

/// Lays a pattern over the picture, which repeats that often across and down the element. If it isn't told how often, it does so every 25
/// layout units and runs on from one element to the next; _UIScale is UIManager's definition scalar.
const ShaderRegistration pattern(DefineElement(
    "Zub/GUI/Pattern", true,
    {{"_MainTex", Texture}, {"_PatternTex", Texture}, {"_PatternScaleU", Float}, {"_PatternScaleV", Float}, {"_UIScale", Float, {1}}}));

constexpr std::string_view borderFragment = R"(
in vec2 uv;
in vec4 color;

void main()
{
    vec2 halfSize = vec2(_Width, _Height) / 2.0;
    vec2 fromCenter = (uv * 2.0 - 1.0) * halfSize;
    vec2 sideRadii = fromCenter.y > 0.0 ? _Radius.xy : _Radius.wz;
    float radius = min(fromCenter.x < 0.0 ? sideRadii.x : sideRadii.y, min(halfSize.x, halfSize.y));

    vec2 fromArc = abs(fromCenter) - halfSize + radius;
    float inside = radius - length(max(fromArc, 0.0)) - min(max(fromArc.x, fromArc.y), 0.0);
    float pixel = fwidth(inside);
    float cover = clamp(inside / pixel + 0.5, 0.0, 1.0);
    if (_LineWeight > 0.0)
        cover *= clamp((_LineWeight - inside) / pixel + 0.5, 0.0, 1.0);
    Result = vec4(color.rgb, color.a * cover);
}
)";

/// A rectangle with an outline of that weight, or filled if the weight is 0. The radii are those of the upper left, upper right, lower
/// right and lower left corner.
const ShaderRegistration shapedBorder({
    .name = "Zub/GUI/ShapedBorder",
    .properties = {{"_Width", Float}, {"_Height", Float}, {"_Radius", Vector}, {"_LineWeight", Float}, {"_UseClipRect", Float}},
    .queue = guiQueue,
    .passes = {{.fragmentSource = borderFragment,
                .source = SourceAlpha,
                .destination = OneMinusSourceAlpha,
                .writesDepth = false,
                .showsBackFaces = true}},
});

constexpr std::string_view textVertex = R"(
out vec2 uv;
out vec4 color;
#ifdef HAS_UV2s
out vec2 patternUv;
#endif

void main()
{
    gl_Position = WorldToClip * ObjectToWorld * vec4(Position, 1);
    uv = Uv;
    color = VertexColor * _Color;
#ifdef HAS_UV2s
    patternUv = vec2(floor(Uv2.x / 4096.0), mod(Uv2.x, 4096.0)) / 511.0; // Two numbers from 0 to 511 come packed in one.
#endif
}
)";

constexpr std::string_view textFragment = R"(
in vec2 uv;
in vec4 color;
#ifdef HAS_UV2s
in vec2 patternUv;
#endif

#ifdef DUAL_TEX_CHANNEL
// A coloured glyph takes two places in the atlas, side by side, and is marked by a v from 3 to 4. The whole part of u tells how far
// the second place is away, in 1024ths of the atlas.
vec4 GetColoredGlyph()
{
    vec2 first = vec2(fract(uv.x), uv.y - 3.0);
    vec2 second = first + vec2(floor(uv.x) / 1024.0, 0);
#ifdef MULTICOLOUR_TEXT
    return vec4(textureLod(_MainTex, first, 0.0).rg, textureLod(_MainTex, second, 0.0).rg);
#else
    return vec4(vec3(textureLod(_MainTex, first, 0.0).a), textureLod(_MainTex, second, 0.0).a);
#endif
}
#endif

void main()
{
    vec4 front = color;
#ifdef HAS_UV2s
    front *= texture(_MainTex2, patternUv);
#endif
#ifdef MULTICOLOUR_TEXT
    vec2 cover = texture(_MainTex, uv).rg;
#else
    vec2 cover = vec2(texture(_MainTex, uv).a, 0);
#endif
#ifdef HAS_OutlineReach
    float edge = max(fwidth(cover.x), 0.001);
    cover = clamp((cover.x - vec2(0.5, 0.5 - _OutlineReach)) / edge + 0.5, 0.0, 1.0);
#ifndef OUTLINE_ON
    cover.y = 0.0;
#endif
#endif
    front.a *= cover.x;

    vec4 behind = _ShadowColor;
    float shadow = min(cover.y * 2.0, 1.0);
#ifdef OUTLINE_ON
    float outline = clamp(cover.y * 2.0 - 1.0, 0.0, 1.0);
    behind = mix(behind, _OutlineColor, outline);
#endif
    behind.a *= shadow * color.a * (1.0 - front.a);
    float alpha = front.a + behind.a;
    Result = vec4((front.rgb * front.a + behind.rgb * behind.a) / max(alpha, 0.001), alpha);

    bool hasInk = true;
#ifdef OUTLINE_ON
    hasInk = _Layer == 0.0 || _Layer == 3.0;
    if (_Layer == 1.0)
        Result = _ShadowColor * vec4(1, 1, 1, shadow * color.a);
    else if (_Layer == 2.0)
        Result = _OutlineColor * vec4(1, 1, 1, outline * color.a);
    else if (_Layer == 3.0)
        Result = front;
#endif
#ifdef DUAL_TEX_CHANNEL
    if (uv.y >= 3.0)
        Result = hasInk ? GetColoredGlyph() * vec4(1, 1, 1, color.a) : vec4(0);
#endif
}
)";

/// Texts have their colours at full strength. The atlas holds the cover of each glyph and, with MULTICOLOUR_TEXT, in its second channel
/// what lies behind it: up to 0.5 its shadow, above its outline. A layer is the shadow, the outline or the ink alone, from 1 to 3.
ShaderDefinition DefineText(std::string_view name, std::vector<ShaderProperty> properties)
{
    properties.insert(properties.end(), {{"_MainTex", Texture},
                                         {"_Color", Color, {1, 1, 1, 1}},
                                         {"_OutlineColor", Color, {0, 0, 0, 1}},
                                         {"_ShadowColor", Color, {0, 0, 0, 1}},
                                         {"_Layer", Float}});
    return {.name = name,
            .properties = std::move(properties),
            .keywords = {"OUTLINE_ON", "DUAL_TEX_CHANNEL", "MULTICOLOUR_TEXT"},
            .queue = guiQueue,
            .passes = {{.vertexSource = textVertex,
                        .fragmentSource = textFragment,
                        .source = SourceAlpha,
                        .destination = OneMinusSourceAlpha,
                        .writesDepth = false,
                        .showsBackFaces = true}}};
}

const ShaderRegistration text(DefineText("Zub/GUI/Text", {}));
/// For an atlas that holds how far its pixels lie from the edge of a glyph, which is sharp at every size. It is 0.5 on the edge, and that
/// much less where the outline ends.
const ShaderRegistration distanceText(DefineText("Zub/GUI/DistanceText", {{"_OutlineReach", Float}}));
/// Fills the glyphs with a picture that spans a glyph, a line or a paragraph, as the second coordinates say.
const ShaderRegistration patternedText(DefineText("Zub/GUI/PatternedText", {{"_MainTex2", Texture}, {"_UV2s", Float}}));

} // namespace
