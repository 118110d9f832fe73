/*
 * Turns the window's events, and those that other code sends, into readings that hold still for a
 * frame. Send only queues. Update translates SDL's events into the same queue, clears what lasts a
 * single frame, then offers the waiting events to the Apply functions. A key or finger can't go
 * down and up within one frame, so what doesn't fit stays queued in its order. Presses are offered
 * to an open message box or text entry before the game sees them. The getters read the shared
 * state, so Update has to run once a frame, after Window::PollEvents.
 */
#include "engine/input/Input.h"

#include <bitset>

#include <SDL.h>
#include <strings.h>

#include "engine/Time.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Window.h"
#include "engine/input/TextEntry.h"
#include "engine/platform/Clipboard.h"
#include "engine/platform/MessageBox.h"

namespace
{

using Keys = std::bitset<static_cast<std::size_t>(KeyCode::Mouse6) + 1>;

// Update resets wentDown, wentUp, mouseMotion and wheel, while held and the touches outlast a
// frame. A key is in wentDown or wentUp but not in both, since Apply puts off a second change.
struct State {
    std::vector<InputEvent> waiting;
    Keys held;
    Keys wentDown;
    Keys wentUp;
    std::vector<Touch> touches;
    std::vector<std::optional<SDL_FingerID>> fingers; ///< by their number in touches
    bool touchSeen = false;
    Vector2 mousePosition;
    Vector2 mouseMotion;
    float wheel = 0;
    bool pointerVisible = true;
    bool pointerLocked = false;
    bool pointerAnswers = false; ///< a message box, whatever the game wants of it
};
Global<State> state;

std::size_t IndexOf(KeyCode key)
{
    return static_cast<std::size_t>(key);
}

// A message box suspends the lock, but pointerLocked keeps what the game asked for, so the lock
// returns when the box is gone.
bool IsPointerLocked()
{
    return state->pointerLocked && !MessageBox::GetTop();
}

void ShowPointer()
{
    if (!Window::IsOpen())
        return;
    SDL_SetRelativeMouseMode(IsPointerLocked() ? SDL_TRUE : SDL_FALSE);
    SDL_ShowCursor(state->pointerVisible || MessageBox::GetTop() ? SDL_ENABLE : SDL_DISABLE);
}

/// Stored content may ask for any number.
bool Has(const Keys& keys, KeyCode key)
{
    // The range has to be tested first, because operator[] of a bitset doesn't check it.
    return IndexOf(key) < keys.size() && keys[IndexOf(key)];
}

bool IsOver(const Touch& touch)
{
    return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
}

/// Whether a new click or touch is for what is open in front of the game.
bool IsPressTaken(Vector2 position)
{
    if (MessageBox::GetTop()) {
        MessageBox::Press(position);
        return true;
    }
    // The press ends the text, yet the result stays false: the game receives this press as well.
    if (TextEntry* entry = TextEntry::GetCurrent())
        entry->End(TextEntry::Status::LostFocus);
    return false;
}

/// The same for the keyboard. The game always sees the modifiers, which shortcuts need.
bool IsKeyTaken(KeyCode key)
{
    TextEntry* entry = TextEntry::GetCurrent();
    // Keys from LeftControl on are left to the game, whatever is open. With no text entry, the
    // others are swallowed while a message box is open.
    if (key >= KeyCode::LeftControl || !entry)
        return key < KeyCode::LeftControl && MessageBox::GetTop();
    // Control can be found in held even during typing, because modifiers aren't taken.
    if (key == KeyCode::V && (Has(state->held, KeyCode::LeftControl) || Has(state->held, KeyCode::RightControl)))
        entry->Type(Clipboard::GetText());
    else
        entry->Press(key);
    return true;
}

// Each Apply takes an event into the readings, or returns false if it has to wait for the next frame.

bool Apply(const KeyChange& change)
{
    const std::size_t key = IndexOf(change.key);
    if (change.key == KeyCode::None || key >= state->held.size() || state->held[key] == change.down)
        return true; // The keyboard repeats keys that are held.
    // A key that goes down and up within one frame is seen as down now and as up in the next;
    // otherwise IsHeld would miss the tap.
    if (state->wentDown[key] || state->wentUp[key])
        return false;
    // A taken press isn't entered in held. So its release changes nothing and is dropped above,
    // and a repeated Backspace gets through to the text entry each time.
    if (change.down && (change.key >= KeyCode::Mouse0 ? IsPressTaken(state->mousePosition) : IsKeyTaken(change.key)))
        return true;
    state->held[key] = change.down;
    (change.down ? state->wentDown : state->wentUp).set(key);
    return true;
}

bool Apply(const MouseMove& move)
{
    state->mousePosition = move.position;
    if (IsPointerLocked() == state->pointerLocked) // On its way to a message box it doesn't aim.
        state->mouseMotion += move.motion;
    return true;
}

bool Apply(const WheelTurn& turn)
{
    state->wheel += turn.notches;
    return true;
}

bool Apply(const TypedText& typed)
{
    if (TextEntry* entry = TextEntry::GetCurrent())
        entry->Type(typed.text);
    return true;
}

bool Apply(const Touch& event)
{
    state->touchSeen |= event.fingerId != Touch::mouse;
    const auto known = std::ranges::find(state->touches, event.fingerId, &Touch::fingerId);
    if (known == state->touches.end()) {
        // A finger whose press was taken stays unknown, so its later moves and its end are ignored
        // too.
        if (event.phase == TouchPhase::Began && !IsPressTaken(event.position))
            state->touches.push_back(event);
        return true;
    }
    // An ended touch stays listed for this frame, so a new one with its number must wait. A touch
    // that began in this frame can't end in it either, or the game would miss its beginning.
    if (IsOver(*known) || (known->phase == TouchPhase::Began && IsOver(event)))
        return false;
    // A new touch stays Began even if it moves at once; only its position follows. For others the
    // steps add up: x from 10 to 13 to 18 gives a delta of 3 + 5 = 8.
    if (known->phase != TouchPhase::Began) {
        known->phase = event.phase;
        known->deltaPosition += event.position - known->position;
    }
    known->position = event.position;
    known->pressure = event.pressure;
    return true;
}

/// The key or finger whose events must keep their order; null for what never waits.
struct Source {
    std::size_t kind;
    std::int32_t number;
    bool operator==(const Source&) const = default;
};
std::optional<Source> GetSource(const InputEvent& event)
{
    // The index of the event's type is part of the source, so that a key and a finger with the
    // same number don't hold each other up.
    if (const auto* change = std::get_if<KeyChange>(&event))
        return Source{event.index(), static_cast<std::int32_t>(change->key)};
    if (const auto* touch = std::get_if<Touch>(&event))
        return Source{event.index(), touch->fingerId};
    return {};
}

bool IsPress(const InputEvent& event)
{
    const auto* change = std::get_if<KeyChange>(&event);
    const auto* touch = std::get_if<Touch>(&event);
    return change ? change->down : touch && touch->phase == TouchPhase::Began;
}

bool IsRelease(const InputEvent& event)
{
    const auto* change = std::get_if<KeyChange>(&event);
    const auto* touch = std::get_if<Touch>(&event);
    return change ? !change->down : touch && IsOver(*touch);
}

/// Leaves out all whole taps but the last of each key and finger: on a slow machine they would come later and later.
void DropTaps(std::vector<InputEvent>& waiting)
{
    // For one key, the events up, down, up, down, up, down become up, down, up, down: the second
    // tap replaces the first in whole, which is dropped. The leading up belongs to a press already
    // applied and stays, as does the last down, whose release is yet to come.
    struct Taps {
        Source source;
        std::vector<std::size_t> whole; ///< the places of its events
        std::vector<std::size_t> current;
    };
    std::vector<Taps> all;
    std::vector<bool> dropped(waiting.size());
    for (std::size_t i = 0; i < waiting.size(); ++i) {
        const std::optional<Source> source = GetSource(waiting[i]);
        if (!source)
            continue;
        auto taps = std::ranges::find(all, *source, &Taps::source);
        if (taps == all.end())
            taps = all.insert(all.end(), {*source, {}, {}});
        // A release or move without a press in this list is not part of a tap, and is kept.
        if (IsPress(waiting[i]) || !taps->current.empty())
            taps->current.push_back(i);
        if (!IsRelease(waiting[i]) || taps->current.empty())
            continue;
        // The inner exchange empties current for the next tap, and the outer one returns the tap
        // that this one replaces.
        for (const std::size_t earlier : std::exchange(taps->whole, std::exchange(taps->current, {})))
            dropped[earlier] = true;
    }
    std::size_t place = 0;
    // The predicate learns only the event, so place counts along; it is captured by reference so
    // that copies of the predicate share the count.
    std::erase_if(waiting, [&](const InputEvent&) { return dropped[place++]; });
}

/// The window counts pixels from the upper left corner.
Vector2 FromLowerLeft(int x, int y)
{
    // With a height of 600, y = 0 becomes 599 and y = 599 becomes 0.
    return {static_cast<float>(x), static_cast<float>(Screen::height - 1 - y)};
}

/// Systems number fingers as they like. Here each has the lowest number that is free, from 0 on, until it leaves the screen.
std::int32_t GetNumber(SDL_FingerID finger, bool leaves)
{
    auto& fingers = state->fingers;
    auto place = std::ranges::find(fingers, finger);
    // An empty place is one whose finger has left. If fingers 0 and 1 are down and 0 leaves, the
    // next to come is 0 again, while 1 keeps its number.
    if (place == fingers.end())
        place = std::ranges::find(fingers, std::optional<SDL_FingerID>());
    if (place == fingers.end())
        place = fingers.emplace(place);
    *place = leaves ? std::nullopt : std::optional(finger);
    return static_cast<std::int32_t>(place - fingers.begin());
}

Touch ToTouch(const SDL_TouchFingerEvent& finger, TouchPhase phase)
{
    // The end of a touch frees its number here, before Apply has seen it. A finger that comes down
    // in the same frame can get that number, and then Apply lets it wait. SDL gives places from 0
    // to 1, from the top: y = 0.25 on a height of 800 becomes 600.
    return {.fingerId = finger.touchId == SDL_MOUSE_TOUCHID ? Touch::mouse : GetNumber(finger.fingerId, phase == TouchPhase::Ended),
            .position = {finger.x * Screen::width, (1 - finger.y) * Screen::height},
            .phase = phase,
            .pressure = finger.pressure};
}

KeyCode ToMouseButton(std::uint8_t button)
{
    // SDL counts the middle button as 2 and the right one as 3, the other way round than KeyCode.
    // Further buttons follow in order, so 4 is three after Mouse0, and those beyond Mouse6 count
    // as Mouse6.
    switch (button) {
    case SDL_BUTTON_LEFT:
        return KeyCode::Mouse0;
    case SDL_BUTTON_RIGHT:
        return KeyCode::Mouse1;
    case SDL_BUTTON_MIDDLE:
        return KeyCode::Mouse2;
    default:
        return static_cast<KeyCode>(std::min(IndexOf(KeyCode::Mouse0) + button - 1, IndexOf(KeyCode::Mouse6)));
    }
}

void Translate(const SDL_Event& event)
{
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
        const SDL_Scancode code = event.key.keysym.scancode; // It has the numbers of KeyCode.
        // The key that ended a text isn't known to be held. It must reach neither the game nor the next text, where only deleting repeats.
        if (event.key.repeat && !(TextEntry::GetCurrent() && code == SDL_SCANCODE_BACKSPACE))
            break;
        // The back key of phones arrives as Escape, so a game needs to ask for just one key.
        Input::Send(KeyChange{code == SDL_SCANCODE_AC_BACK ? KeyCode::Escape : static_cast<KeyCode>(code), event.type == SDL_KEYDOWN});
        break;
    }
    case SDL_TEXTINPUT:
        Input::Send(TypedText{event.text.text});
        break;
    case SDL_MOUSEMOTION:
        Input::Send(MouseMove{FromLowerLeft(event.motion.x, event.motion.y),
                              {static_cast<float>(event.motion.xrel), static_cast<float>(-event.motion.yrel)}});
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        // The position goes first, so that the press is judged where the click was. Its motion is
        // zero, because a click shouldn't turn a view.
        Input::Send(MouseMove{FromLowerLeft(event.button.x, event.button.y), {}});
        Input::Send(KeyChange{ToMouseButton(event.button.button), event.type == SDL_MOUSEBUTTONDOWN});
        break;
    case SDL_MOUSEWHEEL:
        Input::Send(WheelTurn{event.wheel.preciseY});
        break;
    case SDL_FINGERDOWN:
        // The place of a locked pointer is hidden, and nothing that lies there is meant.
        if (event.tfinger.touchId != SDL_MOUSE_TOUCHID || !IsPointerLocked())
            Input::Send(ToTouch(event.tfinger, TouchPhase::Began));
        break;
    case SDL_FINGERMOTION:
        Input::Send(ToTouch(event.tfinger, TouchPhase::Moved));
        break;
    case SDL_FINGERUP:
        Input::Send(ToTouch(event.tfinger, TouchPhase::Ended));
        break;
    case SDL_WINDOWEVENT:
        // Releases that happen while another window has the focus may not be reported here, and
        // keys would seem held for ever.
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
            Input::ReleaseAll();
        break;
    }
}

float GetDirection(std::initializer_list<KeyCode> negative, std::initializer_list<KeyCode> positive)
{
    // Each side counts once however many of its keys are held: A with LeftArrow gives -1, and A
    // with D gives 0.
    return static_cast<float>(std::ranges::any_of(positive, Input::IsHeld)) -
           static_cast<float>(std::ranges::any_of(negative, Input::IsHeld));
}

} // namespace

void Input::Send(InputEvent event)
{
    state->waiting.push_back(std::move(event));
}

void Input::ReleaseAll()
{
    const auto release = [](const InputEvent& event) {
        if (const auto* change = std::get_if<KeyChange>(&event))
            Send(KeyChange{change->key, false});
        if (const auto* touch = std::get_if<Touch>(&event))
            Send(Touch{.fingerId = touch->fingerId, .position = touch->position, .phase = TouchPhase::Canceled});
    };
    // The presses are copied before anything is sent, since Send appends to the very queue that is
    // searched here. Waiting presses count as well, or they would be applied later with no release
    // after them. A release too many does no harm, as Apply ignores it.
    std::vector<InputEvent> pressed(state->touches.begin(), state->touches.end());
    for (std::size_t key = 0; key < state->held.size(); ++key)
        if (state->held[key])
            pressed.emplace_back(KeyChange{static_cast<KeyCode>(key), true});
    std::ranges::copy_if(state->waiting, std::back_inserter(pressed), IsPress);
    std::ranges::for_each(pressed, release);
    state->fingers.clear(); // Another window may be told that they leave the screen.
}

void Input::Update()
{
    // The pointer is set again only when a box has appeared or gone since the last Update.
    if (const bool answers = MessageBox::GetTop(); answers != std::exchange(state->pointerAnswers, answers))
        ShowPointer();
    // This only fills the queue, except that losing the focus calls ReleaseAll, which reads held
    // and touches as the last frame left them.
    for (const SDL_Event& event : Window::GetEvents())
        Translate(event);

    state->wentDown.reset();
    state->wentUp.reset();
    state->mouseMotion = {};
    state->wheel = 0;
    // Touches that ended were shown for one frame and go now, before new events are applied, which
    // makes their numbers usable again.
    std::erase_if(state->touches, IsOver);
    for (Touch& touch : state->touches) {
        touch.phase = TouchPhase::Stationary;
        touch.deltaPosition = {};
        touch.deltaTime = Time::unscaledDelta;
    }

    std::vector<InputEvent> late;
    std::vector<Source> lateSources;
    // The queue is emptied first, so that whatever is sent while events are applied lands in a new
    // one.
    for (InputEvent& event : std::exchange(state->waiting, {})) {
        const std::optional<Source> source = GetSource(event);
        // Once an event has to wait, later ones of its key or finger wait too, or they would
        // overtake it. Others go on: of A down, A up, B down, only A up is late.
        const bool isLate = source && std::ranges::count(lateSources, *source) > 0;
        if (!isLate && std::visit([](const auto& known) { return Apply(known); }, event))
            continue;
        // There is a source here, because Apply returns false only for keys and touches.
        if (!isLate)
            lateSources.push_back(*source);
        late.push_back(std::move(event));
    }
    DropTaps(late);
    // Late events go in front of those sent meanwhile, because they are older.
    state->waiting.insert(state->waiting.begin(), late.begin(), late.end());
}

std::span<const Touch> Input::GetTouches()
{
    // The span looks into the state, so it is good until the next Update.
    return state->touches;
}

bool Input::IsTouchSupported()
{
    // SDL may list the mouse as a touch device, which doesn't count. Where no other is listed, a
    // finger seen earlier is proof enough, even one that came through Send.
    for (int device = 0; device < SDL_GetNumTouchDevices(); ++device)
        if (SDL_GetTouchDevice(device) != SDL_MOUSE_TOUCHID)
            return true;
    return state->touchSeen;
}

bool Input::WentDown(KeyCode key)
{
    return Has(state->wentDown, key);
}

bool Input::IsHeld(KeyCode key)
{
    return Has(state->held, key);
}

bool Input::WentUp(KeyCode key)
{
    return Has(state->wentUp, key);
}

bool Input::AnyWentDown()
{
    // Mouse buttons count too, but not presses that a message box or text entry took.
    return state->wentDown.any();
}

KeyCode Input::FindKey(std::string_view name)
{
    for (const reflect::Enumerator& key : reflect::TypeOf<KeyCode>()->enumerators)
        if (key.name.size() == name.size() && strncasecmp(key.name.data(), name.data(), name.size()) == 0)
            return static_cast<KeyCode>(key.value);
    return KeyCode::None;
}

Vector2 Input::GetMousePosition()
{
    return state->mousePosition;
}

float Input::GetAxis(std::string_view name)
{
    if (name == "Mouse X")
        return state->mouseMotion.x / 10;
    if (name == "Mouse Y")
        return state->mouseMotion.y / 10;
    if (name == "Mouse ScrollWheel")
        return state->wheel / 10;
    if (name == "Horizontal")
        return GetDirection({KeyCode::LeftArrow, KeyCode::A}, {KeyCode::RightArrow, KeyCode::D});
    if (name == "Vertical")
        return GetDirection({KeyCode::DownArrow, KeyCode::S}, {KeyCode::UpArrow, KeyCode::W});
    throw std::invalid_argument(fmt::format("There is no input axis \"{}\"", name));
}

void Input::SetPointer(bool visible, bool locked)
{
    state->pointerVisible = visible;
    state->pointerLocked = locked;
    ShowPointer();
}

#include "engine/input/Input.described.h"
