// Page_Privacy.h: the page of the options about what the game may do with what it knows of the player.
#pragma once

#include "frontend/settings/SettingsPage.h"

class Page_Privacy final : public SettingsPage
{
    REFLECTED_OBJECT(Page_Privacy)

public:
    bool IsOffered() const override;
    void Populate() override;

    MARKED(SafeUIAttribute) Ref<XUIOptionPanelToggle> optionPersonalisedOffers;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelToggle> optionPersonalisedNotifications;

private:
    void PopulateNotifications();
    void OnChangePersonalisedNotifications(bool isOn);
    static Task<> SaveNotifications(Ref<Page_Privacy> page, bool isOn);
};
