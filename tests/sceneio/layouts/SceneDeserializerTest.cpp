/*
 * Checks how a layout and its skins go from JSON files to a SceneObject below the deserializer
 * that asked for it. The fixture fills a temporary package, Make sets up a deserializer on an
 * object of its own, and Load starts the promise and runs frames until it settles. The tests then
 * look at the object, at the skins UIManager holds and at the reference counts. The cached layout,
 * the loading hooks and useLocalUIDeserialize are static, so one load can affect the next, and the
 * order of steps within a test matters.
 */
#include "sceneio/layouts/SceneDeserializer.h"

#include "core/ContentAsset.h"
#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "sceneio/layouts/XSceneDeserializer.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/root/UIManager.h"

namespace
{

struct SceneDeserializerTest : testing::Test, Interface {
    SceneDeserializerTest()
    {
        DataFileManager::Instance()->RegisterProviderFactory(Bind(&PackageFileProvider::Create));
        // Title's "p" is the "i" of Offer, which makes Title the one child that is counted in the
        // copies.
        Write("Layouts/Offer.json", R"({"g": [{"n": "Offer", "i": 1, "c": [{"t": "UIRoot", "p": {"skin": "Gold"}}]},
                                              {"n": "Title", "i": 2, "p": 1}]})");
        Write("Layouts/Banner.json", R"({"root": true, "g": [{"n": "Banner", "i": 1, "c": [{"t": "UIRoot"}]}]})");
        // Gold has only Frame itself and gets Back from Metal, so loading it takes both files.
        Write("Skins/Gold.json", R"({"name": "Gold", "derivedFrom": "Metal", "styles": [{"name": "Frame", "texture": "Frame.png"}]})");
        Write("Skins/Metal.json", R"({"name": "Metal", "styles": [{"name": "Back", "texture": "Back.png"}]})");
    }

    void Write(const std::string& file, std::string_view text) const { Files::Replace(package.path / "data/Common/UI" / file, text); }

    static SceneDeserializer& Make(const std::string& layout, const std::string& skin = "")
    {
        auto& deserializer = SceneObject::Create("Place").AddComponent<SceneDeserializer>();
        deserializer.SetLayoutID(layout);
        deserializer.SetOverrideSkin(skin);
        return deserializer;
    }
    static void Wait(const Zub::Promise<Ref<SceneObject>>& promise)
    {
        // At most 100 frames of 0.1, or 10 units of game time, so a promise that stays pending
        // ends in a failed expectation and not in a hang.
        for (int i = 0; i < 100 && promise.GetState() == Zub::PromiseState::Pending; ++i)
            World::Frame(0.1f);
    }
    /// Null if it was rejected.
    static SceneObject* Load(SceneDeserializer& deserializer)
    {
        const auto promise = deserializer.Deserialize(std::make_shared<XSceneDeserializer>());
        Ref<SceneObject> loaded;
        promise.Done(Bind([&](const Ref<SceneObject>& object) { loaded = object; }), Bind([](int) {}));
        Wait(promise);
        // Every failure is expected to reject with 1 and success to leave 0, so callers need only
        // look at the pointer.
        EXPECT_EQ(promise.GetRejectError(), loaded ? 0 : 1);
        return loaded;
    }

    const TemporaryPackageFolder package;
    LogCapture log;
};

TEST_F(SceneDeserializerTest, TheSecondTimeALayoutIsCopied)
{
    // In this mode the styles get no loadedTexture, so the test needs no texture hook.
    XSceneDeserializer::useLocalUIDeserialize = true;
    SceneDeserializer& first = Make("Offer");
    const SceneObject* offer = Load(first);
    ASSERT_TRUE(offer) << log.lines.back().second;
    EXPECT_EQ(offer->GetTransform().GetParent(), &first.GetTransform());
    EXPECT_FALSE(offer->IsActiveSelf());

    // The file holds no objects from here on, so only a layout kept in memory can make the second
    // load succeed.
    Write("Layouts/Offer.json", "{}");
    SceneDeserializer& second = Make("Offer", "Metal");
    const SceneObject* copy = Load(second);
    ASSERT_TRUE(copy);
    EXPECT_NE(copy, offer);
    EXPECT_EQ(copy->GetName(), "Offer");
    EXPECT_EQ(copy->GetTransform().GetParent(), &second.GetTransform());
    EXPECT_EQ(copy->GetTransform().GetChildren().size(), 1);
    // The override reaches the copy alone; the first object keeps the skin its JSON names.
    EXPECT_EQ(copy->RequireComponent<UIRoot>().GetSkin(), "Metal");
    EXPECT_EQ(offer->RequireComponent<UIRoot>().GetSkin(), "Gold");

    // Banner takes the place of Offer in the cache, so the next load of Offer has to read the
    // emptied file and is rejected.
    EXPECT_TRUE(Load(Make("Banner")));
    EXPECT_FALSE(Load(Make("Offer"))) << "Only the last one is kept.";
    SceneDeserializer::DestroyCachedLayout();
    // Were Banner still cached, it would load in spite of its empty file.
    Write("Layouts/Banner.json", "");
    EXPECT_FALSE(Load(Make("Banner")));
}

TEST_F(SceneDeserializerTest, WhatFailsLeavesNothing)
{
    Write("Layouts/Cut.json", R"({"g": [{"n": "Cut")");
    Write("Layouts/Bare.json", R"({"g": [{"n": "Bare"}]})");
    Write("Skins/Snake.json", R"({"name": "Snake", "derivedFrom": "Tail"})");
    Write("Skins/Tail.json", R"({"name": "Tail", "derivedFrom": "Snake"})");
    Write("Skins/Torn.json", R"({"name": )");
    // This lands in data/Common, one folder above UI, which is where "../../Secret" leads from
    // Layouts. It's a complete layout with a UIRoot, so only its path can be the reason for
    // rejecting it.
    Write("../Secret.json", R"({"g": [{"n": "Secret", "c": [{"t": "UIRoot"}]}]})");
    const auto expectNothing = [](const std::string& layout, const std::string& skin) {
        SceneDeserializer& deserializer = Make(layout, skin);
        EXPECT_FALSE(Load(deserializer)) << layout << skin;
        // A rejected load must not leave a half-built object below the deserializer either.
        EXPECT_TRUE(deserializer.GetTransform().GetChildren().empty());
    };
    for (const char* layout : {"", "Missing", "Cut", "Bare", "../../Secret", "..\\..\\Secret"})
        expectNothing(layout, "");
    // Offer itself is intact, so each rejection comes from the skin: a circle of bases, cut JSON,
    // no file, or a path in place of a name.
    for (const char* skin : {"Snake", "Torn", "Missing", "../Skins/Metal"})
        expectNothing("Offer", skin);
    EXPECT_FALSE(UIManager::GetSkin("Snake"));
    // No frame runs in between, so a null deserializer has to be rejected at once.
    EXPECT_EQ(Make("Offer").Deserialize(nullptr).GetRejectError(), 1);

    SceneDeserializer& gone = Make("Banner");
    const auto promise = gone.Deserialize(std::make_shared<XSceneDeserializer>());
    // The object goes while its load is under way. The promise still has to settle, or whoever
    // waits for it would wait forever.
    World::DestroyImmediate(&gone.GetSceneObject());
    promise.Catch(Bind([](int) {}));
    Wait(promise);
    EXPECT_EQ(promise.GetRejectError(), 1);
}

TEST_F(SceneDeserializerTest, SkinsComeWithTheirTextures)
{
    // Static, because the hook has no captures and stays set when the test's locals are gone.
    static std::string missing;
    XSceneDeserializer::loadRemoteTexture = Bind([](const UISkin& skin, const UISkin::UIStyle& style) {
        Texture* texture = nullptr;
        if (skin.ContentID(style) != missing)
            texture = &World::CreateAsset<Texture2D>(1, 1, Texture::Format::Color);
        // A texture that can't be had arrives as a fulfilled promise with null, so the loader has
        // to check the value and not just the state.
        return Zub::Promise<Ref<Texture>>::Resolved(texture);
    });
    missing = "Server/data/Common:Gold:Frame";
    EXPECT_FALSE(Load(Make("Offer"))) << "Though its base has all of its own.";
    // Metal was complete, but it was loaded only for Gold and must not outlast Gold's failure.
    EXPECT_FALSE(UIManager::GetSkin("Metal"));
    missing = "";
    SceneObject* offer = Load(Make("Offer"));
    ASSERT_TRUE(offer);
    EXPECT_TRUE(UIManager::GetSkin("Gold")->GetStyle("Back")->loadedTexture);
    offer->SetActive(true);
    // Gold goes with the object that used it, and Metal goes with Gold, without a frame in
    // between.
    World::DestroyImmediate(offer);
    EXPECT_FALSE(UIManager::GetSkin("Gold"));
    EXPECT_FALSE(UIManager::GetSkin("Metal"));

    XSceneDeserializer::useLocalUIDeserialize = true;
    ASSERT_TRUE(Load(Make("Offer")));
    // The hook is still set and would deliver a texture, so the empty field shows that local mode
    // passes it by.
    EXPECT_FALSE(UIManager::GetSkin("Gold")->GetStyle("Back")->loadedTexture);
}

/// Each copy needs them, whoever of the others is gone.
TEST_F(SceneDeserializerTest, AssetsStayAsLongAsTheLayout)
{
    // Counts as loaded although it has no asset to give. Nothing here raises users, so the single
    // load must be matched by a single UnloadAsset: 1 becomes 0, while one call per copy would end
    // below zero.
    struct Pack : ContentAsset {
        Object* Asset() const override { return nullptr; }
        bool Error() const override { return false; }
        bool UnloadAsset() override { return --users == 0; }
        int users = 1;
    };
    static std::shared_ptr<Pack> pack;
    pack = std::make_shared<Pack>();
    ContentAsset::load =
        Bind([](const std::string& path) -> std::shared_ptr<ContentAsset> { return path == "paint.json" ? pack : nullptr; });
    Write("Layouts/Shop.json", R"({"g": [{"n": "Shop", "c": [{"t": "UIRoot"},
                                            {"t": "MeshRenderer", "p": {"mat": ["paint.json"]}},
                                            {"t": "MeshFilter", "p": {"m": {"n": "Sign"}}}]}]})");
    SceneObject* first = Load(Make("Shop"));
    SceneObject* second = Load(Make("Shop"));
    World::DestroyImmediate(first);
    SceneDeserializer::DestroyCachedLayout();
    // Gives a release that comes too early the time to show: the first copy and the cached layout
    // are gone, but the second copy still needs the pack and the mesh.
    World::Frame(0.1f);
    EXPECT_EQ(pack->users, 1);
    const Ref<Mesh> sign = second->RequireComponent<MeshFilter>().mesh;
    EXPECT_TRUE(sign);
    World::DestroyImmediate(second);
    // The release may take up to two frames after the object is destroyed.
    for (int i = 0; i < 2; ++i)
        World::Frame(0.1f);
    EXPECT_FALSE(sign) << "It's the layout's own.";
    EXPECT_EQ(pack->users, 0);
}

} // namespace
