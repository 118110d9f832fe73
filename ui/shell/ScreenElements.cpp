/*
 * Each call looks its element up anew and hands the change on to it, so nothing here needs to be
 * set up or kept between calls.
 */
#include "ui/shell/ScreenElements.h"

#include "core/Helper.h"
#include "core/ObjectPoolManager.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/UIImage.h"
#include "ui/text/TextManager.h"

void SetTextBlockLocalisedText(const SceneObject* root, std::string_view controlID, std::string_view textKey)
{
    UIHelper::SetTextBlockText(root, controlID, TextManager::Msg(textKey));
}

void SetImageAtlasSprite(const SceneObject* root, std::string_view controlID, const std::string& atlasSprite)
{
    if (auto* image = Helper::FindInChildren<UIImage>(root, controlID))
        image->SetAtlasSprite(atlasSprite);
}

void ShowUIElement(const SceneObject* root, std::string_view controlID, bool state)
{
    // An inactive element is found as well, which is why this can show again what it has hidden.
    SafeUI::SetActive(Helper::FindInChildren<UIElement>(root, controlID), state);
}

void ForceUpdate(const SceneObject* go)
{
    if (auto* element = go ? go->GetComponent<UIElement>() : nullptr)
        element->ForceUpdate();
}

void DestroyUIObject(SceneObject* go, bool removeFromParentUI)
{
    if (!go)
        return;
    // Without removeFromParentUI the element stays null and this step is skipped. It has to come
    // before Destroy, after which the object may belong to its pool again.
    if (auto* element = removeFromParentUI ? go->GetComponent<UIElement>() : nullptr; element && element->GetParent())
        element->GetParent()->RemoveChild(element);
    ObjectPoolManager::Destroy(go);
}
