// XUIPanelSocialFoldout_Menu.h: the tabs of the social fold-out.
#pragma once

#include "engine/Callback.h"
#include "frontend/social/foldout/SocialTab.h"
#include "frontend/store/shop/XUIPanelFoldoutMenu.h"

/// With a tab for each page.
class XUIPanelSocialFoldout_Menu final : public XUIPanelFoldoutMenu
{
    REFLECTED_OBJECT(XUIPanelSocialFoldout_Menu)

public:
    Callback<void(SocialPage page)> onClickPage;

    /// Those that are there, and what is new behind each.
    void Populate();
    /// Null if it isn't shown.
    UIElement* GetTab(SocialPage page) const;

protected:
    void WhenBound() override;
};
