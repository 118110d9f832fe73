// Nodes that choose the elements for a transition.
#include "engine/graphics/Screen.h"
#include "graph/nodes/NodeSettings.h"
#include "graph/nodes/ui/ElementEvent.h"
#include "ui/framework/element/UIElementData.h"
#include "ui/framework/view/UIUtility.h"

namespace Zub
{

namespace
{

using Elements = UIElementData::Elements;

/// Empty for a value that has none: wires make enumerations of any number.
template<class Enum>
std::string_view GetName(Enum value)
{
    // Enumerators are looked up by their number as a 64-bit integer, so any enumeration can use
    // this.
    const reflect::Enumerator* const found = reflect::TypeOf<Enum>()->FindEnumerator(static_cast<std::int64_t>(value));
    return found ? found->name : "";
}

// The null test comes first because the other two dereference the element. What remains keeps its
// order, so this may follow a sort.
void KeepVisible(Elements& elements)
{
    std::erase_if(elements, [](UIElement* each) { return !each || !each->GetIsVisibleInHierarchy() || !each->IsActiveAndEnabled(); });
}

/// When it has nowhere to look, its output stays what it was, which no transition takes twice. A transition of an empty list ends at once.
class DataProvider : public GraphNode
{
protected:
    // Makes a new object at each call, so the output changes even if the elements are the same as
    // before.
    void Provide(Elements elements, float delay) { data = std::make_shared<UIElementData>(std::move(elements), delay); }

private:
    Output<std::shared_ptr<UIElementData>> data{"DAT", "Data", "Data"};
};

// Provides a single element without delay, or leaves the output alone if there is none to show.
class OneElement final : public DataProvider
{
    void Process() override
    {
        // The list starts with one entry, which may be null.
        Elements elements{element};
        if (visibleOnly)
            KeepVisible(elements);
        // KeepVisible can have emptied the list, and without it a null entry is still there, so
        // both have to be tested.
        if (!elements.empty() && elements[0])
            Provide(std::move(elements), 0);
    }

    Input<Ref<UIElement>> element{"EL", "UIElement", "UIElement"};
    Input<bool> visibleOnly{"VIS", "Visible Only", "Only visible/enabled UIElements will be provided"};
};

class ElementArray final : public DataProvider
{
    void Process() override
    {
        // An absent array leaves the output as it was, whereas an array that is present but empty
        // provides an empty list.
        const Array<Ref<UIElement>> given = array;
        if (!given)
            return;
        // A copy, so that filtering doesn't touch the array that was given. Null entries are
        // dropped only if visibleOnly is set.
        Elements elements = *given;
        if (visibleOnly)
            KeepVisible(elements);
        Provide(std::move(elements), delay);
    }

    Input<Array<Ref<UIElement>>> array{"ELA", "UIElement Array", "UIElement Array"};
    Input<float> delay{"DEL", "Delay", "Delay between each item of data"};
    Input<bool> visibleOnly{"VIS", "Visible Only", "Only visible/enabled UIElements will be provided"};
};

/// Which of the elements below another one take part. Its fields are inputs of the node.
struct ChildChoice {
    /// In the order of the hierarchy. If the type counts only in the whole hierarchy, immediate children may be of any.
    Elements Find(UIElement& parent, bool typeCountsForImmediate) const
    {
        Elements found;
        // The deep search can return the parent itself, which has to be left out; visiting
        // children yields only those directly below.
        if (immediateOnly)
            parent.VisitChildren([&](UIElement& child) { found.emplace_back(&child); });
        else
            for (UIElement* element : parent.GetSceneObject().GetComponentsInChildren<UIElement>())
                if (element != &parent)
                    found.emplace_back(element);

        // The type is skipped in one case only: immediate children when typeCountsForImmediate is
        // false.
        if (typeCountsForImmediate || !immediateOnly) {
            // The enumerator's name doubles as the name of the reflected class. If no class is
            // found, every element is removed.
            const reflect::Type* const wanted = reflect::Type::Find(GetName(type.Get()));
            std::erase_if(found, [&](UIElement* each) { return !wanted || !each->GetType().IsA(*wanted); });
        }
        // Keeps names that contain the text, with case: "But" is found at 0 in "Button", but not
        // in "Tab". Without a name the part is empty, which is found in every string, so nothing
        // is removed.
        const std::string part = name.Get().value_or("");
        std::erase_if(found, [&](UIElement* each) { return each->GetName().find(part) == std::string::npos; });
        return found;
    }

    // Find doesn't look at delay or visibleOnly; the node that owns the choice applies them to the
    // result.
    Input<float> delay{"DEL", "Delay", "Delay between each item of data"};
    Input<bool> immediateOnly{"IMM", "Immediate Only", "Immediate children if ticked, full child hierarchy search if not"};
    Input<bool> visibleOnly{"VIS", "Visible Only", "Only visible/enabled UIElements will be provided"};
    Input<UIElementType> type{"ELT", "Child Type", "Constrain by Type"};
    Input<Text> name{"ELN", "Child Name", "Constrain by Name"};
};

class ChildrenOfElement : public DataProvider
{
protected:
    // Derived classes reorder the list here; by default the order of the hierarchy stays.
    virtual void Sort(Elements& /*elements*/) const {}

private:
    void Process() override
    {
        // Held as a reference of its own, so that the whole pass works with the same parent.
        const Ref<UIElement> above = parent;
        if (!above)
            return;
        // The type counts for immediate children too. Unlike ChildrenOfEvent, this node provides
        // the list even if it is empty.
        Elements elements = choice.Find(*above, true);
        Sort(elements);
        if (choice.visibleOnly)
            KeepVisible(elements);
        Provide(std::move(elements), choice.delay);
    }

    Input<Ref<UIElement>> parent{"ELP", "Parent UIElement", "Parent UIElement"};
    ChildChoice choice;
};

/// Those nearest to the centre of the screen come first.
class SortFromCentre final : public ChildrenOfElement
{
    void Sort(Elements& elements) const override
    {
        const Vector2 centre{static_cast<float>(Screen::width / 2), static_cast<float>(Screen::height / 2)};
        // Stable, so elements at the same distance keep the order of the hierarchy. The projection
        // dereferences each element, as Find already did to test its name.
        std::ranges::stable_sort(elements, {}, [&](const Ref<UIElement>& element) {
            return Distance(UIUtility::CalculateRenderRect(*element, false).GetCenter(), centre);
        });
    }
};

/// Provides the children of elements about which it hears the chosen event.
class ChildrenOfEvent final : public DataProvider, public IGraphNodeEventProcessor
{
public:
    // Parents still waiting from an earlier run are forgotten.
    void Initialise() override
    {
        DataProvider::Initialise();
        parentElements.clear();
    }
    void ProcessEvent(const GraphEventPacket& eventPacket) override
    {
        const Ref<UIElement> element = GetElement(eventPacket);
        // The size is checked here because the entry at index 1 is read next. Events other than
        // the chosen one are ignored.
        if (!element || eventPacket.eventData.size() != 3 || eventPacket.eventName != GetName(trigger.Get()))
            return;
        // With true at index 1 the children are told to initialise at once, one event for each,
        // and the data output isn't touched. Otherwise the parent is only noted, and its children
        // are collected in Process.
        if (eventPacket.eventData[1] == reflect::Value(true)) {
            for (const Ref<UIElement>& child : GetChildElements(*element))
                if (child)
                    outputEvents.BroadcastEvent("Initialise", MakeElementData(*child, true, 0));
        } else {
            // Several events can arrive before the next Process. A parent is noted once, so that
            // its children don't appear twice in the list.
            if (std::ranges::find(parentElements, element) == parentElements.end())
                parentElements.emplace_back(element);
            ProcessAgain();
        }
    }

private:
    void Process() override
    {
        Elements elements;
        // The exchange empties the member before the loop starts, so each parent is used for one
        // pass only. A parent may have gone since its event, hence the null test.
        for (const Ref<UIElement>& parent : std::exchange(parentElements, {}))
            if (parent)
                std::ranges::copy(GetChildElements(*parent), std::back_inserter(elements));
        // If no parent has a fitting child, the output stays as it was.
        if (!elements.empty())
            Provide(std::move(elements), choice.delay);
    }
    Elements GetChildElements(UIElement& parent) const
    {
        // Passing false means that immediate children may be of any type.
        Elements elements = choice.Find(parent, false);
        if (choice.visibleOnly)
            KeepVisible(elements);
        return elements;
    }

    EventInput inputEvents{"EVI", "▶ Event", "Event Flow", ConnectorFlags::AcceptAnyEvent};
    Input<UITransitionEvent> trigger{"DFE", "Data Provide Event", "Event used to trigger provider"};
    ChildChoice choice;
    EventOutput outputEvents{"EVO", "Event ▶", "Event Flow"};
    Elements parentElements; ///< whose children come next
};

// SortFromCentre gets its parent from an input, as ChildrenOfElement does, and differs from it
// only in the order.
const NodeType nodes[] = {
    Node<OneElement>("GraphNodeUITransitionDataProviderElement", "UI/Transition/Data Provider/UIElement"),
    Node<ElementArray>("GraphNodeUITransitionDataProviderElementArray", "UI/Transition/Data Provider/UIElement[]"),
    Node<ChildrenOfElement>("GraphNodeUITransitionDataProviderChildrenOfElement", "UI/Transition/Data Provider/Children of UIElement"),
    Node<ChildrenOfEvent>("GraphNodeUITransitionDataProviderChildrenOfFetchEvent", "UI/Transition/Data Provider/Children of Event"),
    Node<SortFromCentre>("GraphNodeUITransitionDataProviderSortFromCentre",
                         "UI/Transition/Data Provider/Children of Event Sort From Screen Centre"),
};

} // namespace

} // namespace Zub
