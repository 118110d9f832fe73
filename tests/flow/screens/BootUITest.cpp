/*
 * Tests the progress bar, the texts and the layout of the boot screen. The fixture takes the
 * screen out of the sample's boot scene, and the tests feed it through the progress object it
 * hands out and through the data stage. World frames must run between a change and its check,
 * since the bar moves gradually and texts are refreshed by then. Screen size and package folder
 * are global and are put back at the end.
 */
#include "flow/screens/BootUI.h"

#include "content/GameAssetManager.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/graphics/Screen.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"

namespace
{

/// The boot screen of the sample, without anything that boots.
class BootUITest : public testing::Test
{
protected:
    BootUITest()
    {
        World::Reset();
        Files::packageFolder = "sample";
        UIManager::Create();
        SceneObject& boot = World::InstantiateInactive(*Assets::LoadScene("scenes/Boot.json").front());
        // The scene was instantiated inactive, so the search has to include inactive objects.
        screen = boot.GetComponentInChildren<BootUI>(true);
        // Without its parent the screen can become active while the rest of the boot scene stays
        // inactive.
        screen->GetTransform().SetParent(nullptr);
    }
    ~BootUITest() override
    {
        Files::packageFolder.clear();
        std::tie(Screen::width, Screen::height) = screenSize;
    }

    std::string GetTexts() const
    {
        std::string texts;
        // Each visible block ends in a bar, so a visible empty text gives "|" and a hidden one
        // gives nothing.
        for (const auto& text : {screen->uiTextBlock_loadingAA, screen->uiTextBlock_loadingAB})
            if (text->GetVisibility() == UIElement::VisibilityType::Visible)
                texts += text->GetText() + "|";
        return texts;
    }
    float GetBar() const { return screen->uiImage_progressFill->GetFillAmount(); }

    // Initialized before the constructor's body runs, so it holds the size from before the test.
    const std::pair<int, int> screenSize{Screen::width, Screen::height};
    Ref<BootUI> screen;
};

} // namespace

TEST_F(BootUITest, TheBarShowsWhatTheStageIsAbout)
{
    screen->ShowBootUI(true);
    const std::shared_ptr<IProgress> progress = screen->GetProgress();
    progress->AddProgressGroup("SVR", "Boot1");
    // Two contexts share the bar equally. "SVR" gets no weight, and its group Boot1 is never
    // finished, yet the bar can fill up.
    progress->SetContextWeight("LUI", 0.5f);
    progress->SetContextWeight("GSX", 0.5f);
    progress->AddProgressGroup("LUI", "menus");
    progress->AddProgressGroup("GSX", "mission");
    progress->SetProgress("menus", 1);
    const auto run = [](int frames) {
        for (int i = 0; i < frames; ++i)
            World::Frame(0.1f);
    };
    run(5);
    // Menus is complete already, but that doesn't move the bar before the loading stage.
    EXPECT_EQ(GetBar(), 0);
    screen->SetDataStage(BootUI::DataStage::loading);
    run(1);
    // Loading fills the last third of the bar. Half of its weight is done, but after one frame the
    // bar has come to 0.3 of that third, about 0.77 in all; ten frames later it stands at 0.5,
    // about 0.83.
    EXPECT_NEAR(GetBar(), (2 + 0.3f) / 3, 0.01f);
    run(10);
    EXPECT_NEAR(GetBar(), (2 + 0.5f) / 3, 0.01f);
    // A new unfinished group lowers the share that is done in "LUI".
    progress->AddProgressGroup("LUI", "more");
    run(1);
    EXPECT_NEAR(GetBar(), (2 + 0.5f) / 3, 0.01f) << "It never goes back.";
    progress->SetProgress("more", 1);
    progress->SetProgress("mission", 1);
    run(10);
    EXPECT_NEAR(GetBar(), 1, 0.01f);

    // Showing the screen again drops the old progress: the bar starts at the beginning of the last
    // third, though all weighted groups were complete.
    screen->ShowBootUI(true);
    screen->SetDataStage(BootUI::DataStage::loading);
    run(1);
    EXPECT_NEAR(GetBar(), 2 / 3.f, 0.01f);
    EXPECT_FALSE(progress->ProgressTargetComplete());
    screen->ShowBootUI(false);
    EXPECT_FALSE(screen->GetSceneObject().IsActive());
}

TEST_F(BootUITest, TellsHowMuchIsDownloaded)
{
    TextManager::Load(
        {{"TX_BOOT_LoadingData", "Data"}, {"TX_BOOT_LoadingContent", "Content <STAT>"}, {"TX_UNITSVALUE_Percent", "<VALUE>%"}}, "en");
    TextManager::gameTextLoaded = false;
    screen->ShowBootUI(true);
    // The block is visible but empty, as the game's texts aren't there yet.
    EXPECT_EQ(GetTexts(), "|");
    TextManager::gameTextLoaded = true;
    World::Frame(0.1f);
    EXPECT_EQ(GetTexts(), "Data|");

    screen->SetDataStage(BootUI::DataStage::content);
    const std::shared_ptr<IProgress> progress = screen->GetProgress();
    const auto getTexts = [&](const char* experiment) {
        // The experiment's value is replaced before the task starts, and the frame after it lets
        // the screen write its texts anew.
        MetaConstsManager::metaConsts->exp07Data = MetaABTestString(JsonValue(experiment));
        World::StartTask(GameAssetManager::Instance()->OnProfileReady(0));
        World::Frame(0.1f);
        return GetTexts();
    };
    // No download group exists yet, which counts as 0% rather than as an error.
    EXPECT_EQ(getTexts("pct"), "Content 0%|");
    progress->AddProgressGroup("DLC", "common");
    // 40 << 20 is 40 times 1048576 bytes. A quarter of it is done, which gives 25% or 10.00 of
    // 40.00 below.
    progress->SetGroupDataSize("common", 40 << 20);
    progress->SetProgress("common", 0.25f);
    EXPECT_EQ(getTexts("pct"), "Content 25%|");
    // The sizes go to the second block, and <STAT> in the first becomes empty.
    EXPECT_EQ(getTexts("size"), "Content |(10.00Mb / 40.00Mb)|");
    EXPECT_EQ(getTexts("off"), "Content |");
}

TEST_F(BootUITest, TheBarKeepsOffTheEdgeOfLongScreens)
{
    const auto getRow = [&](int width) {
        Screen::width = width;
        Screen::height = 720;
        // The size has to be set before this call, as the row's height is read right after it.
        screen->ShowBootUI(true);
        return screen->uiGridProgress->GetRowDefinitions()[2].height.value;
    };
    EXPECT_EQ(getRow(1560), 40); // 19.5:9
    EXPECT_EQ(getRow(1600), 8);  // 20:9
}
