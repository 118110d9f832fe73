// The first two modes of the menus in each boot: "boot" waits for what all screens need, below the boot screen. In "booted" the menus are
// there, and the first screen is chosen.
#include "core/IProgress.h"
#include "core/ZubYieldInstruction.h"
#include "engine/graphics/Shader.h"
#include "flow/boot/BootSteps.h"
#include "flow/boot/GameFlow.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSessionController.h"
#include "platform/SettingsManager.h"
#include "scripting/miniscript/MiniScriptManager.h"
#include "ui/render/UIColourContainers.h"

namespace
{

class MenuMode_Boot final : public MenuMode
{
public:
    Task<> Awake_Async() override;
    void Awake() override {}
    void Begin(int prevMode) override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"Assets/Interface/ModePrefabs/PF_MenuScene_Overlays.prefab"}; }
};

/// Without a cover, as nothing shows yet.
Task<> MenuMode_Boot::Awake_Async()
{
    const std::shared_ptr<IProgress> progress = MenuController::GetProgress();
    co_await GameFlow::LoadForMenus(progress);

    auto& controller = *MenuController::Instance();
    controller.BindCommonUIElements();
    controller.HideCommonUIElements();
    if (const UITextureContainer* textures = MenuController::uiTextures())
        Shader::globals->SetTexture("zubBloodDecal", textures->texturePlayerBlood);
    MenuController::AwakeCommonUIElements();
    co_await MiniScriptManager::Instance()->RunMiniScriptAsync(BootSteps::offersScript);
    progress->SetProgress(GameFlow::menusGroup, 1);

    // The player sees the bar reach its end.
    const std::vector<std::string> menus{"LUI"};
    IProgress::Completion completion;
    while (!completion.target || !completion.displayed) {
        co_await NextFrame{};
        completion = progress->ProgressComplete(menus);
    }
}

void MenuMode_Boot::Begin(int /*prevMode*/)
{
    MenuController::Instance()->HideCommonUIElements();
    GameSessionController::SetNextSession(MenuController::CreateUISession("Mission UI"));
    MenuController::TransitionToMode(MenuModes::booted);
    auto& options = *SettingsManager::Instance();
    MenuController::UpdateAudioState(options.GetEnableMusic(), options.GetEnableSFX());
    MenuController::Activate(true);
}

class MenuMode_Booted final : public MenuMode
{
public:
    void Begin(int prevMode) override
    {
        MenuController::EnableUIReflectionProbe(true);
        MenuMode::Begin(prevMode);
    }
};

const MenuModeRegistration<MenuMode_Boot> boot(MenuModes::boot);
const MenuModeRegistration<MenuMode_Booted> booted(MenuModes::booted);

} // namespace
