// ModalDialog_PopupMenu.h: a menu beside an element.
//
//     ModalDialog_PopupMenu::Show({.uiFocus = row, .title = UITextBlock::EscapeTags(name, true), .optionList = {{"Mute",
//     Bind<&ChatRow::Mute>(this)}}});
#pragma once

#include "ui/shell/dialogs/DialogPlace.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIGrid;

class ModalDialog_PopupMenu final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_PopupMenu)

public:
    using Layout = DialogLayout;

    struct Option {
        std::string text;
        Callback<void()> action = {}; ///< when the menu is gone
    };
    /// The texts are no keys, but may have markup.
    struct Payload {
        Ref<UIElement> uiFocus = {};
        Vector2 atPosition = {}; ///< without that: see PlaceBeside
        std::string title = {};
        std::vector<Option> optionList = {}; ///< from eight on in two columns
        std::string footer = {};
        Layout layout = Layout::OnItem;
        Ref<UIElement> uiFadeAround = {}; ///< keeps its light, while the rest of the screen is dimmed
        bool fadeAroundTopStrip = false;  ///< but not where the top strip covers it
    };
    /// The index of the chosen option, if there is one.
    using Answer = std::optional<std::size_t>;

    /// Null for no options.
    static ModalDialog_PopupMenu* Show(Payload payload);
    /// Shows it, and ends when it's gone.
    static Task<Answer> Choose(Payload payload);

    Ref<UIElement> uiElementBox;
    Ref<UIElement> uiElementContent;
    Ref<UIElement> uiElementHeader;
    Ref<UIGrid> uiGridOptionsLayout;
    Ref<UITextBlock> uiTextBlockFooter;
    Ref<UIElement> uiElementFader; ///< in the upper left corner of the box
    Ref<UIGrid> uiGridSelectiveFader;
    Ref<SceneObject> prefabOption;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer;

    void EachFrame() override;

protected:
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void ShowOptions();
    void FadeAround(const UIElement& element);
    void Pick(std::size_t index);

    bool isPlaced = false;
};
