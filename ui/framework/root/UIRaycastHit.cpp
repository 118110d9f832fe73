#include "ui/framework/root/UIRaycastHit.h"

#include "ui/framework/element/UIElement.h"

void UIRaycastHit::Sort(std::vector<UIRaycastHit>& hits)
{
    std::ranges::stable_sort(hits, {}, [](const UIRaycastHit& hit) {
        // Computing costs less than a thousandth.
        return std::pair(std::round(hit.sortValue * 1000), -hit.element->GetTransform().GetHierarchyOrder());
    });
}
