/*
 * Checks the life of a character figure, from loading its skin through pooling and reset to
 * unloading, and then how CharacterSkinEditor exchanges parts on a living figure. Load must have
 * finished before Instantiate yields a figure, so the tests await each handle. Two helpers carry
 * most of the checks: Describe writes a figure's visible state as text, to compare it with a fresh
 * one, and CountReferences adds up the asset references, to show that an unload gives back what a
 * load took.
 */
#include "world/characters/CharacterSkinFactory.h"

#include "core/Layers.h"
#include "core/ObjectPoolManager.h"
#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharacterAvatarRoot.h"
#include "world/characters/CharacterSkinEditor.h"
#include "world/characters/CharacterSkinInstance.h"

namespace
{

class CharacterSkinFactoryTest : public testing::Test
{
protected:
    static void Await(const std::shared_ptr<ZubYieldInstruction>& handle) { SampleFigures::Await(*handle); }
    // Throws when there is no figure, because the ASSERT macros of GoogleTest can't be used in a
    // function that returns a value.
    static CharacterSkinInstance& Take(CharacterSkinFactory& factory)
    {
        CharacterSkinInstance* figure = factory.Instantiate(static_cast<int>(Layers::Default), "");
        if (!figure)
            throw std::logic_error("There is no figure.");
        return *figure;
    }
    // The sum runs over the assets of the whole manager, so tests compare it with a count they
    // took earlier, not with zero.
    static int CountReferences()
    {
        int references = 0;
        for (const auto& asset : AssetManager::Instance()->AssetRefArray())
            references += asset->AssetRefCount();
        return references;
    }
    /// All that a user may have changed.
    static std::string Describe(CharacterSkinInstance& figure)
    {
        // Hidden renderers are included, since hiding is one of the changes to be found. Of the
        // bounds only their presence is noted, not their values.
        std::string text;
        for (const auto* renderer : figure.GetSceneObject().GetComponentsInChildren<SkinnedMeshRenderer>(true)) {
            text += fmt::format("{}{}{}{}{} ", renderer->IsEnabled(), renderer->updateWhenOffscreen, renderer->GetCastShadows(),
                                renderer->receiveShadows, renderer->localBounds.has_value());
            for (const Material* material : renderer->materials)
                text += fmt::format("{} {} {} {} ", material->GetName(), material->GetKeywords().size(), material->GetColor("_Color").r,
                                    material->IsPassEnabled(CharacterSkinInstance::outlinePass));
        }
        return text;
    }

    // Declared first and so destroyed last, after the log capture.
    const SampleFigures sample;
    const LogCapture log;
};

TEST_F(CharacterSkinFactoryTest, PutsAFigureTogether)
{
    // The head comes from one skin and the body from another, which makes the factory build a
    // compound.
    const auto factory = std::make_shared<CharacterSkinFactory>("squadMila_Head+squadBruno_Body");
    EXPECT_TRUE(factory->AssetExists());
    // The skin is known to exist, but nothing is loaded yet.
    EXPECT_EQ(factory->Instantiate(), nullptr);
    Await(factory->Load());
    CharacterSkinInstance& figure = Take(*factory);
    EXPECT_EQ(figure.BodyPartIDs(), (std::vector<std::string>{"Head", "Body", "Legs"}));
    EXPECT_TRUE(figure.GetAnimator());
    const Transform* head = figure.BoneTransform(CharacterSkinInstance::BoneID("Head"));
    ASSERT_TRUE(head);
    EXPECT_TRUE(head->IsChildOf(&figure.AvatarRoot()->GetTransform()));
    ASSERT_EQ(figure.SkinnedMeshRenderers().size(), 3);
    // The parts must hang on the bones of the avatar, not on those they were loaded with, or they
    // wouldn't follow its animation.
    for (const SkinnedMeshRenderer* renderer : figure.SkinnedMeshRenderers())
        for (const Transform* bone : renderer->bones)
            EXPECT_TRUE(bone->IsChildOf(&figure.AvatarRoot()->GetTransform())) << bone->GetName();
    EXPECT_EQ(figure.GetFirstSkinnedMeshRenderer()->GetMaterial()->GetName(), "Wool") << "Otto has one like it, but of another colour.";

    // Effects of one figure don't touch another.
    CharacterSkinInstance& other = Take(*factory);
    figure.flashColor = Color::white;
    figure.ShowFlash(true);
    // A flash shows as a keyword on the material, so an empty set means that there is none.
    const auto isFlashing = [](CharacterSkinInstance& each) { return !each.Materials().front()->GetKeywords().empty(); };
    EXPECT_FALSE(isFlashing(other));
    // White starts with an alpha of 1. After 16 steps it has reached 0, but the keyword is still
    // set, and it takes the 17th step to remove it.
    for (int i = 0; i < 16; ++i)
        figure.FadeFlashColour();
    EXPECT_TRUE(isFlashing(figure) && figure.flashColor.a == 0);
    figure.FadeFlashColour();
    EXPECT_FALSE(isFlashing(figure));
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST_F(CharacterSkinFactoryTest, GivesItsFiguresBackAsNew)
{
    const auto factory = std::make_shared<CharacterSkinFactory>("guard_1");
    Await(factory->Load());
    // This figure is never given back, so the description comes from one that no change has
    // touched.
    const std::string asNew = Describe(Take(*factory));
    std::vector<Ref<CharacterSkinInstance>> figures;
    for (int round = 0; round < 2; ++round) {
        using Figure = CharacterSkinInstance;
        // Each entry alters one thing that Describe can see. A new setting that users can change
        // on a figure needs an entry here and a place in Describe.
        void (*const changes[])(Figure&) = {
            [](Figure& figure) { figure.ShowOutline(true); },
            [](Figure& figure) { figure.ShowFlash(true); },
            [](Figure& figure) { figure.EnableWaveMaterials(true); },
            [](Figure& figure) { figure.Show(false); },
            [](Figure& figure) { figure.Show(false, {"Head", "Hat"}); },
            [](Figure& figure) { figure.SetSkinBounds({}); },
            [](Figure& figure) { figure.SetSkinUpdateOffscreen(true); },
            [](Figure& figure) { figure.SetShadowCastReceive(false, false); },
            [](Figure& figure) { figure.Materials().front()->SetColor("_Color", Color::white); },
        };
        for (const auto& change : changes) {
            CharacterSkinInstance& figure = Take(*factory);
            change(figure);
            // Without this check a change that Describe can't see would pass the comparison below
            // and prove nothing.
            EXPECT_NE(Describe(figure), asNew);
            CharacterSkinFactory::Destroy(figure);
            // Taken right after the return, so that the pool hands out the very figure that was
            // changed.
            CharacterSkinInstance& next = Take(*factory);
            EXPECT_EQ(&next, &figure) << "It comes from the pool.";
            EXPECT_EQ(Describe(next), asNew);
            figures.emplace_back(&next);
            CharacterSkinFactory::Destroy(next);
        }
        // The second round has to start with new figures. They must look untouched as well, so no
        // change may have reached the prefab or a material that it shares.
        ObjectPoolManager::ReleaseAllPools(); // The session ends.
    }
    EXPECT_EQ(Describe(Take(*factory)), asNew);
}

TEST_F(CharacterSkinFactoryTest, UnloadsWithTheLastOfItsUsers)
{
    const int before = CountReferences();
    const auto factory = std::make_shared<CharacterSkinFactory>("sniper_3");
    // Two loads count as two users. The Ref turns false once the figure is destroyed, which is how
    // the end of the figure is seen below.
    const Ref<CharacterSkinInstance> figure = [&] {
        Await(factory->Load());
        Await(factory->Load());
        return &Take(*factory);
    }();
    EXPECT_FALSE(factory->Unused());
    // One user is left, so both the figure and the prefab must stay.
    Await(factory->Unload());
    EXPECT_TRUE(figure && factory->Prefab());
    EXPECT_EQ(factory->LoadedRefs(), 1);
    Await(factory->Unload());
    EXPECT_FALSE(figure || factory->Prefab());
    EXPECT_EQ(CountReferences(), before);
    // One unload too many must not take the count below 0.
    Await(factory->Unload());
    EXPECT_EQ(factory->LoadedRefs(), 0);

    Await(factory->Load());
    EXPECT_TRUE(factory->Instantiate()) << "It can be loaded anew.";
    // A single release gives up the references at once, whatever the count of users.
    factory->Release();
    EXPECT_EQ(CountReferences(), before);
    Await(factory->Load());
    EXPECT_TRUE(factory->Instantiate()) << "Also after a release.";
    // The second unload is again one too many and must not give back references twice.
    for (int i = 0; i < 2; ++i)
        Await(factory->Unload());
    EXPECT_EQ(CountReferences(), before);
}

TEST_F(CharacterSkinFactoryTest, HasNothingForAnUnknownSkin)
{
    // Loading an unknown skin must still come to an end, or the wait would not return.
    const auto factory = std::make_shared<CharacterSkinFactory>("nobody");
    Await(factory->Load());
    EXPECT_EQ(factory->Instantiate(), nullptr);
    EXPECT_TRUE(log.Has("There is no skin for nobody"));
}

TEST_F(CharacterSkinFactoryTest, ExchangesPartsInPlace)
{
    const auto editor = std::make_shared<CharacterSkinEditor>("squadMila_Head+squadMila_Body");
    const int before = CountReferences();
    Await(editor->Load());
    // The count with two squad parts loaded. An exchange has to end at the same number, taking
    // references for the new part and dropping those of the old.
    const int loaded = CountReferences();
    auto* figure = dynamic_cast<CharacterSkinEditorInstance*>(editor->Instantiate());
    ASSERT_TRUE(figure);
    EXPECT_EQ(figure->Editor(), editor);
    // The figure is moved, given a layer and outlined as a user might do, so the exchange meets
    // one that is no longer in its first state.
    figure->GetTransform().SetParent(nullptr);
    figure->GetSceneObject().SetLayer(static_cast<int>(Layers::ZubUI_Character));
    figure->ShowOutline(true);
    // Finds a part by the start of its renderer's name. The cast is unchecked and holds because
    // these parts are skinned; a missing part ends the test with an exception.
    const auto getMesh = [&](std::string_view part) {
        for (const Renderer* renderer : figure->Renderers())
            if (renderer->GetName().starts_with(part))
                return static_cast<const SkinnedMeshRenderer*>(renderer)->mesh.Get();
        throw std::logic_error("There is no such part.");
    };
    // Kept for its address alone. The mesh may be gone after the exchange, so it must not be read
    // then.
    const Mesh* head = getMesh("Head");

    Await(editor->RefreshSkin({{"Head", "squadOtto_Head"}, {"Body", "squadMila_Body"}}));
    // The figure itself stays the same object, so whoever holds it needn't fetch it again.
    EXPECT_EQ(editor->Instantiate(), figure);
    EXPECT_NE(getMesh("Head"), head);
    EXPECT_EQ(figure->Renderers().size(), 3) << "The old parts are gone.";
    EXPECT_EQ(CountReferences(), loaded);
    // New parts have to take over the layer of the figure.
    for (const Renderer* renderer : figure->Renderers())
        EXPECT_EQ(renderer->GetSceneObject().GetLayer(), static_cast<int>(Layers::ZubUI_Character));

    // The skin is given for Body alone and replaces the whole earlier selection, the head
    // included.
    Await(editor->RefreshSkin({{"Body", "squadMila_BodyFP"}}));
    EXPECT_EQ(figure->BodyPartIDs(), (std::vector<std::string>{"BodyFP", "Body", "Legs"})) << "A single skin will do.";
    Await(editor->Unload());
    EXPECT_EQ(editor->Instantiate(), nullptr);
    EXPECT_EQ(CountReferences(), before);
}

TEST_F(CharacterSkinFactoryTest, ExchangesWhatHangsOnBonesWithItsPart)
{
    const auto mila = AssetManager::LoadAsset("characters/squad/Mila.json", true);
    Await(mila);
    // The feather goes into the loaded asset before the editor loads it, so that the figure is
    // built with it. It asks to be moved to the bone Head.
    SceneObject& feather = SceneObject::CreateTemplate("Feather");
    feather.AddComponent<MoveObjectToRig>().targetBoneName = "Head";
    feather.GetTransform().SetParent(&mila->GetAsset<SceneObject>()->GetTransform());
    const auto editor = std::make_shared<CharacterSkinEditor>("squadMila_Head+squadMila_Body");
    Await(editor->Load());
    // Counts the pieces that hang directly on the head bone; each comparison adds 0 or 1.
    const auto countFeathers = [&] {
        int feathers = 0;
        auto* figure = dynamic_cast<CharacterSkinEditorInstance*>(editor->Instantiate());
        for (const auto* piece : figure->GetSceneObject().GetComponentsInChildren<MoveObjectToRig>(true))
            feathers += piece->GetTransform().GetParent() == figure->BoneTransform(CharacterSkinInstance::BoneID("Head"));
        return feathers;
    };
    EXPECT_EQ(countFeathers(), 1);
    // The feather sits under the rig and not under its part, so removing the part's renderer alone
    // would leave it behind.
    Await(editor->RefreshSkin({{"Head", "squadOtto_Head"}, {"Body", "squadMila_Body"}}));
    EXPECT_EQ(countFeathers(), 0);
    // Bringing the part back gives one feather again, not two.
    Await(editor->RefreshSkin({{"Head", "squadMila_Head"}, {"Body", "squadMila_Body"}}));
    EXPECT_EQ(countFeathers(), 1);
}

TEST_F(CharacterSkinFactoryTest, LeavesItsMaterialsToWhatAFigureHolds)
{
    const auto editor = std::make_shared<CharacterSkinEditor>("squadMila_Head+squadMila_Body");
    Await(editor->Load());
    auto& figure = dynamic_cast<CharacterSkinInstance&>(*editor->Instantiate());
    SceneObject& weapon = SceneObject::Create("Weapon", figure.BoneTransform(CharacterSkinInstance::BoneID("R_Hand_Prop")));
    auto& renderer = weapon.AddComponent<MeshRenderer>();
    // A copy of the figure's own material: equal in content but another object, so a mix-up by
    // looks would show.
    Material& steel = World::CreateAsset<Material>(*figure.Materials().front());
    renderer.SetMaterial(&steel);

    Await(editor->RefreshSkin({{"Head", "squadOtto_Head"}, {"Body", "squadMila_Body"}}));
    // Taken off the hand first, so that the weapon doesn't end with the figure.
    weapon.GetTransform().SetParent(nullptr);
    Await(editor->Unload());
    EXPECT_EQ(renderer.materials.at(0).Get(), &steel);
}

} // namespace
