/*
 * Colours the rows of cartel lists from the chat's colour scheme, and turns the agreeing button of
 * a question red.
 */
#include "frontend/cartels/CartelRowLook.h"

#include "ui/render/UIBorder.h"
#include "ui/render/UIColourContainers.h"
#include "ui/shell/Colours.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"

void ColourCartelRow(UIBorder& background, bool useAlternative)
{
    constexpr float alpha = 254.f / 255;
    // Without a scheme the row keeps the colour it has.
    if (const UIColourContainerChat* scheme = GetChatColourScheme())
        background.SetVertexColour(
            SetAlpha(useAlternative ? scheme->typeDefault.colourForegroundAlt : scheme->typeDefault.colourForeground, alpha));
}

void WarnByColour(ModalDialog_GenericConfirmation& question)
{
    XUIButtonHelper& button = *question.buttonPositiveAction;
    const UIBorder* border = button.GetSceneObject().GetComponentInChildren<UIBorder>(true);
    // A sprite whose name begins so is left alone, so repeated calls don't set it anew.
    if (border && !border->GetAtlasSprite().starts_with("Button_Red")) // Nor while it's pressed.
        button.SetBorderSprite("Button_Red", false);
}
