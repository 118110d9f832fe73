/*
 * Keeps an ordered list of child elements in step with the objects below the panel's own. Adding a
 * child sets its parent first and lists it afterwards, while ListNewChild and RefreshChildren go
 * the other way and bring the list up to date from the objects. A child's place in the list
 * doesn't follow from its object's place, so new elements found below are appended and the rest
 * keep their order.
 */
#include "ui/framework/panels/UIPanel.h"

#include <numeric>

void UIPanel::AddChild(UIElement* child)
{
    InsertChild(-1, child);
}

void UIPanel::InsertChild(int index, UIElement* child)
{
    if (child) {
        child->GetTransform().SetParent(&GetTransform(), false);
        if (HasChild(child)) // As it may be by now, if that enabled it.
            Unlist(*child);
        // The index is checked after a possible Unlist, so it counts the list without the child.
        // Both -1 and the size of the list append.
        const bool exists = index >= 0 && index < int(children.size());
        children.insert(exists ? children.begin() + index : children.end(), child);
        TakeOver(*child);
    }
    UIElement::AddChild(child);
}

void UIPanel::Unlist(UIElement& child)
{
    std::erase(children, &child);
}

void UIPanel::DestroyChildElements()
{
    // Runs over a copy, since destroying a child may take it out of the list.
    for (const Ref<UIElement>& child : std::vector(children))
        if (child)
            DestroyChild(child);
}

void UIPanel::ReOrderChildren(std::span<const int> order)
{
    if (order.size() == children.size()) {
        // The number at i says which old place moves to i: A, B, C with the order 2, 0, 1 become
        // C, A, B. As children are only swapped, a number that is unknown or repeated can't lose
        // or double one.
        std::vector<int> places(order.size()); // Where the child that is here was at first.
        std::iota(places.begin(), places.end(), 0);
        for (std::size_t i = 0; i < order.size(); ++i) {
            const auto found = std::ranges::find(places, order[i]);
            if (found == places.end())
                continue;
            std::swap(children[i], children[std::size_t(found - places.begin())]);
            std::swap(places[i], *found);
        }
    }
    UIElement::ReOrderChildren(order);
}

void UIPanel::RenderOverride()
{
    // Declared outside the condition so that it lasts until the children are drawn.
    std::optional<UIClipper::Scope> scope;
    if (clipContents)
        scope.emplace(*this, clipMethod);
    VisitChildren([](UIElement& child) { child.Render(); });
}

bool UIPanel::Holds(const UIElement& child) const
{
    // Objects without an element are passed over on the way up. The walk ends at this panel, at
    // another element, or at nothing if the child hangs elsewhere.
    const Transform* above = child.GetTransform().GetParent();
    while (above && above != &GetTransform() && !above->GetSceneObject().GetComponent<UIElement>())
        above = above->GetParent();
    return above == &GetTransform();
}

void UIPanel::RefreshChildren()
{
    std::erase(children, nullptr);
    // Backwards, so that a child which leaves the list doesn't shift those still to be visited.
    // Empty references had to go first, as each entry is dereferenced here.
    for (std::size_t i = children.size(); i-- > 0;) {
        UIElement& child = *children[i];
        TakeOver(child); // In a copied panel, nobody told the children yet.
        if (!Holds(child))
            LetGoOf(child);
    }
    ListFrom(0);
}

void UIPanel::ListFrom(std::size_t number)
{
    for (const Transform* below : GetTransform().GetChildren().subspan(number)) {
        auto* element = below->GetSceneObject().GetComponent<UIElement>();
        if (element && !HasChild(element)) {
            TakeOver(*element);
            children.push_back(element);
        }
    }
}

void UIPanel::ListNewChild(UIElement& child)
{
    // Nearly always it's the last one.
    const auto below = GetTransform().GetChildren();
    std::size_t first = below.size();
    // Goes back to the last object that is listed already. With A, B, C below and just A listed,
    // it stops at 1, and B and C are appended in that order.
    while (first > 0 && !HasChild(below[first - 1]->GetSceneObject().GetComponent<UIElement>()))
        --first;
    ListFrom(first);
    // The new object stands before a listed one, where the walk from the end doesn't get to, so
    // all objects are gone through.
    if (!HasChild(&child))
        RefreshChildren();
}

#include "ui/framework/panels/UIPanel.described.h"
