/*
 * Shows two kinds of figures: one that can be given effects and killed, and one whose head can be
 * exchanged. FigureStand loads its factory once and makes a fresh instance from it after each
 * death, with ShowFigure as the common end of loading and dying. HeadStand keeps one editor and
 * refreshes its skin instead; the index head decides both the skin and the profile icon, so the
 * two change together. Each gives its factory back when it is destroyed.
 */
#include "exhibits/characters/FigureStand.h"

#include "content/GameAssetManager.h"
#include "devtools/DeathTestManager.h"
#include "engine/Assets.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/ProfileIconManager.h"
#include "world/characters/CharacterSkinEditor.h"
#include "world/characters/death/DeathMatrixManager.h"

namespace
{

constexpr const char* context = "Figures";

void Place(IGameAssetInstance* figure, Transform& stand)
{
    // Callers pass on what Instantiate returned, so null is accepted and places nothing.
    if (figure)
        figure->GetRoot().GetTransform().SetParent(&stand, false);
}

} // namespace

void FigureStand::WhenStarted()
{
    factory = GameAssetManager::Instance()->GetAssetFactory<CharacterSkinFactory>("SK:" + skin, context);
    StartRoutine(Show());
}

Task<> FigureStand::Show()
{
    co_await factory->Load();
    ShowFigure();
}

void FigureStand::ShowFigure()
{
    figure = dynamic_cast<CharacterSkinInstance*>(factory->Instantiate());
    if (!figure)
        return;
    Place(figure.Get(), GetTransform());
    // The new instance has had no effect switched on, so the flags start anew; otherwise the first
    // press of O could hide an outline that isn't there.
    hasOutline = hasWave = false;
    World::Destroy(deaths); // It knows the figure that was there before.
    deaths = &GetSceneObject().AddComponent<DeathTestManager>();
    const Ref<SceneObject> effect = Assets::Load<SceneObject>("templates/Dust.json");
    deaths->vfxObjects = {effect};
    deaths->testVFXAttach = effect->GetName();
}

void FigureStand::EachFrame()
{
    if (!figure)
        return;
    if (Input::WentDown(KeyCode::O)) {
        figure->outlineColor = {1, 0.9f, 0.5f, 1};
        figure->ShowOutline(hasOutline = !hasOutline);
    }
    if (Input::WentDown(KeyCode::W))
        figure->EnableWaveMaterials(hasWave = !hasWave);
    if (Input::WentDown(KeyCode::F)) {
        figure->flashColor = Color::white;
        figure->ShowFlash(true);
    }
    // Called in every frame, not just after F, since the fading goes on over many frames.
    figure->FadeFlashColour();
    // isDying holds back a second death during the four seconds. Two routines at once would both
    // destroy and replace the figure.
    if (Input::WentDown(KeyCode::D) && !isDying)
        StartRoutine(Die());
}

Task<> FigureStand::Die()
{
    using enum DeathMatrixManager::DeathOverrideTypes;
    constexpr DeathMatrixManager::DeathOverrideTypes ways[] = {Freeze, Normal, Petrify, Holo};
    constexpr double duration = 4; // In seconds.
    isDying = true;
    // The counter only grows, and the remainder picks the way: 0 to 3 give Freeze, Normal, Petrify
    // and Holo, and 4 gives Freeze again.
    deaths->ActivateDeath(static_cast<int>(ways[nextDeath++ % std::size(ways)]));
    co_await Seconds{duration};
    // The ragdoll is reset while its figure still exists. After that the figure is destroyed, and
    // ShowFigure replaces it together with the death manager.
    deaths->ResetRagdoll();
    CharacterSkinFactory::Destroy(*figure);
    ShowFigure();
    isDying = false;
}

void FigureStand::WhenDestroyed()
{
    if (factory)
        factory->Unload();
}

void HeadStand::WhenStarted()
{
    // Heads must not be empty: at() throws then, and ShowNextHead would have nothing to divide by.
    // Head "a" on body "b" gives the key "SE:a+b".
    editor = GameAssetManager::Instance()->GetAssetFactory<CharacterSkinEditor>(fmt::format("SE:{}+{}", heads.at(head), body), context);
    StartRoutine(Show());
    if (button)
        button->WhenClicked(Bind<&HeadStand::ShowNextHead>(this));
    ProfileIconManager::Instance()->AddRequest(GetCodex());
}

Task<> HeadStand::Show()
{
    co_await editor->Load();
    Place(editor->Instantiate(), GetTransform());
}

std::int64_t HeadStand::GetCodex() const
{
    return ProfileIconManager::BuildCodex(static_cast<int>(head), 0);
}

void HeadStand::ShowNextHead()
{
    // With three heads the index runs 0, 1, 2 and back to 0.
    head = (head + 1) % heads.size();
    editor->RefreshSkin({{"Head", heads[head]}, {"Body", body}});
    ProfileIconManager::Instance()->AddRequest(GetCodex());
}

void HeadStand::EachFrame()
{
    if (Input::WentDown(KeyCode::H))
        ShowNextHead();
    if (auto* figure = dynamic_cast<CharacterSkinInstance*>(editor->Instantiate()))
        figure->FadeFlashColour();
    // The icon was only requested, so it is asked for in every frame. Until there is one for the
    // new head, the picture keeps its old texture.
    if (Texture* icon = picture ? ProfileIconManager::Instance()->GetProfileIcon(GetCodex()) : nullptr)
        picture->ownValues.SetTexture("_MainTex", icon);
}

void HeadStand::WhenDestroyed()
{
    if (editor)
        editor->Unload();
}

#include "exhibits/characters/FigureStand.described.h"
