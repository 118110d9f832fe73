// UIBindingManager.h: moves the values of all bindings.
#pragma once

#include "core/Singletons.h"
#include "engine/Map.h"

class UIElement;
class UIValueBinding;

/// Pushes in each frame, before the interface is laid out, and pulls whenever an element's property changes by other means.
class UIBindingManager final : public MonoSingletonAuto<UIBindingManager>
{
    REFLECTED_OBJECT(UIBindingManager)

public:
    void RegisterBinding(std::shared_ptr<UIValueBinding> valueBinding);
    void DeRegisterBinding(const UIValueBinding& valueBinding);

    void EachFrame() override;

private:
    using Bindings = std::vector<std::shared_ptr<UIValueBinding>>;

    static void Subscribe(std::string_view property);
    void PropertyChanged(const UIElement& element, std::string_view property) const;

    Map<std::int32_t, Bindings> bindings;              ///< by the element's instance id
    static inline Global<Set<std::string>> subscribed; ///< properties of all elements
};
