// MenuMode_PvP_1v1_Lobby.h: here the player looks for an opponent, and comes back to after the match.
#pragma once

#include "flow/menus/MenuMode.h"

class UITextBlock;
class XUIButtonHelper;

class UIElementCollection_PvP_1v1_Lobby final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_PvP_1v1_Lobby)

public:
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockState;
    Ref<XUIButtonHelper> buttonFind;
    Ref<XUIButtonHelper> buttonCancel;
};

/// In the screen's template.
class MenuMode_ElementCollection_PvP_1v1_Lobby final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_PvP_1v1_Lobby)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_PvP_1v1_Lobby elements;
};
