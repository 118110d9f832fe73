/*
 * Finds elements by the names in a list, and keeps that list registered with the root of the tree
 * for as long as the component lives.
 */
#include "ui/framework/element/UIBinding.h"

#include "ui/framework/root/UIRoot.h"

std::vector<UIElement*> UIBinding::Get(std::string_view id) const
{
    std::vector<UIElement*> found;
    for (const Binding& binding : bindings)
        if (binding.id == id)
            found.push_back(binding.element);
    return found;
}

UIElement* UIBinding::GetFirst(std::string_view id) const
{
    const auto found = std::ranges::find(bindings, id, &Binding::id);
    return found == bindings.end() ? nullptr : found->element.Get();
}

void UIBinding::WhenCreated()
{
    // Without an element beside it no root is looked for, and nothing is registered or
    // deregistered.
    if (GetSceneObject().GetComponent<UIElement>())
        root = GetSceneObject().GetComponentInParent<UIRoot>(true);
    if (root)
        root->RegisterBinding(*this);
}

void UIBinding::WhenDestroyed()
{
    if (root)
        root->DeregisterBinding(*this);
}

#include "ui/framework/element/UIBinding.described.h"
