// MenuMode_Squad.h: the screen for the squad. The player chooses his own figure, and a partner.
#pragma once

#include "frontend/loadout/LoadoutScreen.h"
#include "frontend/loadout/XUILoadoutSlot.h"

/// The first is for the player's own figure.
class XUIPanelSquadSlot final : public XUILoadoutSlot
{
    REFLECTED_OBJECT(XUIPanelSquadSlot)

public:
    void Connect(int newSlot, Handlers newHandlers) override;

    Ref<UITextBlock> uiTextBlockTitle;
};

class MenuMode_Squad final : public LoadoutScreen
{
public:
    MenuMode_Squad();

    /// Takes the card along that the lesson is about. Null for none.
    UIElement* GetButtonOfLesson() const { return cardOfLesson ? GetEquipButton(cardOfLesson->iID) : nullptr; }
    /// The first slot that has a card, to which a lesson's finger drags. Null if there is none, or no such screen.
    static UIElement* GetPlayerCardElement();

    void Begin(int prevMode) override;
    void Update() override;
    std::string_view GetTutorialState() const override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;
    XUILoadoutCards::Settings DescribeCards() override;
    /// The first is for missions of that type.
    std::vector<std::string> GetGroupOrder() const override;

private:
    SharedCard cardOfLesson; ///< that the player could equip in this visit
};
