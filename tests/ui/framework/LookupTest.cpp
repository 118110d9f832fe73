/*
 * Checks the ways by which code finds elements: bindings by name, marked fields of a collection,
 * marked fields filled by element name, and SafeUI's setters, which accept any element or none.
 * Most tests build a small tree under an Interface, destroy or swap parts of it, and compare what
 * is still found. The widgets and the marks come from the header.
 */
#include "tests/ui/framework/LookupTest.h"

#include "tests/ui/framework/Interface.h"
#include "ui/framework/element/UIBinding.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

// Puts the element below the root's child, so a test must have given the root its canvas first.
template<class T>
T& Add(const Interface& ui, const char* name)
{
    T& element = UIElement::Create<T>(ui.root->GetChild());
    element.SetName(name);
    return element;
}

} // namespace

TEST(LookupTest, ABindingNamesElementsAndWhatStandsBesideThem)
{
    const Interface ui;
    ui.root->AddChild(&UIElement::Create<UICanvas>());
    auto& first = Add<UIDecorator>(ui, "First");
    auto& second = Add<UIDecorator>(ui, "Second");
    auto& third = Add<UIDecorator>(ui, "Third");
    auto& widget = second.GetSceneObject().AddComponent<Switch>();
    auto& binding = ui.root->GetSceneObject().AddComponent<UIBinding>();
    // One name may stand for several elements, which come back in the order of this list. "other"
    // must not turn up among them.
    binding.bindings = {{"tint", &first}, {"other", &third}, {"tint", &second}, {"tint", &third}};
    World::DestroyImmediate(&third.GetSceneObject());
    // The binding keeps a null in the place of the destroyed element, whereas the root's
    // GetBinding() below leaves it out.
    EXPECT_EQ(binding.Get("tint"), (std::vector<UIElement*>{&first, &second, nullptr}));
    EXPECT_EQ(binding.GetFirst("tint"), &first);
    // Asked for a component, the binding skips elements that have none beside them, so even
    // GetFirst() passes over the first element.
    EXPECT_EQ(binding.Get<Switch>("tint"), std::vector{&widget});
    EXPECT_EQ(binding.GetFirst<Switch>("tint"), &widget);
    EXPECT_EQ(binding.GetFirst("Tint"), nullptr);
    EXPECT_EQ(ui.root->GetBinding("tint"), (std::vector<UIElement*>{&first, &second}));
}

TEST(LookupTest, ACollectionTellsItsMarkedWidgetsWhenToListen)
{
    World::Reset();
    SceneObject& object = SceneObject::Create("Lamps");
    auto& hall = object.AddComponent<Switch>();
    auto& cellar = object.AddComponent<Switch>();
    auto& attic = object.AddComponent<DimmerSwitch>();
    auto& replacement = object.AddComponent<Switch>();
    UIElementCollection_Lamps lamps;
    lamps.hall = &hall;
    lamps.cellar = &cellar;
    lamps.attic = &attic;
    lamps.InstallAttributedEventHandlers();
    // Removal must reach the widget that was installed, not the one that has taken its place in
    // the field since.
    lamps.hall = &replacement;
    lamps.RemoveAttributedEventHandlers();
    EXPECT_EQ(hall.calls, "install remove ");
    // The cellar isn't marked. The attic is, but it holds a DimmerSwitch where the field says
    // Switch, and such a widget isn't told.
    EXPECT_EQ(cellar.calls + attic.calls + replacement.calls, "");
    World::DestroyImmediate(&hall);
    // Removing once more, with the widget destroyed, has to pass without reaching for it.
    lamps.RemoveAttributedEventHandlers();
}

TEST(LookupTest, FieldsFindTheElementsOfTheirNames)
{
    const Interface ui;
    ui.root->AddChild(&UIElement::Create<UICanvas>());
    auto& page = ui.root->GetSceneObject().AddComponent<Page>();
    // A decoy with the field's own name. The mark on that field asks for "Text: Title" instead.
    Add<UIDecorator>(ui, "title");
    Add<UIDecorator>(ui, "Text: Title");
    auto& title = Add<UIDecorator>(ui, "Text: Title");
    // An inactive element is found as well, and here it is taken rather than its active namesake.
    title.GetSceneObject().SetActive(false);
    auto& icon = Add<UICanvas>(ui, "icon");
    Add<UIDecorator>(ui, "icon"); // That's no canvas.
    Add<UIDecorator>(ui, "link");
    UIFieldAttribute::BindGroupElements("Header", ui.root->GetSceneObject(), page);
    EXPECT_EQ(page.GetTitle(), &title);
    EXPECT_EQ(page.GetIcon(), &icon);
    // An element called "link" exists, but the field belongs to the group "Footer", and "Header"
    // was bound.
    EXPECT_EQ(page.GetLink(), nullptr);
}

TEST(LookupTest, SafeUIColoursWhatIsThere)
{
    const Interface ui;
    auto& border = UIElement::Create<UIBorder>();
    auto& image = UIElement::Create<UIImage>();
    auto& text = UIElement::Create<UITextBlock>();
    // The canvas has no colour to set and the last entry is null. Both must go through every
    // setter.
    for (UIElement* element : std::initializer_list<UIElement*>{&border, &image, &text, &UIElement::Create<UICanvas>(), nullptr}) {
        SafeUI::SetColourGeneric(element, {0, 1, 0, 0.8f});
        // Sets red, green and blue but leaves the alpha alone, so 0.8 remains from the line before
        // and 0.2 is ignored.
        SafeUI::SetRGBGeneric(element, {1, 0, 0, 0.2f});
        SafeUI::SetVisibility(element, UIElement::VisibilityType::Hidden);
        SafeUI::SetActive(element, false);
    }
    EXPECT_EQ(border.GetVertexColour(), (Color{1, 0, 0, 0.8f}));
    EXPECT_EQ(image.GetVertexColour(), (Color{1, 0, 0, 0.8f}));
    EXPECT_EQ(text.GetFontColour(), (Color{1, 0, 0, 0.8f}));
    SafeUI::SetAlphaGeneric(&image, 0.5f);
    EXPECT_EQ(image.GetVertexColour(), (Color{1, 0, 0, 0.5f}));
    EXPECT_EQ(border.GetVisibility(), UIElement::VisibilityType::Hidden);
    EXPECT_FALSE(border.GetSceneObject().IsActive());
}

#include "tests/ui/framework/LookupTest.described.h"
