// Page_Community.h: the page of the options that leads to other players, and to news of the game.
#pragma once

#include "frontend/settings/SettingsPage.h"

/// The server's constants have the addresses. What has none isn't there.
class Page_Community final : public SettingsPage
{
    REFLECTED_OBJECT(Page_Community)

public:
    void Populate() override;

    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionForums;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionNewsAndUpdates;
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButton> optionGameCenterGoogle; ///< the player's account with the platform
    MARKED(SafeUIAttribute) Ref<XUIOptionPanelButtonRibbon> optionSocialRibbon;

protected:
    void ShowRows() override;
};
