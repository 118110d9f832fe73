// Shader.h: how surfaces are drawn. Shaders are found by name.
#pragma once

#include "engine/GlobalState.h"
#include "engine/Object.h"
#include "engine/graphics/ShaderValues.h"

class Shader;

/// What a shader wants from its material, and what it gets where the material says nothing.
struct ShaderProperty {
    enum class Kind { Color, Vector, Float, Texture };

    PropertyId id;
    Kind kind;
    Vector4 value = {};
};

/// How the new colour and what is already there are weighted. Materials store these numbers in "_SrcBlend" and "_DstBlend".
enum class BlendFactor {
    Zero = 0,
    One = 1,
    DestinationColor = 2,
    SourceColor = 3,
    OneMinusDestinationColor = 4,
    SourceAlpha = 5,
    OneMinusSourceColor = 6,
    DestinationAlpha = 7,
    OneMinusDestinationAlpha = 8,
    SourceAlphaSaturate = 9,
    OneMinusSourceAlpha = 10,
};

/// Hands the vertex's colour and first coordinates on, as "color" and "uv".
inline constexpr std::string_view plainVertexSource = R"(
out vec2 uv;
out vec4 color;

void main()
{
    gl_Position = WorldToClip * ObjectToWorld * vec4(Position, 1);
    uv = Uv;
    color = VertexColor;
}
)";

struct ShaderPass {
    /// GLSL ES 3.0. ShaderProgram.cpp puts before it what all shaders share, and a uniform for each property.
    std::string_view vertexSource = plainVertexSource;
    std::string_view fragmentSource;
    /// A shader with the properties "_SrcBlend" and "_DstBlend" takes these from the material instead.
    BlendFactor source = BlendFactor::One;
    BlendFactor destination = BlendFactor::Zero;
    bool testsDepth = true;
    bool writesDepth = true;
    bool showsBackFaces = false;
    /// For those that materials leave out at times.
    std::string_view name = "";
};

/// Materials up to here are drawn near to far, those behind it far to near.
inline constexpr int lastOpaqueQueue = 2500;

struct ShaderDefinition {
    std::string_view name;
    std::vector<ShaderProperty> properties;
    /// Those that are on for the material, or for all, are defined as macros when the source is compiled.
    std::vector<std::string_view> keywords = {};
    int queue = 2000;
    /// Gives its passes what SurfaceSource.h has: light, shadows, fog.
    bool isLit = false;
    std::vector<ShaderPass> passes;
};

/// A static variable of this type, in any module, makes a shader known.
class ShaderRegistration
{
public:
    explicit ShaderRegistration(ShaderDefinition definition);

private:
    friend class Shader;

    ShaderDefinition definition;
    ShaderRegistration* next;
    Ref<Shader> shader; ///< made by the first search
};

class Shader final : public Object
{
    REFLECTED_OBJECT(Shader)

public:
    /// Null if there is none of that name, which callers expect: some variants are optional.
    static Shader* Find(std::string_view name);

    explicit Shader(const ShaderDefinition& definition);

    std::span<const ShaderProperty> GetProperties() const { return definition->properties; }
    bool HasProperty(PropertyId property) const;
    const ShaderDefinition& GetDefinition() const { return *definition; }

    /// The keywords among those of this shader, as bits in their order. Those that are on for all shaders count too.
    unsigned GetKeywordBits(std::span<const std::string> keywords) const;

    /// What every shader can read beside the properties of its material.
    static inline Global<ShaderValues> globals;
    static void SetGlobalKeyword(std::string_view keyword, bool on);
    /// What solid surfaces write as their alpha. Under the keyword "DOF_ON" that is how far out of focus they are, under "HEAT_ON" how hot.
    enum class AlphaMeaning { Coverage, Focus, Heat };
    static AlphaMeaning GetAlphaMeaning();
    /// Scenes and screens set how much detail surfaces may show. No shader offers less than the full amount yet.
    static inline Global<int> maximumDetail = 800;

private:
    const ShaderDefinition* definition;
};
