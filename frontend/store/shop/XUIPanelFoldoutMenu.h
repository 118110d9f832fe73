// XUIPanelFoldoutMenu.h: the tabs of what folds out of the right side of the menus: shop and social.
#pragma once

#include "engine/Tween.h"
#include "ui/framework/lookup/Widget.h"

class UIElement;
class XUIPanelMapDetails_HQItem;

/// On an element at the right edge. Wide while it stands alone, and narrow beside a page.
class XUIPanelFoldoutMenu : public Widget
{
    REFLECTED_OBJECT(XUIPanelFoldoutMenu)

public:
    // In layout units.
    static constexpr float widthFull = 300;
    static constexpr float widthMini = 120;

    void Resize(bool fullWidth, bool immediate);
    bool IsFullWidth() const { return isFull; }
    /// From beyond the edge, unless it's immediate.
    void StartTransitionIn(bool immediate);
    /// None for an index that no tab has.
    void SetSelected(std::size_t index);

    std::vector<Ref<XUIPanelMapDetails_HQItem>> tabs;

private:
    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }
    /// Icons beside or above their texts.
    void Arrange() const;

    bool isFull = true;
    Tween slide;
    Tween growth;
};
