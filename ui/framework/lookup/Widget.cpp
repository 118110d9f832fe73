/*
 * Finds the widgets of a tree and lets each bind once, children before parents. Links are expanded
 * first, so that widgets in their copies are found too. Copies of templates are made inactive and
 * bound before they take on their active state.
 */
#include "ui/framework/lookup/Widget.h"

#include "engine/Log.h"
#include "engine/World.h"

namespace
{

// Initialised as a constant, so it can't overwrite what a static LinkExpansion in another unit has
// set earlier.
LinkExpansion::Expand expandLinks = nullptr;

/// Those below come first.
void Collect(const SceneObject& object, std::vector<Ref<Widget>>& found)
{
    for (const Transform* child : object.GetTransform().GetChildren())
        Collect(child->GetSceneObject(), found);
    for (Component* component : object.GetComponents())
        if (auto* widget = CastTo<Widget>(component))
            found.emplace_back(widget);
}

} // namespace

LinkExpansion::LinkExpansion(Expand expand)
{
    expandLinks = expand;
}

void Widget::BindAll(const SceneObject& top)
{
    if (expandLinks)
        expandLinks(top);
    std::vector<Ref<Widget>> widgets;
    Collect(top, widgets);
    for (const Ref<Widget>& widget : widgets) {
        // WhenBound may destroy other widgets or call BindAll itself; then the reference is null
        // or the flag already set.
        if (!widget || std::exchange(widget->isBound, true))
            continue;
        try {
            widget->WhenBound();
        } catch (...) {
            Log::Exception(widget ? widget->GetName() : "A widget"); // The others bind all the same.
        }
    }
}

SceneObject& Widget::MakeObject(const SceneObject& original, Transform& parent)
{
    SceneObject& copy = World::InstantiateInactive(original, &parent);
    const int layer = parent.GetSceneObject().GetLayer();
    copy.VisitSubtree([=](SceneObject& object) {
        if (object.GetLayer() == 0)
            object.SetLayer(layer);
    });
    BindAll(copy);
    copy.SetActive(original.IsActiveSelf());
    return copy;
}

#include "ui/framework/lookup/Widget.described.h"
