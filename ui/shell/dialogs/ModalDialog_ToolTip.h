// ModalDialog_ToolTip.h: some lines beside an element, which explain it.
//
//     ModalDialog_ToolTip::Show({.uiFocus = counter, .texts = {"Energy for missions"}, .sprites = {"Energy"}});
#pragma once

#include <deque>
#include <memory>

#include "ui/shell/dialogs/DialogPlace.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIImage;

class ModalDialog_ToolTip final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_ToolTip)

public:
    using Layout = DialogLayout;
    using FaderType = DialogBasePayload::FaderType;

    struct Payload {
        Ref<UIElement> uiFocus = {};
        Vector2 atPosition = {}; ///< without that: see PlaceBeside
        /// A line has a text, a picture or both. Colours are tags, such as "<C:Y>"; that of a picture stands before its name. "FILE:" and
        /// the path of a material is a picture of the content packs.
        std::vector<std::string> texts = {};
        std::vector<std::string> sprites = {};
        Layout layout = Layout::BelowItem;
        /// Texts without a picture begin where the pictures of the others do.
        bool reclaimSpriteColumn = false;
        FaderType fader = FaderType::None;
        /// Asked in each frame for the present texts. It closes when there are none.
        Callback<std::vector<std::string>()> updateDelegate = {};
        /// When it's gone: at once if there is nothing to show.
        Callback<void()> closeDelegate = {};
    };
    /// Null if there is nothing to show.
    static ModalDialog_ToolTip* Show(Payload payload);

    Ref<UIElement> uiElementBox;
    std::vector<Ref<UIImage>> uiImageLines;
    std::vector<Ref<UITextBlock>> uiTextBlockLines;
    // They point at the element. The one above the box shows when that is below it.
    Ref<UIElement> uiElementTabAbove;
    Ref<UIElement> uiElementTabBelow;
    Ref<UIElement> uiElementTabLeft;
    Ref<UIElement> uiElementTabRight;

    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_ConfirmationOverlay; }
    void Populate() override;
    void OnPreHide() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void ShowTexts(const std::vector<std::string>& texts);
    void ShowSprites();
    void ReclaimSpriteColumn();
    /// Null for OnItem.
    UIElement* GetTab() const;
    void Place();

    std::unique_ptr<std::deque<XUIImageLoader>> imageLoaders; ///< of the lines with such pictures
    bool isPlaced = false;
};
