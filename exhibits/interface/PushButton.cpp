/*
 * Scales a control while it is held and calls Push when it is released on it. The buttons derived
 * from it override only Push: for a dialog, for the colour of a border and for editing a text.
 * Each does nothing if what it works on is missing.
 */
#include "exhibits/interface/PushButton.h"

#include "exhibits/interface/FadingDialog.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"

void PushButton::OnClick(Vector2 position)
{
    UIControl::OnClick(position);
    SetScale(Vector2::one * 0.9f);
}

void PushButton::OnRelease(Vector2 position)
{
    UIControl::OnRelease(position);
    SetScale(Vector2::one);
    Push();
}

void PushButton::OnLeave(Vector2 position)
{
    UIControl::OnLeave(position);
    SetScale(Vector2::one);
}

void ShowButton::Push()
{
    if (auto* dialog = object ? object->GetComponent<FadingDialog>() : nullptr)
        dialog->Show(shows);
}

void ColourButton::Push()
{
    auto* border = CastTo<UIBorder>(GetChild());
    // The counter only grows and the remainder picks, so three colours come as 0, 1, 2, 0.
    if (border && !colours.empty())
        border->SetVertexColour(colours[next++ % colours.size()]);
}

void TextButton::Push()
{
    auto* text = GetSceneObject().GetComponentInChildren<UITextBlock>();
    if (!text)
        return;
    OSKHelper::Instance()->BeginEdit(text->GetText(), {.forceUpperCase = false, .maxLength = maxLength, .textBlock = text});
    OSKHelper::Instance()->EnableTextBlockCaretCursor(text, Color::white, 2, 4);
}

#include "exhibits/interface/PushButton.described.h"
