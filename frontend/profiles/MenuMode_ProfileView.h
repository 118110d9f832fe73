// MenuMode_ProfileView.h: the screen with the player's own profile. When he closes that, he is back where he came from.
#pragma once

#include "flow/menus/MenuMode.h"

class UIElementCollection_ProfileView final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_ProfileView)
};

/// In the screen's template.
class MenuMode_ElementCollection_ProfileView final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_ProfileView)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_ProfileView elements;
};

class MenuMode_ProfileView final : public MenuModeWith<UIElementCollection_ProfileView>
{
public:
    void Begin(int prevMode) override;
    void End(int nextMode) override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    Task<> ShowProfile();

    TaskHandle visit;
};
