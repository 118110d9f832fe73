#include "ui/framework/element/UIPropertyHandlers.h"

#include "engine/GlobalState.h"

namespace
{

/// The one made last. Zero before any constructor of a static object runs.
const UIPropertyHandlersBase* last = nullptr;
Global<bool> areSubscribed = false;

} // namespace

UIPropertyHandlersBase::UIPropertyHandlersBase(const reflect::Type& elementClass)
    : elementClass(elementClass), next(std::exchange(last, this))
{
}

void UIPropertyHandlersBase::SubscribeAll()
{
    if (std::exchange(*areSubscribed, true))
        return;
    std::vector<const UIPropertyHandlersBase*> all;
    for (const UIPropertyHandlersBase* each = last; each; each = each->next)
        all.push_back(each);
    std::ranges::sort(all, {}, [](const UIPropertyHandlersBase* each) { return each->elementClass.name; });
    for (const UIPropertyHandlersBase* each : all)
        each->Subscribe();
}
