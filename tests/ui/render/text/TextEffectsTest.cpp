/*
 * Plays text effects on a small interface and checks what ends up in the meshes: typing, floating
 * messages, copies, counters and clocks, fading, morphing, and models beside the texts. A test
 * puts an effect component on a scene object, often that of a text made with Add, and lets frames
 * of given lengths pass. After that it reads the alpha, the place or the width of the letters, or
 * the text itself. A frame of length 0 brings things up to date without moving the effects on.
 */
#include "engine/Time.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundBank.h"
#include "tests/ui/render/text/TextScreen.h"
#include "ui/render/UIMesh.h"
#include "ui/render/text/UIFontManager.h"
#include "ui/render/text/UITextCopies.h"
#include "ui/render/text/UITextMeshEffects.h"
#include "ui/render/text/UITextSpawner.h"
#include "ui/render/text/UITextTyper.h"

namespace
{

class TextEffectsTest : public TextScreen
{
protected:
    /// Frames pass for that long.
    static void Wait(float seconds)
    {
        // A 64th of a second has an exact float value, so the sum does not drift. The wait is
        // rounded up to whole frames: Wait(0.02f) runs two of them (0.031 s) and Wait(0.6f) runs
        // 39 (0.609 s).
        constexpr float step = 1 / 64.f;
        for (float time = 0; time < seconds; time += step)
            World::Frame(step);
    }

    static Mesh& MeshOf(const Component& component) { return *component.GetSceneObject().GetComponent<MeshFilter>()->mesh; }

    /// A digit for each letter, from 0 (hidden) to 9.
    static std::string Alphas(const Component& component)
    {
        std::string alphas;
        const std::span<const Color> colors = MeshOf(component).GetColors();
        // A letter is a quad of four vertices, and its first vertex speaks for it. Spaces have no
        // quad: "ab cd" gives four digits. The product is cut off, not rounded, so an alpha of 0.5
        // gives 4 and only a full 1 gives 9.
        for (std::size_t i = 0; i < colors.size(); i += 4)
            alphas += char('0' + int(colors[i].a * 9));
        return alphas;
    }
};

} // namespace

TEST_F(TextEffectsTest, TyperShowsLetterByLetter)
{
    UITextBlock& block = Add("ab cd", {0, 0, 200, 30});
    auto& typer = block.GetSceneObject().AddComponent<UITextTyper>();
    typer.charStartTimeOffset = 0.25f;
    typer.charInitalTimeOffset = 0.25f;
    // Two frames are too short for any letter. After the next wait 0.64 s have passed, enough for
    // two of the four.
    Wait(0.02f);
    EXPECT_EQ(Alphas(block), "0000");
    Wait(0.6f);
    EXPECT_EQ(Alphas(block), "9900");
    EXPECT_TRUE(typer.IsTyping());

    // The letters come from other places, and the text is laid out anew: it goes on where it was.
    UIFontManager::Instance()->ForceDelayedFontChange();
    // Had the typer begun again with the new layout, the 0.09 s that follow would be too short for
    // even one letter.
    block.SetHeight(40);
    Wait(0.08f);
    EXPECT_EQ(Alphas(block), "9900");
    // With this wait 1.23 s have passed since the start, enough for the last letter.
    Wait(0.5f);
    EXPECT_EQ(Alphas(block), "9999");
    EXPECT_FALSE(typer.IsTyping());

    // Hiding runs from the end: the last letter goes first.
    typer.hideText = true;
    Wait(0.2f);
    EXPECT_EQ(Alphas(block), "9990");
    Wait(1);
    EXPECT_EQ(Alphas(block), "0000");
    // A new layout must not bring back letters that have been hidden.
    block.SetHeight(30);
    Wait(0.02f);
    EXPECT_EQ(Alphas(block), "0000");

    typer.RestartWithText("xyz");
    Wait(0.3f);
    // Without the jump, less than half a second would have passed at the check, too little for
    // three letters a quarter second apart.
    typer.JumpToEnd();
    Wait(0.15f);
    EXPECT_EQ(Alphas(block), "999");
    typer.clearText = true;
    Wait(0.02f);
    EXPECT_EQ(Alphas(block), "000");
    // With these arguments UseTyper shows the whole text at once, although clearText had hidden
    // it.
    UITextTyper::UseTyper(block, false, false);
    Wait(0.02f);
    EXPECT_EQ(Alphas(block), "999");
}

/// A countdown would never be whole otherwise.
TEST_F(TextEffectsTest, TyperGoesOnWhenTheTextChanges)
{
    UITextBlock& block = Add("In 10", {0, 0, 200, 30});
    const auto& typer = block.GetSceneObject().AddComponent<UITextTyper>();
    Wait(0.6f);
    EXPECT_EQ(Alphas(block).front(), '9');
    // Both texts have four letters beside their spaces. The first stays shown and the last is
    // still to come, so typing goes on from the time it had reached.
    block.SetText("In 9 s");
    Wait(0.02f);
    EXPECT_EQ(Alphas(block).front(), '9');
    EXPECT_EQ(Alphas(block).back(), '0');
    Wait(0.5f);
    EXPECT_EQ(Alphas(block), "9999");
    EXPECT_FALSE(typer.IsTyping());
}

/// As in a pause, which hides the mission's texts.
TEST_F(TextEffectsTest, TyperIsSilentWhileNobodySeesIt)
{
    constexpr int samplesPerSecond = 8000;
    // A second of silence will do, as the test only asks whether the sound is active. It has to
    // loop, or it could end by itself and the checks would say nothing about the typer.
    auto& clip = World::CreateAsset<AudioClip>("tick", std::vector<std::int16_t>(samplesPerSecond), 1, samplesPerSecond);
    auto& bank = World::CreateAsset<SoundBank>();
    bank.sounds = {{.name = "Hud/TextLoop", .clips = {&clip}, .looping = true}};
    Sound::Load(bank);
    UITextBlock& block = Add("a longer text", {0, 0, 200, 30});
    // Eleven letters a quarter second apart take more than two seconds. Typing is still under way
    // at the checks of this text, the last of them after 1.4 s, so the sound stops because the
    // text is collapsed and not because it is complete.
    block.GetSceneObject().AddComponent<UITextTyper>().charStartTimeOffset = 0.25f;
    Wait(1);
    EXPECT_TRUE(Sound::IsActive("Hud/TextLoop"));
    block.SetVisibility(UIElement::VisibilityType::Collapsed);
    Wait(0.2f);
    EXPECT_FALSE(Sound::IsActive("Hud/TextLoop"));
    block.SetVisibility(UIElement::VisibilityType::Visible);
    Wait(0.2f);
    EXPECT_TRUE(Sound::IsActive("Hud/TextLoop"));
    block.SetText("");
    Wait(0.2f);
    EXPECT_FALSE(Sound::IsActive("Hud/TextLoop")) << "There are no letters any more.";
    // An empty text must not end the typer's work for good: the next one is typed as usual.
    block.SetText("ab");
    Wait(1);
    EXPECT_EQ(Alphas(block), "99");
}

// Hebrew runs from right to left, while the quads lie in the mesh from left to right. The letter
// typed first is therefore the last digit.
TEST_F(TextEffectsTest, TyperBeginsWhereTheTextDoes)
{
    UITextBlock& block = Add("אבגד", {0, 0, 200, 30});
    block.GetSceneObject().AddComponent<UITextTyper>().randomDecodeText = true;
    Wait(0.6f);
    EXPECT_EQ(Alphas(block).front(), '0');
    EXPECT_EQ(Alphas(block).back(), '9');
}

TEST_F(TextEffectsTest, TextsFloatAwayFromTheirPlace)
{
    auto& game = SceneObject::Create("Game").AddComponent<Camera>();
    // Places in the world are seen through this camera, ten units in front of the origin. The
    // letters are laid out for the view of the other one.
    game.GetTransform().SetPosition({0, 0, -10});
    UIMeshSpawner::gameCamera = &game;
    UIMeshSpawner::interfaceCamera = &camera;
    camera.target = nullptr;
    auto& spawner = SceneObject::Create("Messages").AddComponent<UITextSpawner>();
    spawner.fontStyle = &style;
    World::Frame(0);
    ASSERT_EQ(UITextSpawner::GetCurrent(), &spawner);
    const auto spawn = [&](std::string text, Vector3 position, float zBias) {
        // The size stays 1, while alpha falls from 1 to 0 within a life of half a second. After
        // 0.25 s it is 0.5, which Alphas writes as 4.
        spawner.SpawnText({.position = position,
                           .size = AnimationCurve::Linear(0, 1, 1, 1),
                           .direction = {0, 0.5f, 0},
                           .alpha = AnimationCurve::Linear(0, 1, 1, 0),
                           .lifeTime = 0.5f,
                           .zBias = zBias,
                           .text = std::move(text)});
    };
    spawn("+1 2", {}, 0);
    spawn(" ", {}, 0);
    spawn("far", {0, 0, -20}, 0); // Behind the camera.
    spawn("no", {}, -1);
    World::Frame(0.25f);
    const Mesh& mesh = MeshOf(spawner);
    // Only "+1 2" has left quads, three of them. The space has none, "far" is out of view, and a
    // bias of -1 shows nothing either.
    EXPECT_EQ(Alphas(spawner), "444");
    const Vector3 middle = mesh.GetBounds().center - camera.GetTransform().GetPosition();
    // The orthographic size is half the height of the view. A direction counts in such full
    // heights: 0.5 for the whole life makes 0.25 after half of it.
    const float screenHeight = 2 * camera.orthographicSize;
    EXPECT_NEAR(middle.x, 0, 0.01f * screenHeight);
    EXPECT_NEAR(middle.y, 0.25f * screenHeight, 0.02f * screenHeight) << "It has gone half its way.";

    // Those with a bias cover the others, whoever came first.
    spawn("a", {}, 1);
    spawn("b", {}, 0);
    // No time passes, so the older letters keep their 4 and the new ones begin at 9.
    World::Frame(0);
    EXPECT_EQ(Alphas(spawner), "44499");
    spawner.ClearAllParticles();
    World::Frame(0);
    EXPECT_TRUE(mesh.GetVertices().empty());
}

TEST_F(TextEffectsTest, CopiesFollowInTheSamePicture)
{
    UITextBlock& source = Add("one", {0, 0, 200, 30});
    // The copy begins empty, so its three letters can only come from the source.
    UITextBlock& block = Add("", {0, 40, 200, 30});
    block.GetSceneObject().AddComponent<UITextCopy>().copyFrom = &source;
    auto& colours = block.GetSceneObject().AddComponent<UITextColourCopy>();
    colours.copyFrom = &source;
    // The source's first colour goes into the copy's second one; the copy's own first colour stays
    // white.
    colours.copyColour0 = {1, 2};
    source.SetFontColour({1, 0, 0, 1});
    // This one frame has to carry over text and colour and build the mesh. A copy that lagged
    // behind would have no letters yet.
    World::Frame(0);
    EXPECT_EQ(Alphas(block), "999");
    EXPECT_EQ(block.GetFontSecondaryColour(), source.GetFontColour());
    EXPECT_EQ(block.GetFontColour(), Color::white);
    source.SetTextManagerMessage("TX_ONE");
    source.SetVisibility(UIElement::VisibilityType::Hidden);
    World::Frame(0);
    EXPECT_EQ(block.GetTextManagerMessage(), "TX_ONE");
    EXPECT_FALSE(block.GetIsVisibleInHierarchy());
}

TEST_F(TextEffectsTest, NumbersAndTimes)
{
    UITextBlock& counter = Add("", {0, 0, 200, 30});
    SceneObject& object = counter.GetSceneObject();
    // The component does not start while its object is inactive. That way its fields are set
    // before it writes the first number.
    object.SetActive(false);
    auto& numbers = object.AddComponent<UITextBlockNumberGen>();
    numbers.countToMax = true;
    numbers.max = 3;
    numbers.updateFreqency = 0.2f;
    numbers.prefix = "No. ";
    object.SetActive(true);
    std::string shown;
    // The text is read before each frame, so the first entry is there from activation on. One
    // frame later it is still 1. From then on a frame of 0.25 s, longer than the 0.2 s between
    // numbers, brings the next one, and after 3 comes 1 again.
    for (int i = 0; i < 5; ++i) {
        shown += counter.GetText();
        World::Frame(0.25f);
    }
    EXPECT_EQ(shown, "No. 1No. 1No. 2No. 3No. 1");

    UITextBlock& clock = Add("", {0, 40, 200, 30});
    auto& time = clock.GetSceneObject().AddComponent<UITextBlockTime>();
    // The 1.25 seconds are the five frames of the loop above. The time is there as soon as the
    // component is added, without another frame.
    EXPECT_EQ(clock.GetText(), "01/01/20 00:00:01.25");
    time.dateFormat = "yyyy-MM-dd";
    World::Frame(0);
    EXPECT_EQ(clock.GetText(), "2020-01-01");
}

TEST_F(TextEffectsTest, FadesTowardsTheEdges)
{
    auto& window = UIElement::Create<UIDecorator>(&canvas);
    window.SetOffsetXY({100, 0});
    window.SetWidth(200);
    window.SetHeight(30);
    window.SetPivot({0.5f, 0.5f});
    // The window reaches from 100 to 300 and this block from 90 to 490, past both edges.
    UITextBlock& block = Add("iiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiiii", {90, 0, 400, 30});
    auto& fade = block.GetSceneObject().AddComponent<UITextRectFade>();
    fade.BoundsElement = &window;
    fade.FadeWidthLeft = 0.5f;
    World::Frame(0);
    const Mesh& mesh = MeshOf(block);
    for (std::size_t i = 0; i < mesh.GetVertices().size(); ++i) {
        const float x = block.GetTransform().TransformPoint(mesh.GetVertices()[i]).x - 100;
        // x counts from the window's left edge. The left fade takes half the window, 100 units,
        // and the right one 20. The smaller value counts: x = 50 and x = 190 both give 0.5, x =
        // 100 gives 1, and outside the window it is 0.
        EXPECT_NEAR(mesh.GetColors()[i].a, std::clamp(std::min(x / 100, (200 - x) / 20), 0.f, 1.f), 0.01f) << x;
    }
}

TEST_F(TextEffectsTest, LettersMorphToTheirWidthAndBack)
{
    UITextBlock& block = Add("ab", {0, 0, 200, 30});
    World::Frame(0);
    // This has to be a copy, taken before the morpher changes the mesh: later widths are measured
    // against it.
    const std::vector<Vector3> whole(MeshOf(block).GetVertices().begin(), MeshOf(block).GetVertices().end());
    auto& morpher = block.GetSceneObject().AddComponent<UITextBlockMorpher>();
    morpher.speed = 2;
    morpher.morphFrequency = 2; // The second one waits until the first is there.
    const auto part = [&](std::size_t letter) {
        const auto widthOf = [letter](std::span<const Vector3> vertices) { return vertices[letter * 4 + 1].x - vertices[letter * 4].x; };
        return widthOf(MeshOf(block).GetVertices()) / widthOf(whole);
    };
    // A frame of 0.25 s at speed 2 changes a width by 0.5. The first letter is whole after two
    // frames and stays so. The second starts in the fifth, is whole in the sixth and is gone again
    // after two more.
    for (const auto& [first, second] : {std::pair{0.5f, 0.f}, {1, 0}, {1, 0}, {1, 0}, {1, 0.5f}, {1, 1}, {1, 0.5f}, {1, 0}}) {
        World::Frame(0.25f);
        EXPECT_FLOAT_EQ(part(0), first);
        EXPECT_FLOAT_EQ(part(1), second);
    }
}

TEST_F(TextEffectsTest, ModelsAreSeenWithTheirElement)
{
    auto& model = UIElement::Create<UIMesh>(&canvas);
    // The renderer sits on a child, so the model has to reach beyond its own object.
    auto& part = SceneObject::Create("Part", &model.GetTransform()).AddComponent<MeshRenderer>();
    World::Frame(0);
    EXPECT_TRUE(part.IsEnabled());
    model.SetVisibility(UIElement::VisibilityType::Hidden);
    EXPECT_FALSE(part.IsEnabled());
    // The hidden canvas does not keep the renderer off: it comes on again with the model's own
    // visibility. This happens at once, without a frame.
    canvas.SetVisibility(UIElement::VisibilityType::Hidden);
    model.SetVisibility(UIElement::VisibilityType::Visible);
    EXPECT_TRUE(part.IsEnabled());
}

TEST_F(TextEffectsTest, ModelsAreAsLargeAsTheInterface)
{
    auto& model = UIElement::Create<UIMesh>(&canvas);
    Screen::width = 1920;
    Screen::height = 1080;
    // Switched on a second time, the model must not grow again: scaling what is scaled already
    // would give 4 instead of 2.
    for (const bool isActive : {true, false, true}) {
        model.GetSceneObject().SetActive(isActive);
        World::Frame(0);
    }
    EXPECT_EQ(model.GetTransform().GetLocalScale(), Vector3::one * 2);
}
