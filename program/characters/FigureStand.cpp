/*
 * Puts character figures on stands and tries out their looks. Each stand gets a factory or editor
 * in WhenStarted, loads it in the routine Show, hangs the instance under its own transform and
 * unloads in WhenDestroyed. FigureStand switches outline, wave, flash and dissolving by keys, and
 * HeadStand goes through a list of heads and requests a profile icon for the one it shows.
 */
#include "program/characters/FigureStand.h"

#include "content/GameAssetManager.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/characters/CharacterSkinEditor.h"
#include "world/characters/ProfileIconManager.h"
#include "world/characters/death/MaterialDissolver.h"

namespace
{

constexpr const char* context = "Figures";

// Accepts null and then does nothing, so a caller can hand over the result of Instantiate
// directly.
void Place(IGameAssetInstance* figure, Transform& stand)
{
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
    // Null if the instance is of another kind. The routine then ends, and EachFrame keeps
    // returning early.
    figure = dynamic_cast<CharacterSkinInstance*>(factory->Instantiate());
    if (!figure)
        co_return;
    Place(figure.Get(), GetTransform());
    figure->GetSceneObject().AddComponent<MaterialDissolver>();
    dissolvers = &SceneObject::Create("Dissolvers", &figure->GetTransform()).AddComponent<MaterialDissolverSetManager>();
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
    // Runs in each frame, not just after F, so that a flash fades by itself.
    figure->FadeFlashColour();
    // The test for an empty list also protects the remainder below from a division by zero.
    if (Input::WentDown(KeyCode::D) && dissolvers && !deaths.empty()) {
        // Ends the dissolving that may still run, or two routines would write the curve value in
        // turns.
        dissolving.Stop();
        dissolving = StartRoutine(Dissolve(deaths[nextDeath++ % deaths.size()]));
    }
}

// Takes the name by value, because the routine goes on after its caller has returned.
Task<> FigureStand::Dissolve(std::string death)
{
    constexpr float duration = 3; // In seconds.
    dissolvers->StartDissolve(death, {}, 0);
    for (float time = 0; time < duration; time += Time::delta) {
        // Goes from 0 towards 1: after 1.5 of the 3 seconds the value is 0.5.
        dissolvers->OverrideCurveValue(time / duration);
        co_await NextFrame{};
    }
    dissolvers->ResetDissolvers();
}

void FigureStand::WhenDestroyed()
{
    if (factory)
        factory->Unload();
}

void HeadStand::WhenStarted()
{
    // With no heads, at throws here, before anything is loaded.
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
    // Built from the index and not from the head's name, so reordering the heads changes which
    // icon belongs to which.
    return ProfileIconManager::BuildCodex(static_cast<int>(head), 0);
}

void HeadStand::ShowNextHead()
{
    // Wraps around: with three heads, 2 is followed by 0. The editor that is already loaded then
    // gets the new parts.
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
    // Asked for in each frame, since the icon may not be there yet. Until then the picture stays
    // as it is.
    if (Texture* icon = picture ? ProfileIconManager::Instance()->GetProfileIcon(GetCodex()) : nullptr)
        picture->ownValues.SetTexture("_MainTex", icon);
}

void HeadStand::WhenDestroyed()
{
    if (editor)
        editor->Unload();
}

#include "program/characters/FigureStand.described.h"
