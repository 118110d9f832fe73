// Page_Keys.h: the page of the options that lists the keys of the game. The player can't change them.
#pragma once

#include "frontend/settings/SettingsPage.h"

class UIStackPanel;

class Page_Keys final : public SettingsPage
{
    REFLECTED_OBJECT(Page_Keys)

public:
    /// Not for who plays by touches.
    bool IsOffered() const override;
    void Populate() override;

    Ref<UIStackPanel> uiStackPanel;

private:
    void AddControlPanel(const std::string& name, const std::string& binding);
};
