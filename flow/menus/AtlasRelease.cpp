/*
 * Frees the materials of loaded atlases and brings them back. What has to be restored is kept in
 * two lists shared by both functions: the atlases, and the roots whose elements lost their
 * references.
 */
#include "flow/menus/AtlasRelease.h"

#include "engine/World.h"
#include "ui/framework/drawing/IAtlas.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIAtlas.h"

namespace
{

Global<std::vector<Ref<UIAtlas>>> releasedAtlases;
Global<std::vector<Ref<UIRoot>>> releasedRoots;

// Many elements share a root, which needs to be redrawn just once.
void AddOnce(std::vector<Ref<UIRoot>>& roots, UIRoot* root)
{
    if (root && std::find(roots.begin(), roots.end(), root) == roots.end())
        roots.emplace_back(root);
}

} // namespace

void AtlasRelease::ReleaseAtlases(bool canRestore)
{
    for (UIElement* element : World::FindAllLoaded<UIElement>()) {
        auto* user = CastTo<IAtlas>(element);
        if (!user || element->GetSceneObject().IsTemplate())
            continue;
        // Elements let go first, before the loop below unloads the materials they refer to.
        user->ReleaseAtlasReferences();
        if (const Transform* above = canRestore ? element->GetTransform().GetParent() : nullptr)
            AddOnce(*releasedRoots, above->GetSceneObject().GetComponentInParent<UIRoot>(true));
    }
    const auto all = World::FindAllLoaded<UIAtlas>();
    for (const Ref<UIAtlas>& atlas : std::vector<Ref<UIAtlas>>(all.begin(), all.end())) {
        if (!atlas) // It has ended with the pack of another one's material.
            continue;
        if (canRestore)
            releasedAtlases->emplace_back(atlas);
        atlas->ForceUnloadMaterial();
    }
}

void AtlasRelease::RestoreAtlases()
{
    using enum UIElement::InvalidateFlags;
    // Emptying the list first makes a second call do nothing. All materials are loaded before the
    // roots below are redrawn with them.
    for (UIAtlas* atlas : std::exchange(*releasedAtlases, {}))
        if (atlas)
            atlas->ForceLoadMaterial();
    for (UIRoot* root : std::exchange(*releasedRoots, {})) {
        if (!root)
            continue;
        root->InvalidateRecursive(Measure | Arrange | Render | Mesh, true);
        root->ForceUpdate();
    }
}
