/*
 * Loads one figure, sets it before a camera and lets the player turn it. Show clears the stage and
 * starts Load, which calls Place when the figure is there. From then on EachFrame passes touches
 * to the view and applies it. The figure is held under the stage's id, and Hide gives it back.
 */
#include "frontend/loadout/FigureStage.h"

#include "ai/brain/AIBrain.h"
#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "core/Layers.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/ManagedCharacters.h"
#include "world/characters/SpawnViewer.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

// Only ever counted up, so an id isn't used again after its stage is gone.
Global<int> stageCount = 0;

} // namespace

void FigureStage::WhenBound()
{
    id = fmt::format("FigureStage{}", ++*stageCount);
    view = FigureView({.fieldOfView = fieldOfView, .tilt = tilt}, {.minTilt = minTilt});
    stage->SetActive(false);
}

void FigureStage::Show(ManagedCharacter figure)
{
    // The old figure must be released first, since the new one is loaded under the same id.
    Hide();
    load = World::StartTask(Load(this, std::move(figure)));
}

void FigureStage::Hide()
{
    // Stopped before the release, or the load could still put its figure on the stage.
    std::exchange(load, {}).Stop();
    // WhenDestroyed comes here too, when the manager or the stage may already be gone.
    if (auto* figures = ManagedCharacters::NullableInstance())
        figures->ReleaseManagedCharacter(id);
    if (stage)
        stage->SetActive(false);
}

Task<> FigureStage::Load(Ref<FigureStage> self, ManagedCharacter figure)
{
    // Held until the task's body is left, so the wait covers both loads.
    const UIHelper::ServerWaitScope wait;
    co_await GameAssetManager::Instance()->LoadAnimators();
    co_await ManagedCharacters::Instance()->LoadManagedCharacter(self->id, std::move(figure));
    self->Place();
}

void FigureStage::Place()
{
    if (!keepsView)
        view.Reset();
    Helper::SetLayer(*stage, static_cast<int>(Layers::ZubUI_Character), true); // A dialog takes all that it has to its own.
    stage->SetActive(true);
    // Must precede the offset below, which is added to the root's position and would otherwise
    // pile up from figure to figure.
    spawnViewer->ResetPosition();
    ManagedCharacters::Instance()->SpawnManagedCharacter(id, *spawnViewer, {});
    if (const auto* skin = dynamic_cast<CharacterSkinInstance*>(spawnViewer->AssetInstance(0))) {
        Transform& root = spawnViewer->objectRoot->GetTransform();
        root.SetLocalPosition(root.GetLocalPosition() + skin->ResolveViewerOffset());
    }
    AIBrain* brain = spawnViewer->Brain();
    if (Animator* animator = brain ? brain->OwnerAnim() : nullptr)
        animator->SetFlag(AnimationConstants::animTR_WalkInIdle);
    // Done here as well, so the figure doesn't have to wait for EachFrame to be seen rightly.
    view.Place(spawnViewer->objectRoot->GetTransform(), *cameraCharacter);
}

bool FigureStage::IsShown() const
{
    return spawnViewer && spawnViewer->Brain() != nullptr;
}

void FigureStage::EachFrame()
{
    if (!IsShown())
        return;
    const UIRoot* top = UIRoot::GetTopActiveModalRoot();
    const bool isCovered = top && top != GetSceneObject().GetComponentInParent<UIRoot>();
    // Called even when touches don't count, so that a swing or glide still runs to its end.
    view.Update(!isCovered && UIRoot::GetAllowedElements().empty());
    view.Place(spawnViewer->objectRoot->GetTransform(), *cameraCharacter);
}

void FigureStage::WhenDestroyed()
{
    Hide();
}

#include "frontend/loadout/FigureStage.described.h"
