/*
 * Runs a consent window as a coroutine. ConsentCheck gets Ask through a bound callback; Ask fills
 * and opens the window, then waits on a task source, and a click on one of the three buttons
 * completes that source with the button's number. Late in the frame, the two link buttons are laid
 * over their images in the body text. WhenBound has to run before the first question, as it hands
 * out Ask and ties the buttons to their numbers.
 */
#include "ui/shell/GDPRDialog.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "flow/boot/ConsentCheck.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

void GDPRDialog::WhenBound()
{
    ConsentCheck::panel = Bind<&GDPRDialog::Ask>(this);
    // Each lambda copies the number before it goes up, so the order of the list below fixes the
    // answers: accept 0, privacy 1, terms 2.
    int number = 0;
    for (const Ref<XUIButtonHelper>& button : {buttonAccept, buttonPrivacy, buttonTerms})
        button->WhenClicked(Bind(this, [number = number++](GDPRDialog& self) { self.Answer(number); }));
}

bool GDPRDialog::IsActive()
{
    return static_cast<bool>(*active);
}

Task<int> GDPRDialog::Ask(std::string title, std::string text, std::vector<std::string> answers)
{
    uiTextBlockTitle->SetText(title);
    uiTextBlockBody->SetText(UIPalette::Expand(text));
    buttonAccept->SetText(answers.at(0));
    window->SetActive(true);
    active = this;
    // After a link is touched the window stays open and Ask is called again, so the source of the
    // last answer has to be replaced before waiting.
    answer = {};
    co_return co_await answer;
}

void GDPRDialog::Answer(int number)
{
    // The window closes before the answer is set, so whoever resumes on it already finds IsActive
    // false.
    if (number == 0) {
        window->SetActive(false);
        active = nullptr;
    }
    answer.Set(number);
}

void GDPRDialog::EachFrameLate()
{
    if (*active != this)
        return;
    // These numbers are places of images in the text, not answers: the terms are token 0 here, but
    // answer 2.
    PositionButton(*buttonTerms, 0);
    PositionButton(*buttonPrivacy, 1);
}

void GDPRDialog::PositionButton(XUIButtonHelper& button, int token) const
{
    const Camera* camera = uiTextBlockBody->GetRoot()->GetActiveCamera();
    // The height is a divisor below.
    if (!camera || Screen::height == 0)
        return;
    // Nobody can touch a link that the text lacks.
    const Rect link = uiTextBlockBody->GetTextTokenRect(token).value_or(Rect());
    const Transform& place = uiTextBlockBody->GetTransform();
    const Vector3 corner = camera->WorldToScreen(place.TransformPoint({link.x, -link.y, 0}));
    const Vector3 opposite = camera->WorldToScreen(place.TransformPoint({link.x + link.width, -link.y - link.height, 0}));
    // Layout units in a pixel.
    const float scale = uiGridButtonPositioner->GetFinalRect().height / UIManager::GetDefinitionScalar() / float(Screen::height);
    UIElement& element = *button.GetUI();
    element.SetWidth(scale * (opposite.x - corner.x));
    element.SetHeight(scale * (corner.y - opposite.y));
    // Screen y grows upwards, the offset downwards from the top: on a screen of 1000 pixels, a
    // corner at y 900 is 100 pixels down.
    element.SetOffset(Vector2{corner.x, float(Screen::height) - corner.y} * scale);
}

#include "ui/shell/GDPRDialog.described.h"
