/*
 * Carries out commands from the standard input, one line at a time, while the game's frames go on
 * beneath them. PlayByCommands reads a line, Do picks the command by its first word, and helpers
 * turn texts or numbers into pixels and those into touches, keys and mouse moves for Input. Many
 * commands last several frames, and the next line is read only when the one before has ended.
 * Where fingers lie is kept between commands in GetFingers, so whatever lets go of all inputs has
 * to clear that, too. Problems are thrown as exceptions, and PlayByCommands prints them in place
 * of "done".
 */
#include "program/Commands.h"

#include <algorithm>
#include <iostream>
#include <sstream>
#include <utility>

#include <fmt/format.h>

#include "core/StringHelper.h"
#include "devtools/ScoreRecorder.h"
#include "devtools/Sharpshooter.h"
#include "devtools/TextFaults.h"
#include "engine/Files.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/platform/MessageBox.h"
#include "engine/sound/AudioOutput.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundRecording.h"
#include "engine/sound/Voice.h"
#include "flow/menus/MenuController.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/arena/MissionScoringProfile.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/hud/UIElementCollection_InGame.h"
#include "ui/render/text/UITextBlock.h"
#include "world/player/controls/PlatformInputManager.h"

namespace
{

/// In pixels from the lower left corner. None if the player can't see it.
std::optional<Vector2> FindMiddle(const UIElement& element)
{
    if (!element.GetSceneObject().IsActive() || !element.GetIsVisibleInHierarchy() || !element.GetRoot())
        return std::nullopt;
    const std::optional<Rect> part = UIHelper::GetScreenRect(element);
    // The rectangle is in shares of the screen, from 0 to 1. An element counts as hidden if its
    // middle lies outside, even if an edge of it still shows, as a touch in the middle would miss.
    if (!part || !Rect{0, 0, 1, 1}.Contains(part->GetCenter()))
        return std::nullopt;
    const Vector2 middle = part->GetCenter();
    // Shares count from the top and pixels from the bottom, so y is turned round: on a screen 720
    // high, a middle at 0.25 gives 540.
    return Vector2{middle.x * float(Screen::width), (1 - middle.y) * float(Screen::height)};
}

/// Without marks that say where lines may break.
std::string GetShown(const UITextBlock& text)
{
    constexpr std::string_view mark = "\u200B";
    std::string shown = text.GetRichTextStrippedText();
    // After an erasure i stays where it is, so that a second mark right behind the first is found
    // as well.
    for (std::size_t i = 0; (i = shown.find(mark, i)) != std::string::npos;)
        shown.erase(i, mark.size());
    return shown;
}

// A text that equals the name wins over one that only contains it, and both win over an object of
// that name. So "Start" finds the button "Start" even if "Start again" comes earlier in the list.
// Candidates without a middle on the screen are passed over, and the result is empty if no other
// is left.
std::optional<Vector2> Find(const std::string& name)
{
    const std::string wanted = StringHelper::ToLower(name);
    std::optional<Vector2> partly; // It's within a longer text.
    for (const UITextBlock* text : World::FindAllLoaded<UITextBlock>()) {
        const std::string shown = StringHelper::ToLower(GetShown(*text));
        if (shown.find(wanted) == std::string::npos)
            continue;
        const std::optional<Vector2> middle = FindMiddle(*text);
        if (middle && shown == wanted)
            return middle;
        // The first partial match that can be seen stays; later ones don't replace it.
        partly = partly ? partly : middle;
    }
    if (partly)
        return partly;
    for (const UIElement* element : World::FindAllLoaded<UIElement>())
        if (StringHelper::EqualsIgnoreCase(element->GetSceneObject().GetName(), name))
            if (const std::optional<Vector2> middle = FindMiddle(*element))
                return middle;
    return std::nullopt;
}

/// The number of the button with that text, which a question of the system has. It lies on top of all that the game shows.
std::optional<int> FindAnswer(const std::string& name)
{
    const MessageBox* question = MessageBox::GetTop();
    if (!question)
        return std::nullopt;
    const auto found = std::ranges::find_if(question->buttons, [&](const std::string& text) {
        return StringHelper::ToLower(text).find(StringHelper::ToLower(name)) != std::string::npos;
    });
    // Counted from 0 in the order of the buttons, as Do hands it to MessageBox::Answer. If several
    // buttons contain the text, the first is taken.
    return found == question->buttons.end() ? std::nullopt : std::optional(int(found - question->buttons.begin()));
}

// Lists what FindMiddle accepts, with its pixels rounded to whole ones, so that both numbers can
// be given to "touch" as they stand.
void TellTexts()
{
    if (const MessageBox* box = MessageBox::GetTop())
        fmt::print("question: {} | {} | {}\n", box->title, box->text, fmt::join(box->buttons, ", "));
    for (const UITextBlock* text : World::FindAllLoaded<UITextBlock>())
        if (const std::string shown = GetShown(*text); !shown.empty())
            if (const std::optional<Vector2> middle = FindMiddle(*text))
                fmt::print("{:4.0f} {:4.0f}  {}\n", middle->x, middle->y, shown);
}

void TellPlace(Vector2 pixel)
{
    const Camera* camera = Camera::GetMain();
    // The ray reaches as far as the camera sees. Without a main camera it ends as if nothing had
    // been hit.
    const auto hit = camera ? Physics::Cast(camera->ScreenToRay(pixel), camera->farClip) : std::nullopt;
    if (!hit)
        throw std::runtime_error("Nothing of the level is there.");
    fmt::print("{{\"x\": {:.1f}, \"y\": {:.1f}, \"z\": {:.1f}}}\n", hit->point.x, hit->point.y, hit->point.z);
}

/// While it does, nothing can be touched.
bool IsChangingScreen()
{
    // The first question guards the second: without a valid controller no change is going on.
    return MenuController::ValidInstance(false) && MenuController::GenericTransitionActive();
}

// Press and release are at least a frame apart, so the key is down for one even if seconds is 0,
// as when Fight shoots. The frame after the release keeps the next command from pressing again at
// once.
Task<> Hold(KeyCode key, double seconds)
{
    Input::Send(KeyChange{key, true});
    co_await NextFrame{};
    if (seconds > 0)
        co_await RealSeconds{seconds};
    Input::Send(KeyChange{key, false});
    co_await NextFrame{};
}

/// With the left button of the mouse.
void Send(Vector2 position, TouchPhase phase)
{
    Input::Send(Touch{.fingerId = Touch::mouse, .position = position, .phase = phase});
}

/// So many frames come in that time.
int CountFrames(double seconds)
{
    // The length of a frame tells how many fit, and less than 1/60 of a second counts as 1/60, so
    // a length of 0 can't divide by zero. Half a second gives 30 steps at 60 frames a second and
    // 15 at 30. There is at least 1, by which the callers divide.
    return std::max(1, int(std::lround(seconds / std::max(Time::unscaledDelta, 1 / 60.f))));
}

Task<> Drag(Vector2 from, Vector2 to)
{
    const int steps = CountFrames(0.5);
    Send(from, TouchPhase::Began);
    // As i goes up to steps, the last share is 1 and the pointer lies right on the goal before it
    // lifts there a frame later. Of 30 steps, the 15th is halfway.
    for (int i = 1; i <= steps; ++i) {
        co_await NextFrame{};
        Send(Lerp(from, to, float(i) / float(steps)), TouchPhase::Moved);
    }
    co_await NextFrame{};
    Send(to, TouchPhase::Ended);
    co_await NextFrame{};
}

// Beginning and end are 0.05 seconds apart, and another frame passes before the command counts as
// done.
Task<> Tap(Vector2 position)
{
    Send(position, TouchPhase::Began);
    co_await RealSeconds{0.05};
    Send(position, TouchPhase::Ended);
    co_await NextFrame{};
}

/// Where fingers are, by their numbers.
Map<std::int32_t, Vector2>& GetFingers()
{
    // A number that is missing here means that the finger is up. That decides whether the next
    // touch is sent as Began or Moved.
    static Map<std::int32_t, Vector2> fingers;
    return fingers;
}

/// One thumb aims, and reaches back when it has come far.
void SlideThumb(Vector2 turn)
{
    // Another number than that of TapFire, so that one thumb can stay down while the other taps.
    constexpr std::int32_t thumb = 8;
    constexpr float reach = 250, share = 0.2f; // It moves the aim more than the mouse does.
    const Vector2 middle{float(Screen::width) / 2, float(Screen::height) / 2};
    const Vector2* const held = GetFingers().TryGet(thumb);
    // Out of reach, the thumb lifts, and the next call puts it down in the middle again. Neither
    // call uses its turn, so the aim rests for both. Otherwise a turn of 100 pixels slides it by
    // 20.
    if (held && Distance(*held, middle) > reach) {
        Input::Send(::Touch{thumb, *held, TouchPhase::Ended});
        GetFingers().erase(thumb);
        return;
    }
    const Vector2 to = held ? *held + turn * share : middle;
    Input::Send(::Touch{thumb, to, held ? TouchPhase::Moved : TouchPhase::Began});
    GetFingers()[thumb] = to;
}

/// The other one fires.
Task<> TapFire()
{
    constexpr std::int32_t thumb = 9;
    const std::optional<Vector2> button = FindMiddle(*MenuMode_InGame::Get()->Elements().uiButtonFireRegion);
    if (button)
        Input::Send(::Touch{thumb, *button, TouchPhase::Began});
    // Waits even if there is no button to tap: Fight loops until the game's clock has gone on, and
    // that needs frames.
    co_await NextFrame{};
    if (button)
        Input::Send(::Touch{thumb, *button, TouchPhase::Ended});
    co_await NextFrame{};
}

// Each round looks once, turns, and then either waits a frame or shoots, which takes longer and
// leaves the aim alone meanwhile. It throws if there is no mission at the start; one that goes
// away later just ends the fight.
Task<> Fight(double seconds, bool atHeads)
{
    if (!MissionManager::Current())
        throw std::runtime_error("There is no mission.");
    // Asked once, so that the whole fight goes on with the same kind of control.
    const bool hasFingers = PlatformInputManager::Instance()->UsingTouchControls();
    Sharpshooter shooter;
    shooter.atHeads = atHeads;
    for (const double end = Time::unscaledTime + seconds; Time::unscaledTime < end;) {
        // Fetched anew each round, since the mission may have gone while the last one waited.
        if (const MissionInstance* mission = MissionManager::Current(); !mission || mission->MissionEndRequested())
            break;
        const Sharpshooter::Aim aim = shooter.Look(Time::unscaledDelta);
        if (hasFingers)
            SlideThumb(aim.turn);
        else
            Input::Send(MouseMove{Input::GetMousePosition(), aim.turn});
        if (!aim.fires)
            co_await NextFrame{};
        else if (hasFingers)
            co_await TapFire();
        else
            co_await Hold(KeyCode::Mouse0, 0);
    }
    // No button may stay down for the next command. The noted places go along with the inputs, or
    // the next SlideThumb would move a thumb that it wrongly takes to be down.
    Input::ReleaseAll();
    GetFingers().clear();
}

/// Puts the finger there, or lets it slide there.
Task<> MoveFinger(std::int32_t finger, Vector2 to)
{
    const int steps = CountFrames(0.25);
    // Its place is copied to "from" at once; after the waits the pointer only tells whether the
    // finger was down before.
    const Vector2* const held = GetFingers().TryGet(finger);
    const Vector2 from = held ? *held : to;
    // A finger that is up starts at the last step, so it goes through the loop once and begins
    // right at the goal. One that is down slides there from step 1, with 15 moves at 60 frames a
    // second.
    for (int i = held ? 1 : steps; i <= steps; ++i) {
        Input::Send(::Touch{finger, Lerp(from, to, float(i) / float(steps)), held ? TouchPhase::Moved : TouchPhase::Began});
        co_await NextFrame{};
    }
    GetFingers()[finger] = to;
}

Task<> LiftFinger(std::int32_t finger)
{
    // The finger ends where it was last noted, and the entry is erased only afterwards, as "held"
    // points into it. For one that isn't down nothing is sent, but a frame passes all the same.
    if (const Vector2* const held = GetFingers().TryGet(finger))
        Input::Send(::Touch{finger, *held, TouchPhase::Ended});
    GetFingers().erase(finger);
    co_await NextFrame{};
}

/// For another window, or for another program, which pauses this one.
Task<> Leave(double seconds, bool pauses)
{
    World::SetFocused(false);
    Input::ReleaseAll();
    GetFingers().clear();
    if (pauses)
        World::SetPaused(true);
    // Relies on RealSeconds going on while the world is paused, as the pause ends only after this
    // wait.
    co_await RealSeconds{seconds};
    if (pauses)
        World::SetPaused(false);
    World::SetFocused(true);
    co_await NextFrame{};
}

/// Where a sound comes from, as seen by the player.
std::string DescribePlace(const VoiceMix& mix)
{
    if (!mix.position)
        return {};
    const Vector3 way = *mix.position - AudioOutput::GetListenerPosition();
    // Turned into the listener's own axes, with x to the right and z ahead. So x = 1 and z = 1
    // give 45 degrees to the right, x = -1 and z = 0 give 90 to the left, and straight ahead is 0
    // to the right.
    const Vector3 seen = Inverse(AudioOutput::GetListenerRotation()) * way;
    const long degrees = std::lround(std::atan2(seen.x, seen.z) * RadiansToDegrees);
    return fmt::format(", {:.0f} m away, {} degrees to the {}", Length(way), std::abs(degrees), degrees < 0 ? "left" : "right");
}

void Listen(const std::filesystem::path& path)
{
    // Static, as both callbacks below outlive this call and use it without a capture.
    static std::optional<SoundRecording> recording;
    // A second "listen" only swaps the recording, and emplace ends the old one before it makes the
    // new one. The callbacks are in place by then and go on with the new file; added again, they
    // would update it twice a frame.
    const bool isFirst = !recording;
    recording.emplace(path.string());
    if (!isFirst)
        return;
    World::GetFrameLoop().Find("Sound")->parts.push_back(
        {.name = "Recording", .update = Bind([] { recording->Update(Time::unscaledDelta); })});
    // The time in front is the length of the recording so far, so it tells where in the current
    // file the sound is found.
    Sound::observer = Bind([](std::string_view name, std::string_view event, const VoiceMix& mix) {
        fmt::print("{:7.2f}  {} {}, volume {:.2f}{}\n", recording->GetLength(), name, event, mix.volume * mix.GetNearness(),
                   DescribePlace(mix));
    });
}

/// By two numbers, or by what shows there, once it stands still: what slides in would be elsewhere when the touch arrives.
Task<Vector2> FindPlace(std::string text)
{
    std::istringstream numbers(text);
    Vector2 point;
    // What begins with two numbers is a point: "640 360" is used as it stands, without a wait or a
    // look at what shows there.
    if (numbers >> point.x >> point.y)
        co_return point;
    std::optional<Vector2> place = Find(text);
    constexpr int longest = 60, enough = 3; // In frames. Some things never stand still.
    const double end = Time::RealtimeSinceStart() + 10;
    // "still" counts frames in a row without a move, and any move sets it back to 0. After 3 such
    // frames, or 60 in all, the last place is taken. If nothing shows at the start, the loop is
    // left out and the exception follows at once.
    for (int frame = 0, still = 0; place && frame < longest && still < enough; ++frame) {
        co_await NextFrame{};
        const std::optional<Vector2> before = std::exchange(place, Find(text));
        // All such gaps share the 10 seconds since the start, and their frames don't count among
        // the 60. If the time runs out, the place stays empty and ends the outer loop.
        while (!place && Time::RealtimeSinceStart() < end) { // A screen that still fills may hide it for a moment.
            co_await NextFrame{};
            place = Find(text);
        }
        still = place == before ? still + 1 : 0;
    }
    if (!place)
        throw std::invalid_argument("It doesn't show.");
    UIRoot::ExpectTouch();
    co_return *place;
}

// Takes its numbers off the stream, so that a second call reads the next two, as "drag" needs.
Vector2 ReadPoint(std::istream& values)
{
    Vector2 point;
    if (!(values >> point.x >> point.y))
        throw std::invalid_argument("Two numbers are missing.");
    return point;
}

/// Files are named as seen from the folder.
Task<> Do(std::string line, std::filesystem::path folder)
{
    std::istringstream values(line);
    std::string name, text;
    values >> name >> std::ws;
    // These take the rest of the line with its blanks, as in "await Play now". "touch" and
    // "finger" do so in their own branches, and others read word by word.
    if (name == "await" || name == "type" || name == "picture" || name == "listen" || name == "record")
        std::getline(values, text);
    double seconds = 0;
    if (name == "await") {
        for (const double end = Time::RealtimeSinceStart() + 180; !FindAnswer(text) && (!Find(text) || IsChangingScreen());
             co_await NextFrame{})
            if (Time::RealtimeSinceStart() > end) {
                // The exit code is set before the throw, so PlayByCommands still prints the
                // message for this line, but carries out no other.
                World::Quit(1);
                throw std::runtime_error("It doesn't show.");
            }
    } else if (name == "touch") {
        std::getline(values, text);
        // A fitting button of a question goes first. It is answered by its number, and no touch is
        // sent.
        if (const std::optional<int> answer = FindAnswer(text)) {
            MessageBox::Answer(*answer);
            co_await NextFrame{};
        } else {
            co_await Tap(co_await FindPlace(text));
        }
    } else if (name == "drag") {
        // Read in a statement of its own: as two arguments of one call, the points could be read
        // in either order.
        const Vector2 from = ReadPoint(values);
        co_await Drag(from, ReadPoint(values));
    } else if (name == "finger") {
        std::int32_t finger = 0;
        values >> finger >> std::ws;
        std::getline(values, text);
        // Without anything after the number, text stays empty and the finger lifts.
        if (text.empty())
            co_await LiftFinger(finger);
        else
            co_await MoveFinger(finger, co_await FindPlace(text));
    } else if (name == "leave" || name == "call") {
        values >> seconds;
        co_await Leave(seconds, name == "call");
    } else if (name == "wait" || name == "fight") {
        if (!(values >> seconds))
            throw std::invalid_argument("How many seconds?");
        if (name == "fight")
            co_await Fight(seconds, values >> text && text == "heads");
        else
            co_await RealSeconds{seconds};
    } else if (name == "key") {
        // The seconds may be missing. They are 0 then, and Hold keeps the key down for a frame.
        values >> text >> seconds;
        const KeyCode key = Input::FindKey(text);
        if (key == KeyCode::None)
            throw std::invalid_argument("There is no such key.");
        co_await Hold(key, seconds);
    } else if (name == "type") {
        Input::Send(TypedText{text});
        co_await NextFrame{};
    } else if (name == "turn") {
        Input::Send(MouseMove{Input::GetMousePosition(), ReadPoint(values)});
        co_await NextFrame{};
    } else if (name == "wheel") {
        int notches = 0;
        if (!(values >> notches))
            throw std::invalid_argument("How many notches?");
        // One notch a frame, with the sign of what is left: 3 sends 1 three times, -2 sends -1
        // twice, and 0 sends nothing.
        for (; notches != 0; notches -= notches > 0 ? 1 : -1) {
            Input::Send(WheelTurn{notches > 0 ? 1.f : -1.f});
            co_await NextFrame{};
        }
    } else if (name == "picture") {
        Window::isWatched = true;
        co_await NextFrame{};
        co_await EndOfFrame{}; // Of the second: what only then has its place in an atlas shows.
        Window::isWatched = false;
        // A path that begins at the root takes the place of the folder: "/tmp/a.png" is written
        // there, "a.png" in the folder.
        Files::Replace(folder / text, RenderTexture::ReadScreen().EncodePng());
    } else if (name == "listen") {
        Listen(folder / text);
    } else if (name == "record") {
        // Started as a task of its own and not awaited, so that "done" comes at once and later
        // commands play the matches.
        World::StartTask(RecordArenaScores(folder / text));
    } else if (name == "profiles") {
        std::string output;
        // Read as words, so neither of the two names can have a blank in it.
        values >> text >> output;
        fmt::print("{}\n", MissionScoringProfileManager::BuildConcatenatedScoreProfilesJSON(folder / text, folder / output).string());
    } else if (name == "texts") {
        TellTexts();
    } else if (name == "place") {
        TellPlace(ReadPoint(values));
    } else if (name == "faults") {
        fmt::print("{}", DescribeTextFaults());
    } else {
        throw std::invalid_argument("There is no such command.");
    }
}

} // namespace

Task<> PlayByCommands(std::filesystem::path folder)
{
    Window::isWatched = false; // But for pictures.
    for (std::string line; std::getline(std::cin, line) && !World::GetExitCode();) {
        try {
            // Awaited here, so that commands don't overlap and exceptions from their helpers
            // arrive in the handler below.
            co_await Do(line, folder);
            fmt::print("{}: done\n", line);
        } catch (const std::exception& problem) {
            fmt::print("{}: {}\n", line, problem.what());
        }
        // Output to a pipe is kept back until a buffer is full. Without this, a program that waits
        // for "done" before it sends the next line would wait for ever.
        std::fflush(stdout);
    }
    World::Quit();
}
