// ModalDialog_GenericConfirmation.h: asks the player something, or tells him something.
//
//     if (co_await ModalDialog_GenericConfirmation::Ask({.title = "TX_GIVEUP_Title",
//                                                        .prompts = {"TX_GIVEUP_Body"},
//                                                        .positivePrompt = "TX_GIVEUP_Yes",
//                                                        .negativePrompt = "TX_GIVEUP_No"}))
//     ...
//     co_await ModalDialog_GenericConfirmation::Tell("TX_FULL_Title", "TX_FULL_Body");
//
// All texts may be keys.
#pragma once

#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPurchaseButton;

class ModalDialog_GenericConfirmation final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_GenericConfirmation)

public:
    /// Which buttons it has.
    enum class Layout {
        OneButtonPositive,               ///< the back key presses it
        OneButtonPositiveWithBackAction, ///< the back key is the negative answer
        OneButtonNegative,
        TwoButton,
        Purchase, ///< and one that changes nothing
        PurchaseWithPrompt
    };
    /// Of each, the first is for the first prompt. The last is for all that follow.
    struct Setup {
        int widthOverride = 0; ///< in layout units; 0 for the usual one
        std::vector<UITextBlock::TextHorizontalAlignmentType> promptTextAlignment = {};
        std::vector<UIElement::HorizontalAlignmentType> promptElementAlignment = {};
    };
    /// The actions are called when it's gone.
    struct Payload {
        std::string title = {};
        std::vector<std::string> prompts = {}; ///< with colours: see UIPalette
        /// Put into the prompts: {"<NAME>", name}. They are shown as the player wrote them.
        std::vector<std::pair<std::string, std::string>> playerTexts = {};
        std::string positivePrompt = {};
        Callback<void()> positiveAction = {};
        std::string negativePrompt = {};
        Callback<void()> negativeAction = {};
        std::string purchasePrompt = {};    ///< beside the button, and no key
        std::string purchaseCommodity = {}; ///< "commodityCash:100"
        Callback<void()> purchaseAction = {};
        bool allowRichTextPrompt = true;
        Callback<void(ModalDialog_GenericConfirmation& dialog)> onUpdate = {}; ///< before it's shown, and in each frame
        Setup additSetup = {};
        DialogBasePayload::FaderType fader = DialogBasePayload::FaderType::Standard;
        Layout layout = Layout::TwoButton;
    };

    /// Null if it can't be shown.
    static ModalDialog_GenericConfirmation* Show(Payload payload);
    static ModalDialog_GenericConfirmation* Show(Layout layout, Payload payload);
    static auto ShowOneButtonPositive(Payload payload) { return Show(Layout::OneButtonPositive, std::move(payload)); }
    static auto ShowOneButtonPositiveWithBackAction(Payload payload)
    {
        return Show(Layout::OneButtonPositiveWithBackAction, std::move(payload));
    }
    /// It has the positive button, as those who call this expect.
    static auto ShowOneButtonNegative(Payload payload) { return ShowOneButtonPositive(std::move(payload)); }
    static auto ShowTwoButton(Payload payload) { return Show(Layout::TwoButton, std::move(payload)); }
    static auto ShowPurchase(Payload payload) { return Show(Layout::Purchase, std::move(payload)); }
    static auto ShowPurchaseWithPrompt(Payload payload) { return Show(Layout::PurchaseWithPrompt, std::move(payload)); }

    using Answer = bool; ///< whether it was the positive button, or that of the purchase
    static Task<bool> Ask(Payload payload);
    /// Ends when the player has read it.
    static Task<> Tell(std::string title, std::string prompt, std::string button = "TX_GENERIC_OK");

    // ---- The newest one

    static bool IsActive() { return static_cast<bool>(*activeInstance); }
    static ModalDialog_GenericConfirmation* GetInstance() { return activeInstance->Get(); }
    /// Without calling its actions.
    static void ForceRemove();

    /// The text as it is, and no key. Nothing happens if there is no such prompt.
    void SetPrompt(const std::string& newPrompt, int index);
    void SetPurchaseCommodity(const std::string& newCommodity);

    Ref<UIElement> uiElementContent;
    std::vector<Ref<UITextBlock>> uiTextBlockPrompts;
    Ref<UITextBlock> uiTextBlockPurchasePrompt;
    Ref<XUIButtonHelper> buttonPositiveAction;
    Ref<XUIButtonHelper> buttonNegativeAction;
    Ref<XUIPurchaseButton> buttonPurchaseAction;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

    void EachFrame() override;

protected:
    Layers GetLayer() const override;
    void WhenBound() override;
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override;

private:
    std::string GetPrompt(const std::string& prompt) const;
    void ArrangeButtons();
    void OnPositive();
    void OnNegative();
    void OnPurchase();
    void Close(bool isPositive, const Callback<void()>& action);

    static inline Global<Ref<ModalDialog_GenericConfirmation>> activeInstance;
};
