/*
 * Makes the elements below a screen's root let go of their resources first and unloads afterwards,
 * since what is still in use wouldn't be unloaded.
 */
#include "flow/menus/ScreenCleanup.h"

#include "core/Core.h"
#include "flow/menus/MenuController.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"

Task<> ForceCleanupUIElements(MenuModes screen)
{
    const UIRoot* root = MenuController::ModeUIRoot(screen);
    if (!root)
        co_return;
    const auto cleanUp = [](const auto& elements) { std::ranges::for_each(elements, &UIElement::ForceCleanup); };
    // Only this one root is searched; if the mode has others, their elements keep what they have.
    const SceneObject& top = root->GetSceneObject();
    cleanUp(top.GetComponentsInChildren<UIBorder>(false));
    cleanUp(top.GetComponentsInChildren<UITextBlock>(false));
    cleanUp(top.GetComponentsInChildren<UIImage>(false));
    co_await Core::UnloadUnusedAssets();
}
