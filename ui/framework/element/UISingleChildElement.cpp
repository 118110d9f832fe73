#include "ui/framework/element/UISingleChildElement.h"

#include "engine/World.h"

void UISingleChildElement::SetChild(UIElement* element)
{
    if (child[0] && child[0] != element)
        LetGoOf(*child[0]);
    child[0] = element;
    if (element)
        TakeOver(*element);
}

void UISingleChildElement::Unlist(UIElement& oldChild)
{
    if (child[0] == &oldChild)
        child[0] = nullptr;
}

void UISingleChildElement::RefreshChild(bool includeInactive)
{
    UIElement* first = nullptr;
    for (const Transform* below : GetTransform().GetChildren()) {
        const SceneObject& object = below->GetSceneObject();
        UIElement* element = includeInactive || object.IsActiveSelf() ? object.GetComponent<UIElement>() : nullptr;
        if (!first || (element && element == child[0]))
            first = element;
        if (element && element == child[0])
            break;
    }
    SetChild(first);
}

void UISingleChildElement::AddChild(UIElement* newChild)
{
    if (newChild) {
        if (child[0] && child[0] != newChild)
            World::Destroy(&child[0]->GetSceneObject());
        newChild->GetTransform().SetParent(&GetTransform(), false);
        SetChild(newChild);
    }
    UIElement::AddChild(newChild);
}

Size UISingleChildElement::MeasureOverride(Size available)
{
    if (!child[0])
        return {};
    child[0]->Measure(available);
    return child[0]->GetDesiredSize();
}

Size UISingleChildElement::ArrangeOverride(Size size)
{
    if (child[0])
        child[0]->Arrange({0, 0, size.width, size.height});
    return size;
}

void UISingleChildElement::RenderOverride()
{
    if (!child[0])
        return;
    if (!clipContents) {
        child[0]->Render();
        return;
    }
    const UIClipper::Scope scope(*this, clipMethod);
    child[0]->Render();
}

#include "ui/framework/element/UISingleChildElement.described.h"
