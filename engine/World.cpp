/*
 * Advances the clock, runs a tree of named steps in each call of Frame, and ends objects and the
 * program when asked. Frame sets Time first, then Run walks the tree that MakeFrameLoop builds,
 * repeating physics for as long as the gathered time lasts. Destroy and Quit leave a request in
 * variables shared here: steps late in the frame end the objects, and the quit queries are asked
 * after the last step. Ended objects are freed after that, at the close of the frame. Reset brings
 * this state back to the start and, like Frame itself, throws inside a frame.
 */
#include "engine/World.h"

#include <atomic>

#include "engine/ComponentCalls.h"
#include "engine/GlobalState.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/platform/Application.h"
#include "engine/platform/MessageBox.h"
#include "engine/sound/Sound.h"
#include "engine/web/WebRequest.h"

namespace
{

/// More would only make a slow frame slower: when more are due, they are longer.
constexpr int mostPhysicsSteps = 50;

bool isInFrame = false;
bool isResetting = false;
double physicsTimeLeft = 0;
int physicsSteps = 0; ///< in this frame
float physicsStep = 0;
std::vector<Ref<Object>> toDestroy;
std::optional<int> requestedExit;
std::optional<int> grantedExit;

/// Whoever changes the length of a step changes that of the next one, too.
bool IsPhysicsDue()
{
    // With steps of 0.02 s and 0.05 s left, two steps run and 0.01 s waits for the next frame.
    // With 2 s left, 2 / 50 makes steps of 0.04 s, which use up all fifty. A true answer has
    // already taken its time off, so one step has to follow it.
    const int stepsLeft = mostPhysicsSteps - physicsSteps;
    if (!(Time::fixedStep > 0) || physicsTimeLeft < Time::fixedStep || stepsLeft == 0)
        return false;
    physicsStep = std::max(Time::fixedStep, static_cast<float>(physicsTimeLeft / stepsLeft));
    ++physicsSteps;
    // The step was rounded to float and may exceed the time left by a hair, hence the bound at
    // zero.
    physicsTimeLeft = std::max(physicsTimeLeft - physicsStep, 0.);
    return true;
}

void StepPhysics()
{
    // Whoever waits for 0.1 s shall find them over after five steps of 0.02 s, although 0.02f is a little less than that.
    constexpr double roundUp = 1 + 1e-7;
    const double frameTime = Time::time;
    const float frameDelta = std::exchange(Time::delta, physicsStep);
    // IsPhysicsDue has already taken this step off, so the difference is the moment at which the
    // step ends: 1.02 for a frame time of 1.05 with 0.03 left. Rounding up must not lead past the
    // frame's own time.
    Time::time = std::min((frameTime - physicsTimeLeft) * roundUp, frameTime);
    ComponentCalls::EachPhysicsStep();
    Physics::Step();
    World::GetTasks().StepPhysics();
    Time::delta = frameDelta;
    Time::time = frameTime;
}

void UpdateLate()
{
    // A second call after the "Start" step, so that components that came in between are started
    // before their first late call.
    ComponentCalls::StartNewcomers();
    ComponentCalls::EachFrameLate();
}

void UpdateRoutines()
{
    World::GetTasks().Update();
}

void EndFrame()
{
    World::GetTasks().EndFrame();
}

/// What these objects destroy in their last calls has to wait for the next time.
void DestroyCondemned()
{
    // The list is taken out first, as ending an object may call Destroy, which would append to
    // toDestroy during the loop.
    for (const Ref<Object>& object : std::exchange(toDestroy, {}))
        World::DestroyImmediate(object);
}

FrameStep MakeFrameLoop()
{
    // Objects end after "Draw" and once more after "EndOfFrame", so that what its tasks condemn
    // need not wait for the next frame. "Input" has no update of its own and just runs its parts.
    return {.name = "Frame",
            .parts = {
                {.name = "Input",
                 .parts = {{.name = "Window", .update = Bind(&Window::PollEvents)},
                           {.name = "Application", .update = Bind(&Application::Update)},
                           {.name = "Events", .update = Bind(&Input::Update)},
                           {.name = "MessageBox", .update = Bind(&MessageBox::Update)},
                           {.name = "Web", .update = Bind(&WebRequest::UpdateAll)}}},
                {.name = "Physics", .update = Bind(&StepPhysics), .isDue = IsPhysicsDue},
                {.name = "Start", .update = Bind(&ComponentCalls::StartNewcomers)},
                {.name = "Update",
                 .update = Bind(&ComponentCalls::EachFrame),
                 .parts = {{.name = "Tweens", .update = Bind(&Tween::UpdateAll)}}},
                {.name = "Routines", .update = Bind(&UpdateRoutines)},
                {.name = "Animation", .update = Bind(&Animator::UpdateAll)},
                {.name = "LateUpdate", .update = Bind(&UpdateLate)},
                {.name = "Sound", .update = Bind(&Sound::Update)},
                {.name = "Draw", .update = Bind(&Camera::DrawFrame)},
                {.name = "Destroy", .update = Bind(&DestroyCondemned)},
                {.name = "EndOfFrame", .update = Bind(&EndFrame)},
                {.name = "DestroyAgain",
                 .update = Bind(&DestroyCondemned),
                 .parts = {{.name = "Shapes", .update = Bind(&Physics::MakeShapes)}}},
            }};
}

void Run(const FrameStep& step)
{
    // Without isDue the first test passes and the second fails, so the step runs once. With it,
    // the question comes anew before each run, and the parts are repeated along with the update.
    for (bool runs = !step.isDue || step.isDue(); runs; runs = step.isDue && step.isDue()) {
        // This covers the update alone: its parts and the steps after it still run when it throws.
        try {
            if (step.update)
                step.update();
        } catch (...) {
            Log::Exception(step.name);
        }
        for (const FrameStep& part : step.parts)
            Run(part);
    }
}

/// A query that fails must not keep the player in the program.
bool MayQuit()
{
    try {
        // Without queries there is no false among the answers, and the program may end.
        return std::ranges::count(World::GetQuitQueries().AskAll(), false) == 0;
    } catch (...) {
        Log::Exception("A quit query");
        return true;
    }
}

void AnswerQuit()
{
    // Frame calls this with a request pending, so there is a value to take. It is taken before the
    // queries run: a refusal leaves nothing behind, and a Quit called meanwhile is answered after
    // the next frame.
    const int requested = *std::exchange(requestedExit, std::nullopt);
    if (!MayQuit())
        return;
    ComponentCalls::MakeForAll(ComponentCall::Quitting, &Component::WhenQuitting);
    Application::quitting->Broadcast("Application::quitting");
    grantedExit = requested;
}

} // namespace

FrameStep* FrameStep::Find(std::string_view partName)
{
    // Depth first: a part is compared, then what is below it, then its next sibling. The step
    // itself is not compared.
    for (FrameStep& part : parts) {
        if (part.name == partName)
            return &part;
        if (FrameStep* found = part.Find(partName))
            return found;
    }
    return nullptr;
}

FrameStep& World::GetFrameLoop()
{
    static FrameStep frameLoop = MakeFrameLoop();
    return frameLoop;
}

TaskRunner& World::GetTasks()
{
    static TaskRunner& tasks = *new TaskRunner; // Never destructed, as objects may end after main().
    return tasks;
}

void World::Frame(float seconds)
{
    if (isInFrame)
        throw std::logic_error("A frame can't run within a frame.");
    isInFrame = true;
    Time::unscaledDelta = seconds;
    Time::unscaledTime += seconds;
    // The cap applies before the scale: 0.5 s with a maximum of 0.1 and a scale of 2 becomes 0.2.
    Time::delta = std::min(seconds, Time::maximumDelta) * Time::scale;
    // Goes a fifth of the way to the new delta: from 0.02 towards 0.03 gives 0.022. The first
    // frame has no past to smooth with, so frameCount must be raised after this line.
    Time::smoothDelta = Time::frameCount == 0 ? Time::delta : std::lerp(Time::smoothDelta, Time::delta, 0.2f);
    Time::time += Time::delta;
    std::atomic_ref(Time::frameCount).fetch_add(1, std::memory_order_relaxed); // Logs of other threads read it.
    // While there is no step length no time is gathered, so switching physics on later brings no
    // backlog.
    if (Time::fixedStep > 0)
        physicsTimeLeft += Time::delta;
    physicsSteps = 0;
    Run(GetFrameLoop());
    if (requestedExit)
        AnswerQuit();
    ObjectTable::FreeDestroyed();
    isInFrame = false;
}

void World::Reset()
{
    if (isInFrame)
        throw std::logic_error("The world can't be reset within a frame.");
    GetTasks().StopAll();
    isResetting = true;
    ComponentCalls::Reset();
    toDestroy.clear();
    requestedExit = grantedExit = std::nullopt;
    // Goes over a copy, as ending objects may change the table, and skips its empty places. The
    // table is called directly, past the End of scene objects and scenes.
    for (Object* object : std::vector(ObjectTable::GetAll()))
        if (object)
            ObjectTable::End(*object);
    ObjectTable::FreeDestroyed();
    GlobalState::ResetAll();
    ObjectTable::FreeDestroyed(); // Those that callbacks in class-wide state had kept.
    ObjectTable::LogKept();
    physicsTimeLeft = 0;
    Time::Reset();
    GetFrameLoop() = MakeFrameLoop();
    isResetting = false;
}

bool World::IsResetting()
{
    return isResetting;
}

void World::Quit(int exitCode)
{
    // A later call before the request is answered replaces the exit code of an earlier one.
    requestedExit = exitCode;
}

Event<bool()>& World::GetQuitQueries()
{
    static Global<Event<bool()>> queries;
    return queries;
}

std::optional<int> World::GetExitCode()
{
    return grantedExit;
}

void World::SetPaused(bool paused)
{
    ComponentCalls::MakeForAll(ComponentCall::Paused, &Component::WhenPaused, paused);
}

void World::SetFocused(bool focused)
{
    ComponentCalls::MakeForAll(ComponentCall::Focused, &Component::WhenFocused, focused);
}

void World::Destroy(Object* object)
{
    if (!object)
        return;
    // The same object may be listed twice, as DestroyImmediate ignores one that no longer lives.
    toDestroy.emplace_back(object);
    if (auto* sceneObject = CastTo<SceneObject>(object))
        sceneObject->condemned = true;
}

void World::DestroyImmediate(Object* object)
{
    if (!object || !ObjectTable::IsLiving(*object))
        return;
    // Scene objects and scenes end themselves, and a component is ended by the object that holds
    // it. What is none of these goes straight to the table.
    if (auto* sceneObject = CastTo<SceneObject>(object))
        sceneObject->End();
    else if (auto* component = CastTo<Component>(object))
        component->GetSceneObject().End(*component);
    else if (auto* scene = CastTo<Scene>(object))
        scene->End();
    else
        ObjectTable::End(*object);
}

/// Whether the path ends here, and what is above has the names before.
static bool HasPath(const Transform* transform, std::string_view path)
{
    // "Gate/Bell" at a Bell: the name is cut off, "Gate/" loses its slash, and the parent has to
    // match "Gate". For "DoorBell" the rest is "Door", which doesn't end in a slash, so a Bell
    // doesn't match.
    if (!transform || !path.ends_with(transform->GetName()))
        return false;
    path.remove_suffix(transform->GetName().size());
    return path.empty() || (path.ends_with('/') && HasPath(transform->GetParent(), path.substr(0, path.size() - 1)));
}

SceneObject* World::FindSceneObject(std::string_view path)
{
    // Each object is tested before those below it. An inactive one is passed over with its whole
    // subtree.
    const auto find = [&](const auto& self, std::span<Transform* const> transforms) -> SceneObject* {
        for (const Transform* transform : transforms) {
            SceneObject& object = transform->GetSceneObject();
            if (!object.IsActive())
                continue;
            if (HasPath(transform, path))
                return &object;
            if (SceneObject* found = self(self, transform->GetChildren()))
                return found;
        }
        return nullptr;
    };
    for (const Scene* scene : Scene::GetAll())
        if (SceneObject* found = find(find, scene->GetRoots()))
            return found;
    return nullptr;
}

bool World::IsActive(const Object& object)
{
    // What is neither a component nor a scene object, such as an asset, counts as active.
    if (const auto* component = dynamic_cast<const Component*>(&object))
        return component->GetSceneObject().IsActive();
    const auto* sceneObject = dynamic_cast<const SceneObject*>(&object);
    return !sceneObject || sceneObject->IsActive();
}
