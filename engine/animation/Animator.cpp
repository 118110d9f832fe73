/*
 * Drives figures frame by frame: UpdateAll has each active animator choose the states of its
 * layers, mix their clips into a pose, move the root, and tell behaviours and components about it.
 * What belongs to the present controller lies in running, which Get builds when it is first
 * needed. Behaviours, components and curves may end the animator or start it anew in the middle of
 * a step. Advance therefore notes the number in beginnings, and goes on after such calls only
 * while goesOn still holds.
 */
#include "engine/animation/Animator.h"

#include "engine/ComponentCalls.h"
#include "engine/GlobalState.h"
#include "engine/Log.h"
#include "engine/ObjectTable.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"

namespace
{

using Behaviours = std::vector<std::shared_ptr<StateBehaviour>>;

/// Those that are active, and those that are held.
Global<std::vector<Ref<Animator>>> animators;

/// What the method takes of the event.
std::vector<reflect::Value> MakeArguments(const reflect::Method& method, const AnimationEvent& event)
{
    if (method.parameterTypes.empty())
        return {};
    const reflect::Type* wanted = method.parameterTypes[0];
    if (wanted == reflect::TypeOf<AnimationEvent>())
        return {reflect::Value(event)};
    if (wanted->kind == reflect::Kind::String)
        return {reflect::Value(event.text)};
    if (wanted->kind == reflect::Kind::Float || wanted->kind == reflect::Kind::Double)
        return {reflect::Value(event.number)};
    return {reflect::Value(event.integer)};
}

/// A vector for the length of a call, which leaves its memory to the next one.
template<class T>
class BriefList : public std::vector<T>
{
public:
    BriefList() : std::vector<T>(std::exchange(GetSpare(), {})) {}
    template<class Source>
    explicit BriefList(const Source& source) : BriefList()
    {
        this->insert(this->end(), source.begin(), source.end());
    }
    BriefList(const BriefList&) = delete;
    ~BriefList()
    {
        // The elements end here, and only their memory is kept. Of two buffers the larger becomes
        // the spare; the other is freed with this list.
        this->clear();
        if (this->capacity() > GetSpare().capacity())
            GetSpare().swap(*this);
    }

private:
    static std::vector<T>& GetSpare()
    {
        static auto& spare = *new std::vector<T>; // Never destructed, as objects may end after main().
        return spare;
    }
};

/// Any of them may change or end the others.
BriefList<Ref<Component>> CopyComponents(const SceneObject& object)
{
    return BriefList<Ref<Component>>(object.GetComponents());
}

} // namespace

void Animator::SetController(AnimatorController* newController)
{
    if (controller == newController && (!newController || running.targets == newController->GetTargets()))
        return;
    controller = newController;
    // An Advance further up in the calls sees by this number that its step is over.
    ++beginnings;
    running = {};
    if (!newController)
        pose.ReleaseMembers();
}

// Builds everything on first use, and again when the controller has other targets than before.
// Without a controller the result has no states, which callers must check before they use it.
Animator::Running& Animator::Get() const
{
    if (controller && running.targets != controller->GetTargets()) {
        running = {.states = controller->GetStates(), .targets = controller->GetTargets()};
        // Each animator gets behaviours of its own. They keep the order of these lists, since
        // VisitBehaviours finds them by the number of their state or machine.
        for (const AnimatorState* state : running.states->allStates)
            running.stateBehaviours.push_back(state->behaviours.Copy());
        for (const AnimatorMachine* machine : running.states->allMachines)
            running.machineBehaviours.push_back(machine->behaviours.Copy());
        Begin(running);
    }
    return running;
}

// Returns parameters, layers and waiting calls to the start, but keeps the copied behaviours with
// whatever they hold. isChanged lets the next Advance show the first pose even if no time passes.
void Animator::Begin(Running& begun)
{
    begun.parameters.clear();
    begun.layers.clear();
    begun.calls.clear();
    begun.isBound = false;
    begun.isChanged = true;
    if (!begun.states)
        return;
    for (const AnimatorParameter& parameter : begun.states->allParameters)
        begun.parameters.push_back(parameter.value);
    for (const AnimatorLayer& layer : begun.states->layers)
        begun.layers.emplace_back(layer, static_cast<int>(begun.layers.size()));
}

void Animator::Reset()
{
    ++beginnings;
    isHeld = false;
    pose.ReleaseMembers();
    Begin(running);
}

void Animator::WhenEnabled()
{
    // This comes before Stop, because the end of the routine runs the guard in Hold, which resets
    // an animator that is still held.
    isHeld = false;
    holding.Stop();
    // An animator that was only disabled itself has kept its place in the list. With a second one
    // it would advance twice a frame.
    if (!std::exchange(isListed, true))
        animators->emplace_back(this);
}

void Animator::WhenDisabled()
{
    // The states are held only if the animator was switched off itself while its object stays
    // active; otherwise it starts from the beginning next time.
    if (IsEnabled() || !GetSceneObject().IsActive())
        return Reset();
    isHeld = true;
    holding = StartRoutine(Hold());
}

Task<> Animator::Hold()
{
    const std::unique_ptr<Animator, void (*)(Animator*)> end(this, [](Animator* animator) {
        if (animator->isHeld)
            animator->Reset();
    });
    // Nothing completes this, so the routine ends only from outside. The guard then resets the
    // animator, unless WhenEnabled has cleared isHeld.
    co_await TaskSource<>();
}

template<class... Arguments>
void Animator::WarnOf(fmt::format_string<Arguments&...> problem, Arguments&&... arguments) const
{
    if (logsWarnings)
        Log::Warning(fmt::format("The animator of \"{}\" {}.", GetName(), fmt::format(problem, arguments...)));
}

float Animator::GetNumber(std::int32_t parameter) const
{
    const Running& now = Get();
    const int index = now.states ? now.states->FindParameter(parameter) : -1;
    return index < 0 ? 0 : now.parameters[static_cast<std::size_t>(index)];
}

void Animator::SetNumber(std::int32_t parameter, float value)
{
    Running& now = Get();
    const int index = now.states ? now.states->FindParameter(parameter) : -1;
    if (index < 0)
        return WarnOf("has no parameter {}", parameter);
    if (!std::isfinite(value))
        return WarnOf("can't set {} to {}", now.states->allParameters[static_cast<std::size_t>(index)].name, value);
    now.isChanged |= std::exchange(now.parameters[static_cast<std::size_t>(index)], value) != value;
}

std::vector<std::int32_t> Animator::GetParameters() const
{
    std::vector<std::int32_t> hashes;
    if (const Running& now = Get(); now.states)
        for (const AnimatorParameter& parameter : now.states->allParameters)
            hashes.push_back(parameter.hash);
    return hashes;
}

// Calls Get, so that running is up to date afterwards and the methods below may use it directly.
const StatePlayer* Animator::FindLayer(int layer) const
{
    const std::vector<StatePlayer>& layers = Get().layers;
    return layer >= 0 && layer < static_cast<int>(layers.size()) ? &layers[static_cast<std::size_t>(layer)] : nullptr;
}

float Animator::GetLayerWeight(int layer) const
{
    const StatePlayer* player = FindLayer(layer);
    return player ? player->weight : 0;
}

void Animator::SetLayerWeight(int layer, float weight)
{
    if (!FindLayer(layer))
        return WarnOf("has no layer {}", layer);
    if (layer > 0 && std::isfinite(weight))
        running.isChanged |= std::exchange(running.layers[static_cast<std::size_t>(layer)].weight, std::clamp(weight, 0.f, 1.f)) != weight;
}

AnimatorStateInfo Animator::GetCurrentState(int layer) const
{
    const StatePlayer* player = FindLayer(layer);
    if (!player || player->GetVisits().empty())
        return {};
    const std::vector<StatePlayer::Visit>& visits = player->GetVisits();
    // The last visit is the one being faded to, so the current state is the one before it: index 1
    // of three visits, but index 0 of a single one.
    return StatePlayer::GetInfo(visits[visits.size() > 1 ? visits.size() - 2 : 0], running.parameters, speed);
}

AnimatorStateInfo Animator::GetNextState(int layer) const
{
    const StatePlayer* player = FindLayer(layer);
    if (!player || player->GetVisits().size() < 2)
        return {};
    return StatePlayer::GetInfo(player->GetVisits().back(), running.parameters, speed);
}

void Animator::Play(std::int32_t state, int layer, float normalizedTime, float fadeDuration)
{
    Running& now = Get();
    if (!now.states || !std::isfinite(normalizedTime))
        return;
    // Events that come of the jump stay in this list and are dropped, while calls to behaviours go
    // to running.calls and wait for the next Advance.
    std::vector<AnimatorStep::Event> events;
    AnimatorStep step = MakeStep(events);
    // State 0 stands for whatever the layer plays, and only its time is set. A negative layer
    // counts as the first.
    if (state == 0) {
        if (!FindLayer(std::max(layer, 0)))
            return WarnOf("has no layer {}", layer);
        now.layers[static_cast<std::size_t>(std::max(layer, 0))].SetTime(normalizedTime, step);
    } else {
        const auto found = std::ranges::find_if(now.states->allStates, [&](const AnimatorState* each) {
            return (each->nameHash == state || each->pathHash == state) && (layer == anyLayer || each->layer == layer);
        });
        if (found == now.states->allStates.end())
            return WarnOf("has no state {}", state);
        now.layers[static_cast<std::size_t>((*found)->layer)].Play(**found, normalizedTime, fadeDuration, step);
    }
    now.isChanged = true;
}

AnimatorStep Animator::MakeStep(std::vector<AnimatorStep::Event>& events) const
{
    running.usedTriggers.clear();
    return {.states = *running.states,
            .targets = *running.targets,
            .parameters = running.parameters,
            .speed = speed,
            .calls = running.calls,
            .events = events,
            .usedTriggers = running.usedTriggers};
}

void Animator::UpdateAll()
{
    // Those that join meanwhile wait for the next frame.
    for (std::size_t i = 0, count = animators->size(); i < count; ++i) {
        Animator* animator = (*animators)[i];
        if (!animator)
            continue;
        if (animator->IsActiveAndEnabled()) {
            animator->Advance(animator->usesRealTime ? Time::unscaledDelta : Time::delta);
        } else if (!animator->GetSceneObject().IsActive()) {
            // WhenEnabled lists it again. The place is emptied rather than erased, so that the
            // indices of the others hold until the loop ends. If only the animator is disabled, it
            // stays listed.
            animator->isListed = false;
            (*animators)[i] = nullptr;
        }
    }
    std::erase(*animators, nullptr);
}

void Animator::Advance(float seconds)
{
    const float passed = seconds * std::max(speed, 0.f);
    // Get comes first, as it may build what the rest reads. The negated comparison refuses NaN,
    // and isStepping a call from within a step. With no time passed, as in a pause, a step is made
    // only if something has changed.
    if (!Get().states || isStepping || !(passed >= 0) || (passed == 0 && !running.isChanged))
        return;
    struct Stepping {
        explicit Stepping(bool& steps) : flag(steps) { flag = true; }
        ~Stepping() { flag = false; }
        bool& flag;
    } const stepping(isStepping);
    const std::uint32_t beginning = beginnings;
    // Whether it lives is asked first, since beginnings must not be read from an object that has
    // ended.
    const auto goesOn = [&] { return ObjectTable::IsLiving(*this) && beginnings == beginning; };

    // Cleared before anyone is called, so that what behaviours change during the step counts for
    // the next Advance.
    running.isChanged = false;
    BriefList<AnimatorStep::Event> events;
    ChooseStates(passed, events);
    // Behaviours hear of it before the pose is mixed, so a layer's weight that one of them sets
    // shows in this frame already.
    TellBehaviours(goesOn);
    if (!goesOn())
        return;
    if (std::exchange(running.isBound, true))
        pose.Refresh(*running.states);
    else
        pose.Bind(GetTransform(), *running.states, running.targets);
    pose.Apply(running.layers, running.parameters);
    // A curve may have switched this object off through SceneObject.active, which resets the
    // animator.
    if (goesOn())
        MoveRoot(goesOn);
    // Gathered by ChooseStates but sent only now, so that receivers find the figure in its new
    // pose and place.
    for (const AnimatorStep::Event& event : events)
        if (goesOn() && event.clip) {
            const MemoryKeeper clip(*event.clip); // Whoever takes the event may unload it.
            Send(event.clip->GetEvents()[event.index]);
        }
    if (goesOn())
        CorrectPose(goesOn);
}

void Animator::ChooseStates(float seconds, std::vector<AnimatorStep::Event>& events)
{
    AnimatorStep step = MakeStep(events);
    // Every layer may answer to a trigger before it's taken back.
    const auto setUsed = [&](float value) {
        for (const int trigger : step.usedTriggers)
            running.parameters[static_cast<std::size_t>(trigger)] = value;
    };
    for (StatePlayer& layer : running.layers) {
        // A trigger that the first of two layers has used is 1 again for the second, and 0 after
        // both. Before the first layer this does nothing, as MakeStep has emptied the list.
        setUsed(1);
        layer.Advance(seconds, step);
    }
    setUsed(0);
}

template<class Visitor>
void Animator::VisitBehaviours(const AnimatorState& state, Visitor visitor) const
{
    std::ranges::for_each(running.stateBehaviours[state.number], visitor);
    for (const AnimatorMachine* machine = state.machine; machine; machine = machine->outer)
        std::ranges::for_each(running.machineBehaviours[machine->number], visitor);
}

/// What one throws is logged, and ends its call alone.
template<class Call>
static void MakeCall(const StateBehaviour& behaviour, const Animator& animator, Call call)
{
    try {
        call();
    } catch (...) {
        Log::Exception(fmt::format("{} of \"{}\"", behaviour.GetType().name, animator.GetName()));
    }
}

void Animator::TellBehaviours(const GoesOn& goesOn)
{
    using Kind = AnimatorStep::Call::Kind;
    const BriefList<AnimatorStep::Call> calls(running.calls); // Behaviours may bring about others.
    // Emptied before the first call, so that calls which behaviours bring about are kept for the
    // next step.
    running.calls.clear();
    for (const AnimatorStep::Call& call : calls) {
        // Keeps the behaviours alive: one of them may set another controller, which drops running
        // and its lists.
        BriefList<std::shared_ptr<StateBehaviour>> listeners;
        if (call.kind == Kind::MachineLeft)
            std::ranges::copy(running.machineBehaviours[call.machine->number], std::back_inserter(listeners));
        else
            VisitBehaviours(*call.state, [&](const std::shared_ptr<StateBehaviour>& each) { listeners.push_back(each); });
        for (const std::shared_ptr<StateBehaviour>& listener : listeners) {
            MakeCall(*listener, *this, [&] {
                switch (call.kind) {
                case Kind::Entered:
                    return listener->WhenEntered(*this, call.info, call.layer);
                case Kind::Lasts:
                    return listener->EachFrame(*this, call.info, call.layer);
                case Kind::Left:
                    return listener->WhenLeft(*this, call.info, call.layer);
                case Kind::MachineLeft:
                    return listener->WhenMachineLeft(*this, call.layer);
                }
            });
            if (!goesOn())
                return;
        }
    }
}

void Animator::MoveRoot(const GoesOn& goesOn)
{
    Transform& transform = GetTransform();
    const AnimationClip::Pose motion = running.layers.empty() ? AnimationClip::Pose() : running.layers[0].GetMotion();
    const bool hasWay = motion.position != Vector3::zero;
    // The motion, of the first layer alone, is seen from the figure: it is scaled first, then
    // turned into the world. At scale 2, a step of 1 becomes 2.
    deltaPosition = hasWay ? transform.GetRotation() * Scale(transform.GetWorldScale(), motion.position) : Vector3::zero;
    deltaRotation = motion.rotation;

    struct Mover {
        std::shared_ptr<StateBehaviour> behaviour;
        AnimatorStateInfo state;
        int layer;
    };
    BriefList<Mover> movers;
    // Gathered before anyone is called, as a call may change the visits. During a fade, the
    // behaviours of all states that the layer still visits are asked.
    for (int i = 0; i < GetLayerCount(); ++i)
        for (const StatePlayer::Visit& visit : running.layers[static_cast<std::size_t>(i)].GetVisits())
            VisitBehaviours(*visit.state, [&](const std::shared_ptr<StateBehaviour>& behaviour) {
                if (behaviour->MovesRoot())
                    movers.push_back({behaviour, StatePlayer::GetInfo(visit, running.parameters, speed), i});
            });
    // The components stand on the left so that they are called even if there are movers; the other
    // way round, || would skip them.
    const bool isTaken = CallComponents(ComponentCall::RootMoves, goesOn, &Component::WhenRootMoves) || !movers.empty();
    for (const auto& [behaviour, state, layer] : movers)
        if (goesOn())
            MakeCall(*behaviour, *this, [&] { behaviour->WhenRootMoves(*this, state, layer); });
    // Whoever takes the motion replaces the usual move below, and can work from deltaPosition and
    // deltaRotation, which are set by now.
    if (isTaken)
        return;
    if (deltaPosition != Vector3::zero)
        transform.SetPosition(transform.GetPosition() + deltaPosition);
    if (deltaRotation != Quaternion::identity)
        transform.SetRotation(transform.GetRotation() * deltaRotation);
}

template<class... Parameters, class... Arguments>
bool Animator::CallComponents(ComponentCall call, const GoesOn& goesOn, void (Component::*function)(Parameters...), Arguments... arguments)
{
    const auto takes = [&](const Component* component) {
        return ComponentCalls::Overrides(*component, call) && component->IsActiveAndEnabled();
    };
    if (std::ranges::none_of(GetSceneObject().GetComponents(), takes))
        return false;
    // Each is asked again just before its call, since those called earlier may have disabled or
    // ended it.
    for (const Ref<Component>& component : CopyComponents(GetSceneObject()))
        if (goesOn() && component && takes(component))
            ComponentCalls::Make(call, function, *component, arguments...);
    return true;
}

void Animator::Send(const AnimationEvent& event) const
{
    bool isTaken = false;
    for (const Ref<Component>& component : CopyComponents(GetSceneObject())) {
        const reflect::Method* method = component ? component->GetType().FindMethod(event.method) : nullptr;
        if (!method)
            continue;
        // Set before the call, so that a method that throws still counts as a receiver.
        isTaken = true;
        try {
            std::vector<reflect::Value> arguments = MakeArguments(*method, event);
            method->Call(component.Get(), arguments);
        } catch (...) {
            Log::Exception(fmt::format("{} of {}", event.method, component ? component->GetType().name : "a component"));
        }
    }
    if (!isTaken)
        WarnOf("has nobody beside it for the event {}", event.method);
}

void Animator::CorrectPose(const GoesOn& goesOn)
{
    // goesOn is asked before the layers are read, as a correction may have replaced them.
    // Components get one call for each corrected layer, with its index.
    for (int i = 0; goesOn() && i < GetLayerCount(); ++i)
        if (running.layers[static_cast<std::size_t>(i)].GetLayer().isCorrected)
            CallComponents(ComponentCall::Posed, goesOn, &Component::WhenPosed, i);
}

#include "engine/animation/Animator.described.h"
