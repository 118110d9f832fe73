// Lamp.h: widgets whose templates name their parts.
#pragma once

#include "ui/framework/element/UIDecorator.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"

/// Writes down in which order widgets bind.
class LampSwitch final : public Widget
{
    REFLECTED_OBJECT(LampSwitch)

public:
    Ref<UIDecorator> uiLabel;

    // Static, so that all switches share one string and their order can be seen in it.
    static inline Global<std::string> bound;

protected:
    void WhenBound() override;
};

class Lamp final : public Widget
{
    REFLECTED_OBJECT(Lamp)

public:
    Ref<LampSwitch> switchMain;
    std::vector<Ref<UIDecorator>> uiBulb;
    // The one part here that is marked with SafeUIAttribute; the switch and the bulbs are plain
    // references.
    MARKED(SafeUIAttribute) Ref<UIDecorator> uiShade;
    Ref<SceneObject> prefabSpark;
    TRANSIENT Ref<SceneObject> spark; ///< made while it runs

protected:
    void WhenBound() override;
};

class UIElementCollection_LampShop final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_LampShop)

public:
    Ref<Lamp> xuiLampLeft;
    // Both lamps have the same type, so only the field's name tells them apart.
    Ref<Lamp> xuiLampRight;
};

// A plain component, not a widget, that holds its collection by value.
class LampShop final : public Component
{
    REFLECTED_OBJECT(LampShop)

public:
    UIElementCollection_LampShop elements;
};
