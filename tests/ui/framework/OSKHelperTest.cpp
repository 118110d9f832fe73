/*
 * Checks what the keyboard helper lets into a text and what it tells during an edit. ProcessText()
 * is tried directly on a table of cases. The other tests use Typist, which begins an edit, sends
 * keys and typed text to Input, runs a frame and returns what the delegates wrote down. An edit
 * ends by being taken, dropped or hidden, by the beginning of another, or with the text block it
 * belongs to, and may be ended or replaced from within its own delegates.
 */
#include "ui/framework/input/OSKHelper.h"

#include "engine/Utf8.h"
#include "engine/input/Input.h"
#include "tests/ui/framework/Interface.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

using Options = OSKHelper::EditOptions;
// Counts whole characters as a reader sees them. The cases without it count code points.
constexpr auto clusters = OSKHelper::OSKCountType::GraphemeCluster;

/// Writes down what an edit tells.
struct Typist : Interface {
    // Replaces the four delegates a test may have set, but not delLongWord. Upper case is turned
    // off because it is on by default, as the table below shows.
    void Begin(std::string text, Options options = {})
    {
        options.delDisplayText = Note("shows");
        options.delFinalise = Note("takes");
        options.delReject = Note("drops");
        options.delHide = Note("hides");
        options.forceUpperCase = false;
        keyboard->BeginEdit(std::move(text), std::move(options));
    }
    OSKHelper::OSKDelegate Note(const char* what)
    {
        return Bind([this, what](const std::string& text) { told += fmt::format("{} {},", what, text); });
    }
    static void Press(KeyCode key)
    {
        Input::Send(KeyChange{key, true});
        Input::Send(KeyChange{key, false});
    }
    // Emptying told each time means that a check sees what happened since the last one.
    std::string TypeAndTake(std::string typed)
    {
        Input::Send(TypedText{std::move(typed)});
        World::Frame(0.1f);
        return std::exchange(told, "");
    }
    std::string Take()
    {
        World::Frame(0.1f);
        return std::exchange(told, "");
    }

    // The base resets the world before this member asks for the instance.
    OSKHelper* keyboard = OSKHelper::Instance();
    std::string told;
};

} // namespace

TEST(OSKHelperTest, KeepsOutWhatIsNotAllowed)
{
    struct Case {
        const char* name;
        Options options;
        std::string text, expected;
    };
    // The ranges are added out of order on purpose. 글 lies in the first and 中 in the second, while
    // U+3042 lies in neither.
    OSKBlackList ideographs;
    ideographs.AddRange(0xAC00, 0xD7A3);
    ideographs.AddRange(0x4E00, 0x9FFF);
    // In code points the family is 5 (three people and two joiners), the flag 2, the keycap 3, and
    // the letter with its accent 2.
    const std::string family = "👨‍👩‍👧", flag = "🇩🇪", keycap = "1️⃣", stroked = "e\u0301";
    // An "o" with nine marks of two bytes each. The seven that may stay are the 14 bytes behind
    // the letter.
    std::string marked = "o";
    for (int i = 0; i < 9; ++i)
        marked += "\u0302";
    // A text is cut before the first character that no longer fits, and nothing after it gets in:
    // with room for 2, "A", a flag and "B" leave "A". A tag uses up length too, so "A<b>" makes 4.
    // In rich text the case tells the outcome: a tag like <b> stays as it is, while "<i x>" is
    // taken for plain text and becomes "<I X>".
    const Case cases[] = {
        {"upper case", {}, "aé\u0301ß" + flag, "AÉ\u0301ß" + flag},
        {"line breaks", {}, "A\r\nB\tC", "A  B\tC"},
        {"line breaks that pass for emoji", {}, "A\n\uFE0FB👨\u200D\nC", "A BC"},
        {"line breaks where they are allowed", {.allowNewlines = true}, "A\nB", "A\nB"},
        {"control characters",
         {},
         "A\x11\x1B\x1F"
         "B",
         "AB"},
        {"broken text",
         {},
         "A\xFF\xED\xA0\x80"
         "B",
         "A\uFFFDB"},
        {"digits", {.digitsOnly = true}, "1a2 " + keycap + "٣", "12٣"},
        {"emoji", {.excludeEmojis = true}, "A" + family + flag + keycap + "1☀", "A1"},
        {"a black list", {.blackList = ideographs}, "A中글\u3042", "A\u3042"},

        {"twelve letters", {.maxLength = 12}, "ABCDEFGHIJKLM", "ABCDEFGHIJKL"},
        {"marks count, if they are no part of an emoji", {.maxLength = 3}, "A" + stroked + "B", "AE\u0301"},
        {"a flag counts twice", {.maxLength = 2}, "A" + flag + "B", "A"},
        {"a family counts five times", {.maxLength = 5}, family + "A", family},
        {"letters with their marks", {.maxLength = 3, .countType = clusters}, "A" + stroked + flag + "B", "AE\u0301" + flag},
        {"each person of a family", {.maxLength = 3, .countType = clusters}, family + "A", family},
        {"at most seven marks", {.maxLength = 3, .countType = clusters}, marked + "A", "O" + marked.substr(1, 14) + "A"},
        {"long words", {.maxWordLength = 3}, "ABCDE F" + stroked + "GH", "ABC FE\u0301"},
        {"where there are no blanks", {.maxWordLength = 2}, "中文字ABC", "中文字AB"},
        {"no room", {.maxLength = 0}, "A", ""},
        {"less than that", {.maxLength = -1}, "A", ""},

        {"tags", {.richText = true}, "a<b>b<b1>c<i>d</>e<#ff00ffaa>f", "A<b>B<b1>C<i>D</>E<#ff00ffaa>F"},
        {"tags count", {.richText = true, .maxLength = 4}, "a<b>bc", "A<b>"},
        {"too long for a tag", {.richText = true}, "a<i x>b</i>", "A<I X>B</I>"},
        {"no tags", {.richText = true}, "a<>b< c>", "A<>B< C>"},
        {"a tag that is still typed", {.richText = true}, "a<b", "A<b"},
        {"escaped", {.richText = true}, "<<b>a<b>a", "<<B>A<b>A"},
        {"where tags mean nothing", {.richText = true}, "<!nobr>a<b>b</></>c<b>", "<!NOBR>A<B>B</></>C<b>"},
        {"tags that mean nothing at all", {}, "<b>", "<B>"},
    };
    for (const Case& each : cases)
        EXPECT_EQ(OSKHelper::ProcessText(each.text, each.options, true), each.expected) << each.name;
    // With false the length isn't limited, but the text is still put in upper case.
    EXPECT_EQ(OSKHelper::ProcessText("abc", {.maxLength = 1}, false), "ABC");
    // Each code point outside ASCII becomes one question mark, so the flag leaves two.
    EXPECT_EQ(OSKHelper::PurgeUnicodeCharacters("Zoë " + flag), "Zo? ??");
    std::string number = "+49 (0) 30";
    OSKHelper::PurgeNonDigits(number);
    EXPECT_EQ(number, "49030");
}

TEST(OSKHelperTest, TellsWhatIsTypedUntilItEnds)
{
    Typist typist;
    typist.Begin("Nikolaj", {.maxLength = 5});
    EXPECT_EQ(typist.Take(), "shows Nikolaj,") << "It was allowed before.";
    // With the first input the limit of 5 applies to the whole text, not just to what is added.
    EXPECT_EQ(typist.TypeAndTake("a\u205F"), "shows Nikol,");
    typist.Press(KeyCode::Backspace);
    // Backspace takes the "l", and the line break turns into a blank.
    EXPECT_EQ(typist.TypeAndTake("\n"), "shows Niko ,");
    typist.Press(KeyCode::Return);
    // Taking shows the text once more beforehand. After that the edit is over and tells nothing.
    EXPECT_EQ(typist.Take(), "shows Niko ,takes Niko ,");
    EXPECT_FALSE(typist.keyboard->GetIsActive());
    EXPECT_EQ(typist.Take(), "");

    typist.Begin("Ann");
    typist.Press(KeyCode::Escape);
    EXPECT_EQ(typist.Take(), "drops Ann,");
    // With adminEditText the limit of 3 doesn't hold back what is typed.
    typist.Begin("Ben", {.adminEditText = true, .maxLength = 3});
    EXPECT_EQ(typist.TypeAndTake("jamin"), "shows Benjamin,");
    typist.Begin("Cem");
    // Beginning an edit while another is open takes the open one first, and what it hands over is
    // "Ben", not the "Benjamin" shown before.
    EXPECT_EQ(typist.TypeAndTake("il"), "shows Ben,takes Ben,shows Cemil,");
    typist.keyboard->Hide();
    EXPECT_EQ(typist.Take(), "shows Cemil,hides Cemil,");
    typist.Begin("Mr", {.maxWordLength = 2, .delLongWord = typist.Note("cuts")});
    EXPECT_EQ(typist.TypeAndTake(" Dora"), "shows Mr Dora,");
    // The long word isn't reported in the frame in which it's typed but with the next input, which
    // adds nothing to the text.
    EXPECT_EQ(typist.TypeAndTake("n"), "shows Mr Dora,cuts Mr Dora,");
    typist.keyboard->Finish(false);
    typist.Take();
    // With no edit open, finishing has nobody to tell.
    typist.keyboard->Finish(true);
    EXPECT_EQ(typist.Take(), "");
}

TEST(OSKHelperTest, EndsWhereItNoLongerFits)
{
    Typist typist;
    auto& style = World::CreateAsset<UIFontStyle>();
    style.font.name = "DejaVuSans";
    auto& block = UIElement::Create<UITextBlock>(typist.root);
    block.SetFontStyle(&style);
    block.SetWidth(200);
    World::Frame(0.1f);
    typist.Begin("", {.textBlock = &block});
    typist.keyboard->EnableTextBlockCaretCursor(&block, {1, 0, 0, 1}, 2, 8);
    EXPECT_TRUE(block.GetHasCaretCursor());
    typist.TypeAndTake(std::string(100, 'w'));
    typist.keyboard->Finish(true);
    const std::string told = typist.Take();
    // The bounds are wide, as the number of letters that fit depends on the font. told also holds
    // the words of the delegates, so an uncut text would make it longer than 100.
    EXPECT_GT(told.size(), 20);
    EXPECT_LT(told.size(), 100);
    EXPECT_FALSE(block.GetHasCaretCursor());
}

TEST(OSKHelperTest, EndsWithItsText)
{
    // An edit can hang on a block in two ways, by being limited to its size or by showing a caret
    // in it. The loss of the block must end it in both.
    for (const bool limitsText : {false, true}) {
        Typist typist;
        auto& block = UIElement::Create<UITextBlock>(typist.root);
        typist.Begin("Ann", {.textBlock = limitsText ? &block : nullptr});
        if (!limitsText)
            typist.keyboard->EnableTextBlockCaretCursor(&block, {1, 0, 0, 1}, 2, 8);
        EXPECT_EQ(typist.Take(), "shows Ann,");
        World::Destroy(&block.GetSceneObject());
        World::Frame(0.1f);
        // Whatever the ending itself tells is put aside, so that the last check sees nothing but
        // the effect of typing.
        typist.Take();
        EXPECT_FALSE(typist.keyboard->GetIsActive());
        EXPECT_EQ(typist.TypeAndTake("a"), "");
    }
}

TEST(OSKHelperTest, GoesOnWithoutItsCaret)
{
    Typist typist;
    auto& block = UIElement::Create<UITextBlock>(typist.root);
    typist.Begin("Ann");
    typist.keyboard->EnableTextBlockCaretCursor(&block, {1, 0, 0, 1}, 2, 8);
    // Taking the caret away lets go of the block without ending the edit, unlike the destruction
    // of the block above.
    typist.keyboard->RemoveTextBlockCaretCursor();
    EXPECT_EQ(typist.Take(), "shows Ann,");
    EXPECT_TRUE(typist.keyboard->GetIsActive());
}

TEST(OSKHelperTest, WhoIsToldMayEndItOrBeginTheNext)
{
    Typist typist;
    OSKHelper& keyboard = *typist.keyboard;
    // The delegate drops the edit while it's just being taken. It must end once, as dropped, and
    // not call itself without end.
    keyboard.BeginEdit("A", {.delFinalise = Bind([&](const std::string&) { keyboard.Finish(false); }), .delReject = typist.Note("drops")});
    keyboard.Finish(true);
    EXPECT_EQ(typist.Take(), "drops A,");
    EXPECT_FALSE(keyboard.GetIsActive());

    // The next edit begins inside the delegate that ends this one. The rest of the ending must not
    // close it, so "C" is still added to "B".
    keyboard.BeginEdit("A", {.delFinalise = Bind([&](const std::string&) { typist.Begin("B"); })});
    Typist::Press(KeyCode::Return);
    World::Frame(0.1f);
    EXPECT_EQ(typist.TypeAndTake("C"), "shows BC,");
}
