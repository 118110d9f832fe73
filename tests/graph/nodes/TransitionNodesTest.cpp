/*
 * Checks the graph nodes that choose UI elements, time them and ease their properties. Data goes
 * from a provider's DAT output to a transition controller, whose EVO output tells the eases which
 * element to move and at what time; EXC follows once the transition is complete. Some tests run
 * this whole chain step by step, while others send an ease its event directly or initialise a lone
 * provider and read its output. A fixture shares one graph, its controller and a panel under a UI
 * root, and TestNote nodes leave texts by which the order of events is compared. A last test,
 * outside the fixture, looks at a text node.
 */
#include "engine/Log.h"
#include "engine/graphics/Screen.h"
#include "graph/nodes/NodeSettings.h"
#include "graph/nodes/ui/GraphNodeUIEaseBase.h"
#include "graph/runtime/GraphController.h"
#include "tests/graph/TestGraph.h"
#include "ui/framework/element/UIBinding.h"
#include "ui/framework/element/UIElementData.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

using namespace Zub;

namespace
{

using reflect::Value;

Value Text(const char* text)
{
    // The conversion makes the Value hold a std::string; it wouldn't be one if the pointer were
    // passed on as it is.
    return std::string(text);
}

/// A graph with a controller, and a screen of which it moves elements.
class TransitionNodes : public testing::Test
{
protected:
    // The graph and its controller exist already, as members are initialised before this body. The
    // UI manager is created before the root, and the root before the panel that hangs under it.
    TransitionNodes()
    {
        UIManager::Create();
        root = &UIElement::Create<UIRoot>();
        panel = &AddElement<UIStackPanel>(*root, "panel");
        controller.SetGraph(test.graph);
    }

    // Names the scene object too, as GetNames lists elements by that name and the ELN filter of a
    // provider is tested against it.
    template<class T>
    static T& AddElement(UIElement& parent, const char* name)
    {
        T& element = UIElement::Create<T>(&parent);
        element.GetSceneObject().SetName(name);
        return element;
    }
    // Hands an ease the event that it would otherwise get through EVI, so that a test picks the
    // time itself and needs no transition. The time is a Value, not a float, so that something
    // that isn't a time can be sent as well.
    static void Update(GraphNode& ease, UIElement& element, Value time)
    {
        dynamic_cast<IGraphNodeEventProcessor&>(ease).ProcessEvent(
            GraphEventPacket("Update", nullptr, {Ref<UIElement>(&element), false, std::move(time)}));
    }
    /// Notes the names of all events that a node sends, once it runs.
    void NoteEvents(GraphNode& from, const char* name, const char* note)
    {
        // The listener lets through only events of the name in EV; its flow output then runs the
        // note. A separate pair of nodes is added for each name.
        GraphNode& listener = test.Add("GraphNodeEventEventFlow", {{"EV", Text(name)}});
        test.Wire(from, "EVO", listener, "EVF");
        test.Wire(listener, "EX", test.Add("TestNote", {{"TXT", Text(note)}}), "EX");
    }

    /// Of the elements that a provider has chosen.
    static std::string GetNames(const Value& record)
    {
        // An output without a value gives "none", while a record that holds no elements gives an
        // empty string. ProvidersChooseAndSort relies on the difference.
        if (!record.GetType())
            return "none";
        UIElementData::Elements elements;
        record.As<std::shared_ptr<UIElementData>>()->RequestElements(0, elements);
        std::string names;
        for (const auto& element : elements)
            names += element->GetName() + ",";
        return names;
    }

    TestGraph test;
    GraphController& controller = SceneObject::Create("Graph").AddComponent<GraphController>();
    UIRoot* root;
    UIStackPanel* panel;
};

// Sends times to an ease by hand and checks the angle and whether it is complete. All cases turn
// the same panel, one after the other, and the controller has to bring back the angle from before
// the first of them.
TEST_F(TransitionNodes, EasesFollowTheTimeOfTheElement)
{
    struct Case {
        std::initializer_list<std::pair<std::string_view, Value>> settings;
        std::vector<std::pair<float, float>> angles; ///< by time
        float complete;                              ///< when it is
    };
    // Where D isn't set, an ease lasts 2 seconds and goes from 0 to 1. With LI 0.5, time 1.5 is
    // (1.5 - 0.5) / 2 = 0.5 of the way, and 2.5 is the end. M adds the way back, so the end moves
    // to 4.5. With D 0 the value jumps just after LI, but LO still holds off completion until 1 +
    // 0 + 1 = 2. QuadEaseIn at half time gives 0.5 * 0.5 = 0.25, so the angle is 4 + 0.25 * (8 -
    // 4) = 5.
    const Case cases[] = {
        {{{"LI", 0.5f}}, {{0, 0}, {0.5f, 0}, {1.5f, 0.5f}, {2.5f, 1}, {9, 1}}, 2.5f},
        {{{"LI", 0.5f}, {"M", true}}, {{0.5f, 0}, {1.5f, 0.5f}, {2.5f, 1}, {3.5f, 0.5f}, {4.5f, 0}}, 4.5f},
        {{{"D", 0.f}, {"LI", 1.f}, {"LO", 1.f}}, {{1, 0}, {1.005f, 1}, {2, 1}}, 2},
        {{{"ET", EasingFunctions::EaseType::QuadEaseIn}, {"S", 4.f}, {"E", 8.f}}, {{1, 5}, {2, 8}}, 2},
    };
    for (const Case& each : cases) {
        GraphNode& ease = test.Add("GraphNodeUIEaseAngle", each.settings);
        for (const auto& [time, angle] : each.angles) {
            Update(ease, *panel, time);
            EXPECT_NEAR(panel->GetAngle(), angle, 1e-5f) << &each - cases << " at " << time;
            EXPECT_EQ(dynamic_cast<GraphNodeUIEaseBase&>(ease).IsComplete(), time >= each.complete) << &each - cases << " at " << time;
        }
        // A time that is no number must leave the angle as the last proper one set it.
        Update(ease, *panel, Text("soon"));
        EXPECT_NEAR(panel->GetAngle(), each.angles.back().second, 1e-5f);
    }
    controller.RestoreModifiedProperties();
    EXPECT_EQ(panel->GetAngle(), 0);
}

// Plays each kind of ease to its end and reads the property back by name. The cases share their
// elements and run in order, so a later one finds what an earlier one has written.
TEST_F(TransitionNodes, EasesWriteTheirProperty)
{
    // These sizes make the relative offsets countable: 0.5 of 200 is 100 and 0.25 of 100 is 25,
    // both for the panel itself and for the border, whose parent it is.
    panel->SetWidth(200);
    panel->SetHeight(100);
    auto& border = AddElement<UIBorder>(*panel, "border");
    auto& image = AddElement<UIImage>(*panel, "image");
    auto& text = AddElement<UITextBlock>(*panel, "text");
    auto& other = AddElement<UIStackPanel>(*panel, "other");
    World::Frame(0.1f);
    const Color red{1, 0, 0, 1}, faint{1, 0, 0, 0.25f};
    const float scalar = UIManager::GetDefinitionScalar();
    struct Case {
        const char* node;
        std::vector<std::pair<std::string_view, Value>> settings;
        UIElement& element;
        const char* property;
        Value expected;
    };
    const Vector2 parts{0.5f, 0.25f};
    // One colour node writes Colour, TintColour or FontColour, depending on the element. The alpha
    // cases must come after the colour cases: they change only the alpha, so the red that is
    // expected in faint is left over from before. Without RCT an offset is a part of the root's
    // size; in pixels it is divided by the definition scalar.
    const Case cases[] = {
        {"GraphNodeUIEaseHeight", {{"E", 30.f}}, text, "Height", 30.f},
        {"GraphNodeUIEaseScale", {{"E", Vector3{2, 3, 4}}}, text, "Scale", Vector2{2, 3}},
        {"GraphNodeUIEaseFillAmount", {{"E", 0.5f}}, image, "FillAmount", 0.5f},
        {"GraphNodeUIEaseColour", {{"E", red}}, border, "Colour", red},
        {"GraphNodeUIEaseColour", {{"E", red}}, image, "TintColour", red},
        {"GraphNodeUIEaseColour", {{"E", red}}, text, "FontColour", red},
        {"GraphNodeUIEaseAlpha", {{"E", 0.25f}}, border, "Colour", faint},
        {"GraphNodeUIEaseAlpha", {{"E", 0.25f}}, image, "TintColour", faint},
        {"GraphNodeUIEaseAlpha", {{"E", 0.25f}}, text, "FontColour", faint},
        {"GraphNodeUIEaseOffset", {{"E", parts}}, *panel, "Offset", Vector2{root->GetWidth() / 2, root->GetHeight() / 4}},
        {"GraphNodeUIEaseOffset", {{"E", parts}, {"RCT", RelativeCoordinateType::SizeSelf}}, *panel, "Offset", Vector2{100, 25}},
        {"GraphNodeUIEaseOffset", {{"E", parts}, {"RCT", RelativeCoordinateType::SizeParent}}, border, "Offset", Vector2{100, 25}},
        {"GraphNodeUIEaseOffset",
         {{"E", Vector2{30, 60}}, {"RCT", RelativeCoordinateType::Pixels}},
         image,
         "Offset",
         Vector2{30, 60} / scalar},
    };
    for (const Case& each : cases) {
        GraphNode& ease = test.Add(each.node);
        for (const auto& [input, value] : each.settings)
            ease.FindInputConnector(input)->SetDefaultValue(value);
        // Time 2 is the default duration, so the value has arrived at E.
        Update(ease, each.element, 2.f);
        // The properties have different types, so both sides are turned into text to be compared
        // in one loop.
        const Value now = reflect::GetMember(each.element.GetType(), &each.element, each.property);
        EXPECT_EQ(reflect::Convert(now, *reflect::TypeOf<std::string>()), reflect::Convert(each.expected, *reflect::TypeOf<std::string>()))
            << each.node << " " << each.property;
        // A stack panel has no fill amount or font colour, for example, and an ease has to get
        // along with that.
        Update(ease, other, 2.f); // It lacks some of them.
    }
    // Start and end are equal, so the half-way time doesn't matter. The angles come back within
    // half a turn: 200 - 360 = -160 and -200 + 360 = 160, while 90 stays.
    GraphNode& turn = test.Add("GraphNodeUIEaseRotation", {{"S", Vector3{200, 90, -200}}, {"E", Vector3{200, 90, -200}}});
    Update(turn, text, 1.f);
    EXPECT_TRUE(IsNear(text.GetRotation(), Vector3{-160, 90, 160}));
}

// An event in the course of an ease comes with the first update that is later than its time: the
// one at 0 with 0.25, the one at 0.5 with 0.75. The one at the end comes as soon as time 1 is
// reached. None comes twice, though the updates go on to 1.5. The events are given out of order on
// purpose of none: only their times decide.
TEST_F(TransitionNodes, EaseEventsComeAtTheirTime)
{
    GraphNode& ease = test.Add(
        "GraphNodeUIEaseAngle",
        {{"D", 1.f}, {"EVC", 3}, {"EV1", EaseEvent{"end", 1}}, {"EV2", EaseEvent{"middle", 0.5f}}, {"EV3", EaseEvent{"beginning", 0}}});
    for (const char* name : {"beginning", "middle", "end"})
        NoteEvents(ease, name, name);
    test.Begin();
    std::vector<std::string> notes;
    for (const float time : {0.f, 0.25f, 0.5f, 0.75f, 1.f, 1.25f, 1.5f}) {
        test.Step(0.25f);
        Update(ease, *panel, time);
        test.Step(0.25f);
        notes.push_back(TestGraph::TakeNotes());
    }
    EXPECT_EQ(notes, (std::vector<std::string>{"", "beginning0 ", "", "middle0 ", "end0 ", "", ""}));
}

// Follows a whole transition in steps of 0.25 seconds. With D 1 and a way from 10 to 20, each step
// adds 2.5. DEL 0.5 lets b begin two steps after a, and c two steps after b.
TEST_F(TransitionNodes, ElementsBeginOneAfterTheOther)
{
    std::vector<UIElement*> children;
    for (const char* name : {"a", "b", "c"})
        children.push_back(&AddElement<UITextBlock>(*panel, name));
    GraphNode& transition = test.Add("GraphNodeUITransitionController");
    GraphNode& provider = test.Add("GraphNodeUITransitionDataProviderChildrenOfElement", {{"ELP", Ref<UIElement>(panel)}, {"DEL", 0.5f}});
    GraphNode& ease = test.Add("GraphNodeUIEaseAngle", {{"D", 1.f}, {"S", 10.f}, {"E", 20.f}});
    test.Wire(provider, "DAT", transition, "DAT");
    test.Wire(transition, "EVO", ease, "EVI");
    test.Wire(transition, "EXC", test.Add("TestNote", {{"TXT", Text("complete")}}), "EX");
    test.Begin();
    // Reads the list by reference, so it goes on with the elements that are left once one is
    // erased below.
    const auto step = [&] {
        test.Step(0.25f);
        std::string angles;
        for (const UIElement* child : children)
            angles += fmt::format("{} ", child->GetAngle());
        return angles + TestGraph::TakeNotes();
    };
    EXPECT_EQ(step(), "10 10 10 ") << "All are put where they begin.";
    EXPECT_EQ(step(), "12.5 10 10 ");
    EXPECT_EQ(step(), "15 10 10 ");
    EXPECT_EQ(step(), "17.5 12.5 10 ");
    // The element goes in the middle of its ease, and its pointer must leave the list at once, as
    // the next step would read it. The delay of c stays as it was: it still begins at 2 * 0.5 = 1
    // second, not earlier.
    World::DestroyImmediate(&children[1]->GetSceneObject());
    children.erase(children.begin() + 1);
    for (const char* angles : {"20 10 ", "20 12.5 ", "20 15 ", "20 17.5 "})
        EXPECT_EQ(step(), angles);
    EXPECT_EQ(step(), "20 20 complete0 ") << "It doesn't wait for the one that is gone.";
}

// The second provider hands over the same panel after three steps, while its first ease is at 15.
// The angle falls back to 10 and takes the full second again; complete is noted once for both.
TEST_F(TransitionNodes, AnElementThatComesAgainBeginsAnew)
{
    GraphNode& transition = test.Add("GraphNodeUITransitionController");
    GraphNode& ease = test.Add("GraphNodeUIEaseAngle", {{"D", 1.f}, {"S", 10.f}, {"E", 20.f}});
    test.Wire(transition, "EVO", ease, "EVI");
    test.Wire(transition, "EXC", test.Add("TestNote", {{"TXT", Text("complete")}}), "EX");
    std::string angles;
    for (int i = 0; i < 9; ++i) {
        // In the first round Begin starts the graph together with its provider. In the fourth the
        // graph is running already, so the new provider is initialised by hand, after it is wired,
        // to send its record.
        if (i == 0 || i == 3) {
            GraphNode& provider = test.Add("GraphNodeUITransitionDataProviderElement", {{"EL", Ref<Object>(panel)}});
            provider.FindOutputConnector("DAT")->AddConnection(*transition.FindInputConnector("DAT"));
            if (i == 0)
                test.Begin();
            else
                provider.Initialise();
        }
        test.Step(0.25f);
        angles += fmt::format("{} ", panel->GetAngle());
    }
    EXPECT_EQ(angles + TestGraph::TakeNotes(), "10 12.5 15 10 12.5 15 17.5 20 20 complete0 ");
}

/// Moves the panel to a height that a variable tells.
TEST_F(TransitionNodes, EasesReadTheirWiresEachTimeTheyPlay)
{
    // Lets the thread start only once, however often TestBegin sends its flow.
    GraphNode& once = test.Add("GraphNodeFlowDoOnce");
    GraphNode& thread = test.Add("GraphNodeFlowThread");
    GraphNode& transition = test.Add("GraphNodeUITransitionController");
    GraphNode& provider = test.Add("GraphNodeUITransitionDataProviderElement", {{"EL", Ref<Object>(panel)}});
    GraphNode& ease = test.Add("GraphNodeUIEaseHeight", {{"D", 0.1f}});
    GraphNode& variable = test.Add("GraphNodeVariableFloat", {{"VAR", Text("height")}});
    GraphNode& sum = test.Add("GraphNodeMathAddFloat", {{"INB", 1.f}});
    test.Wire(test.Add("TestBegin"), "EX", once, "EX");
    test.Wire(once, "EX", thread, "EX");
    test.Wire(thread, "EX", transition, "EXI");
    test.Wire(provider, "DAT", transition, "DAT");
    test.Wire(transition, "EVO", ease, "EVI");
    test.Wire(variable, "VAL", sum, "INA");
    test.Wire(sum, "OUTA", ease, "E");
    test.Begin();
    World::Frame(0.05f);
    // The thread runs in a controller of its own on a child object, which is there after the first
    // frame. The variable has to be set in that graph, as it is the one that plays.
    const auto* running = controller.GetTransform().GetChildren()[0]->GetSceneObject().GetComponent<GraphController>();
    // Each height gets 20 frames of 0.05 seconds. The first ten are left out, as an ease of 0.1
    // seconds may still be under way with the old value. From the others the highest is taken,
    // because the panel passes lower heights each time the ease plays. The sum adds 1, so 10 gives
    // 11 and 50 gives 51.
    for (const float height : {10.f, 50.f}) { // In a thread, which takes its eases along.
        running->GetGraph()->GetVariableManager().Set<float>(std::string("height"), height);
        float highest = 0;
        for (int i = 0; i < 20; ++i) {
            World::Frame(0.05f);
            highest = i < 10 ? 0 : std::max(highest, panel->GetHeight());
        }
        EXPECT_EQ(highest, height + 1);
    }
}

// A transition with nothing to move completes at once, whether the list is empty or VIS has left
// out its only child. DEL is set to show that no delay is waited for either.
TEST_F(TransitionNodes, NobodyWaitsForNothing)
{
    auto& empty = AddElement<UIStackPanel>(*root, "empty");
    AddElement<UITextBlock>(*panel, "hidden").SetVisibility(UIElement::VisibilityType::Hidden);
    for (UIElement* list : {static_cast<UIElement*>(&empty), static_cast<UIElement*>(panel)}) {
        GraphNode& transition = test.Add("GraphNodeUITransitionController");
        GraphNode& provider =
            test.Add("GraphNodeUITransitionDataProviderChildrenOfElement", {{"ELP", Ref<UIElement>(list)}, {"VIS", true}, {"DEL", 0.5f}});
        test.Wire(provider, "DAT", transition, "DAT");
        test.Wire(transition, "EXC", test.Add("TestNote", {{"TXT", Text(list->GetName().c_str())}}), "EX");
    }
    test.Begin();
    test.Step();
    test.Step();
    EXPECT_EQ(TestGraph::TakeNotes(), "empty0 panel0 ");
}

// Runs each provider alone, without stepping the graph, and compares the names and their order.
// The border and the three texts differ in type, depth, visibility and distance from the centre,
// so that each filter leaves a different list.
TEST_F(TransitionNodes, ProvidersChooseAndSort)
{
    auto& far = AddElement<UIBorder>(*panel, "far border");
    auto& near = AddElement<UITextBlock>(*panel, "near text");
    auto& hidden = AddElement<UITextBlock>(*panel, "hidden text");
    auto& inner = AddElement<UITextBlock>(far, "inner text");
    hidden.SetVisibility(UIElement::VisibilityType::Hidden);
    // Places an element beside the middle of the screen. Sorting goes by the distance without its
    // sign, so -10 comes before 20, then 200 and 300.
    const auto place = [&](UIElement& element, float distance) {
        element.GetTransform().SetPosition({static_cast<float>(Screen::width / 2) + distance, static_cast<float>(Screen::height / 2), 0});
    };
    place(*panel, 0);
    place(far, 300);
    place(near, -10);
    place(hidden, 20);
    place(inner, 200);

    const Value above = Ref<UIElement>(panel);
    const Value all = MakeArray<Ref<UIElement>>({&near, &hidden});
    struct Case {
        const char* node;
        std::vector<std::pair<std::string_view, Value>> settings;
        const char* expected;
    };
    // Children are listed with their own children right after them, and with IMM only the direct
    // ones. ELN is looked for anywhere in the name and minds the case: "n" finds "inner text", "N"
    // nothing. UIDecorator takes in the border but not the texts. An unknown type matches nothing,
    // rather than everything.
    const Case cases[] = {
        {"Element", {{"EL", Ref<UIElement>(&hidden)}}, "hidden text,"},
        {"Element", {{"EL", Ref<UIElement>(&hidden)}, {"VIS", true}}, "none"},
        {"ElementArray", {{"ELA", all}}, "near text,hidden text,"},
        {"ElementArray", {{"ELA", all}, {"VIS", true}}, "near text,"},
        {"ChildrenOfElement", {{"ELP", above}}, "far border,inner text,near text,hidden text,"},
        {"ChildrenOfElement", {{"ELP", above}, {"IMM", true}}, "far border,near text,hidden text,"},
        {"ChildrenOfElement", {{"ELP", above}, {"IMM", true}, {"ELT", UIElementType::UITextBlock}}, "near text,hidden text,"},
        {"ChildrenOfElement", {{"ELP", above}, {"ELT", UIElementType::UIDecorator}}, "far border,"},
        {"ChildrenOfElement", {{"ELP", above}, {"ELN", Text("n")}, {"VIS", true}}, "inner text,near text,"},
        {"ChildrenOfElement", {{"ELP", above}, {"ELN", Text("N")}}, ""},
        {"ChildrenOfElement", {{"ELP", above}, {"ELT", static_cast<UIElementType>(99)}}, ""},
        {"SortFromCentre", {{"ELP", above}}, "near text,hidden text,inner text,far border,"},
    };
    for (const Case& each : cases) {
        GraphNode& provider = test.Add(fmt::format("GraphNodeUITransitionDataProvider{}", each.node));
        for (const auto& [input, value] : each.settings)
            provider.FindInputConnector(input)->SetDefaultValue(value);
        provider.Initialise();
        EXPECT_EQ(GetNames(provider.FindOutputConnector("DAT")->GetValue()), each.expected) << each.node << " " << &each - cases;
    }

    // Whose children, events tell. The type doesn't count for immediate ones.
    GraphNode& provider = test.Add("GraphNodeUITransitionDataProviderChildrenOfFetchEvent",
                                   {{"DFE", UITransitionEvent::OnShow}, {"IMM", true}, {"ELT", UIElementType::UITextBlock}});
    provider.Initialise();
    GraphNodeOutputConnectorBase& data = *provider.FindOutputConnector("DAT");
    // There is no record until a fitting event has come; OnHide doesn't count, as DFE asks for
    // OnShow.
    EXPECT_EQ(GetNames(data.GetValue()), "none");
    const auto tell = [&](const char* name, UIElement& element) {
        dynamic_cast<IGraphNodeEventProcessor&>(provider).ProcessEvent(
            GraphEventPacket(name, nullptr, {Ref<UIElement>(&element), false, 0.f}));
    };
    tell("OnHide", *panel);
    EXPECT_EQ(GetNames(data.GetValue()), "none");
    // The children add up over the events, in the order of the events. The border tells twice, yet
    // its inner text is listed once.
    for (UIElement* element : std::initializer_list<UIElement*>{&far, panel, &far})
        tell("OnShow", *element);
    EXPECT_EQ(GetNames(data.GetValue()), "inner text,far border,near text,hidden text,");
}

// One OnShow event reaches both nodes. The any node is content with it and sends OnHide, as OEV
// tells; the all node needs that as well as the OnShow from the sender. So all can only follow
// any.
TEST_F(TransitionNodes, PathsWaitForEvents)
{
    GraphNode& any = test.Add("GraphNodeUIEventAny", {{"OEV", UITransitionEvent::OnHide}});
    GraphNode& all = test.Add("GraphNodeUIEventAll");
    GraphNode& begin = test.Add("TestYield", {{"TM", 1.f}});
    GraphNode& show = test.Add("GraphNodeUITransitionEventSend", {{"OEV", UITransitionEvent::OnShow}});
    test.Wire(begin, "EX", show, "EXI");
    test.Wire(show, "EVO", any, "OnShow");
    test.Wire(show, "EVO", any, "OnHide");
    test.Wire(show, "EVO", all, "OnShow");
    test.Wire(any, "EVO", all, "OnHide");
    test.Wire(any, "EXE", test.Add("TestNote", {{"TXT", Text("any")}}), "EX");
    test.Wire(all, "EXE", test.Add("TestNote", {{"TXT", Text("all")}}), "EX");
    test.Begin();
    // The yield takes 1 second, so after two steps of 0.6 nothing is noted yet; two more let the
    // flow and the events get through to the notes.
    test.Step(0.6f);
    test.Step(0.6f);
    EXPECT_EQ(TestGraph::TakeNotes(), "");
    test.Step(0.6f);
    test.Step(0.6f);
    EXPECT_EQ(TestGraph::TakeNotes(), "any0 all0 ");
}

TEST_F(TransitionNodes, BindingsAreFoundByName)
{
    auto& image = AddElement<UIImage>(*panel, "image");
    auto& text = AddElement<UITextBlock>(*panel, "text");
    auto& binding = panel->GetSceneObject().AddComponent<UIBinding>();
    // One name can stand for several elements, and their order here is the order in which they are
    // found.
    binding.bindings = {{"Rows", &text}, {"Rows", &image}, {"Other", &image}};

    // Gives the first element found, then the list of all. The root node is initialised first,
    // because the binding node reads R from it.
    const auto find = [&](const char* type, UIElement* from) {
        GraphNode& top = test.Add("GraphNodeUIRoot", {{"E", Ref<UIElement>(from)}});
        GraphNode& node = test.Add(type, {{"N", Text("Rows")}});
        test.Wire(top, "R", node, "R");
        top.Initialise();
        node.Initialise();
        // The outputs hold references of the node's own type, such as images, so they are
        // converted to elements before their names are read.
        const Value first = reflect::Convert(node.FindOutputConnector("F")->GetValue(), *reflect::TypeOf<Ref<UIElement>>());
        std::string names = first.GetType() && first.As<Ref<UIElement>>() ? first.As<Ref<UIElement>>()->GetName() : "none";
        for (const Value& each : GraphHelper::GetElements(node.FindOutputConnector("A")->GetValue()))
            names += "," + reflect::Convert(each, *reflect::TypeOf<Ref<UIElement>>()).As<Ref<UIElement>>()->GetName();
        return names;
    };
    // The type of the node filters what the name finds: two elements for UIElement, one for
    // UIImage, none for UIBorder. Without an element to start from there is no root, and so
    // nothing is found.
    EXPECT_EQ(find("GraphNodeUIBindingUIElement", &text), "text,text,image");
    EXPECT_EQ(find("GraphNodeUIBindingUIImage", &text), "image,image");
    EXPECT_EQ(find("GraphNodeUIBindingUIBorder", &text), "none");
    EXPECT_EQ(find("GraphNodeUIBindingUIImage", nullptr), "none");

    // What was found can take part in a transition.
    GraphNode& images = test.Add("GraphNodeUIBindingUIImage", {{"R", Ref<UIRoot>(root)}, {"N", Text("Rows")}});
    GraphNode& provider = test.Add("GraphNodeUITransitionDataProviderElementArray");
    test.Wire(images, "A", provider, "ELA");
    test.Begin();
    EXPECT_EQ(GetNames(provider.FindOutputConnector("DAT")->GetValue()), "image,");
}

TEST(TextNodesTest, ThePrefixBelongsToTheKey)
{
    // The key comes first and the prefix second, but in the message looked up the prefix stands in
    // front: "TX_" and "Gold" make "TX_Gold".
    const auto message = Calculate("GraphNodeTextManagerMsg", {std::string("Gold"), std::string("TX_")})[0].As<std::string>();
    EXPECT_NE(message.find("TX_Gold"), std::string::npos) << message << ": there is no language yet.";
}

} // namespace
