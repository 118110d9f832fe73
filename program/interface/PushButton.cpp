/*
 * Shrinks a button while it is held and calls Push on release, which the subclasses fill with
 * their action.
 */
#include "program/interface/PushButton.h"

#include "program/interface/ColouredRectangle.h"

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
    // Restores the size without a Push, so leaving the button takes the press back.
    UIControl::OnLeave(position);
    SetScale(Vector2::one);
}

void ShowButton::Push()
{
    if (object)
        object->SetActive(shows);
}

void ColourButton::Push()
{
    auto* rectangle = CastTo<ColouredRectangle>(GetChild());
    // Starts over after the last colour.
    if (rectangle && !colours.empty())
        rectangle->SetColour(colours[next++ % colours.size()]);
}

#include "program/interface/PushButton.described.h"
