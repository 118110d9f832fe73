/*
 * Makes a row from the menus' prefab under the given parent, and fills its title and score by the
 * same steps in the same colour.
 */
#include "frontend/map/XUIPanelMissionOpponent.h"

#include "flow/menus/MenuController.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/render/text/UITextTyper.h"

XUIPanelMissionOpponent* XUIPanelMissionOpponent::Create(Transform& parent)
{
    const UIPrefabContainer* prefabs = MenuController::uiPrefabs();
    const SceneObject* original = prefabs ? prefabs->prefabPanelMissionOpponentEntryItem.Get() : nullptr;
    return original ? &Make<XUIPanelMissionOpponent>(*original, parent) : nullptr;
}

void XUIPanelMissionOpponent::Populate(const std::string& title, const std::string& score, Color colour, bool useTeleTyper) const
{
    // A text block that isn't bound is passed over, so a row with only one of the two can still be
    // filled.
    const auto show = [&](UITextBlock* block, const std::string& text) {
        if (!block)
            return;
        block->SetVisibility(text.empty() ? UIElement::VisibilityType::Hidden : UIElement::VisibilityType::Visible);
        block->SetText(text);
        block->SetFontColour(colour);
        // The typer comes last, when the block already has its text and colour, and is told each
        // time whether to type, also when the answer is no.
        UITextTyper::UseTyper(*block, useTeleTyper, true);
    };
    show(uiTextBlockTitle, title);
    show(uiTextBlockScore, score);
}

UIElement& XUIPanelMissionOpponent::GetUI() const
{
    return GetSceneObject().RequireComponent<UIElement>();
}

#include "frontend/map/XUIPanelMissionOpponent.described.h"
