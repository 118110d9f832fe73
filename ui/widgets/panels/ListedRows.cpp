/*
 * Fits the rows to a new list of keys by reusing, making and destroying objects, then puts the
 * parent's children in order. Show fills rows by index right after Follow, so there must be
 * exactly one row for each key, in the order of the keys.
 */
#include "ui/widgets/panels/ListedRows.h"

#include <algorithm>
#include <unordered_map>

#include "ui/framework/panels/UIPanel.h"

void ListedRows::Follow(const std::vector<std::string>& keys, UIPanel& parent, const SceneObject& prefab)
{
    // A multimap, since keys may repeat: for two equal keys and one old row, the first takes it
    // and the second gets a new one.
    std::unordered_multimap<std::string, Ref<SceneObject>> previous;
    for (ListedRow& row : std::exchange(rows, {}))
        if (row.object && !row.object->IsCondemned())
            previous.emplace(std::move(row.key), row.object);
    for (const std::string& key : keys) {
        if (const auto found = previous.find(key); found != previous.end()) {
            rows.push_back({key, found->second});
            previous.erase(found);
            if (auto* element = rows.back().object->GetComponent<UIElement>(); !parent.HasChild(element))
                parent.AddChild(element);
        } else {
            SceneObject& object = Widget::Make<Widget>(prefab, parent.GetTransform()).GetSceneObject();
            parent.AddChild(object.GetComponent<UIElement>()); // Also if nobody sees the parent yet.
            rows.push_back({key, &object});
        }
    }
    for (const auto& [key, object] : previous) {
        object->SetActive(false); // It lives until this frame was drawn.
        parent.DestroyChild(object->GetComponent<UIElement>());
    }

    std::unordered_map<const UIElement*, int> places;
    for (const Ref<UIElement>& child : parent.GetChildren())
        places.emplace(child, int(places.size()));
    std::vector<int> rowPlaces;
    for (const ListedRow& row : rows) {
        const auto place = places.find(row.object->GetComponent<UIElement>());
        rowPlaces.push_back(place->second);
        // What remains in places after this loop is the children that are no rows.
        places.erase(place);
    }
    std::vector<int> order; // First all that is no row.
    for (const auto& [element, place] : places)
        order.push_back(place);
    std::ranges::sort(order);
    order.insert(order.end(), rowPlaces.begin(), rowPlaces.end());
    // Children {row b, title, row a} with keys a, b give the order {1, 2, 0}, which needs a
    // change.
    if (!std::ranges::is_sorted(order))
        parent.ReOrderChildren(order);
}
