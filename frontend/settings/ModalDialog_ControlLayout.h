// ModalDialog_ControlLayout.h: the player puts the controls of missions where he wants them.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class HUD_ZoomSliderUI;
class XUIButtonSecondaryA;
class XUIInGameControl;
class XUISliderHelper;

/// He touches a control to select it, drags it, and sets how clearly it shows. Its template has copies of the controls, each with a button
/// by which it's dragged. Offered while ControlLayoutManager lets him customise them.
class ModalDialog_ControlLayout final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_ControlLayout)

public:
    struct Payload {
    };
    static void Open();

    Ref<UIElement> uiElementCanvas; ///< which no control leaves
    MARKED(SafeUIAttribute) Ref<HUD_ZoomSliderUI> hudZoomSliderUI;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementArenaRanking;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementBuffs;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementPowerUps;
    Ref<UITextBlock> uiTextBlockInfo;
    std::vector<Ref<XUIButtonSecondaryA>> buttonGroups; ///< one for each layout that he may have
    Ref<XUIButtonHelper> buttonExit;
    Ref<XUIButtonHelper> buttonReset;
    Ref<XUIButtonHelper> buttonSave;
    Ref<XUIButtonHelper> buttonUndo;
    Ref<XUISliderHelper> sliderAlpha;
    Ref<UITextBlock> uiTextBlockAlphaValue;
    bool allowMultiSelect = false;
    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnShowStart() override;
    /// The back key, too, drops nothing without a question.
    void OnAndroidBackButton() override { OnClickExit(); }

private:
    struct UIEditControlItem {
        Ref<XUIInGameControl> control;
        std::vector<Ref<UIElement>> tintUIList = {}; ///< its white parts, which show that it's selected
        bool isSelected = false;
        bool wasSelectedOnTap = false;
        Vector2 tapAnchor = {}; ///< this and the next: its offset
        Vector2 dragAnchorLocal = {};
        Rect dragAnchorWorld = {}; ///< where it was then, in layout units
    };
    /// What becomes of a touch. One that began on another button never drags.
    enum class DragState { None, Initiated, Active, Foreign };

    void AddControl(XUIInGameControl& control);
    const UIEditControlItem* GetSelected() const;
    void ClearSelection();
    void OnHoldControl(std::size_t index);
    void OnReleaseControl(std::size_t index);
    void ShowSelection();
    void Tint(const UIEditControlItem& item) const;

    /// The controls are where the stored layout has them.
    void PerformLayout();
    void UpdateDrag();
    bool IsTouchForeign(std::int32_t finger) const;
    void Drag(const UIEditControlItem& item, Vector2 delta) const;
    void OnChangeAlpha();

    void OnClickExit();
    void OnClickGroup(int index);
    Task<> Exit();
    Task<> SelectGroup(int index);
    Task<> AskBefore(std::string promptKey, Callback<void()> action);
    void Save();

    std::vector<UIEditControlItem> controlUIs;
    DragState dragState = DragState::None;
    Vector2 dragAnchor; ///< where the touch began, in layout units
    bool isDirty = false;
};
