// Nodes that find elements and texts.
#include "graph/runtime/Calculation.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/controls/UIDragControl.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/element/UIDecorator.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/framework/panels/UIDockPanel.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/panels/UIUniformGrid.h"
#include "ui/framework/panels/UIWrapPanel.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/framework/viewport/UIViewport.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/UIShapedBorder.h"
#include "ui/render/UISimplify.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"

namespace Zub
{

namespace
{

/// What the bindings of a root have under a name: the first, and all.
template<class T>
struct Binding {
    // Find is a static member, so it reaches Calculation as a plain function pointer, and its
    // signature settles the connectors: two parameters need two input rows and a tuple of two
    // needs two output rows, or a static_assert stops the build. Rows are matched by position, so
    // F must stay before A as long as the tuple gives the first before the list.
    explicit Binding(const char* name, const char* path)
        : type(Calculation(name, path, Find, {{"R", "Root", "From Root"}, {"N", "Name", "Name"}},
                           {{"F", "First", "First"}, {"A", "All", "All"}}))
    {
    }

    // Takes a pointer and a Text, which may both be absent, so that the node doesn't fail without
    // them. Without a root it still yields null and an empty list.
    static std::tuple<T*, std::vector<Ref<T>>> Find(UIRoot* root, const Text& name)
    {
        const std::vector<T*> found = root ? root->GetBinding<T>(name.value_or("")) : std::vector<T*>();
        // Both results come from one lookup, so the first is the front of the list: if a and b are
        // found, they are a and [a, b].
        return {found.empty() ? nullptr : found[0], std::vector<Ref<T>>(found.begin(), found.end())};
    }

    NodeType type;
    // The reflected types of what the two outputs carry, as Carried turns T* into Ref<T> and the
    // vector into Array<Ref<T>>. They have to change along with the result of Find.
    GraphHelper::WireType wire{*reflect::TypeOf<Ref<T>>()};
    GraphHelper::WireType list{*reflect::TypeOf<Array<Ref<T>>>()};
};

// T is part of the result of Find, so each of these rows gets a node class of its own, with
// outputs of just that type.
const Binding<UIElement> element("GraphNodeUIBindingUIElement", "UI/Binding/UIElement");
const Binding<UIDecorator> decorator("GraphNodeUIBindingUIDecorator", "UI/Binding/UIDecorator");
const Binding<UIPanel> panel("GraphNodeUIBindingUIPanel", "UI/Binding/UIPanel");
const Binding<UIBorder> border("GraphNodeUIBindingUIBorder", "UI/Binding/UIBorder");
const Binding<UIButton> button("GraphNodeUIBindingUIButton", "UI/Binding/UIButton");
const Binding<UICanvas> canvas("GraphNodeUIBindingUICanvas", "UI/Binding/UICanvas");
const Binding<UIControl> control("GraphNodeUIBindingUIControl", "UI/Binding/UIControl");
const Binding<UIDockPanel> dockPanel("GraphNodeUIBindingUIDockPanel", "UI/Binding/UIDockPanel");
const Binding<UIDragControl> dragControl("GraphNodeUIBindingUIDragControl", "UI/Binding/UIDragControl");
const Binding<UIGrid> grid("GraphNodeUIBindingUIGrid", "UI/Binding/UIGrid");
const Binding<UIImage> image("GraphNodeUIBindingUIImage", "UI/Binding/UIImage");
const Binding<UIRoot> root("GraphNodeUIBindingUIRoot", "UI/Binding/UIRoot");
const Binding<UIScrollViewer> scrollViewer("GraphNodeUIBindingUIScrollViewer", "UI/Binding/UIScrollViewer");
const Binding<UISimplify> simplify("GraphNodeUIBindingUISimplify", "UI/Binding/UISimplify");
const Binding<UIShapedBorder> shapedBorder("GraphNodeUIBindingUIShapedBorder", "UI/Binding/UIShapedBorder");
const Binding<UIStackPanel> stackPanel("GraphNodeUIBindingUIStackPanel", "UI/Binding/UIStackPanel");
const Binding<UITextBlock> textBlock("GraphNodeUIBindingUITextBlock", "UI/Binding/UITextBlock");
const Binding<UIUniformGrid> uniformGrid("GraphNodeUIBindingUIUniformGrid", "UI/Binding/UIUniformGrid");
const Binding<UIViewport> viewport("GraphNodeUIBindingUIViewport", "UI/Binding/UIViewport");
const Binding<UIViewport3D> viewport3D("GraphNodeUIBindingUIViewport3D", "UI/Binding/UIViewport3D");
const Binding<UIWrapPanel> wrapPanel("GraphNodeUIBindingUIWrapPanel", "UI/Binding/UIWrapPanel");

// These functions capture nothing, since Calculation turns them into plain function pointers. The
// parameter called element hides the Binding of that name above. An absent half of the message's
// name counts as empty: prefix "Menu." and entry "Open" ask for "Menu.Open", and without a prefix
// for "Open".
const NodeType nodes[] = {
    Calculation("GraphNodeUIRoot", "UI/Root", [](UIElement* element) -> UIRoot* { return element ? element->GetRoot() : nullptr; },
                {{"E", "Element", "UIElement"}}, {{"R", "Root", "UIRoot"}}),
    Calculation("GraphNodeTextManagerMsg", "Manager/TextManager/Msg",
                [](const Text& entry, const Text& prefix) { return TextManager::Msg(prefix.value_or("") + entry.value_or("")); },
                {{"E", "Entry", "Entry"}, {"P", "Prefix", "Prefix"}}, {{"M", "Message", "Message"}}),
};

} // namespace

} // namespace Zub
