// UIBinding.h: names for elements, by which the root of their tree finds them.
#pragma once

#include "engine/Component.h"

class UIElement;
class UIRoot;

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

    void WhenCreated() override;
    void WhenDestroyed() override;

private:
    Ref<UIRoot> root;
};
