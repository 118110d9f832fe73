// XUICardGroupPanel.h: the place of a group of cards in its list: a header, and a grid for the cards.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIGrid;
class XUIButtonHelper;

class XUICardGroupPanel final : public Widget
{
    REFLECTED_OBJECT(XUICardGroupPanel)

public:
    Ref<UIGrid> uiGridItems;
    Ref<UITextBlock> uiTextBlockHeader;
    // The header is one of these.
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridHeader;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderHeader;
    // A screen shows those that it wants.
    Ref<XUIButtonHelper> buttonSort;
    Ref<XUIButtonHelper> buttonToggleVisibility;
    /// Show with that button, which needn't hold them.
    MARKED(SafeUIAttribute) std::vector<Ref<UIImage>> uiImageToggleVisibility;

    void ShowHeader(bool show) const;
    void AllowToggleVisibility(bool allow) const;
    void Expand(bool expand) const;
    /// Called once, when it goes: then the group lets go of the screen's handlers, which would keep their screen for ever.
    void WhenGone(Callback<void()> newHandler) { whenGone = std::move(newHandler); }

protected:
    void WhenBound() override;

private:
    void LetGo() override;

    Callback<void()> whenGone;
};
