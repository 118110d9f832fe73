// Layouts may come from the server, and lack what the sample's have.
#include "engine/Log.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIPanelEnergyCost.h"
#include "ui/widgets/options/XUISliderHelper.h"
#include "ui/widgets/panels/XUISelectFirstScrollHelper.h"

TEST(MissingElementsTest, WidgetsWorkWithWhatTheyHave)
{
    WidgetScreen ui;
    const LogCapture log;

    auto& costs = ui.Make<XUIPanelEnergyCost>("EnergyCost");
    // Populate and both handler calls have to pass over the null button and still do the rest of
    // their work, which shows in the third button being hidden when no choice is allowed.
    costs.buttonCost2 = nullptr;
    costs.Populate({.minimumCost = 1, .allowChoice = false});
    costs.InstallEventHandlers();
    costs.RemoveEventHandlers();
    EXPECT_EQ(costs.buttonCost3->GetVisibility(), UIElement::VisibilityType::Hidden);

    // Slider and list sit on bare objects without assigned elements. The frame gives work put off
    // by Initialise time to run before errors are counted.
    auto& slider = SceneObject::Create("Slider").AddComponent<XUISliderHelper>();
    slider.InstallEventHandlers();
    slider.RemoveEventHandlers();
    SceneObject::Create("List").AddComponent<XUISelectFirstScrollHelper>().Initialise({"a", "b"}, {}, "b");
    World::Frame(0.1f);
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}
