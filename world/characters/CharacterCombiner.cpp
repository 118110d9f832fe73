/*
 * Joins the meshes of a figure's parts into one skinned mesh that is drawn with a single atlas
 * material. BuildBaseMesh writes what stays the same, namely vertices, normals, weights and bind
 * poses, and then has BuildMeshUVAndColors add colours, texture places and triangles. Randomize
 * changes just the names and colours in bodyParts, so BuildMeshUVAndColors must follow before the
 * new look shows. Both builders go through bodyParts in the same order and pass over parts without
 * a mesh. Their vertices match only as long as the parts and their meshes stay the same between
 * the two.
 */
#include "world/characters/CharacterCombiner.h"

#include "core/Helper.h"
#include "core/Rand.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "world/characters/CharacterAtlas.h"

namespace
{

using BodyPart = CharacterCombiner::BodyPart;

// Null for a part without a renderer or mesh. Both builders skip parts by this one test, which
// keeps their vertex counts equal.
const Mesh* GetMesh(const BodyPart& part)
{
    return part.skinnedMeshRenderer ? part.skinnedMeshRenderer->mesh.Get() : nullptr;
}

/// Of all renderers, each once.
std::vector<Ref<Transform>> GetBones(const std::vector<SkinnedMeshRenderer*>& rig)
{
    // The order in which bones are first met becomes their number in the combined mesh, for
    // weights and bind poses alike.
    std::vector<Ref<Transform>> bones;
    for (const SkinnedMeshRenderer* renderer : rig)
        for (const Ref<Transform>& bone : renderer->bones)
            if (bone && std::ranges::find(bones, bone) == bones.end())
                bones.push_back(bone);
    return bones;
}

/// For each bone of the part its place in the list, or 0.
std::vector<std::int32_t> FindPlaces(const std::vector<Ref<Transform>>& partBones, const std::vector<Ref<Transform>>& bones)
{
    std::vector<std::int32_t> places;
    for (const Ref<Transform>& bone : partBones) {
        const auto found = std::ranges::find(bones, bone);
        // A bone that is null or not in the rig gets 0, so that the number stays valid. That needs
        // a list with at least one bone.
        places.push_back(found == bones.end() ? 0 : static_cast<std::int32_t>(found - bones.begin()));
    }
    return places;
}

/// The texture repeats, so that it doesn't matter that this is one above the sprite.
Vector2 PlaceInAtlas(Vector2 uv, Vector4 sprite)
{
    // The sprite has its left edge, its top edge counted downwards, its width and its height. With
    // (0.25, 0.5, 0.25, 0.25), the point (0.5, 1) lands on (0.375, 1.5) and (0.5, 0) on (0.375,
    // 1.25). Less the whole 1, that is the strip from 0.25 to 0.5.
    return {sprite.x + sprite.z * uv.x, 2 - sprite.y - sprite.w * (1 - uv.y)};
}

// Returns a reference into the list or to the fallback, so both must outlive its use.
template<class T>
const T& Draw(const std::vector<T>& choices, const T& fallBack)
{
    return choices.empty() ? fallBack : choices[Rand::RandomInt(static_cast<std::int32_t>(choices.size()))];
}

} // namespace

void CharacterCombiner::BuildBaseMesh(const std::vector<SkinnedMeshRenderer*>& rig)
{
    const std::vector<Ref<Transform>> bones = GetBones(rig);
    // One bone is enough to show that the rig has a renderer, which makes rig.front() below valid.
    // On return the former mesh is still in place.
    if (!atlas || bones.empty())
        return;
    // Before the field gets the new mesh, as the old one could no longer be found afterwards.
    Cleanup();
    Mesh& mesh = World::CreateAsset<Mesh>();
    combinedMesh = &mesh;
    auto& renderer = Helper::GetOrAddComponent<SkinnedMeshRenderer>(GetSceneObject());
    renderer.SetMaterial(atlas->characterMaterial);
    renderer.mesh = &mesh;
    renderer.bones = bones;
    renderer.rootBone = rig.front()->rootBone;
    renderer.quality = SkinnedMeshRenderer::Quality::TwoBones;

    std::vector<std::optional<Matrix4x4>> bindPoses(bones.size()); // Those of the parts: the figure may be moving already.
    std::vector<Vector3> vertices, normals;
    std::vector<BoneWeight> weights;
    for (const BodyPart& part : bodyParts) {
        const Mesh* source = GetMesh(part);
        if (!source)
            continue;
        vertices.insert(vertices.end(), source->GetVertices().begin(), source->GetVertices().end());
        normals.insert(normals.end(), source->GetNormals().begin(), source->GetNormals().end());
        // Fills up for a source with fewer normals than vertices, so that the next part's normals
        // begin at its own first vertex.
        normals.resize(vertices.size());
        const std::vector<std::int32_t> places = FindPlaces(part.skinnedMeshRenderer->bones, bones);
        // The first part that uses a bone sets its bind pose, and later parts leave it.
        for (std::size_t i = 0; i < std::min(places.size(), source->GetBindPoses().size()); ++i)
            if (auto& bindPose = bindPoses[static_cast<std::size_t>(places[i])]; !bindPose)
                bindPose = source->GetBindPoses()[i];
        for (BoneWeight weight : source->GetSoundWeights()) {
            // Weights count in the part's own bone list and are renumbered for the common one. If
            // the part's bones have the places 4 and 7, a weight on its bone 1 becomes one on 7. A
            // negative number turns huge in the cast and so ends at 0 as well.
            for (std::int32_t& bone : weight.bones)
                bone = static_cast<std::size_t>(bone) < places.size() ? places[static_cast<std::size_t>(bone)] : 0;
            weights.push_back(weight);
        }
        // One weight entry for each vertex so far, for the same reason as with the normals.
        weights.resize(vertices.size());
    }
    // Must have as many entries as renderer.bones, in the same order. Bones that no part has a
    // pose for get a default matrix.
    std::vector<Matrix4x4> allBindPoses;
    for (const auto& bindPose : bindPoses)
        allBindPoses.push_back(bindPose.value_or(Matrix4x4()));
    mesh.SetBindPoses(allBindPoses);
    mesh.SetVertices(vertices);
    mesh.SetNormals(normals);
    mesh.SetBoneWeights(weights);
    BuildMeshUVAndColors();
}

// Draws one colour for each list first, so that parts with the same list index match. The sprites
// then go by position in bodyParts.
void CharacterCombiner::Randomize()
{
    std::vector<Color> colors;
    for (const std::string& name : colorLists) {
        const std::vector<Color>* list = atlas ? atlas->GetNamedColorList(name) : nullptr;
        // An unknown list still takes up a place, or the indices of the lists after it would
        // shift.
        colors.push_back(list ? Draw(*list, Color::white) : Color::clear);
    }
    const bool hasSecondUpper = bodyParts.size() == 6;
    if (!hasSecondUpper && bodyParts.size() != 5)
        return;
    for (BodyPart& part : bodyParts) {
        const auto list = static_cast<std::size_t>(part.colorListIndex);
        part.color = part.colorListIndex >= 0 && list < colors.size() ? colors[list] : Color::white;
    }
    const auto draw = [](std::string& sprite, const std::vector<std::string>& choices) { sprite = Draw(choices, sprite); };
    // One number serves head and skin, so that they match. Of three heads and two skins only the
    // first two pairs can be drawn.
    const std::size_t skins = std::min(headSprites.size(), skinSprites.size());
    const std::size_t skin = skins == 0 ? 0 : Rand::RandomInt(static_cast<std::int32_t>(skins));
    if (skins > 0)
        bodyParts.front().spriteName = headSprites[skin];
    draw(bodyParts[1].spriteName, upperSprites);
    // Counts on through the parts. With six, the places 2 to 5 are second upper, lower, shoes and
    // skin; with five, 2 to 4 are lower, shoes and skin, and the overlay goes on part 1.
    std::size_t next = 2;
    if (hasSecondUpper)
        draw(bodyParts[next++].spriteName, upper2Sprites);
    else
        draw(bodyParts[1].spriteOverlayName, overlaySprites);
    draw(bodyParts[next++].spriteName, lowerSprites);
    draw(bodyParts[next++].spriteName, shoeSprites);
    if (skins > 0)
        bodyParts[next].spriteName = skinSprites[skin];
}

// Can be called again after each draw, as it replaces whole lists and leaves the vertices alone.
void CharacterCombiner::BuildMeshUVAndColors()
{
    auto* renderer = GetSceneObject().GetComponent<SkinnedMeshRenderer>();
    const Mesh* shown = renderer ? renderer->mesh.Get() : nullptr;
    if (!atlas || !shown)
        return;
    // A copied figure still shows the original's mesh, and writing to that would change the
    // original too. Colours, texture places and triangles aren't copied, as they are written below
    // anyway.
    if (!combinedMesh) {
        Mesh& copy = World::CreateAsset<Mesh>();
        copy.SetVertices(shown->GetVertices());
        copy.SetNormals(shown->GetNormals());
        copy.SetBoneWeights(shown->GetBoneWeights());
        copy.SetBindPoses(std::vector<Matrix4x4>(shown->GetBindPoses().begin(), shown->GetBindPoses().end()));
        renderer->mesh = combinedMesh = &copy;
    }

    std::vector<Color> colors;
    std::vector<Vector2> uvs, uvs2;
    std::vector<int> triangles;
    for (const BodyPart& part : bodyParts) {
        const Mesh* source = GetMesh(part);
        if (!source)
            continue;
        // Where this part's vertices begin in the combined mesh. After a head with 300 vertices
        // the next part has first = 300, and its corner 5 becomes 305.
        const std::size_t first = colors.size(), count = source->GetVertices().size();
        colors.resize(first + count, part.color);
        uvs.resize(first + count);
        uvs2.resize(first + count);
        const auto* sprite = atlas->GetNamedSpriteInfo(part.spriteName);
        const auto* overlay = atlas->GetNamedSpriteInfo(part.spriteOverlayName);
        // The part keeps its room in the lists but gets no triangles. It is invisible, and the
        // offsets of later parts still hold.
        if (!sprite || !overlay) {
            Log::Error("Not found in character atlas: " + (sprite ? part.spriteOverlayName : part.spriteName));
            continue;
        }
        const Vector4 area = atlas->GetOffsetScale(*sprite), overlayArea = atlas->GetOffsetScale(*overlay);
        for (std::size_t i = 0; i < count; ++i) {
            // A vertex without a texture place takes the middle of the sprite.
            const Vector2 uv = i < source->GetUvs().size() ? source->GetUvs()[i] : Vector2{0.5f, 0.5f};
            uvs[first + i] = PlaceInAtlas(uv, area);
            uvs2[first + i] = PlaceInAtlas(uv, overlayArea);
        }
        for (std::size_t i = 0; i < source->GetPartCount(); ++i)
            if (source->CanDraw(i))
                for (const int corner : source->GetTriangles(i))
                    triangles.push_back(static_cast<int>(first) + corner);
    }
    combinedMesh->SetColors(colors);
    combinedMesh->SetUvs(uvs);
    combinedMesh->SetUvs2(uvs2);
    combinedMesh->SetTriangles(triangles);
}

void CharacterCombiner::Cleanup()
{
    // The field is null before the mesh goes, so nothing here can reach a mesh that is about to
    // end. On a copy without its own mesh it is null already, and the original's mesh stays.
    World::Destroy(std::exchange(combinedMesh, nullptr));
}

#include "world/characters/CharacterCombiner.described.h"
