/*
 * Loads the "Characters" scene and drives its figures by keys, reading the outcome from materials,
 * bone heights and renderers. O and W change the look of a standing figure; D puts figures through
 * three different ends and waits for their return; H swaps a head and its icon. The checks after D
 * and H follow fixed waits, so these are tied to how long the effects last.
 */
#include "exhibits/characters/FigureStand.h"

#include "cards/CardDefinitionManager.h"
#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "engine/Assets.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "standin/CardContent.h"
#include "tests/world/characters/SampleFigures.h"
#include "vfx/ParticleHelpers.h"
#include "world/characters/CharacterSkinEditor.h"
#include "world/weapons/models/WeaponFactory.h"

namespace
{

void Press(KeyCode key)
{
    // Down and up get a frame each, so that the press is seen before the release.
    for (const bool down : {true, false}) {
        Input::Send(KeyChange{key, down});
        World::Frame(0.01f);
    }
}

void Wait(float seconds)
{
    for (float time = 0; time < seconds; time += 0.05f)
        World::Frame(0.05f);
}

TEST(FigureStandTest, KeysChangeTheFigures)
{
    const SampleFigures sample;
    const LogCapture log;
    GameAssetManager::Instance()->RegisterAssetFactory<CharacterSkinFactory>("SK");
    GameAssetManager::Instance()->RegisterAssetFactory<CharacterSkinEditor>("SE");
    GameAssetManager::Instance()->RegisterAssetFactory<WeaponFactory>("WP");
    CardDefinitionManager::SetCatalogue(std::move(CardContent("sample/data").catalogue));
    const auto load = Scene::Load("Characters", SceneLoadMode::Replace);
    while (!load->IsDone())
        World::Frame(0);
    World::Instantiate(*Assets::Load<SceneObject>("menus/GameResources.json"));
    Wait(1);
    const auto find = [](const char* name) -> CharacterSkinInstance& {
        return *World::FindSceneObject(name)->GetComponentInChildren<CharacterSkinInstance>();
    };
    const Material& shown = *find("guard_1").Materials().front();
    Press(KeyCode::O);
    EXPECT_TRUE(shown.IsPassEnabled(CharacterSkinInstance::outlinePass));
    Press(KeyCode::W);
    // Equality, not membership: no other keyword may be on.
    EXPECT_EQ(shown.GetKeywords(), std::vector<std::string>{"WAVE_ON"});

    // Looked up anew at each call, so a material exchanged during the effect is noticed.
    const auto getBody = [&](const char* name) -> const Material& { return *find(name).Materials().front(); };
    const auto getHeight = [&] { return Helper::FindInChildren(&find("guard_1"), "Head")->GetTransform().GetPosition().y; };
    // One press of D per entry. With a keyword the bodies must carry it, dissolve above 0.1 and
    // keep the guard's head at 3 or higher; the entry without text expects no such dissolving and
    // a head that has dropped below 3.
    for (const char* keyword : {"FREEZE_ON", "", "PETRIFY_ON"}) {
        Press(KeyCode::D);
        Wait(0.5f);
        EXPECT_NE(World::FindObject<TransitionVFXController>(), nullptr) << "Dust rises.";
        Wait(1);
        for (const char* name : {"guard_1", "civilian"}) {
            const auto keywords = getBody(name).GetKeywords();
            EXPECT_EQ(std::ranges::count(keywords, keyword) == 1, *keyword != 0) << name;
            EXPECT_EQ(getBody(name).GetFloat("_DissolveValue") > 0.1f, *keyword != 0) << name;
        }
        EXPECT_EQ(getHeight() < 3, *keyword == 0) << getHeight();
        // By the end of this wait 4.5 seconds have passed since the press, and the guard must be
        // whole and upright before the next one.
        Wait(3);
        EXPECT_LT(getBody("guard_1").GetFloat("_DissolveValue"), 0.02f);
        EXPECT_GT(getHeight(), 3.3f) << "It is back.";
    }

    const auto getHead = [&] { return find("Changes his head").SkinnedMeshRenderers().back()->GetName(); };
    const auto getIcon = [] {
        return World::FindSceneObject("Profile icon")->GetComponent<MeshRenderer>()->ownValues.GetTexture("_MainTex");
    };
    const std::string head = getHead();
    const Texture* icon = getIcon();
    Press(KeyCode::H);
    Wait(1);
    EXPECT_NE(getHead(), head);
    EXPECT_NE(getIcon(), icon);
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

} // namespace
