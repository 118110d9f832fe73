// XUIPanelSocialFoldout_Menu.h: the tabs of the social fold-out.
#pragma once

#include "engine/Callback.h"
#include "engine/Tween.h"
#include "frontend/social/foldout/SocialTab.h"
#include "ui/framework/lookup/Widget.h"

class UIElement;
class XUIPanelMapDetails_HQItem;

/// On an element at the right edge. Wide while it stands alone, and narrow beside a page.
class XUIPanelSocialFoldout_Menu final : public Widget
{
    REFLECTED_OBJECT(XUIPanelSocialFoldout_Menu)

public:
    // In layout units.
    static constexpr float widthFull = 300;
    static constexpr float widthMini = 120;

    Callback<void(SocialPage page)> onClickPage;

    /// Those that are there, and what is new behind each.
    void Populate();
    void Resize(bool fullWidth, bool immediate);
    bool IsFullWidth() const { return isFull; }
    /// From beyond the edge, unless it's immediate.
    void StartTransitionIn(bool immediate);
    /// None for no tab.
    void SetSelected(SocialPage page);
    /// Null if it isn't shown.
    UIElement* GetTab(SocialPage page) const;

    std::vector<Ref<XUIPanelMapDetails_HQItem>> tabs; ///< one for each page

protected:
    void WhenBound() override;

private:
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }
    /// Icons beside or above their texts.
    void Arrange() const;

    bool isFull = true;
    Tween slide;
    Tween growth;
};
