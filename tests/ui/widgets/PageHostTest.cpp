/*
 * Follows a PageHost as it changes between three pages that note each call they get. Show starts
 * populating a page while the old one stays, and Update completes the change once the page is
 * ready. A newer request replaces a pending one, and a page that fails leaves the old one in
 * place. The wait state is counted through the UIHelper hooks and has to return to 0.
 */
#include "ui/widgets/pages/PageHost.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "ui/framework/lookup/UIHelper.h"

/// Writes down what it's told.
class DiaryPage final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(DiaryPage)

public:
    Task<> PopulateAsync() override
    {
        Note("populate");
        // Holds the page back until the test sets the source, and failures come after that too.
        co_await ready;
        if (isBroken)
            throw std::runtime_error("There is no such page.");
    }
    // The routine never ends by itself, so the frame count shows whether the host stops it.
    void OnGainFocus() override { Note("gain"), StartRoutine(Count()); }
    void OnLoseFocus() override { Note("lose"); }
    void Update() override { Note("update"); }
    void Shutdown() override { Note("shutdown"); }

    static std::string Take() { return std::exchange(*diary, ""); }

    TaskSource<> ready;
    bool isBroken = false;
    int frames = 0; ///< in which it was shown

private:
    void Note(std::string_view event) { *diary += fmt::format("{} {}, ", GetName(), event); }
    Task<> Count()
    {
        for (;; ++frames)
            co_await NextFrame{};
    }

    // One diary for all pages keeps the order of events between them.
    static inline Global<std::string> diary;
};
DESCRIBE(DiaryPage, XUIPanelPageBase){};

TEST(PageHostTest, ChangesPagesBehindAWait)
{
    World::Reset();
    int waits = 0;
    UIHelper::pushWaitState = Bind([&](float) { ++waits; });
    UIHelper::popWaitState = Bind([&] { --waits; });
    const LogCapture log;
    SceneObject& parent = SceneObject::Create("Pages");
    std::vector<DiaryPage*> pages;
    for (const char* name : {"A", "B", "C"}) {
        SceneObject& object = SceneObject::Create(name);
        object.GetTransform().SetParent(&parent.GetTransform());
        pages.push_back(&object.AddComponent<DiaryPage>());
    }
    const auto host = std::make_shared<PageHost>(parent);
    // The host isn't a component, so it is updated by hand after the world.
    const auto frame = [&] {
        World::Frame(0.1f);
        host->Update();
    };
    EXPECT_FALSE(pages[0]->GetSceneObject().IsActive());

    pages[0]->ready.Set();
    host->Show(*pages[0]);
    frame();
    frame();
    EXPECT_EQ(DiaryPage::Take(), "A populate, A gain, A update, A update, ");

    host->Show(*pages[1]);
    frame();
    EXPECT_EQ(waits, 1);
    host->Show(*pages[2]);
    EXPECT_EQ(waits, 1) << "Nobody waits for the other any more.";
    // B is ready now but no longer wanted, so A stays.
    pages[1]->ready.Set();
    frame();
    EXPECT_EQ(host->GetPage(), pages[0]);
    const int shown = pages[0]->frames;
    pages[2]->ready.Set();
    DiaryPage::Take();
    frame();
    frame();
    EXPECT_EQ(DiaryPage::Take(), "A lose, C gain, C update, C update, ");
    EXPECT_EQ(waits, 0);
    EXPECT_LE(pages[0]->frames, shown + 1) << "What it had begun has ended.";

    // Its source was set before, so it throws without further waiting.
    pages[1]->isBroken = true;
    host->Show(*pages[1]);
    frame();
    EXPECT_TRUE(log.Has("There is no such page.", LogLevel::Error));
    EXPECT_EQ(host->GetPage(), pages[2]);
    EXPECT_EQ(waits, 0);

    DiaryPage::Take();
    host->Close();
    frame();
    // Only the shown page loses focus, but all three are shut down.
    EXPECT_EQ(DiaryPage::Take(), "C lose, A shutdown, B shutdown, C shutdown, ");
}
