/*
 * Hangs the hierarchies of attached roots below the camera's transform, so that they move with it.
 * Attaching moves the topmost transform, and Place then sets the root itself, again late in each
 * frame because its size or pivot may have changed. Detaching leaves the hierarchy without a
 * parent.
 */
#include "ui/framework/root/UICamera.h"

#include "ui/framework/root/UIRoot.h"

std::vector<UICamera::Carried>::iterator UICamera::Find(const UIRoot& root)
{
    return std::ranges::find_if(attached, [&](const Carried& carried) { return carried.root == &root; });
}

void UICamera::AttachUIRoot(UIRoot& root)
{
    if (Find(root) != attached.end())
        return;
    Transform* top = &root.GetTransform();
    while (top->GetParent())
        top = top->GetParent();
    attached.push_back({&root, top});
    top->SetParent(&GetTransform());
    top->SetLocalPosition({});
    top->SetLocalRotation({});
    Place(root);
}

void UICamera::DetatchUIRoot(UIRoot& root)
{
    const auto found = Find(root);
    if (found == attached.end())
        return;
    // The top may have been destroyed before the root was detached.
    if (found->top)
        found->top->SetParent(nullptr);
    attached.erase(found);
}

void UICamera::EachFrameLate()
{
    // Destroyed roots have to go first, as the loop below dereferences each one.
    std::erase_if(attached, [](const Carried& carried) { return !carried.root; });
    for (const Carried& carried : attached)
        Place(*carried.root);
}

void UICamera::Place(UIRoot& root)
{
    constexpr float distance = 35;
    const Size size = root.GetRenderSize();
    const Vector2 pivot = root.GetPivot();
    // A pivot of 0.5 gives no offset; a pivot.x of 0 with a width of 200 gives 100.
    root.GetTransform().SetLocalPosition({size.width * (0.5f - pivot.x), size.height * (0.5f - pivot.y), distance});
    root.GetTransform().SetLocalRotation({});
}

#include "ui/framework/root/UICamera.described.h"
