// XUIPanelStatistic.h: a row of a list of statistics, with a value, how it would change, and blocks for its level.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"

class UIControl;
class XUIButtonHelper;

/// Stands beside an XUIButtonHelper.
class XUIPanelStatistic final : public Widget, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUIPanelStatistic)

public:
    enum class State { None, Suggested, Required };

    /// Called with the id of the row.
    void SetClickHandler(Callback<void(const std::string& id)> handler) { onClickDel = std::move(handler); }
    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;
    UIElement* GetButtonElement() const;

    // ---- Its look. Nothing happens if it's the present one, unless that is forced.

    State GetState() const { return state; }
    void ShowState(State newState, bool force = false);
    void ShowDimmed(bool dimmed, bool force = false);
    void ShowSelected(bool selected, bool force = false);
    /// It lights up for a second.
    void StartFlash();

    // ---- Its height. A change goes on from the present one.

    /// While it changes, only the one to which it changes, or a forced one, counts.
    void SetVisualState(bool expanded, bool immediate, bool force);
    void Expand(bool immediate, bool force = false) { SetVisualState(true, immediate, force); }
    void Collapse(bool immediate, bool force = false) { SetVisualState(false, immediate, force); }

    // ---- Its content. Empty for none.

    void ShowTitle(const std::string& title);
    void ShowValue(const std::string& value);
    void ShowDelta(const std::string& delta, bool showIcon);
    void SetTexts(const std::string& value, const std::string& delta, bool showDeltaIcon);
    /// That many of its blocks are lit.
    void ShowProgress(int level);
    void HideProgress();

    MARKED(SafeUIAttribute) Ref<UIElement> uiElementSelection;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderTitle;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderValue;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderDelta;
    MARKED(SafeUIAttribute) std::vector<Ref<UIBorder>> uiBorderTitleOutlines;
    MARKED(SafeUIAttribute) std::vector<Ref<UIBorder>> uiBorderValueOutlines;
    MARKED(SafeUIAttribute) std::vector<Ref<UIBorder>> uiBorderDeltaOutlines;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageDelta;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockValue;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockDelta;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementDelta;
    MARKED(SafeUIAttribute) std::vector<Ref<UIImage>> uiImageProgressBlocks;

    std::string id;
    std::string valueTemplate;     ///< the key of a text with "<VALUE>", for value and change
    float defaultHeight = 40;      ///< while it's expanded
    float sizeAnimDuration = 0.2f; ///< in seconds

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    enum class Change : std::int8_t { Collapsing = -1, None = 0, Expanding = 1 };

    void OnClick(UIControl& button);
    void Recolour();
    std::string Format(const std::string& value) const;
    void SetHeight(float share);
    float GetHeightShare() const;
    void GoOn();

    Ref<XUIButtonHelper> button;
    Callback<void(const std::string& id)> onClickDel;
    bool isSelected = false;
    bool isDimmed = false;
    State state = State::None;
    bool isExpanded = true;
    Change sizeDirection = Change::None;
    float sizeAnimTime = 0; ///< in seconds
    float flashTime = 0;    ///< in seconds that are left, and so how bright it is
};
