/*
 * Runs small graphs of dialog nodes against real dialogs and reads from a note node whether
 * execution came through. A test adds nodes, wires their connectors, begins the graph and then
 * steps it, with half a second of game time after each step. Notes are taken away when read, so an
 * empty string means that nothing fired since the last look.
 */
#include "frontend/tutorial/TutorialManager.h"
#include "tests/graph/TestGraph.h"
#include "tests/support/ProgramTest.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using Confirmation = ModalDialog_GenericConfirmation;
using reflect::Value;

class DialogNodesTest : public ProgramTest
{
protected:
    DialogNodesTest()
    {
        TutorialManager::enableTutorial = false; // The graph has begun a new world.
        BeginAnew();
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }
    // The returned reference turns false once the dialog is gone, which is how the tests see
    // whether it was dismissed.
    static Ref<Confirmation> Ask()
    {
        const Ref<Confirmation> dialog = Confirmation::ShowTwoButton({.title = "Ask", .positivePrompt = "Yes", .negativePrompt = "No"});
        Run(0.5f);
        return dialog;
    }
    /// In a step of the graph.
    std::string Step()
    {
        graph.Step();
        Run(0.5f);
        return TestGraph::TakeNotes();
    }

    TestGraph graph;
};

// Three runs of one graph: with the found dialog covered, with it on top, and with none open.
// Execution goes on to the note in each of them.
TEST_F(DialogNodesTest, DismissesADialogThatLiesOnTop)
{
    Zub::GraphNode& find = graph.Add("GraphNodeGetModalDialog", {{"DT", Value(std::string("ModalDialog_GenericConfirmation"))}});
    Zub::GraphNode& dismiss = graph.Add("GraphNodeDismissModalDialog");
    graph.Wire(find, "MD", dismiss, "MD");
    graph.Wire(dismiss, "EX", graph.Add("TestNote", {{"TXT", Value(std::string("on"))}}), "EX");

    const Ref<Confirmation> lower = Ask();
    const Ref<Confirmation> upper = Ask();
    graph.Begin();
    EXPECT_EQ(Step(), "on0 ");
    EXPECT_TRUE(lower && upper) << "It finds the first, which isn't the one on top.";
    // Closes the upper dialog, so that the one the graph finds is now on top and the next run can
    // dismiss it.
    upper->DoAndroidBackButton();
    Run(0.5f);
    graph.Begin();
    EXPECT_EQ(Step(), "on0 ");
    EXPECT_FALSE(lower);
    graph.Begin();
    EXPECT_EQ(Step(), "on0 ");
}

TEST_F(DialogNodesTest, LeadsOnWhereAnOfferIsBought)
{
    // Nothing is wired to the node that would name an offer, and still execution must go on from
    // it.
    Zub::GraphNode& purchase = graph.Add("GraphNodePurchaseDynamicOffer");
    graph.Wire(purchase, "EX", graph.Add("TestNote", {{"TXT", Value(std::string("on"))}}), "EX");
    graph.Begin();
    EXPECT_EQ(Step(), "on0 ");
}

TEST_F(DialogNodesTest, HearsOneButton)
{
    const Ref<Confirmation> dialog = Ask();
    const auto wrap = [](const Ref<XUIButtonHelper>& button) { return Value(Ref<XUIButtonHelper>(button)); };
    Zub::GraphNode& listen = graph.Add("GraphNodeUIOnButton", {{"UB", wrap(dialog->buttonPositiveAction)}});
    graph.Wire(listen, "EXP", graph.Add("TestNote", {{"TXT", Value(std::string("pressed"))}}), "EX");
    graph.Begin();
    EXPECT_EQ(Step(), "");
    Touch("Button: Positive Action");
    // Two touches between two steps give a single note, and the step after that gives none.
    Touch("Button: Positive Action");
    EXPECT_EQ(Step(), "pressed0 ");
    EXPECT_EQ(Step(), "");

    // Exchanges the button while the graph is listening. The step that follows lets the node take
    // up the new one, after which the old button must no longer be heard.
    listen.FindInputConnector("UB")->SetDefaultValue(wrap(dialog->buttonNegativeAction));
    EXPECT_EQ(Step(), "");
    Touch("Button: Positive Action");
    EXPECT_EQ(Step(), "");
    Touch("Button: Negative Action");
    EXPECT_EQ(Step(), "pressed0 ");
    EXPECT_TRUE(dialog) << "Nobody else hears of it.";
}

} // namespace
