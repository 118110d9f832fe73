/*
 * Builds GLSL programs from the passes of shader definitions and feeds them their uniforms. Get
 * keeps one program for each mix of pass, keywords and needs; at its first use Compile puts the
 * source together, and FindUniforms lists the uniforms and gives samplers their units. To draw,
 * Use comes first, since it makes the program current and sets what comes from ShaderValues;
 * SetObject then sets what differs between objects. Both rely on the driver's state, such as the
 * current program and the textures bound to units.
 */
#include "engine/graphics/ShaderProgram.h"

#include <epoxy/gl.h>

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Drawing.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/SurfaceSource.h"
#include "engine/graphics/Texture.h"

namespace
{

// The members must keep the order and array sizes of CameraBlock. All are made of vec4 and mat4,
// between which std140 leaves no gaps, so the struct needs no padding to match.
constexpr std::string_view commonSource = R"(
precision highp float;
precision highp int;

struct PlacedLight {
    vec4 place;
    vec4 color;
    vec4 aim;
};

layout(std140) uniform Camera {
    mat4 WorldToClip;
    vec4 CameraPosition;
    vec4 CameraDirection;
    vec4 FogColor;
    vec4 FogRange;
    vec4 SunDirection;
    vec4 SunColor;
    PlacedLight Lights[8];
    mat4 WorldToShadow[4];
    vec4 ShadowEnds;
    vec4 ShadowLift;
    vec4 ShadowRange;
};
)";

/// The numbers are those that VertexBuffer gives the parts of a vertex.
constexpr std::string_view commonVertexSource = R"(
uniform mat4 ObjectToWorld;

layout(location = 2) in vec4 VertexColor;
layout(location = 3) in vec2 Uv;
layout(location = 4) in vec2 Uv2;
)";

constexpr std::string_view stillVertexSource = R"(
layout(location = 0) in vec3 Position;
layout(location = 1) in vec3 Normal;
)";

/// The shader's own main() finds the vertex where the bones have taken it.
constexpr std::string_view bendingVertexSource = R"(
layout(location = 0) in vec3 RestPosition;
layout(location = 1) in vec3 RestNormal;
layout(location = 5) in ivec4 BoneNumbers;
layout(location = 6) in vec4 BoneWeights;

layout(std140) uniform Bones {
    vec4 CountedWeights;
    mat3x4 BoneRows[340];
};

vec3 Position;
vec3 Normal;
#define main ShaderMain
)";
// Follows the shader's source, in which the macro has renamed main() to ShaderMain(), and calls it
// once Position and Normal are set. Weights that CountedWeights turns to 0 drop out, and the rest
// are scaled to a sum of 1: 0.5, 0.3, 0.2, 0 with the first two counted become 0.625 and 0.375.
// Without any weight the first bone takes the vertex alone, which avoids dividing by 0. A bone is
// held as three rows of four, hence the vector stands left of it; w = 0 keeps its shift out of the
// normal.
constexpr std::string_view bendingMainSource = R"(
#undef main
void main()
{
    vec4 weights = BoneWeights * CountedWeights;
    float sum = dot(weights, vec4(1));
    weights = sum > 0.0 ? weights / sum : vec4(1, 0, 0, 0);
    mat3x4 bone = BoneRows[BoneNumbers.x] * weights.x + BoneRows[BoneNumbers.y] * weights.y + BoneRows[BoneNumbers.z] * weights.z +
                  BoneRows[BoneNumbers.w] * weights.w;
    Position = vec4(RestPosition, 1) * bone;
    Normal = vec4(RestNormal, 0) * bone;
    ShaderMain();
}
)";

/// "_Width" becomes a uniform of that name and, for sources that several shaders share, the macro HAS_Width.
std::string DeclareProperties(const ShaderDefinition& shader)
{
    std::string source;
    for (const ShaderProperty& property : shader.properties) {
        const std::string& name = property.id.GetName();
        source += fmt::format("#define HAS{}\n", name);
        switch (property.kind) {
        case ShaderProperty::Kind::Texture:
            source += fmt::format("uniform sampler2D {0};\nuniform vec4 {0}_ST;\n", name);
            break;
        case ShaderProperty::Kind::Float:
            source += fmt::format("uniform float {};\n", name);
            break;
        default:
            source += fmt::format("uniform vec4 {};\n", name);
        }
    }
    return source;
}

std::string DefineKeywords(const ShaderDefinition& shader, unsigned keywordBits)
{
    std::string source;
    for (std::size_t i = 0; i < shader.keywords.size(); ++i) {
        if (keywordBits >> i & 1)
            source += fmt::format("#define {}\n", shader.keywords[i]);
    }
    return source;
}

DriverObject CompileStage(unsigned stage, const std::string& source)
{
    DriverObject compiled(glCreateShader(stage), [](GLuint number) { glDeleteShader(number); });
    const char* text = source.c_str();
    glShaderSource(compiled.Get(), 1, &text, nullptr);
    // Failure isn't looked for here: a stage that didn't compile makes the link in Compile fail.
    glCompileShader(compiled.Get());
    return compiled;
}

/// What the driver says of a stage that it can't compile; empty for a good one.
std::string GetComplaint(const DriverObject& stage)
{
    char complaint[2000] = "";
    glGetShaderInfoLog(stage.Get(), sizeof complaint, nullptr, complaint);
    return complaint;
}

/// Stands for a texture that nobody has set.
const Texture& GetWhiteTexture(bool isCube)
{
    static Ref<Texture2D> white;
    static Ref<CubeTexture> whiteCube;
    if (isCube && !whiteCube)
        whiteCube = &World::CreateAsset<CubeTexture>();
    if (!isCube && !white)
        white = &World::CreateAsset<Texture2D>(Image{1, 1, {255, 255, 255, 255}});
    return isCube ? static_cast<const Texture&>(*whiteCube) : *white;
}

/// Every driver has 16 units. The last two are for what no property holds.
constexpr int lightMapUnit = 14, shadowUnit = 15;

void Bind(int unit, unsigned target, const Texture& texture)
{
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(target, texture.GetDriverObject().Get());
    glActiveTexture(GL_TEXTURE0); // A texture that is made binds itself.
}

} // namespace

const ShaderProgram* ShaderProgram::Get(const ShaderDefinition& shader, std::size_t pass, unsigned keywordBits, unsigned needs)
{
    static std::map<std::tuple<const ShaderPass*, unsigned, unsigned>, ShaderProgram> programs;
    // The key holds the address of the pass, so definitions must stay where they are. A map
    // doesn't move its entries, which keeps returned pointers valid.
    ShaderProgram& program = programs[{&shader.passes[pass], keywordBits, needs}];
    // A refused program keeps its driver object, so it is neither compiled nor logged again at the
    // next call.
    if (!program.program)
        program.Compile(shader, shader.passes[pass], keywordBits, needs);
    return program.works ? &program : nullptr;
}

void ShaderProgram::Compile(const ShaderDefinition& shader, const ShaderPass& pass, unsigned keywordBits, unsigned needs)
{
    // GLSL wants #version before all else, and macros before the source that tests them.
    std::string common = "#version 300 es\n" + DefineKeywords(shader, keywordBits);
    for (const auto& [need, macro] : {std::pair(Bones, "BONES"), {Lamps, "LAMPS"}, {Shadows, "SHADOWS"}, {LightMap, "LIGHT_MAP"}}) {
        if (needs & need)
            common += fmt::format("#define {}\n", macro);
    }
    common += std::string(commonSource) + DeclareProperties(shader);
    const bool bends = needs & Bones;
    // The bending source must come before the pass, as it renames main(), and the source with the
    // real main() after it.
    const DriverObject vertex = CompileStage(GL_VERTEX_SHADER, fmt::format("{}{}{}{}{}", common, commonVertexSource,
                                                                           bends ? bendingVertexSource : stillVertexSource,
                                                                           pass.vertexSource, bends ? bendingMainSource : ""));
    const DriverObject fragment = CompileStage(
        GL_FRAGMENT_SHADER, fmt::format("{}out vec4 Result;\n{}{}", common, shader.isLit ? surfaceSource : "", pass.fragmentSource));
    program = DriverObject(glCreateProgram(), [](GLuint number) { glDeleteProgram(number); });
    // The driver keeps attached stages until the program goes, though both are deleted at the end
    // of this method.
    glAttachShader(program.Get(), vertex.Get());
    glAttachShader(program.Get(), fragment.Get());
    glLinkProgram(program.Get());
    GLint linked = 0;
    glGetProgramiv(program.Get(), GL_LINK_STATUS, &linked);
    works = linked;
    if (works)
        FindUniforms();
    else
        Log::Error(fmt::format("The shader {} can't be compiled: {}{}", shader.name, GetComplaint(vertex), GetComplaint(fragment)));
}

void ShaderProgram::FindUniforms()
{
    uniforms.clear();
    glUseProgram(program.Get());
    glUniformBlockBinding(program.Get(), glGetUniformBlockIndex(program.Get(), "Camera"), 0);
    // A std140 block that is declared stays active even if nothing reads it, so "Camera" needs no
    // such test. "Bones" is declared just for programs with that need.
    if (const unsigned bones = glGetUniformBlockIndex(program.Get(), "Bones"); bones != GL_INVALID_INDEX)
        glUniformBlockBinding(program.Get(), bones, 1);
    objectToWorld = glGetUniformLocation(program.Get(), "ObjectToWorld");
    ambientLight = glGetUniformLocation(program.Get(), "AmbientLight");
    lightSources = glGetUniformLocation(program.Get(), "LightSources");
    lightMapArea = glGetUniformLocation(program.Get(), "LightMapArea");
    // Units stay in the program, so they are set once. A location of -1, for a sampler that the
    // program lacks, is ignored.
    glUniform1i(glGetUniformLocation(program.Get(), "LightMap"), lightMapUnit);
    glUniform1i(glGetUniformLocation(program.Get(), "ShadowMap"), shadowUnit);
    GLint count = 0;
    glGetProgramiv(program.Get(), GL_ACTIVE_UNIFORMS, &count);
    int textures = 0;
    for (GLint i = 0; i < count; ++i) {
        char text[100];
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program.Get(), i, sizeof text, nullptr, &size, &type, text);
        const int location = glGetUniformLocation(program.Get(), text);
        std::string_view name = text;
        constexpr std::string_view known[] = {"ObjectToWorld", "AmbientLight", "LightSources", "LightMapArea", "LightMap", "ShadowMap"};
        // The known ones are set above or in SetObject; listed here, they would be overwritten by
        // Use.
        if (location < 0 || std::ranges::find(known, name) != std::end(known)) // Parts of the block have none.
            continue;
        // "_MainTex_ST" is looked up as "_MainTex", whose value holds the scale and offset too.
        const bool isScaleOffset = name.ends_with("_ST");
        if (isScaleOffset)
            name.remove_suffix(3);
        const bool isTexture = type == GL_SAMPLER_2D || type == GL_SAMPLER_CUBE;
        if (isTexture)
            glUniform1i(location, textures);
        // Samplers count up from unit 0 and must stay below lightMapUnit: the first three get 0, 1
        // and 2.
        uniforms.push_back({location, type, name, isScaleOffset, isTexture ? textures++ : 0});
    }
}

void ShaderProgram::Use(const ShaderValues& own, const ShaderValues& material) const
{
    glUseProgram(program.Get());
    for (const Uniform& uniform : uniforms) {
        const ShaderValues::Value* value = own.Find(uniform.property);
        if (!value)
            value = material.Find(uniform.property);
        if (!value)
            value = Shader::globals->Find(uniform.property);
        const bool isCube = uniform.type == GL_SAMPLER_CUBE;
        if (isCube || uniform.type == GL_SAMPLER_2D) {
            const Texture* texture = value ? value->texture.Get() : nullptr;
            // A flat texture can't be bound as a cube, nor the reverse, so a misfit counts as
            // unset.
            const bool fits = texture && texture->IsCube() == isCube;
            Bind(uniform.textureUnit, isCube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D, fits ? *texture : GetWhiteTexture(isCube));
            continue;
        }
        const Vector4 number = !value ? Vector4{} : uniform.isScaleOffset ? value->scaleOffset : value->number;
        if (uniform.type == GL_FLOAT)
            glUniform1f(uniform.location, number.x);
        else
            glUniform4f(uniform.location, number.x, number.y, number.z, number.w);
    }
}

void ShaderProgram::SetShadows(const Texture& distances)
{
    // Units belong to the context, not to a program, and FindUniforms points each ShadowMap at
    // this one, so binding once serves all programs.
    Bind(shadowUnit, GL_TEXTURE_2D, distances);
}

void ShaderProgram::SetObject(const Matrix4x4& matrix, const ObjectLight& light) const
{
    glUniformMatrix4fv(objectToWorld, 1, GL_FALSE, matrix.elements.data());
    if (ambientLight < 0) // It isn't lit.
        return;
    const auto set = [](int location, Vector4 value) { glUniform4f(location, value.x, value.y, value.z, value.w); };
    // A bit for each light, then sunBit 256 and shadowBit 512: lights 0 and 2 with the sun give 1
    // + 4 + 256 = 261.
    glUniform1i(lightSources, light.sources);
    set(ambientLight, light.ambient);
    set(lightMapArea, light.lightMapArea);
    if (light.lightMap)
        Bind(lightMapUnit, GL_TEXTURE_2D, *light.lightMap);
}
