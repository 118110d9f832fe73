// An action that shows a figure a moment after it has come.
#include "ai/brain/AIBrain.h"
#include "world/characters/CharController.h"
#include "world/characters/death/DeathAnimatorController.h"
#include "world/characters/death/DeathMatrixManager.h"

namespace
{

// The figure is hidden when it spawns. Its first update starts the "appear" effect while it is
// still hidden, and the second one shows it and takes the action off the brain.
class AIAction_Appear final : public AIAction
{
    REFLECTED_OBJECT(AIAction_Appear)

public:
    void PostCharacterSetup() override { hasActivated = false; }
    void OnSpawned() override { Show(false); }
    void BrainUpdate() override
    {
        // The exchange yields false once after each setup, so this branch runs in a single update,
        // even if there is no effect to start.
        if (!std::exchange(hasActivated, true)) {
            AIBrain& brain = OwnerBrain();
            if (DeathAnimatorController* death = brain.GetDeathAnimatorController())
                death->ActivateDeathEffect(nullptr, nullptr,
                                           DeathMatrixManager::Instance()->GetDeathMatrixIndex(
                                               &brain, "appear", DeathMatrixManager::HitModifierTypes::NoModifier));
            return;
        }
        removeMeFromBrain = true;
        Show(true);
    }

private:
    // Skin and weapons change together, so that no weapon hangs in the air without its figure.
    void Show(bool show)
    {
        if (CharController* figure = OwnerBrain().OwnerChar())
            figure->SetSkinAndWeaponRenderState(show, show, true);
    }

    bool hasActivated = false;
};
DESCRIBE(AIAction_Appear, AIAction){.fields = {TRANSIENT_FIELD(hasActivated)}};

const AIActionRegistration<AIAction_Appear> appear("appear");

} // namespace
