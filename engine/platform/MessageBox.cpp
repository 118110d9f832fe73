/*
 * Draws questions over the game and collects their answers. The open boxes form a stack, of which
 * only the last is drawn, has the keyboard and can be answered. Clicks and the text entry merely
 * lead to a number in that box; Update, once a frame, takes the box off the stack and calls
 * whoever asked. Draw is registered exactly while the stack has a box, and both Draw and Press
 * rely on there being one. Each change of the stack must be followed by TakeKeyboard or ShowRest,
 * and then by TellWhetherOpen.
 */
#include "engine/platform/MessageBox.h"

#include "engine/GlobalState.h"
#include "engine/Log.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Screen.h"
#include "engine/input/TextEntry.h"
#include "engine/text/TextPieces.h"

namespace
{

// The colours of the game's own dialogs.
constexpr Color shade{0.05f, 0.07f, 0.11f, 0.75f};
constexpr Color panelColor{0.14f, 0.18f, 0.25f, 1};
constexpr Color fieldColor{0.05f, 0.07f, 0.11f, 1};

/// Of a button: its face, and the darker edge below.
struct ButtonColors {
    Color face, edge;
};
constexpr ButtonColors mainColors{{0.76f, 0.29f, 0.07f, 1}, {0.52f, 0.19f, 0.04f, 1}};
constexpr ButtonColors otherColors{{0.31f, 0.37f, 0.49f, 1}, {0.21f, 0.26f, 0.35f, 1}};

struct OpenBox {
    MessageBox box;
    std::shared_ptr<TextEntry> entry; ///< null if it isn't editable
    // Negative until a button is chosen; Update waits for that.
    int answer = -1;
};
Global<std::vector<OpenBox>> boxes;
Global<bool> isAnyOpen = false;

void TellWhetherOpen()
{
    const bool isOpen = !boxes->empty();
    // The exchange stores the new state before anyone hears of it and returns the old one, so
    // listeners are called only on a real change, not for a second box on top of the first.
    if (std::exchange(*isAnyOpen, isOpen) != isOpen)
        MessageBox::openChanged->Broadcast("A message box", isOpen);
}

/// Breaks the lines that are too long: where their script allows it, and within words that are longer than a line.
std::string Wrap(std::string_view text, float width, const Overlay::TextStyle& style)
{
    std::string wrapped;
    std::string line;
    // Spaces and line ends at the end take no visible room, so they don't count. If there is
    // nothing else, find_last_not_of gives npos, and npos + 1 is 0, which measures an empty text.
    const auto fits = [&](std::string_view shown) {
        return Overlay::MeasureText(shown.substr(0, shown.find_last_not_of(" \n") + 1), style).x <= width;
    };
    // Puts a piece on the current line, or first ends that line if both don't fit. With room for
    // seven equal signs, "one ", "two " and "three" become "one two " and "three". A piece that
    // brings its own line end finishes the line at once.
    const auto add = [&](std::string_view piece) {
        if (!line.empty() && !fits(line + std::string(piece)))
            wrapped += std::exchange(line, "") + '\n';
        line += piece;
        if (line.ends_with('\n'))
            wrapped += std::exchange(line, "");
    };
    for (const std::string_view piece : TextPieces::Lines(text)) {
        if (fits(piece))
            add(piece);
        else
            std::ranges::for_each(TextPieces::Signs(piece), add);
    }
    return wrapped + line;
}

/// Where everything is, in pixels from the upper left corner.
struct Layout {
    explicit Layout(const OpenBox& open)
    {
        panel.width = std::min(0.9f * Screen::width, 30.f * textStyle.size);
        const float lineWidth = panel.width - 2 * margin;
        text = Wrap(open.box.text, lineWidth, textStyle);
        const float textHeight = Overlay::MeasureText(text, textStyle).y;
        const float rowHeight = 2.f * textStyle.size;
        // Of the four margins one is above the title, two are between the content and the buttons,
        // and one is below them. The first row is the title's, the second the buttons'.
        panel.height = 4 * margin + rowHeight + textHeight + rowHeight + (open.entry ? rowHeight + margin : 0);
        panel.x = (Screen::width - panel.width) / 2;
        panel.y = (Screen::height - panel.height) / 2;

        title = {panel.x + margin, panel.y + margin};
        textStart = {title.x, title.y + rowHeight};
        entry = {title.x, textStart.y + textHeight + margin, lineWidth, rowHeight};
        const float count = static_cast<float>(open.box.buttons.size());
        // The buttons share what the gaps leave: with a line of 560 and a margin of 20, two are
        // (560 - 20) / 2 = 270 wide. Show has made sure that count isn't 0.
        const float buttonWidth = (lineWidth - (count - 1) * margin) / count;
        for (std::size_t i = 0; i < open.box.buttons.size(); ++i)
            buttons.push_back({title.x + i * (buttonWidth + margin), panel.GetTop() - margin - rowHeight, buttonWidth, rowHeight});
    }

    // These have initializers that the constructor's body already uses. The margin is made from
    // textStyle and must stay below it, since members are initialized in the order of their
    // declaration.
    const Overlay::TextStyle textStyle{.size = Screen::height / 28};
    const Overlay::TextStyle titleStyle{.size = Screen::height / 24, .bold = true};
    const Overlay::TextStyle buttonStyle{.size = textStyle.size, .bold = true};
    const float margin = static_cast<float>(textStyle.size);
    Rect panel;
    Vector2 title;
    Vector2 textStart;
    std::string text;
    Rect entry;
    std::vector<Rect> buttons;
};

/// The keyboard belongs to the box on top.
void TakeKeyboard()
{
    // LostFocus is neither Done nor Canceled, so a box that is covered by another doesn't take
    // this for an answer.
    if (TextEntry* other = TextEntry::GetCurrent())
        other->End(TextEntry::Status::LostFocus);
    if (!boxes->back().box.editable)
        return;
    std::shared_ptr<TextEntry>& entry = boxes->back().entry;
    // An entry that has ended is replaced by a new one with the same text. So what was typed is
    // still there when the box comes to the top again.
    entry = std::make_shared<TextEntry>(entry ? entry->GetText() : "");
}

void Draw()
{
    const OpenBox& top = boxes->back();
    const Layout layout(top);
    Overlay::Rectangle({0, 0, static_cast<float>(Screen::width), static_cast<float>(Screen::height)}, shade);
    Overlay::Rectangle(layout.panel, panelColor);
    Overlay::Text(top.box.title, layout.title, layout.titleStyle);
    Overlay::Text(layout.text, layout.textStart, layout.textStyle);
    if (top.entry) {
        Overlay::Rectangle(layout.entry, fieldColor);
        Overlay::Text(top.entry->GetText() + "|", layout.entry.GetMinimum() + Vector2{0.4f, 0.4f} * layout.margin, layout.textStyle);
    }
    for (std::size_t i = 0; i < layout.buttons.size(); ++i) {
        const Rect& area = layout.buttons[i];
        const ButtonColors& colors = static_cast<int>(i) == top.box.mainButton ? mainColors : otherColors;
        // The face covers the upper nine tenths, and the rest of the edge shows below it.
        const Rect face{area.x, area.y, area.width, 0.9f * area.height};
        Overlay::Rectangle(area, colors.edge);
        Overlay::Rectangle(face, colors.face);
        const Vector2 size = Overlay::MeasureText(top.box.buttons[i], layout.buttonStyle);
        Overlay::Text(top.box.buttons[i], face.GetCenter() - size / 2, layout.buttonStyle);
    }
}

/// After some have gone.
void ShowRest()
{
    if (boxes->empty())
        Overlay::drawing->Remove(Bind(&Draw));
    else
        TakeKeyboard();
}

} // namespace

void MessageBox::Show(MessageBox box)
{
    if (box.buttons.empty() || box.buttons.size() > 3)
        throw std::invalid_argument("A message box needs one to three buttons");
    Log::Info(fmt::format("Message box: {}: {}", box.title, box.text));
    // Only the first box registers Draw; ShowRest removes it with the last.
    if (boxes->empty())
        Overlay::drawing->Add(Bind(&Draw));
    boxes->push_back({.box = std::move(box)});
    TakeKeyboard();
    TellWhetherOpen();
}

const MessageBox* MessageBox::GetTop()
{
    return boxes->empty() ? nullptr : &boxes->back().box;
}

void MessageBox::Answer(int button)
{
    if (!boxes->empty())
        boxes->back().answer = button;
}

void MessageBox::Press(Vector2 position)
{
    const Layout layout(boxes->back());
    // The layout counts y from the top, the position from the bottom: on a screen 560 high, y = 0
    // becomes 559. The layout is computed anew, so it matches what Draw shows as long as the box
    // and the screen are the same.
    for (std::size_t i = 0; i < layout.buttons.size(); ++i)
        if (layout.buttons[i].Contains({position.x, Screen::height - 1 - position.y}))
            Answer(static_cast<int>(i));
}

void MessageBox::Update()
{
    // An asker that was never set keeps its box open, but one that holds an empty weak_ptr counts
    // as expired. Boxes below the top can go, too.
    if (std::erase_if(*boxes, [](const OpenBox& open) { return open.box.asker && open.box.asker->expired(); }) > 0) {
        ShowRest();
        TellWhetherOpen();
    }
    if (boxes->empty())
        return;
    const std::shared_ptr<TextEntry> entry = boxes->back().entry;
    if (entry && entry->GetStatus() == TextEntry::Status::Done)
        Answer(0);
    if (entry && entry->GetStatus() == TextEntry::Status::Canceled)
        Answer(static_cast<int>(boxes->back().box.buttons.size()) - 1);
    if (boxes->back().answer < 0)
        return;

    // The box leaves the stack before its callback runs, because that may show another one, which
    // would otherwise be popped in its place or move this one in memory.
    const OpenBox answered = std::move(boxes->back());
    boxes->pop_back();
    ShowRest();
    try {
        // An exception from the callback ends here, so that the frame goes on and openChanged is
        // still told.
        if (answered.box.answered)
            answered.box.answered(answered.answer, entry ? entry->GetText() : "");
    } catch (...) {
        Log::Exception("A message box");
    }
    TellWhetherOpen(); // Its answer may have opened the next one.
}
