/*
 * Fades a panel with pictures, text and a 3D model and compares the alpha of each with what it
 * should be at that time. A fade multiplies the alpha that a thing had before, so every expected
 * value is that original times the progress of the fade. The fader must therefore keep the
 * originals through fades that are broken off, nested or disabled. Time passes only through the
 * frames the tests run, which makes the progress exact.
 */
#include "ui/framework/motion/UIFader.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/motion/UI3DScaler.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIGradient.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

using enum EasingFunctions::EaseType;

namespace
{

/// A panel with one of everything that fades.
struct Fading : Interface {
    Fading()
    {
        border.SetVertexColour({1, 0, 0, 0.8f});
        image.SetVertexColour({0, 1, 0, 1});
        // The image is switched off and still has to fade, so that it's right when it is shown
        // again.
        image.GetSceneObject().SetActive(false);
        gradient.SetTintColour({1, 1, 1, 0.6f});
        text.SetFontColour({0, 0, 1, 0.5f});
        SceneObject& holder = SceneObject::Create("Holder", &panel.GetTransform());
        holder.AddComponent<UI3DScaler>();
        model = &SceneObject::Create("Model", &holder.GetTransform()).AddComponent<MeshRenderer>();
        // Both slots show the same material, so a fader that changed it once for each slot would
        // fade it twice.
        model->materials = {&shared, &shared};
        shared.SetColor("_Color", {1, 1, 1, 0.4f});
        World::Frame(0);
    }
    /// What everything shows, the model twice.
    std::vector<float> GetAlphas() const
    {
        return {border.GetVertexColour().a,
                image.GetVertexColour().a,
                gradient.GetTintColour().a,
                text.GetFontColour().a,
                text.GetFontSecondaryColour().a,
                model->materials[0]->GetColor("_Color").a,
                model->materials[1]->GetColor("_Color").a};
    }
    void Expect(std::array<float, 7> expected, const char* when) const
    {
        const std::vector<float> alphas = GetAlphas();
        for (std::size_t i = 0; i < expected.size(); ++i)
            EXPECT_NEAR(alphas[i], expected[i], 1e-5f) << when << " " << i;
    }

    // The order matters: the children are created in the panel, and the fader is added to its
    // object. All of them exist before the constructor's body sets their colours.
    UICanvas& panel = UIElement::Create<UICanvas>(root);
    UIBorder& border = UIElement::Create<UIBorder>(&panel);
    UIImage& image = UIElement::Create<UIImage>(&panel);
    UIGradient& gradient = UIElement::Create<UIGradient>(&panel);
    UITextBlock& text = UIElement::Create<UITextBlock>(&panel);
    Material& shared = World::CreateAsset<Material>(*Shader::Find("Lit"));
    MeshRenderer* model = nullptr;
    UIFader& fader = panel.GetSceneObject().AddComponent<UIFader>();
};

} // namespace

TEST(UIFaderTest, FadesEverythingAfterTheDelay)
{
    Fading ui;
    int completed = 0;
    ui.fader.OnComplete(Bind([&] { ++completed; }));
    // From 0 to 1 within 0.5 seconds, after a delay of 0.25. The start value shows before any
    // frame has run, so nothing flashes up during the delay.
    ui.fader.BeginFade(Linear, 0, 1, 0.5f, 0.25f);
    ui.Expect({0, 0, 0, 0, 0, 0, 0}, "at once");
    World::Frame(0.25f);
    ui.Expect({0, 0, 0, 0, 0, 0, 0}, "after the delay");
    World::Frame(0.25f);
    // Half of each original: 0.8 becomes 0.4, 0.6 becomes 0.3 and the model's 0.4 becomes 0.2.
    ui.Expect({0.4f, 0.5f, 0.3f, 0.25f, 0.25f, 0.2f, 0.2f}, "half way");
    // The model fades by means of materials of its own, while the shared one keeps its alpha.
    EXPECT_EQ(ui.shared.GetColor("_Color").a, 0.4f) << "Others may show it.";
    EXPECT_EQ(completed, 0);
    World::Frame(0.25f);
    // One frame more than the fade needs, to see that completion isn't reported twice.
    World::Frame(0.25f);
    ui.Expect({0.8f, 1, 0.6f, 0.5f, 0.5f, 0.4f, 0.4f}, "at the end");
    EXPECT_EQ(completed, 1);

    ui.fader.BeginFade(Linear, 1, 0, 1, 0);
    World::Frame(0.5f);
    // Disabled half way through, the fader gives everything back instead of leaving it half faded.
    ui.fader.SetEnabled(false);
    ui.Expect({0.8f, 1, 0.6f, 0.5f, 0.5f, 0.4f, 0.4f}, "disabled");
}

TEST(UIFaderTest, FindsBackToWhatEverythingWas)
{
    Fading ui;
    for (int i = 0; i < 3; ++i) { // Out and in again, as a dialog does, also before it's over.
        ui.fader.BeginFade(Linear, 1, 0, 0.1f, 0);
        // The last fade out is broken off at one half. If the next fade took what it finds for the
        // original, the border would end at 0.4 instead of 0.8.
        World::Frame(i == 2 ? 0.05f : 0.1f);
        ui.fader.BeginFade(Linear, 0, 1, 0.1f, 0);
        World::Frame(0.1f);
        ui.Expect({0.8f, 1, 0.6f, 0.5f, 0.5f, 0.4f, 0.4f}, "faded in");
    }
    ui.fader.BeginFade(Linear, 0, 1, 1, 0);
    World::Frame(0.1f);
    World::Frame(0.15f);
    ui.border.SetVertexColour({1, 1, 1, 0.6f}); // What others set, counts from then on.
    World::Frame(0.25f);
    // 0.1 + 0.15 + 0.25 seconds are half of the fade, so the new alpha of 0.6 shows as 0.3.
    EXPECT_NEAR(ui.border.GetVertexColour().a, 0.3f, 1e-5f);
    ui.fader.RestoreOriginalMaterialColours();
    // Restoring goes back to the value set during the fade, not to the 0.8 from before it.
    EXPECT_EQ(ui.border.GetVertexColour().a, 0.6f);
}

TEST(UIFaderTest, FadesWhatItsModeSays)
{
    Fading ui;
    ui.fader.SetMode(UIFader::Mode::UISingle);
    // Without a duration the end value is reached in the next frame.
    ui.fader.BeginFade(Linear, 1, 0, 0, 0);
    World::Frame(0.1f);
    EXPECT_EQ(ui.border.GetVertexColour().a, 0.8f) << "The panel itself shows nothing.";
    ui.fader.SetMode(UIFader::Mode::MeshRenderer);
    ui.fader.BeginFade(Linear, 1, 0.5f, 0, 0);
    World::Frame(0.1f);
    EXPECT_EQ(ui.border.GetVertexColour().a, 0.8f);
    // In this mode only the model fades, to half of its 0.4, and the border is left alone.
    EXPECT_EQ(ui.model->materials[1]->GetColor("_Color").a, 0.2f);

    int completed = 0;
    ui.fader.SetMode(UIFader::Mode::UI);
    // Fading out is switched off, so nothing gets darker, but whoever waits for the end must still
    // be told.
    ui.fader.fadeOut = false;
    ui.fader.OnComplete(Bind([&] { ++completed; }));
    ui.fader.BeginFade(Linear, 1, 0, 0.1f, 0);
    World::Frame(0.1f);
    EXPECT_EQ(ui.border.GetVertexColour().a, 0.8f);
    EXPECT_EQ(completed, 1);
    World::DestroyImmediate(&ui.border.GetSceneObject());
    // One of the things it has faded is gone by now. The fader must get through this and its own
    // end without touching it.
    ui.fader.BeginFade(Linear, 0, 1, 1, 0);
}

TEST(UIFaderTest, ACardFadesInWithinADialogThatDoes)
{
    Fading ui;
    UIFader& card = ui.border.GetSceneObject().AddComponent<UIFader>();
    ui.fader.BeginFade(Linear, 0, 1, 0.5f, 0);
    World::Frame(0.1f);
    card.BeginFade(Linear, 0, 1, 0.5f, 0);
    World::Frame(0.1f);
    World::Frame(0.1f);
    // Both fades multiply: the panel is 0.3 of 0.5 seconds along and the card 0.2 of 0.5, which
    // makes 0.6 and 0.4 of the original 0.8.
    EXPECT_NEAR(ui.border.GetVertexColour().a, 0.8f * 0.6f * 0.4f, 1e-5f);
    for (int i = 0; i < 10; ++i)
        World::Frame(0.1f);
    EXPECT_NEAR(ui.border.GetVertexColour().a, 0.8f, 1e-5f);
    card.BeginFade(Linear, 1, 0, 0, 0); // The card goes, then the dialog comes again.
    World::Frame(0.1f);
    ui.fader.BeginFade(Linear, 0, 1, 0.1f, 0);
    World::Frame(0.1f);
    // The card faded itself out, and the dialog's fade must not bring it back. Only restoring the
    // card's own fade does.
    EXPECT_EQ(ui.border.GetVertexColour().a, 0);
    card.RestoreOriginalMaterialColours();
    EXPECT_NEAR(ui.border.GetVertexColour().a, 0.8f, 1e-5f);
}

TEST(UIFaderTest, LoadingAScreenTakesNothingFromItsFade)
{
    Fading ui;
    ui.fader.BeginFade(Linear, 0, 1, 0.2f, 0);
    World::Frame(0.5f); // As long as the frame before took, in which it was loaded.
    // Counted in full, this frame would end a fade of 0.2 seconds before anybody saw it. It counts
    // for nothing, and the 0.1 after it makes one half.
    EXPECT_EQ(ui.border.GetVertexColour().a, 0);
    World::Frame(0.1f);
    EXPECT_NEAR(ui.border.GetVertexColour().a, 0.8f * 0.5f, 1e-5f);
}
