/*
 * Takes a screen through its life: it begins below the cover, is uncovered, is covered again when
 * another is wanted, and ends. Change starts the way out and returns false; the way goes on in
 * DoEndTransitionOut, which hands over to MenuController::ProcessTransitionOut. The end of a
 * transition comes from an event of the timeline or, failing that, from EndSilentTransition, and
 * two flags see to it that it counts once. All screens share one timeline, so each replaces its
 * listeners before playing. Tasks that wait compare transitionCount with the number they began
 * with and give up when it has moved on.
 */
#include "flow/menus/MenuMode.h"

#include "core/EnumHelper.h"
#include "core/EventManager.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "timeline/TimelineController.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

constexpr float patience = 1; ///< for a timeline that should have told that it's over, in seconds

} // namespace

void MenuMode::Awake()
{
    DoInitTransitions();
    modeAwake = true;
}

void MenuMode::Begin(int /*prevMode*/)
{
    // The player's input is switched on here, but with a cover the ControlEventBlock of
    // DoTransitionIn still holds it back until the screen is uncovered.
    UIManager::SetProcessControlEvents(true);
    if (transition)
        DoTransitionIn();
    else
        MenuController::EnableModeUIRoot(Mode(), true);
    MenuController::screenBegan->Broadcast("screenBegan", Mode());
}

void MenuMode::End(int /*nextMode*/)
{
    MenuController::screenEnded->Broadcast("screenEnded", Mode());
}

void MenuMode::Shutdown()
{
    // The timeline is shared and outlives this screen, so it mustn't keep a listener that is bound
    // to it.
    if (transition)
        transition->eventCallback.Clear();
    transition = nullptr;
}

bool MenuMode::Change(int /*nextMode*/)
{
    // Only if there is neither a cover to draw nor a template to load can the mode change at once.
    if (!transition && !MenuController::HasTemplate(NextMode()))
        return true;
    noControlEvents.emplace();
    // The flags are set before the call, because without a cover BeginTransitionOut ends the
    // transition itself, and DoEndTransitionOut does nothing unless the flag is up. A transition
    // in that was still going on is dropped without its end being told.
    transitionInActive = false;
    transitionOutActive = true;
    BeginTransitionOut();
    return false;
}

Task<> MenuMode::Awake_Async()
{
    co_return;
}

Task<> MenuMode::ProcessExit_Async()
{
    co_return;
}

Task<bool> MenuMode::TryCancelDownload()
{
    co_return true;
}

const std::vector<std::string>& MenuMode::EnumerateAssets()
{
    // Asked once and kept, so a later change in what DoEnumerateAssets would return has no effect.
    if (!modeAssets)
        modeAssets = DoEnumerateAssets();
    return *modeAssets;
}

TaskHandle MenuMode::StartCoroutine(Task<> routine)
{
    return AddRoutine(MenuController::Instance()->StartCoroutine(std::move(routine)));
}

TaskHandle MenuMode::StartModeCoroutine(Task<> routine)
{
    // The class name is the key under which the menus group these routines.
    return AddRoutine(MenuController::Instance()->StartCoroutine(ClassName(), std::move(routine)));
}

TaskHandle MenuMode::AddRoutine(TaskHandle routine)
{
    // Clearing out at each start keeps the list from growing with a screen that starts many. A
    // routine that is over already is returned, but not kept.
    std::erase_if(routines, [](const TaskHandle& earlier) { return !earlier.IsRunning(); });
    if (routine.IsRunning())
        routines.push_back(routine);
    return routine;
}

void MenuMode::StopCoroutines()
{
    // The list is emptied before the first one is stopped, so that a routine started meanwhile
    // can't disturb the loop. Such a routine isn't stopped.
    for (const TaskHandle& routine : std::exchange(routines, {}))
        routine.Stop();
}

SceneObject* MenuMode::ModeRoot() const
{
    return MenuController::ModeRoot(Mode());
}

UIRoot* MenuMode::ModeUIRoot() const
{
    return MenuController::ModeUIRoot(Mode());
}

std::vector<UIRoot*> MenuMode::ModeUIRoots() const
{
    return MenuController::ModeUIRoots(Mode());
}

void MenuMode::DoInitTransitions()
{
    // Null if the menus have no cover; then the screen begins and ends in the open.
    transition = MenuController::Instance()->GetGenericTransitionTimeline();
}

void MenuMode::DoBegin(int prevMode)
{
    MenuController::Instance()->OnUIModeBegin(Mode());
    MenuController::screenBeginning->Broadcast("screenBeginning", Mode());
    // The handlers are there before Begin, so that what it triggers already reaches them. DoEnd
    // removes them after End, in the reverse order.
    if (UIElementCollection* elements = GetElements())
        elements->InstallAttributedEventHandlers();
    Begin(prevMode);
}

void MenuMode::DoEnd(int nextMode)
{
    // The time is cut to a whole number: 12.9 becomes 12.
    MenuController::OnUIModeEnd(Mode(), static_cast<int>(ModeTimeElapsed()));
    try {
        End(nextMode);
    } catch (const std::exception&) {
        Log::Exception(ClassName()); // It has ended all the same.
    }
    if (UIElementCollection* elements = GetElements())
        elements->RemoveAttributedEventHandlers();
    StopTransition();
    UIRoot::SetAllowedElements({});
    if (Mode() != MenuModes::boot) // What that has is shared by all screens.
        MenuController::EnableModeUIRoot(Mode(), false);
}

bool MenuMode::CoversSocialFoldout(MenuModes other) const
{
    // The fold-out stays uncovered only if neither side is the game and both screens use the right
    // strip. From one such screen to one without it, the cover hides it.
    return Mode() == MenuModes::inGame || other == MenuModes::inGame || !MenuController::GetOverlayStripUsage(Mode()).right ||
           !MenuController::GetOverlayStripUsage(other).right;
}

void MenuMode::DoTransitionIn()
{
    noControlEvents.emplace();
    transitionInActive = true;
    auto& menu = *MenuController::Instance();
    // The cover is drawn and held in its "Pause" range before the screen's root is enabled, or the
    // player would see the screen being built up.
    transition->SetTime(0);
    menu.EnableGenericTransition(CoversSocialFoldout(PreviousMode()), menu.defaultTransitionZIndex);
    transition->PlayRange("Pause");
    MenuController::EnableModeUIRoot(Mode(), true);
    StartCoroutine(BeginTransitionIn());
}

Task<> MenuMode::BeginTransitionIn()
{
    // A new number makes every earlier transition task give up at its next check.
    const int number = ++transitionCount;
    try {
        while (!CanBeginTransitionIn()) {
            co_await NextFrame{};
            if (number != transitionCount)
                co_return;
        }
        OnBeginTransitionIn();
    } catch (const std::exception&) {
        Log::Exception(ClassName()); // The screen is uncovered all the same.
    }
    // Checked once more, as OnBeginTransitionIn may have asked for another screen itself.
    if (number == transitionCount)
        co_await EndSilentTransition(PlayTransitionIn());
}

float MenuMode::PlayTransitionIn()
{
    ListenToTransition();
    // The most specific range wins. From map to armory, "TransitionIn_map_armory" is tried first,
    // then "TransitionIn_armory", then "TransitionIn". A range of 0.5 seconds gives 1.5 with the
    // patience; if none can be played, 0 makes the caller end the transition without waiting.
    const std::string_view to = EnumHelper::EnumName(Mode()), from = EnumHelper::EnumName(PreviousMode());
    for (const std::string& range :
         {fmt::format("TransitionIn_{}_{}", from, to), fmt::format("TransitionIn_{}", to), std::string("TransitionIn")})
        if (transition->PlayRange(range))
            return transition->RangeLength(range) + patience;
    return 0;
}

void MenuMode::BeginTransitionOut()
{
    const int number = ++transitionCount;
    MenuController::OnUIModeBeginTransitionOut(NextMode());
    // If GetShowTransitionOut throws, this keeps its value, so a screen with a cover is still left
    // with the cover shown.
    bool isShown = transition;
    try {
        isShown = isShown && GetShowTransitionOut(NextMode());
        OnBeginTransitionOut();
    } catch (const std::exception&) {
        Log::Exception(ClassName()); // The player can leave all the same.
    }
    if (number != transitionCount)
        return; // Meanwhile the screen has asked for another one.
    auto& menu = *MenuController::Instance();
    // Even a screen that skips the transition gets the cover, since loading goes on behind it;
    // then it hides the fold-out, too.
    if (transition)
        menu.EnableGenericTransition(!isShown || CoversSocialFoldout(NextMode()), menu.defaultTransitionZIndex);
    if (!isShown) {
        DoEndTransitionOut();
        return;
    }
    ListenToTransition();
    // The range isn't played but set to its end, and its end event should follow. If it doesn't,
    // the task below ends the transition after a second.
    transition->SetToEndOfRange("TransitionOut");
    StartCoroutine(EndSilentTransition(patience));
}

void MenuMode::ListenToTransition()
{
    transition->SetEnabled(true);
    transition->GetSceneObject().SetActive(true);
    // With the old listeners gone there is exactly one, also if this screen listens for the second
    // time.
    transition->eventCallback.Clear(); // Those of the screen before.
    transition->eventCallback.Add(Bind(this, [](MenuMode& self, const TimelineEventCallbackData& data) {
        self.EventCallback_Transition(data);
        return TimelineEventCallbackData::ReturnType::Continue;
    }));
}

Task<> MenuMode::EndSilentTransition(float seconds)
{
    const int number = transitionCount;
    // Real time is counted, so a paused game doesn't hold the screen back. A long frame counts for
    // no more than maximumDelta: if that were 0.1, a frame of 3 seconds while loading would take
    // off 0.1 and leave the timeline its chance to end by itself.
    for (float left = seconds; left > 0 && (transitionInActive || transitionOutActive);
         left -= std::min(Time::unscaledDelta, Time::maximumDelta)) {
        co_await NextFrame{};
        if (number != transitionCount)
            co_return;
    }
    // Both can be called blindly: each returns at once unless its own flag is still up.
    DoEndTransitionIn();
    DoEndTransitionOut();
}

void MenuMode::DoEndTransitionIn()
{
    // The event and the waiting task may both come here; the first one lowers the flag and the
    // second finds nothing to do.
    if (!std::exchange(transitionInActive, false))
        return;
    EventManager::BroadcastEvent(fmt::format("OnTransitionInEnd_{}", EnumHelper::EnumName(Mode())));
    MenuController::Instance()->DisableGenericTransition();
    // Input is free again before OnEndTransitionIn, so that the screen can react to it from there
    // on.
    noControlEvents.reset();
    OnEndTransitionIn();
}

void MenuMode::DoEndTransitionOut()
{
    if (!std::exchange(transitionOutActive, false))
        return;
    // The cover isn't taken away here: it stays over the change until the next screen is
    // uncovered.
    MenuController::EnableModeUIRoot(Mode(), false);
    MenuController::ProcessTransitionOut(Mode(), NextMode());
    noControlEvents.reset(); // The change has its own, without which it can show dialogs.
    OnEndTransitionOut();
}

void MenuMode::StopTransition()
{
    // Ends whatever is going on without calling OnEndTransitionIn or OnEndTransitionOut. The cover
    // goes only if this screen was being uncovered; after a transition out the next screen still
    // needs it.
    ++transitionCount;
    if (std::exchange(transitionInActive, false))
        MenuController::Instance()->DisableGenericTransition();
    transitionOutActive = false;
    noControlEvents.reset();
}

void MenuMode::EventCallback_Transition(const TimelineEventCallbackData& data)
{
    const TimelineEvent* event = data.GetTimelineEvent();
    const auto* eventData = event ? event->GetSceneObject().GetComponent<TimelineEventData>() : nullptr;
    // Events without data, or from a timeline other than the cover's, mean nothing here.
    if (!eventData || &data.timeline != transition)
        return;
    if (eventData->eventID == "OnTransitionInEnd")
        DoEndTransitionIn();
    else if (eventData->eventID == "OnTransitionOutEnd")
        DoEndTransitionOut();
}

#include "flow/menus/MenuMode.described.h"
