// XUILoadoutSlot.h: a slot for a perk or a squad member: its card, or that it's empty. While the player chooses a slot, it asks for a
// touch.
//
// The template of each kind has one derived from this.
#pragma once

#include "engine/Callback.h"
#include "player/CardStore.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIElement;
class UITextBlock;
class XUIButtonHelper;
class XUIMiniCardV;

class XUILoadoutSlot : public Widget
{
    REFLECTED_OBJECT(XUILoadoutSlot)

public:
    struct Handlers {
        Callback<void(int slot)> onClickCard;
        Callback<void(int slot)> onHoldCard; ///< he may want to drag it
        Callback<void(int slot)> onChoose;   ///< after AskForTouch
    };
    /// To be called once. Slots count from 0.
    virtual void Connect(int newSlot, Handlers newHandlers);

    /// Null for an empty one. The type is that of the missions for which it is.
    virtual void Show(const SharedCard& newCard, const std::string& missionType);
    /// Whether it can take a card.
    virtual bool IsOpen() const { return true; }
    /// While the player chooses one. A closed slot stays as it is.
    void AskForTouch(bool ask);
    /// Gives back what it has loaded.
    virtual void CleanUp();

    const SharedCard& GetCard() const { return card; }
    UIElement& GetUIElement() const;

    void EachFrame() override; ///< the texts pulse

    Ref<UIElement> uiElementSectionAvailable; ///< the next three
    Ref<XUIMiniCardV> miniCard;
    Ref<UIBorder> uiBorderEmpty;
    Ref<UITextBlock> uiTextBlockEmpty;
    Ref<UIElement> uiElementSectionEquip; ///< the next two
    Ref<UITextBlock> uiTextBlockEquip;
    Ref<XUIButtonHelper> buttonEquip;

protected:
    int slot = -1;

private:
    void LetGo() override;

    Handlers handlers;
    SharedCard card;
};
