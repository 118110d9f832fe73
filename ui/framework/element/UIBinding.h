// UIBinding.h: names for elements, by which the root of their tree finds them.
#pragma once

#include "ui/framework/element/UIElement.h"

class UIBinding final : public Component
{
    REFLECTED_OBJECT(UIBinding)

public:
    struct Binding {
        REFLECTED(Binding)

        std::string id; ///< several may have the same
        Ref<UIElement> element;
    };
    std::vector<Binding> bindings;

    /// All elements of that name, in order; null for each that was destroyed.
    std::vector<UIElement*> Get(std::string_view id) const;
    /// That of the first entry of the name, or null.
    UIElement* GetFirst(std::string_view id) const;
    /// The components beside the elements of that name. Elements without one are left out.
    template<class T>
    std::vector<T*> Get(std::string_view id) const
    {
        std::vector<T*> found;
        for (UIElement* element : Get(id))
            if (T* match = element ? element->GetSceneObject().GetComponent<T>() : nullptr)
                found.push_back(match);
        return found;
    }
    template<class T>
    T* GetFirst(std::string_view id) const
    {
        const std::vector<T*> found = Get<T>(id);
        return found.empty() ? nullptr : found.front();
    }

    void WhenCreated() override;
    void WhenDestroyed() override;

private:
    Ref<UIRoot> root;
};
