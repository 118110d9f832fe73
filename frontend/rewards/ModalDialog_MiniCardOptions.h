// ModalDialog_MiniCardOptions.h: some buttons over a thumbnail, each of which does something with its card.
//
//     ModalDialog_MiniCardOptions::Options options;
//     ModalDialog_MiniCardOptions::AddDefault(options, "Equip", Bind<&PerkList::Equip>(this));
//     ModalDialog_MiniCardOptions::Add(options, "Look", Bind<&PerkList::Look>(this));
//     ModalDialog_MiniCardOptions::Show(&thumbnail->GetUIElement(), options);
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIElement;

class ModalDialog_MiniCardOptions final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_MiniCardOptions)

public:
    struct OptionItem {
        std::string text;
        Callback<void()> action; ///< when the dialog has gone
        bool isDefault = false;  ///< the large button does the same
    };
    using Options = std::vector<OptionItem>;
    static void Add(Options& options, std::string text, Callback<void()> action);
    /// In place of an earlier default.
    static void AddDefault(Options& options, std::string text, Callback<void()> action);

    struct Payload {
        Ref<UIElement> uiFocus;
        Options options; ///< without a text or an action one isn't shown
    };
    static void Show(UIElement* focus, Options options);

    Ref<UIElement> uiCanvasItem; ///< lies where the thumbnail is
    Ref<XUIButtonHelper> buttonDefault;
    std::vector<Ref<XUIButtonHelper>> buttonOptions; ///< what doesn't find room in them isn't shown
    TRANSIENT Payload payload;

    void EachFrame() override;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_ConfirmationOverlay; }
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    /// Null hides it.
    void ShowButton(XUIButtonHelper& button, const OptionItem* option);

    bool isPlaced = false;
};
