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

protected:
    std::vector<std::string> DoEnumerateAssets() const override;
    XUILoadoutCards::Settings DescribeCards() override;
    /// The first is for missions of that type.
    std::vector<std::string> GetGroupOrder() const override;
};
