/*
 * Switches a slot's widgets between a card, an empty border and a request for a touch, and passes
 * clicks and long presses to the owner with the slot's number. Connect stores that number and the
 * handlers, so it comes before the first click. Show and AskForTouch then decide what is visible,
 * and CleanUp returns the slot to its state without a card.
 */
#include "frontend/loadout/XUILoadoutSlot.h"

#include "engine/Time.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/cards/XUIObjectDragAndDrop.h"

using enum UIElement::VisibilityType;

namespace
{

/// Fades a little and comes back once in two seconds.
void Pulse(UITextBlock& text)
{
    if (!text.GetIsVisibleInHierarchy())
        return;
    const float part = float(std::fmod(Time::time, 2));
    Color colour = text.GetFontColour();
    // The last factor climbs from 0 to 1 and falls again, so alpha runs from 0.6 to 1 and back:
    // 0.8 at 0.5 s, 1 at 1 s, 0.8 at 1.5 s.
    colour.a = 0.6f + 0.4f * (part < 1 ? part : 2 - part);
    text.SetFontColour(colour);
}

} // namespace

void XUILoadoutSlot::Connect(int newSlot, Handlers newHandlers)
{
    slot = newSlot;
    handlers = std::move(newHandlers);
    miniCard->EnableClick(Bind(this, [](XUILoadoutSlot& self, UIControl&) { self.handlers.onClickCard(self.slot); }));
    miniCard->EnableLongClick(Bind(this, [](XUILoadoutSlot& self, UIControl&) { self.handlers.onHoldCard(self.slot); }),
                              XUIObjectDragAndDrop::initiateDragClickDelay);
    buttonEquip->WhenClicked(Bind(this, [](XUILoadoutSlot& self) { self.handlers.onChoose(self.slot); }));
}

void XUILoadoutSlot::LetGo()
{
    handlers = {};
}

void XUILoadoutSlot::Show(const SharedCard& newCard, const std::string& /*missionType*/)
{
    // A card that is already there isn't populated again. For null the mini card is just hidden
    // and keeps its content.
    if (newCard && newCard != card) {
        miniCard->Populate(newCard, true);
        miniCard->HideNew();
    }
    card = newCard;
    miniCard->GetUIElement().SetVisibility(card ? Visible : Hidden);
    uiBorderEmpty->SetVisibility(card ? Hidden : Visible);
    uiTextBlockEmpty->SetVisibility(card ? Hidden : Visible);
    AskForTouch(false);
}

void XUILoadoutSlot::AskForTouch(bool ask)
{
    // IsOpen is virtual: a derived slot that is closed has both sections collapsed, whatever is
    // asked.
    const bool isAsking = ask && IsOpen();
    uiElementSectionAvailable->SetVisibility(IsOpen() && !isAsking ? Visible : Collapsed);
    uiElementSectionEquip->SetVisibility(isAsking ? Visible : Collapsed);
}

void XUILoadoutSlot::CleanUp()
{
    AskForTouch(false);
    miniCard->CleanUp();
    // Without this, Show would take the same card for one still populated and skip it.
    card = nullptr;
}

UIElement& XUILoadoutSlot::GetUIElement() const
{
    return GetSceneObject().RequireComponent<UIElement>();
}

void XUILoadoutSlot::EachFrame()
{
    Pulse(*uiTextBlockEmpty);
    Pulse(*uiTextBlockEquip);
}

#include "frontend/loadout/XUILoadoutSlot.described.h"
