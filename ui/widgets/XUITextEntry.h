// XUITextEntry.h: a line in which the player types.
//
//     buttonEditText->onReturn = Bind<&ModalDialog_GenericEnterText::Send>(this);
//     buttonEditText->Show({.placeholder = TextManager::Msg("TX_CHAT_Placeholder"), .maxLength = 60});
//     ...
//     Send(buttonEditText->GetText());
//
// A touch on it opens the keyboard. Return ends that, and so does a touch elsewhere, which leaves the text where it is. Who gives up
// empties the line. sample/templates/widgets/TextEntry.json is what it looks like.
#pragma once

#include "engine/Callback.h"
#include "engine/Math.h"
#include "ui/framework/input/OSKBlackList.h"
#include "ui/framework/lookup/Widget.h"

class UITextBlock;
class XUIButtonHelper;

/// Stands beside an XUIButtonHelper, whose touches are its own.
class XUITextEntry final : public Widget
{
    REFLECTED_OBJECT(XUITextEntry)

public:
    struct Options {
        std::string text = {};        ///< that is there already
        std::string placeholder = {}; ///< shown while nothing is typed
        int maxLength = 144;          ///< in code points
        int maxWordLength = 0;        ///< in code points; 0 for words of any length
        OSKBlackList blackList = {};  ///< characters that can't be typed
        bool adminEditText = false;   ///< the text is only cut to its length at the end
        bool richText = false;        ///< it keeps its tags, and may have several lines
        /// Asked before each edit, for who tells the player why he can't write now.
        Callback<bool()> mayBegin = {};
    };
    void Show(Options newOptions);
    /// The keyboard opens, as if the player had touched it. The text takes the place of what is there.
    void Begin(const std::string& newText);
    /// As far as it's typed. Players wrote it: see UITextBlock::EscapeTags.
    const std::string& GetText() const { return text; }
    void Clear() { Take({}); }
    /// The placeholder is a bit darker than the text.
    void SetColours(Color ground, Color newTextColour);

    bool IsTyping() const { return isTyping; }
    /// As if the player had touched something else.
    void StopTyping();

    TRANSIENT Callback<void()> onChange; ///< the text is another one
    TRANSIENT Callback<void()> onReturn; ///< the player has pressed that key

    void WhenDisabled() override { StopTyping(); }

protected:
    void WhenBound() override;

private:
    void BeginTyping();
    void OpenKeyboard();
    void OnType(const std::string& typed);
    void OnReturn(const std::string& typed);
    void OnStop(const std::string& typed);
    void OnGiveUp(const std::string& typed);
    void OnLongWord(const std::string& typed);
    void Take(const std::string& newText);

    Ref<XUIButtonHelper> button;
    Options options;
    std::string text;
    Color textColour = Color::white;
    bool isTyping = false;
};

/// For a text that is being typed: one that is wider than what it stands in shows its end.
void AlignOSKTextMessage(UITextBlock& uiTextBlockMessage);
