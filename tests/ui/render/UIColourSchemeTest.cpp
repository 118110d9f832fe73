/*
 * Checks that colour schemes are read from JSON files, kept by name and applied to the elements
 * that a UIBinding ties to their entries. Each test writes its files into a temporary package,
 * loads through a promise and then looks at the scheme or the coloured elements. A scheme must be
 * loaded before Get can return it, since Get itself doesn't load.
 */
#include "ui/render/UIColourScheme.h"

#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/element/UIBinding.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1};

struct UIColourSchemeTest : testing::Test, Interface {
    // The package folder is a member and so exists before this body runs; providers are registered
    // before a test asks for data.
    UIColourSchemeTest() { DataFileManager::Instance()->RegisterProviderFactory(Bind(&PackageFileProvider::Create)); }

    void Write(const std::string& file, std::string_view text) const
    {
        Files::Replace(package.path / "data/Common/UI/ColourSchemes" / file, text);
    }
    static UIColourSchemeManager::Scheme Load(const std::string& name)
    {
        const auto promise = UIColourSchemeManager::LoadViaPromise(name);
        UIColourSchemeManager::Scheme loaded;
        promise.Done(Bind([&](const UIColourSchemeManager::Scheme& scheme) { loaded = scheme; }));
        // Loading goes on during frames, so they are run until the promise settles, but at most
        // 100, lest a stuck one hang the test.
        for (int i = 0; i < 100 && promise.GetState() == Zub::PromiseState::Pending; ++i)
            World::Frame(0.1f);
        // This holds for missing and damaged schemes too: they resolve with null and aren't
        // rejected.
        EXPECT_EQ(promise.GetState(), Zub::PromiseState::Resolved);
        return loaded;
    }

    const TemporaryPackageFolder package;
    const LogCapture log;
};

} // namespace

TEST_F(UIColourSchemeTest, ColoursWhatIsBound)
{
    // Among the useful entries are a null, one without colours and one that nothing is bound to.
    // They must be passed over without stopping the rest.
    Write("Night.json", R"({"scheme": "Night", "entries": [null, {"binding": "All", "colours": [[1, 0, 0, 1]]}, {"binding": "Empty"},
        {"binding": "Title", "colours": [[0, 1, 0, 1], [1, 0, 0, 1], [0, 1, 0, 1]]}, {"binding": "Nobody", "colours": [[1, 1, 1, 1]]}]})");
    auto& canvas = UIElement::Create<UICanvas>(root);
    auto& border = UIElement::Create<UIBorder>(&canvas);
    auto& image = UIElement::Create<UIImage>(&canvas);
    auto& text = UIElement::Create<UITextBlock>(&canvas);
    auto& title = UIElement::Create<UITextBlock>(&canvas);
    auto& untouched = UIElement::Create<UIBorder>(&canvas);
    // A canvas and a null element are bound as well, and neither may disturb the others.
    canvas.GetSceneObject().AddComponent<UIBinding>().bindings = {
        {"All", &border}, {"All", &image}, {"All", &text}, {"All", &canvas}, {"All", nullptr}, {"Title", &title}, {"Empty", &untouched}};
    const Color secondary = text.GetFontSecondaryColour();

    const auto scheme = Load("Night");
    ASSERT_TRUE(scheme);
    scheme->Apply(*root);
    EXPECT_EQ(border.GetVertexColour(), red);
    EXPECT_EQ(image.GetVertexColour(), red);
    EXPECT_EQ(text.GetFontColour(), red);
    // With a single colour in its entry, a text keeps its secondary one. The title has three,
    // which go to the first, secondary and tertiary colour in this order.
    EXPECT_EQ(text.GetFontSecondaryColour(), secondary);
    EXPECT_EQ(title.GetFontColour(), green);
    EXPECT_EQ(title.GetFontSecondaryColour(), red);
    EXPECT_EQ(title.GetFontTertiaryColour(), green);
    EXPECT_EQ(untouched.GetVertexColour(), Color::white);
}

TEST_F(UIColourSchemeTest, AreLoadedOnce)
{
    Write("Night.json", R"({"scheme": "Night"})");
    Write("Damaged.json", R"({"scheme": [)");
    Files::Replace(package.path / "data/Secret.json", R"({"scheme": "Secret"})");
    EXPECT_FALSE(UIColourSchemeManager::Get("Night"));
    const auto night = Load("Night");
    ASSERT_TRUE(night);
    // Case doesn't matter in names, so this is the same scheme and not a second copy.
    EXPECT_EQ(Load("NIGHT"), night);
    EXPECT_EQ(UIColourSchemeManager::Get("night"), night);

    // The last name leads up to data/Secret.json, which exists, but a name must not leave the
    // folder of the schemes.
    for (const char* name : {"", "none", "Damaged", "Missing", "../../../Secret"}) {
        EXPECT_FALSE(Load(name)) << name;
        EXPECT_FALSE(UIColourSchemeManager::Get(name)) << name;
    }
    Write("Missing.json", R"({"scheme": "Missing"})");
    EXPECT_FALSE(Load("Missing")) << "It isn't asked for again.";
}
