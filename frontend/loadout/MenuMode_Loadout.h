// MenuMode_Loadout.h: the hub of what the player takes along to the campaign. He sees his squad, his perks and the sum of it all, and goes
// on to where he changes them.
#pragma once

#include "flow/menus/MenuMode.h"

class XUIPanelLoadout_Characters;
class XUIPanelLoadout_Perks;
class XUIPanelLoadout_Squad;
class XUIPanelLoadout_Stats;
class XUIPanelMapDetails_HQItem;

class UIElementCollection_Loadout final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_Loadout)

public:
    Ref<XUIPanelLoadout_Characters> loadoutCharactersUI;
    Ref<XUIPanelLoadout_Perks> loadoutPerksUI;
    Ref<XUIPanelLoadout_Squad> loadoutSquad;
    Ref<XUIPanelLoadout_Stats> loadoutStatsUI;

    Ref<XUIPanelMapDetails_HQItem> perksUI;
    Ref<XUIPanelMapDetails_HQItem> squadUI;
    Ref<XUIPanelMapDetails_HQItem> automaticUI; ///< this and the next ones lead to his weapon of that type
    Ref<XUIPanelMapDetails_HQItem> pistolUI;
    Ref<XUIPanelMapDetails_HQItem> rifleUI;
    Ref<XUIPanelMapDetails_HQItem> shotgunUI;
};

/// In the screen's template.
class MenuMode_ElementCollection_Loadout final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_Loadout)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_Loadout elements;
};

class MenuMode_Loadout final : public MenuModeWith<UIElementCollection_Loadout>
{
public:
    void Awake() override;
    void Begin(int prevMode) override;
    void End(int nextMode) override;
    bool CanBeginTransitionIn() override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;
};
