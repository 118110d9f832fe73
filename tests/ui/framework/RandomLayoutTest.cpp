/*
 * Compares layouts that grew from many small changes with layouts made anew, to find changes that
 * don't invalidate enough. A Gardener builds a tree below the root and alters it with numbers that
 * depend on the seed. After three changes, each with its own frame, the test describes the tree,
 * invalidates everything and expects the same description. Then it checks that a frame without
 * changes does no work on any Probe.
 */
#include <random>

#include "engine/World.h"
#include "tests/ui/framework/Probe.h"
#include "ui/framework/controls/UIControl.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/framework/panels/UIDockPanel.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/panels/UITabPanel.h"
#include "ui/framework/panels/UIUniformGrid.h"
#include "ui/framework/panels/UIWrapPanel.h"

namespace
{

/// Makes a tree and changes it at random.
class Gardener
{
public:
    // The first element is a stack directly below the root. Move and Remove spare it, so the list
    // never runs empty. Add does nothing when the parent it picks can take no child, so the tree
    // may start with fewer than 30 more elements.
    Gardener(UIElement& root, unsigned seed) : random(seed)
    {
        for (const reflect::Type* type : {reflect::TypeOf<UIStackPanel>(), reflect::TypeOf<UIDecorator>(), reflect::TypeOf<UICanvas>(),
                                          reflect::TypeOf<UIGrid>(), reflect::TypeOf<UIWrapPanel>(), reflect::TypeOf<UIUniformGrid>(),
                                          reflect::TypeOf<UIDockPanel>(), reflect::TypeOf<UITabPanel>(), reflect::TypeOf<UIControl>()})
            panels.push_back(type);
        elements.push_back(&Make(*panels.front(), root));
        for (int i = 0; i < 30; ++i)
            Add();
    }

    void ChangeSomething()
    {
        // Removing an element can also end those below it. Their references become null and must
        // go before Pick follows one.
        std::erase_if(elements, [](const Ref<UIElement>& each) { return !each; });
        UIElement& element = Pick();
        // The numbers 0 to 18 have a case each; 19 removes the element.
        switch (Draw(20)) {
        case 0:
            Add();
            break;
        case 1:
            // Two times in three a width from 0 to 199, otherwise NAN, which takes the fixed width
            // away.
            element.SetWidth(Draw(3) ? float(Draw(200)) : NAN);
            break;
        case 2:
            element.SetHeight(Draw(3) ? float(Draw(200)) : NAN);
            break;
        case 3:
            // Values in braces are evaluated from left to right, so a seed gives the same four
            // margins each time.
            element.SetMargin({Draw(20), Draw(20), Draw(20), Draw(20)});
            break;
        case 4:
            element.SetHorizontalAlignment(UIElement::HorizontalAlignmentType(Draw(4)));
            break;
        case 5:
            element.SetVerticalAlignment(UIElement::VerticalAlignmentType(Draw(4)));
            break;
        case 6:
            element.SetVisibility(UIElement::VisibilityType(Draw(3)));
            break;
        case 7:
            element.SetMaxWidth(float(50 + Draw(300)));
            break;
        case 8:
            element.SetPivot({float(Draw(3)) / 2, float(Draw(3)) / 2});
            break;
        case 9:
            element.SetOffset({float(Draw(9)), 0});
            break;
        case 10:
            element.GetSceneObject().SetActive(Draw(4) != 0);
            break;
        case 11:
            Reorder(element);
            break;
        case 12:
            Move(element);
            break;
        case 13:
            element.SetClipContents(Draw(2));
            break;
        case 14:
            // Gives 0, 0.5 or 1, so an element can also shrink to nothing.
            element.SetScale(Vector2::one * (float(Draw(3)) / 2));
            break;
        case 15:
            element.SetDock(UIDockType(Draw(4)));
            break;
        case 16:
            element.SetOffsetXY({float(Draw(50)), float(Draw(50))});
            break;
        case 17:
            element.SetRow(std::uint16_t(Draw(3)));
            element.SetColumn(std::uint16_t(Draw(3)));
            // A span of 0 can come up as well.
            element.SetColumnSpan(std::uint16_t(Draw(3)));
            break;
        case 18:
            DefineColumns(element);
            break;
        default:
            Remove(element);
            break;
        }
    }

private:
    // Gives 0 to count - 1. The count must be greater than 0, because it is the divisor.
    int Draw(int count) { return int(random() % unsigned(count)); }
    UIElement& Pick() { return *elements[std::size_t(Draw(int(elements.size())))]; }

    // Half of the objects are created below the parent's transform, before they have their
    // component. The others are created without a parent and join through AddChild. The type must
    // derive from UIElement, as the cast isn't checked.
    UIElement& Make(const reflect::Type& type, UIElement& parent)
    {
        SceneObject& object = SceneObject::Create(std::string(type.name), Draw(2) ? &parent.GetTransform() : nullptr);
        auto& element = static_cast<UIElement&>(object.AddComponent(type));
        if (!object.GetTransform().GetParent())
            parent.AddChild(&element);
        return element;
    }
    void Add()
    {
        UIElement& parent = Pick();
        // Only a panel, or a single-child element that is still empty, can take another child.
        if (!CastTo<UIPanel>(&parent) && (!CastTo<UISingleChildElement>(&parent) || CastTo<UISingleChildElement>(&parent)->GetChild()))
            return;
        // Half of the new elements are probes, which have contents to measure and count the work
        // done on them. The others are drawn from the list of types.
        UIElement& made = Make(Draw(2) ? *panels[std::size_t(Draw(int(panels.size())))] : *reflect::TypeOf<Probe>(), parent);
        if (auto* probe = CastTo<Probe>(&made))
            probe->content = {float(Draw(100)), float(Draw(100))};
        elements.push_back(&made);
    }
    void DefineColumns(UIElement& element)
    {
        auto* grid = CastTo<UIGrid>(&element);
        if (!grid)
            return;
        // From 0 to 3 columns, with values of 0, 10, 20 or 30. An empty list is possible too.
        std::vector<UIGridColumn> columns(std::size_t(Draw(4)));
        for (UIGridColumn& column : columns)
            column.width = {UIGridUnitType(Draw(3)), float(Draw(4) * 10)};
        grid->SetColumnDefinitions(columns);
    }
    void Reorder(UIElement& element)
    {
        // The order must name each child once, so it starts as 0, 1, 2 and so on and is then
        // shuffled.
        std::vector<int> order(element.GetChildren().size());
        std::iota(order.begin(), order.end(), 0);
        std::ranges::shuffle(order, random);
        element.ReOrderChildren(order);
    }
    void Move(UIElement& element)
    {
        UIElement& target = Pick();
        // A target below the element would close the hierarchy into a ring.
        if (&element != elements.front() && CastTo<UIPanel>(&target) && !target.GetTransform().IsChildOf(&element.GetTransform()))
            target.AddChild(&element);
    }
    void Remove(UIElement& element)
    {
        if (&element == elements.front())
            return;
        // One that was never active ends without a word, so that only its parent can tell.
        const bool isActive = element.GetSceneObject().IsActive();
        // An active element goes either through its parent or by destroying its object directly.
        // An inactive one goes only through its parent, and stays if it has none.
        if (element.GetParent() && (Draw(2) || !isActive))
            element.GetParent()->DestroyChild(&element);
        else if (isActive)
            World::DestroyImmediate(&element.GetSceneObject());
    }

    std::mt19937 random;
    std::vector<const reflect::Type*> panels;
    // May hold null references between two changes, until ChangeSomething clears them out.
    std::vector<Ref<UIElement>> elements;
};

/// How often anything was done with the contents.
int CountWork(UIElement& element)
{
    const auto* probe = CastTo<Probe>(&element);
    // The counters only grow, so an equal sum before and after a frame means that no probe was
    // touched, provided the tree stayed the same.
    int count = probe ? probe->measured + probe->arranged + probe->rendered + probe->built : 0;
    element.VisitChildren([&](UIElement& child) { count += CountWork(child); });
    return count;
}

/// Where everything that can be seen is.
std::string Describe(const UIElement& element)
{
    // Leaves out the whole branch: what can't be seen may keep an outdated layout without failing
    // the comparison.
    if (!element.GetSceneObject().IsActive() || element.GetVisibility() != UIElement::VisibilityType::Visible)
        return "-";
    const Vector3 place = element.GetTransform().GetLocalPosition();
    const Size size = element.GetRenderSize();
    // Two decimals keep small rounding differences from counting as movement.
    std::string text = fmt::format("{}({:.2f} {:.2f} {:.2f} {:.2f} {}", element.GetName(), place.x, place.y, size.width, size.height,
                                   int(element.GetActiveClipStatus()));
    element.VisitChildren([&](const UIElement& child) { text += " " + Describe(child); });
    return text + ")";
}

} // namespace

TEST(RandomLayoutTest, LayingEverythingOutAnewMovesNothing)
{
    for (unsigned seed = 0; seed < 40; ++seed) {
        SCOPED_TRACE(seed);
        const Interface ui;
        Gardener gardener(*ui.root, seed);
        for (int frame = 0; frame < 50; ++frame) {
            SCOPED_TRACE(frame);
            for (int change = 0; change < 3; ++change) {
                gardener.ChangeSomething();
                // A frame after each change, so that the layout has to cope with each one by
                // itself and not with three at once.
                World::Frame(0.1f);
            }
            const std::string before = Describe(*ui.root);
            using enum UIElement::InvalidateFlags;
            // From here nothing of the old layout is reused. If the description differs
            // afterwards, an earlier change left something outdated.
            ui.root->InvalidateRecursive(Measure | Arrange | Render);
            World::Frame(0.1f);
            ASSERT_EQ(Describe(*ui.root), before);
            // One more frame before counting, so that work left over from the full layout doesn't
            // count against the idle frame.
            World::Frame(0.1f);
            const int work = CountWork(*ui.root);
            World::Frame(0.1f);
            ASSERT_EQ(CountWork(*ui.root), work);
        }
    }
}
