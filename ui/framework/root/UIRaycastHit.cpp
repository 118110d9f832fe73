/*
 * Puts hits in the order in which touches should find them. Sort and FindNearest compare by the
 * same key, so they agree on the first hit; Sort remembers the touch depth of each root, while
 * FindNearest computes it anew to do without memory. The elements of all hits must still exist,
 * because the key dereferences them.
 */
#include "ui/framework/root/UIRaycastHit.h"

#include "engine/graphics/Camera.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

/// The depth of the camera that draws the tree last.
float GetCameraDepth(const UIRoot& root)
{
    if (const Camera* own = root.GetCameraUI())
        return own->depth;
    // A tree that no enabled camera draws keeps minus infinity and comes behind those that are
    // drawn.
    float depth = -INFINITY;
    for (const Camera* camera : Camera::GetEnabled())
        if (camera->cullingMask & 1 << root.GetSceneObject().GetLayer())
            depth = std::max(depth, camera->depth);
    return depth;
}

/// Modal roots take the touches of all others but those that they ignore.
float GetTouchDepth(const UIRoot* root)
{
    if (!root)
        return -INFINITY;
    // A modal root is raised to the highest of the others, not above it; at a tie the sort value
    // decides.
    float depth = GetCameraDepth(*root);
    if (root->GetModal())
        for (const UIRoot* other : UIRoot::GetActiveRoots())
            if (other && !other->GetExcludeFromModalDepth())
                depth = std::max(depth, GetCameraDepth(*other));
    return depth;
}

/// The lowest is nearest.
auto MakeSortKey(const UIRaycastHit& hit, float touchDepth)
{
    // Computing costs less than a thousandth.
    return std::tuple(-touchDepth, std::round(hit.sortValue * 1000), -hit.element->GetTransform().GetHierarchyOrder());
}

} // namespace

void UIRaycastHit::Sort(std::vector<UIRaycastHit>& hits)
{
    if (hits.size() < 2)
        return;
    std::unordered_map<const UIRoot*, float> depths;
    for (const UIRaycastHit& hit : hits)
        if (const UIRoot* root = hit.element->GetRoot(); !depths.contains(root))
            depths[root] = GetTouchDepth(root);
    // Sort values of 1.2341 and 1.2344 both round to 1234, so the element later in the hierarchy
    // comes first. Hits with equal keys keep their order.
    std::ranges::stable_sort(hits, {}, [&](const UIRaycastHit& hit) { return MakeSortKey(hit, depths[hit.element->GetRoot()]); });
}

const UIRaycastHit* UIRaycastHit::FindNearest(std::span<const UIRaycastHit> hits)
{
    const auto getKey = [](const UIRaycastHit& hit) { return MakeSortKey(hit, GetTouchDepth(hit.element->GetRoot())); };
    // Of equal keys the first is taken, as in the stable sort. The result points into the caller's
    // hits.
    const auto nearest = std::ranges::min_element(hits, {}, getKey);
    return nearest == hits.end() ? nullptr : &*nearest;
}
