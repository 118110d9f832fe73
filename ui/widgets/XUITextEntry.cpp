/*
 * Lets the player edit one line through the on-screen keyboard and shows it in a button's text
 * block. A click or Begin opens the keyboard, whose callbacks bring back what is typed. Each new
 * text goes through Take, which stores it, draws it or the placeholder, aligns it and reports a
 * change. isTyping tells a pressed Return from an edit that StopTyping ends, so the order in which
 * it is cleared matters.
 */
#include "ui/widgets/XUITextEntry.h"

#include "ui/framework/input/OSKHelper.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUITextEntry::WhenBound()
{
    button = &GetSceneObject().RequireComponent<XUIButtonHelper>();
    button->WhenClicked(Bind<&XUITextEntry::BeginTyping>(this));
}

void XUITextEntry::Show(Options newOptions)
{
    // A running edit ends under the old options, before they are replaced.
    StopTyping();
    options = std::move(newOptions);
    Take(options.text);
}

void XUITextEntry::Begin(const std::string& newText)
{
    if (options.mayBegin && !options.mayBegin())
        return;
    StopTyping();
    Take(newText);
    OpenKeyboard();
}

void XUITextEntry::SetColours(Color ground, Color newTextColour)
{
    button->SetBorderColour(ground);
    textColour = newTextColour;
    Take(text);
}

void XUITextEntry::BeginTyping()
{
    // A click during an edit is ignored, and mayBegin isn't asked again.
    if (!isTyping && (!options.mayBegin || options.mayBegin()))
        OpenKeyboard();
}

void XUITextEntry::OpenKeyboard()
{
    OSKHelper& keyboard = *OSKHelper::Instance();
    keyboard.BeginEdit(text, {.forceUpperCase = false,
                              .richText = options.richText,
                              .allowNewlines = options.richText,
                              .adminEditText = options.adminEditText,
                              .maxLength = options.maxLength,
                              .maxWordLength = options.maxWordLength,
                              .blackList = options.blackList,
                              .delDisplayText = Bind<&XUITextEntry::OnType>(this),
                              .delFinalise = Bind<&XUITextEntry::OnReturn>(this),
                              .delLoseFocus = Bind<&XUITextEntry::OnStop>(this),
                              .delReject = Bind<&XUITextEntry::OnGiveUp>(this),
                              .delHide = Bind<&XUITextEntry::OnGiveUp>(this),
                              .delLongWord = Bind<&XUITextEntry::OnLongWord>(this)});
    // Set before Take, which then leaves an empty line empty instead of drawing the placeholder in
    // it.
    isTyping = true;
    Take(text);
    constexpr Color red{1, 0, 0, 1};
    keyboard.EnableTextBlockCaretCursor(button->GetUITextBlock(), red, 2, 8);
}

void XUITextEntry::StopTyping()
{
    if (!isTyping || !OSKHelper::ValidInstance())
        return;
    isTyping = false; // It is no Return.
    OSKHelper::Instance()->Finish(true);
}

void XUITextEntry::OnType(const std::string& typed)
{
    Take(typed);
}

void XUITextEntry::OnReturn(const std::string& typed)
{
    // Read before OnStop clears it. StopTyping has cleared it before it calls Finish, so onReturn
    // isn't called then. OnStop stores the final text first, so that onReturn finds it in GetText.
    const bool isReturn = isTyping;
    OnStop(typed);
    if (const Callback<void()> action = isReturn ? onReturn : Callback<void()>())
        action();
}

void XUITextEntry::OnStop(const std::string& typed)
{
    isTyping = false;
    Take(typed);
}

void XUITextEntry::OnGiveUp(const std::string& /*typed*/)
{
    // Cleared first, so that the emptied line shows its placeholder again.
    isTyping = false;
    Clear();
}

void XUITextEntry::OnLongWord(const std::string& typed)
{
    using ToolTip = ModalDialog_ToolTip;
    using Texts = std::vector<std::string>;
    if (ToolTip::FindOpen<ToolTip>())
        return;
    const Texts texts{TextManager::Msg("TX_GENERIC_LongWord")};
    ToolTip::Show({.uiFocus = button->GetUI(),
                   .texts = texts,
                   .layout = ToolTip::Layout::AboveItem,
                   .updateDelegate = Bind(this, [texts, typed](XUITextEntry& self) { // It goes as soon as he types something else.
                       // Also ends the hint when typing stops, even if the text is still the same.
                       return self.isTyping && self.text == typed ? texts : Texts();
                   })});
}

void XUITextEntry::Take(const std::string& newText)
{
    // Compared before the assignment. OpenKeyboard and SetColours pass the present text, which
    // redraws the line without calling onChange.
    const bool isNew = newText != text;
    text = newText;
    const bool isPlaceholder = text.empty() && !isTyping;
    if (UITextBlock* shown = button ? button->GetUITextBlock() : nullptr) {
        shown->SetText(isPlaceholder ? options.placeholder : text);
        shown->SetFontColour(isPlaceholder ? textColour * UIPalette::cGyL : textColour);
        if (text.empty()) // Its width is still that of what was there before.
            shown->SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Stretch);
        else
            AlignOSKTextMessage(*shown);
    }
    // Called last and from a copy, so that the handler may replace onChange or set another text
    // while it runs.
    if (const Callback<void()> action = isNew ? onChange : Callback<void()>())
        action();
}

void AlignOSKTextMessage(UITextBlock& uiTextBlockMessage)
{
    using enum UIElement::HorizontalAlignmentType;
    const UIElement* parent = uiTextBlockMessage.GetParent();
    const float width = uiTextBlockMessage.GetRenderSize().width;
    const float parentWidth = parent ? parent->GetFinalRect().width : NAN;
    // Without a parent or a measured width there is nothing to compare, and the alignment stays as
    // it was.
    if (std::isnan(width) || std::isnan(parentWidth))
        return;
    const bool isBidirectional = uiTextBlockMessage.GetTextHorizontalAlignment() == UITextBlock::TextHorizontalAlignmentType::Bidirectional;
    // A text 300 wide in a parent of 200 is aligned right, so its first 100 stick out on the left
    // and its end stays in view. A bidirectional text with a right-to-left base ends on the left,
    // so it is aligned there instead.
    if (width > parentWidth)
        uiTextBlockMessage.SetHorizontalAlignment(isBidirectional && uiTextBlockMessage.GetBaseRTL() ? Left : Right);
    else
        uiTextBlockMessage.SetHorizontalAlignment(isBidirectional ? Stretch : Left);
}

#include "ui/widgets/XUITextEntry.described.h"
