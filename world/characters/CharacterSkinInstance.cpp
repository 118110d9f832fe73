/*
 * Takes stock of a finished figure once, and from then on changes its looks through the lists made
 * there. OnAdded fills those lists, so it has to come before the other calls. Visibility, bounds
 * and shadows are set on the renderers directly, while waves, outline and flash go through
 * Materials(), which makes the figure's own materials on first use. The fading methods count their
 * own calls, and the return to the pool puts back what OnAdded noted down.
 */
#include "world/characters/CharacterSkinInstance.h"

#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "vfx/look/BakedLight.h"
#include "world/characters/CharacterAvatarRoot.h"
#include "world/characters/CharacterManager.h"
#include "world/characters/CharacterSkinDefinition.h"
#include "world/characters/FigureObjects.h"
#include "world/characters/SkinMaterialIndexer.h"
#include "world/characters/SkinPropRoot.h"
#include "world/characters/hitmesh/DRCM.h"

namespace
{

float GetVolume(const Ref<SkinnedMeshRenderer>& renderer)
{
    const Vector3 size = renderer->GetBounds().GetSize();
    return size.x * size.y * size.z;
}

} // namespace

// Each list is emptied before it is filled, so a second call takes stock anew instead of doubling
// the entries.
void CharacterSkinInstance::OnAdded(std::string skinID)
{
    fid = std::move(skinID);
    const SceneObject& root = GetSceneObject();

    const auto avatars = root.GetComponentsInChildren<CharacterAvatarRoot>(true);
    // Any other number is logged, but the figure goes on: of several avatars the first counts, and
    // with none avatarRoot is null, which GetAnimator and BoneTransform allow for.
    if (avatars.size() != 1)
        Log::Error("Incorrect avatar root setup : " + GetName());
    avatarRoot = avatars.empty() ? nullptr : avatars.front();

    myRenderers.clear();
    interfaceRenderers.clear();
    asNew.clear();
    materials.clear();
    const auto anchors =
        avatarRoot ? FigureObjects::FindShown<LightProbeAnchor>(avatarRoot->GetSceneObject()) : std::vector<LightProbeAnchor*>();
    for (auto* renderer : root.GetComponentsInChildren<SkinnedMeshRenderer>(true)) {
        // What is off by now gets into none of the three lists, so neither Show(true) nor the
        // return to the pool switches it on.
        if (!renderer->IsEnabled())
            continue;
        if (!anchors.empty())
            renderer->probeAnchor = &anchors.front()->GetTransform();
        myRenderers.emplace_back(renderer);
        interfaceRenderers.emplace_back(renderer);
        // The values go in by position, so their order has to match the fields of
        // CharacterSkinRenderer. The materials are those that the renderer has before Materials()
        // gives it others.
        asNew.push_back({renderer, renderer->localBounds, renderer->updateWhenOffscreen, renderer->shadowCastingMode,
                         renderer->receiveShadows, renderer->materials});
    }
    // Only this list is sorted; the other two keep the order of the hierarchy. A body of 1 x 2 x
    // 0.5 has volume 1 and comes before a head of 0.2 x 0.3 x 0.2, which has 0.012. Equal volumes
    // stay in the order they were found.
    std::ranges::stable_sort(myRenderers, std::greater(), GetVolume);

    parts.clear();
    for (auto* part : root.GetComponentsInChildren<SkinMaterialIndexer>(true))
        parts.push_back(MakePart(*part));
    const auto meshes = root.GetComponentsInChildren<DRCM>(true);
    drcms.assign(meshes.begin(), meshes.end());
    for (DRCM* mesh : meshes)
        if (!mesh->IsInitialized())
            mesh->Initialization();
}

CharacterSkinPart CharacterSkinInstance::MakePart(SkinMaterialIndexer& part) const
{
    CharacterSkinPart made{part.bodyPartName, &part.GetSceneObject(), {}};
    const auto addRenderers = [&](const SceneObject& object) {
        for (auto* renderer : object.GetComponentsInChildren<Renderer>(true))
            if (renderer->IsEnabled())
                made.renderers.emplace_back(renderer);
    };
    addRenderers(part.GetSceneObject());
    // A reparented prop hangs elsewhere, so the search below the part misses it. Without this,
    // hiding the part by name would leave its prop in sight.
    if (const auto* prop = part.GetSceneObject().GetComponent<SkinPropRoot>(); prop && prop->IsReparented() && prop->reparentRoot)
        addRenderers(*prop->reparentRoot);
    return made;
}

Animator* CharacterSkinInstance::GetAnimator() const
{
    if (!avatarRoot)
        return nullptr;
    // The avatar's own reference goes first; without it, each call searches the hierarchy again.
    return avatarRoot->avatarAnimator ? avatarRoot->avatarAnimator.Get()
                                      : avatarRoot->GetSceneObject().GetComponentInChildren<Animator>(true);
}

// The list is kept until the figure returns to its pool, which empties it, so callers shouldn't
// hold on to its entries beyond that. Renderers that are gone are skipped.
const std::vector<Ref<Material>>& CharacterSkinInstance::Materials()
{
    if (materials.empty())
        for (const Ref<Renderer>& renderer : interfaceRenderers)
            for (std::size_t i = 0; renderer && i < renderer->materials.size(); ++i)
                if (Material* material = renderer->GetOwnMaterial(i))
                    materials.emplace_back(material);
    return materials;
}

SkinnedMeshRenderer* CharacterSkinInstance::GetFirstSkinnedMeshRenderer() const
{
    return myRenderers.empty() ? nullptr : myRenderers.front().Get();
}

std::vector<std::string> CharacterSkinInstance::BodyPartIDs() const
{
    std::vector<std::string> ids;
    for (const CharacterSkinPart& part : parts)
        ids.push_back(part.name);
    return ids;
}

std::string CharacterSkinInstance::PooledInstanceName() const
{
    const auto* pooled = GetSceneObject().GetComponent<PoolObject>();
    return pooled ? pooled->pooledInstanceName : GetName();
}

int CharacterSkinInstance::BoneID(std::string_view boneName)
{
    return CharacterManager::BoneIDFromName(boneName);
}

Transform* CharacterSkinInstance::BoneTransform(int boneID) const
{
    return avatarRoot ? avatarRoot->FindBone(CharacterManager::BoneNameFromID(boneID)) : nullptr;
}

void CharacterSkinInstance::Show(bool show)
{
    for (const Ref<SkinnedMeshRenderer>& renderer : myRenderers)
        if (renderer)
            renderer->SetEnabled(show);
}

// Parts that share a name switch together, and a name that no part has does nothing.
void CharacterSkinInstance::Show(bool show, const std::vector<std::string>& names)
{
    for (const CharacterSkinPart& part : parts)
        if (std::ranges::find(names, part.name) != names.end())
            for (const Ref<Renderer>& renderer : part.renderers)
                if (renderer)
                    renderer->SetEnabled(show);
}

void CharacterSkinInstance::SetSkinBounds(const Bounds& bounds)
{
    for (const Ref<SkinnedMeshRenderer>& renderer : myRenderers)
        if (renderer)
            renderer->localBounds = bounds;
}

void CharacterSkinInstance::SetSkinUpdateOffscreen(bool update)
{
    for (const Ref<SkinnedMeshRenderer>& renderer : myRenderers)
        if (renderer)
            renderer->updateWhenOffscreen = update;
}

void CharacterSkinInstance::SetShadowCastReceive(bool cast, bool receive)
{
    for (const Ref<Renderer>& renderer : interfaceRenderers)
        if (renderer) {
            renderer->SetCastShadows(cast);
            renderer->receiveShadows = receive;
        }
}

void CharacterSkinInstance::EnableWaveMaterials(bool enable)
{
    for (const Ref<Material>& material : Materials())
        if (material)
            material->SetKeyword("WAVE_ON", enable);
}

// Zero unless the first matching flag has exactly three readable numbers: "vpos=0|1.5|-2" gives
// (0, 1.5, -2), but "vpos=0|1.5" gives zero.
Vector3 CharacterSkinInstance::ResolveViewerOffset() const
{
    constexpr std::string_view key = "vpos=";
    const auto skin = CharacterManager::Instance()->SkinDefinition(fid);
    const auto flags = skin ? skin->UserFlagsFiltered(key, true) : std::vector<std::string>();
    if (flags.empty())
        return {};
    std::string_view rest = flags.front();
    rest.remove_prefix(rest.find(key) + key.size());
    std::vector<float> numbers; // "0|1.5|-2"
    for (bool isLast = false; !isLast;) {
        const std::size_t bar = rest.find('|');
        // The last number has no bar behind it. Then bar is npos, substr takes all that is left,
        // and the loop ends after this round.
        isLast = bar == rest.npos;
        const auto number = FromText<float>(rest.substr(0, bar));
        if (!number)
            return {};
        numbers.push_back(*number);
        rest.remove_prefix(isLast ? rest.size() : bar + 1);
    }
    return numbers.size() == 3 ? Vector3{numbers[0], numbers[1], numbers[2]} : Vector3();
}

// Each call sets the count back to 0, so an outline that is shown again every frame doesn't run
// out. Hiding leaves the colour alone, as the pass that draws it is off.
void CharacterSkinInstance::ShowOutline(bool show)
{
    static const PropertyId colour = "_OutlineColor";
    outlineFrames = 0;
    outlineOn = show;
    for (const Ref<Material>& material : Materials()) {
        if (!material)
            continue;
        material->SetPassEnabled(outlinePass, show);
        if (show)
            material->SetColor(colour, outlineColor);
    }
}

void CharacterSkinInstance::FadeOutlineColour()
{
    constexpr int lastFrame = 2;
    // The old count is compared: the first two calls after ShowOutline see 0 and 1, and the third
    // sees 2 and hides it.
    if (outlineOn && outlineFrames++ == lastFrame)
        ShowOutline(false);
}

void CharacterSkinInstance::ShowFlash(bool show)
{
    static const PropertyId colour = "_FlashColor";
    flashFrames = 0;
    flashOn = show;
    for (const Ref<Material>& material : Materials()) {
        if (!material)
            continue;
        material->SetKeyword("FLASH_ON", show);
        if (show)
            material->SetColor(colour, flashColor);
    }
}

void CharacterSkinInstance::FadeFlashColour()
{
    static const PropertyId colour = "_FlashColor";
    constexpr int steps = 16;
    // Without this, every call would go on to Materials() and make materials even for figures that
    // have never flashed.
    if (!flashOn)
        return;
    // The alpha falls by 0.0625 a call: from 1 it is 0 after 16 calls, from 0.5 after 8, and then
    // it is held there. This changes flashColor itself, so it must be set again before the next
    // flash.
    flashColor.a = std::max(flashColor.a - 1.f / steps, 0.f);
    for (const Ref<Material>& material : Materials())
        if (material)
            material->SetColor(colour, flashColor);
    // This is true on the 17th call, one after an alpha of 1 has reached 0, so the keyword goes
    // off when nothing of the flash is left to see.
    if (flashFrames++ == steps)
        ShowFlash(false);
}

void CharacterSkinInstance::PoolObject_OnDestroy()
{
    // The flags are enough here. ShowOutline(false) and ShowFlash(false) would only change
    // materials that are replaced below.
    outlineOn = flashOn = false;
    // Parts can hold renderers that aren't skinned, which asNew doesn't have, so they need a loop
    // of their own to come back after being hidden by name.
    for (const CharacterSkinPart& part : parts)
        for (const Ref<Renderer>& renderer : part.renderers)
            if (renderer)
                renderer->SetEnabled(true);
    for (const CharacterSkinRenderer& state : asNew) {
        if (!state.renderer)
            continue;
        state.renderer->SetEnabled(true);
        state.renderer->localBounds = state.localBounds;
        state.renderer->updateWhenOffscreen = state.updateWhenOffscreen;
        state.renderer->shadowCastingMode = state.shadowCastingMode;
        state.renderer->receiveShadows = state.receiveShadows;
        state.renderer->ownValues.Clear();
        // Keywords, passes and colours were set on the figure's own materials, so they go when the
        // noted ones return.
        state.renderer->materials = state.materials;
    }
    materials.clear(); // The next user's are made of them.
}

#include "world/characters/CharacterSkinInstance.described.h"
