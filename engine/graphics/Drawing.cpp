/*
 * Carries out draw calls through OpenGL and keeps the driver's state in line with them. A caller
 * sets the target, then the view, then a pose where a call has one; these stay in force until they
 * are set again. Triangles picks the program that fits material, keywords, light and bones, sets
 * its values and the state for blending, depth and faces, and draws. Quads and Copy are built on
 * it, for flat pictures without a camera. Entry points that touch the driver directly do nothing
 * without an open window.
 */
#include "engine/graphics/Drawing.h"

#include <epoxy/gl.h>

#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/ShaderProgram.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"

namespace
{

unsigned DriverFactor(BlendFactor factor)
{
    switch (factor) {
    case BlendFactor::Zero:
        return GL_ZERO;
    case BlendFactor::DestinationColor:
        return GL_DST_COLOR;
    case BlendFactor::SourceColor:
        return GL_SRC_COLOR;
    case BlendFactor::OneMinusDestinationColor:
        return GL_ONE_MINUS_DST_COLOR;
    case BlendFactor::SourceAlpha:
        return GL_SRC_ALPHA;
    case BlendFactor::OneMinusSourceColor:
        return GL_ONE_MINUS_SRC_COLOR;
    case BlendFactor::DestinationAlpha:
        return GL_DST_ALPHA;
    case BlendFactor::OneMinusDestinationAlpha:
        return GL_ONE_MINUS_DST_ALPHA;
    case BlendFactor::SourceAlphaSaturate:
        return GL_SRC_ALPHA_SATURATE;
    case BlendFactor::OneMinusSourceAlpha:
        return GL_ONE_MINUS_SRC_ALPHA;
    // One and any value without a case of its own, such as a number from a material that names no
    // factor.
    default:
        return GL_ONE;
    }
}

void Switch(unsigned capability, bool on)
{
    on ? glEnable(capability) : glDisable(capability);
}

/// Of a shader that has these properties:
/// "_ZTest": 0 for none, 1 never, 2 nearer, 3 equal, 4 nearer or equal, 5 farther, 6 not equal, 7 farther or equal, 8 always
/// "_ZWrite": 0 or 1
/// "_Culling": which faces are hidden: 0 for none, 1 for those in front, 2 for those behind
/// "_ColorMask": what is drawn, as a sum: red 8, green 4, blue 2, alpha 1
void SetSurfaceState(const Material& material)
{
    static const PropertyId culling("_Culling"), writesDepth("_ZWrite"), depthTest("_ZTest"), colorMask("_ColorMask");
    // Numbers outside the list above are drawn to its nearest end, so the sum below stays within
    // the driver's constants.
    const int test = std::clamp(material.GetInt(depthTest), 0, 8);
    Switch(GL_DEPTH_TEST, test > 0);
    // The driver numbers its comparisons in the same order, from GL_NEVER to GL_ALWAYS: 4 becomes
    // GL_NEVER + 3, which is GL_LEQUAL. For 0 the test is off and the function has no effect.
    glDepthFunc(GL_NEVER + std::max(test, 1) - 1);
    glDepthMask(material.GetInt(writesDepth) != 0);
    const int hidden = material.GetInt(culling);
    Switch(GL_CULL_FACE, hidden != 0);
    glCullFace(hidden == 1 ? GL_FRONT : GL_BACK);
    const int colors = material.GetInt(colorMask);
    // A mask of 14 is 8 + 4 + 2: colours are written and alpha is kept.
    glColorMask((colors & 8) != 0, (colors & 4) != 0, (colors & 2) != 0, (colors & 1) != 0);
}

void SetState(const ShaderPass& pass, const Material& material, bool isMirrored)
{
    static const PropertyId ofSurface("_Culling");
    if (pass.name.empty() && material.HasProperty(ofSurface)) { // Outlines and the like keep what their pass says.
        SetSurfaceState(material);
    } else {
        Switch(GL_DEPTH_TEST, pass.testsDepth);
        glDepthFunc(GL_LEQUAL);
        glDepthMask(pass.writesDepth);
        Switch(GL_CULL_FACE, !pass.showsBackFaces);
        glCullFace(GL_BACK);
        glColorMask(true, true, true, true);
    }
    // Front faces run clockwise. A mirrored matrix turns them round on the screen, and without
    // this the wrong side would be hidden.
    glFrontFace(isMirrored ? GL_CCW : GL_CW);

    static const PropertyId sourceProperty("_SrcBlend"), destinationProperty("_DstBlend");
    // Both properties are needed; with only one of them, the pass decides about both factors.
    const bool byMaterial = material.HasProperty(sourceProperty) && material.HasProperty(destinationProperty);
    const BlendFactor source = byMaterial ? BlendFactor(material.GetInt(sourceProperty)) : pass.source;
    const BlendFactor destination = byMaterial ? BlendFactor(material.GetInt(destinationProperty)) : pass.destination;
    // Stays on for solid surfaces too: One and Zero simply replace what was there.
    glEnable(GL_BLEND);
    // Alpha tells how much of the target is covered. It must not shrink where something transparent was drawn over something solid.
    unsigned sourceAlpha = GL_ONE, destinationAlpha = GL_ONE_MINUS_SRC_ALPHA;
    if (const Shader::AlphaMeaning meaning = Shader::GetAlphaMeaning(); meaning != Shader::AlphaMeaning::Coverage) {
        // Solid surfaces have written something else there. What glows is hot as well, and whatever is transparent counts as in focus:
        // before a blurred background, a fire would vanish.
        const bool isSolid = source == BlendFactor::One && destination == BlendFactor::Zero;
        // Light that is added to the picture and takes nothing away from it.
        const bool glows = source != BlendFactor::Zero && destination == BlendFactor::One;
        const bool isHeat = meaning == Shader::AlphaMeaning::Heat;
        sourceAlpha = isSolid || (isHeat && glows) ? GL_ONE : GL_ZERO;
        // Take SourceAlpha and OneMinusSourceAlpha with an alpha of 0.25. As heat, the stored
        // alpha stays as it is; with a meaning that is neither heat nor coverage, it shrinks to
        // 0.75 of itself.
        if (isSolid)
            destinationAlpha = GL_ZERO;
        else if (isHeat || source != BlendFactor::SourceAlpha)
            destinationAlpha = GL_ONE;
    }
    glBlendFuncSeparate(DriverFactor(source), DriverFactor(destination), sourceAlpha, destinationAlpha);
}

unsigned GetNeeds(const DrawCall& call)
{
    unsigned needs = call.pose ? ShaderProgram::Bones : 0;
    // Lamps have the bits below that of the sun, and subtracting 1 sets all of these: if sunBit
    // were 256, the mask would be 255.
    if (call.light.sources & (CameraBlock::sunBit - 1))
        needs |= ShaderProgram::Lamps;
    if (call.light.sources & CameraBlock::shadowBit)
        needs |= ShaderProgram::Shadows;
    return call.light.lightMap ? needs | ShaderProgram::LightMap : needs;
}

} // namespace

void Drawing::SetTarget(const RenderTexture* texture, Rect pixels)
{
    if (!Window::IsOpen())
        return;
    static Ref<const RenderTexture> last;
    if (!texture)
        texture = RenderTexture::GetScreen();
    // Finish is called on the old texture once drawing moves on to another target, not each time
    // the same one is set again.
    if (last && last != texture)
        last->Finish();
    last = texture;
    glBindFramebuffer(GL_FRAMEBUFFER, texture ? texture->GetFramebuffer().Get() : 0);
    // Edges are rounded, not sizes, so that neighbours meet without gap or overlap. Two halves of
    // 801 pixels share the edge 400.5, which becomes 401 for both: one is 401 wide, the other 400.
    const int x = int(std::lround(pixels.x)), y = int(std::lround(pixels.y));
    const int right = int(std::lround(pixels.GetRight())), top = int(std::lround(pixels.GetTop()));
    glViewport(x, y, right - x, top - y);
    glScissor(x, y, right - x, top - y); // Clearing keeps to it as well.
    glEnable(GL_SCISSOR_TEST);
}

void Drawing::Clear(std::optional<Color> color)
{
    if (!Window::IsOpen())
        return;
    if (color)
        glClearColor(color->r, color->g, color->b, color->a);
    glDepthMask(true); // Else the distances would stay.
    // The driver applies the masks to clearing as well, and the last material may have switched
    // some colours off.
    glColorMask(true, true, true, true);
    glClear(GL_DEPTH_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0));
}

void Drawing::SetView(const CameraBlock& camera)
{
    if (!Window::IsOpen())
        return;
    static DriverObject buffer;
    if (!buffer)
        buffer = DriverObject::Make<&glGenBuffers, &glDeleteBuffers>();
    // Also makes this the buffer that the next line fills. Place 0 is for the view, place 1 for
    // the bones.
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, buffer.Get());
    glBufferData(GL_UNIFORM_BUFFER, sizeof camera, &camera, GL_DYNAMIC_DRAW);
}

void Drawing::SetFlatView()
{
    CameraBlock flat{};
    // Stretches 0 to 1 over the whole target: 0.25 becomes 0.25 * 2 - 1 = -0.5. The z scale of 0
    // puts everything at depth 0.
    flat.worldToClip = Matrix4x4::FromPose({-1, -1, 0}, Quaternion::identity, {2, 2, 0});
    SetView(flat);
}

void Drawing::Quads(std::span<const Vertex> corners, const Material& material, std::size_t pass)
{
    if (!Window::IsOpen())
        return;
    static VertexBuffer buffer;
    static std::vector<std::uint32_t> indices;
    // The index list only grows and is used again by later calls. With 12 indices there are two
    // quads already, so the next one begins at corner 8.
    for (std::uint32_t corner = indices.size() / 6 * 4; corner < corners.size(); corner += 4) {
        for (const std::uint32_t index : {0, 1, 2, 0, 2, 3})
            indices.push_back(corner + index);
    }
    // Whole quads only: 10 corners give 12 indices, and the last two corners aren't drawn. The
    // list may be longer, from this call or a larger one before, so just the first part is taken.
    const std::size_t count = corners.size() / 4 * 6;
    buffer.SetTriangles(corners, std::span(indices).first(count));
    const ShaderValues nothing;
    Triangles({&buffer, 0, count, &material, &nothing, {}}, pass);
}

void Drawing::Copy(Texture& source, const RenderTexture* target)
{
    static Ref<Material> material;
    if (!material)
        material = &World::CreateAsset<Material>(*Shader::Find("Copy"));
    Copy(source, target, *material);
}

void Drawing::Copy(Texture& source, const RenderTexture* target, Material& material, std::size_t pass)
{
    if (!Window::IsOpen())
        return;
    const float width = float(target ? target->GetWidth() : Screen::width);
    const float height = float(target ? target->GetHeight() : Screen::height);
    SetTarget(target, {0, 0, width, height});
    // Replaces the view of any camera, and the target has changed as well. Whoever goes on drawing
    // for a camera must set both again.
    SetFlatView();
    Clear(Color::clear);
    // The material given by the caller keeps this texture afterwards.
    material.SetTexture("_MainTex", &source);
    const auto corner = [](float x, float y) { return Vertex{.position = {x, y, 0}, .uv = {x, y}}; };
    // Clockwise, as front faces are, so that materials which hide back faces work too.
    Quads(std::array{corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)}, material, pass);
}

void Drawing::SetPose(const BonePose& pose)
{
    if (!Window::IsOpen())
        return;
    static DriverObject buffer;
    if (!buffer)
        buffer = DriverObject::Make<&glGenBuffers, &glDeleteBuffers>();
    // The driver wants the whole block: which weights count, then three rows for each bone.
    static std::array<Vector4, 1 + 3 * BonePose::maximumBones> block;
    // With two bones for each vertex this gives 1, 1, 0, 0.
    const auto counts = [&](int weight) { return weight < pose.bonesPerVertex ? 1.f : 0.f; };
    block[0] = {counts(0), counts(1), counts(2), counts(3)};
    std::size_t next = 1;
    // A pose must not have more than maximumBones, for which the block has room. Bone 2 begins at
    // 1 + 3 * 2 = 7; the fourth row is left out, being the same for all matrices that only move,
    // turn and scale.
    for (const Matrix4x4& bone : pose.bones) {
        for (int row = 0; row < 3; ++row)
            block[next++] = {bone(row, 0), bone(row, 1), bone(row, 2), bone(row, 3)};
    }
    glBindBufferBase(GL_UNIFORM_BUFFER, 1, buffer.Get());
    glBufferData(GL_UNIFORM_BUFFER, sizeof block, block.data(), GL_DYNAMIC_DRAW);
}

void Drawing::Triangles(const DrawCall& call, std::size_t pass)
{
    const Material& material = *call.material;
    const Shader* shader = material.GetShader();
    if (!shader)
        return;
    const ShaderDefinition& definition = shader->GetDefinition();
    // The needs are part of the choice, so one material can use different programs for objects
    // with and without bones, lamps, shadows or a light map.
    const ShaderProgram* program = ShaderProgram::Get(definition, pass, shader->GetKeywordBits(material.GetKeywords()), GetNeeds(call));
    if (!program)
        return;
    program->Use(*call.ownValues, material);
    program->SetObject(call.objectToWorld, call.light);
    // With a pose the bones place the vertices, so the first of them tells whether the mesh is
    // mirrored. A pose therefore needs at least one bone.
    SetState(definition.passes[pass], material, call.pose ? call.pose->bones.front().IsMirrored() : call.objectToWorld.IsMirrored());
    call.buffer->Draw(call.firstIndex, call.indexCount);
}
