// OSKHelper.h: lets the player type a text, one at a time, and keeps out of it what isn't allowed there.
//
//     OSKHelper::Instance()->BeginEdit(name, {.forceUpperCase = false, .maxLength = 12, .delFinalise = Bind<&Profile::Rename>(this)});
#pragma once

#include "core/Singletons.h"
#include "engine/Callback.h"
#include "engine/Math.h"
#include "ui/framework/input/OSKBlackList.h"

class TextEntry;
class UITextBlock;

class OSKHelper final : public MonoSingletonAuto<OSKHelper>
{
    REFLECTED_OBJECT(OSKHelper)

public:
    enum class OSKCountType : std::uint8_t {
        Codepoint,      ///< a letter's marks count, too, and so does each part of an emoji
        GraphemeCluster ///< a letter with its marks is one, an emoji one for each that is joined in it
    };
    using OSKDelegate = Callback<void(const std::string& text)>;

    struct EditOptions {
        bool forceUpperCase = true;
        bool digitsOnly = false;
        bool richText = false;      ///< tags such as <b> are kept as they are
        bool allowNewlines = false; ///< otherwise they become blanks
        bool excludeEmojis = false;
        bool adminEditText = false; ///< the text is only cut to its length at the end
        int maxLength = 144;
        int maxWordLength = 0; ///< counted as the text; 0 for any. Letters between which a line may break, as in Chinese, form no word.
        OSKCountType countType = OSKCountType::Codepoint;
        OSKBlackList blackList = {};
        Ref<UITextBlock> textBlock = {}; ///< if there is one, the text also ends where it would no longer fit in there

        // Each is called with the text as it's allowed.
        OSKDelegate delDisplayText = {}; ///< in each frame, and before the next two
        OSKDelegate delFinalise = {};    ///< the player is done
        OSKDelegate delLoseFocus = {};   ///< he touched something else, or another edit began. Without it, that calls delFinalise.
        OSKDelegate delReject = {};      ///< the player gave up
        OSKDelegate delHide = {};        ///< Hide was called
        OSKDelegate delLongWord = {};    ///< the rest of a word was left out, as it's too long
    };

    /// Ends an open edit as accepted, and leaves its keyboard open. The initial text may be longer than allowed, until something is typed.
    /// Words may be two longer than the options say.
    void BeginEdit(std::string_view initialText, EditOptions options);
    /// These do nothing unless an edit is open. It's also rejected when the text blocks that it knows are gone, or the screen changes.
    void Finish(bool accept);
    void Hide();
    bool GetIsActive() const { return isActive; }
    /// Before which character the text is edited. Since the first edit began, a number that stands for its end.
    int GetCaretClusterIndex() const { return caretClusterIndex; }

    /// Shows the text of the edit there, with a caret behind it until it ends. Sizes are those of UITextBlock::SetTextWithCaretCursor.
    void EnableTextBlockCaretCursor(UITextBlock* textBlock, Color colour, float width, float height);
    void RemoveTextBlockCaretCursor();

    /// Takes out what the options forbid. With testLength it's also cut to its length. The text may be anything; the result is valid.
    static std::string ProcessText(std::string_view text, const EditOptions& options, bool testLength);
    /// What isn't ASCII becomes a question mark.
    static std::string PurgeUnicodeCharacters(std::string_view unicodeText);
    static void PurgeNonDigits(std::string& asciiText);

    void EachFrame() override;

private:
    void End(std::initializer_list<OSKDelegate EditOptions::*> delegates);
    OSKDelegate EditOptions::* GetFocusDelegate() const
    {
        return edit.delLoseFocus ? &EditOptions::delLoseFocus : &EditOptions::delFinalise;
    }
    /// Those that are called may end the edit themselves, or begin the next one.
    void Call(std::initializer_list<OSKDelegate EditOptions::*> delegates);
    void Close();
    void LetGo() override { Close(); }

    EditOptions edit;
    int editNumber = 0; ///< of the current or last one
    bool isActive = false;
    int caretClusterIndex = 0;
    std::string text;
    std::unique_ptr<TextEntry> onScreenKeyboard;
    Ref<UITextBlock> caretTextBlock;
    bool hasTextBlock = false; ///< whether the edit has one, and ends with it
};
