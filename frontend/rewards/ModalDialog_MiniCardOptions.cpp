/*
 * Offers a few actions on a focused element in a dialog laid over it. Callers fill a list with Add
 * and AddDefault and hand it to Show; Populate then matches options to the prefab's buttons, and
 * EachFrame puts the canvas item in place. A chosen action runs when the dialog has closed.
 */
#include "frontend/rewards/ModalDialog_MiniCardOptions.h"

#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/dialogs/DialogPlace.h"
#include "ui/widgets/XUIButtonHelper.h"

using VisibilityType = UIElement::VisibilityType;

void ModalDialog_MiniCardOptions::Add(Options& options, std::string text, Callback<void()> action)
{
    options.push_back({.text = std::move(text), .action = std::move(action)});
}

void ModalDialog_MiniCardOptions::AddDefault(Options& options, std::string text, Callback<void()> action)
{
    // Clears the earlier mark, so at most one option built this way feeds the large button.
    for (OptionItem& option : options)
        option.isDefault = false;
    options.push_back({.text = std::move(text), .action = std::move(action), .isDefault = true});
}

void ModalDialog_MiniCardOptions::Show(UIElement* focus, Options options)
{
    if (focus && focus->GetRoot())
        focus->GetRoot()->ClearInput(); // The finger may still be on it.
    ModalDialogPrefabBase::Show<ModalDialog_MiniCardOptions>(&UIPrefabContainer::prefabDialogMiniCardOptions,
                                                             {.uiFocus = focus, .options = std::move(options)},
                                                             {.fader = DialogBasePayload::FaderType::None});
}

void ModalDialog_MiniCardOptions::Populate()
{
    const OptionItem* defaultOption = nullptr;
    // Runs over the buttons, not the options: with three buttons and two options the third is
    // collapsed. Only an option that got a button can become the default.
    for (std::size_t i = 0; i < buttonOptions.size(); ++i) {
        const OptionItem* option = i < payload.options.size() ? &payload.options[i] : nullptr;
        if (option && (option->text.empty() || !option->action))
            option = nullptr;
        ShowButton(*buttonOptions[i], option);
        if (option) {
            buttonOptions[i]->SetText(option->text);
            defaultOption = option->isDefault ? option : defaultOption;
        }
    }
    ShowButton(*buttonDefault, defaultOption);
    if (payload.uiFocus) {
        const Size size = payload.uiFocus->GetRenderSize();
        // The rendered size is divided by the definition scalar to get layout units: 200 at a
        // scalar of 2 gives a width of 100.
        uiCanvasItem->SetWidth(size.width / UIManager::GetDefinitionScalar());
        uiCanvasItem->SetHeight(size.height / UIManager::GetDefinitionScalar());
    }
}

void ModalDialog_MiniCardOptions::ShowButton(XUIButtonHelper& button, const OptionItem* option)
{
    button.SetVisibility(option ? VisibilityType::Visible : VisibilityType::Collapsed);
    if (option)
        button.WhenClicked(Bind(this, [action = option->action](ModalDialog_MiniCardOptions& self) {
            if (self.IsBusy())
                return;
            // The action is handed over before hiding starts. The busy test keeps a second click
            // from replacing it.
            self.SetOnClosedDelegate(action);
            self.HideI();
        }));
}

void ModalDialog_MiniCardOptions::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    // Tried on each frame until a place is found, then left alone.
    if (!isPlaced)
        isPlaced = PlaceBeside(payload.uiFocus, {0.5f, 0.5f}, DialogLayout::OnItem, *uiCanvasItem).has_value();
}

#include "frontend/rewards/ModalDialog_MiniCardOptions.described.h"
