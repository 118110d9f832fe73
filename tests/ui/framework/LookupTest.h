// LookupTest.h: a screen whose elements are found by name or by mark.
#pragma once

#include "ui/framework/element/UIDecorator.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/UIFieldAttribute.h"
#include "ui/framework/panels/UICanvas.h"

/// A widget that writes down when it's to listen.
class Switch : public Component, public IUIEventHandlers
{
    REFLECTED_OBJECT(Switch)

public:
    void InstallEventHandlers() override { calls += "install "; }
    void RemoveEventHandlers() override { calls += "remove "; }

    // Both handlers append to it, so it shows the order and the number of the calls.
    std::string calls;
};
// Adds nothing of its own. It serves as a derived widget in a field declared for its base.
class DimmerSwitch final : public Switch
{
    REFLECTED_OBJECT(DimmerSwitch)
};

// Has marked fields and an unmarked one, the cellar, to tell them apart. A marked field may stay
// empty, as the kitchen does in the test.
class UIElementCollection_Lamps final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_Lamps)

public:
    MARKED(BindEventHandlers) Ref<Switch> hall;
    Ref<Switch> cellar;
    MARKED(BindEventHandlers) Ref<Switch> attic;
    MARKED(BindEventHandlers) Ref<Switch> kitchen;
};

// Gives the element's name itself, so the name of the marked field doesn't matter.
struct HeaderTitle : UIFieldAttribute {
    REFLECTED(HeaderTitle)
    HeaderTitle() : UIFieldAttribute("Header", "Text: Title") {}
};
// Gives no element name, so the field's own name is looked for.
struct HeaderField : UIFieldAttribute {
    REFLECTED(HeaderField)
    HeaderField() : UIFieldAttribute("Header") {}
};
// Differs from HeaderField in its group alone, so binding "Header" must leave its fields empty.
struct FooterField : UIFieldAttribute {
    REFLECTED(FooterField)
    FooterField() : UIFieldAttribute("Footer") {}
};

// Has one field for each mark. The icon also asks for a type, so an element of the right name that
// is no canvas doesn't fit.
class Page final : public Component
{
    REFLECTED_OBJECT(Page)

public:
    UIElement* GetTitle() const { return title; }
    UIElement* GetIcon() const { return icon; }
    UIElement* GetLink() const { return link; }

protected:
    MARKED(HeaderTitle) Ref<UIElement> title;
    MARKED(HeaderField) Ref<UICanvas> icon;
    MARKED(FooterField) Ref<UIElement> link;
};
