/*
 * Runs the state machine of one layer: which states play, how far each has come, how they fade and
 * which clips they blend. The visits stand oldest first, and the transitions of the last one
 * decide what comes next. Advance chooses the clips, then cuts the frame wherever a transition is
 * due or a fade ends, and moves all visits over each piece. Begin adds visits and Leave removes
 * them. Calls, events and used triggers go out through the AnimatorStep, while the way of the
 * figure adds up in motion.
 */
#include "engine/animation/StatePlayer.h"

#include <cmath>

namespace
{

/// In one frame: what would go on for ever ends there.
constexpr int mostChanges = 10;
constexpr double mostRuns = 10;
/// That fade into each other.
constexpr std::size_t mostVisits = 10;

using Visit = StatePlayer::Visit;

// A negative index means that no parameter is bound.
double GetParameter(const std::vector<float>& parameters, int index, double otherwise)
{
    return index < 0 ? otherwise : parameters[static_cast<std::size_t>(index)];
}

// Null if the visit has no clips. Of equal weights the first wins. The pointer holds until the
// clips are chosen again.
const StatePlayer::PlayingClip* FindHeaviest(const Visit& visit)
{
    const auto heaviest = std::ranges::max_element(visit.clips, {}, &StatePlayer::PlayingClip::weight);
    return heaviest == visit.clips.end() ? nullptr : &*heaviest;
}

// True at any depth, not just for the machine that holds the state directly.
bool IsWithin(const AnimatorMachine& machine, const AnimatorState& state)
{
    const AnimatorMachine* outer = state.machine;
    while (outer && outer != &machine)
        outer = outer->outer;
    return outer;
}

} // namespace

void StatePlayer::Advance(float seconds, AnimatorStep& step)
{
    // The pieces of this frame add to it one by one, so it starts from nothing here.
    motion = {};
    if (visits.empty())
        Start(step);
    for (Visit& visit : visits) {
        // Parameters may have changed since the last frame, and the rate that FindExit needs
        // depends on the length found here. A visit that hasn't moved since Begin was told
        // Entered, so it isn't told Lasts as well.
        ChooseClips(visit, step);
        if (!visit.isNew)
            Tell(Call::Kind::Lasts, visit, step);
    }

    double left = seconds;
    int changes = 0;
    while (!visits.empty()) {
        const double fading = GetSecondsToFade();
        const bool fadesOut = visits.size() > 1 && fading <= left;
        // Looks no further than the end of the fade, because after it transitions that don't
        // interrupt count too. With 0.1 s left and 0.04 s to fade, the first search covers 0.04 s
        // and the next one the other 0.06 s. After mostChanges the empty Exit lets the rest of the
        // frame pass without a transition.
        const Exit exit = changes < mostChanges ? FindExit(fadesOut ? fading : left, step) : Exit();
        if (exit.transition) {
            ++changes;
            Move(exit.seconds, step, exit.time);
            left = std::max(left - exit.seconds, 0.);
            Take(*exit.transition, step);
        } else if (fadesOut) {
            Move(fading, step);
            left -= fading;
            Leave(visits.size() - 1, step);
        } else {
            Move(left, step);
            return;
        }
    }
}

double StatePlayer::GetSecondsToFade() const
{
    const Visit& newest = visits.back();
    // At a fade of 0.25 in 0.4 s, 0.3 s remain. A visit that began without a fade has 0.
    return (1 - newest.fade) * newest.fadeDuration;
}

void StatePlayer::Start(AnimatorStep& step)
{
    // A layer without any state to enter stays without visits, and Advance then does nothing more.
    if (const AnimatorState* first = Enter(*layer, 0, step))
        Begin(*first, 0, 0, step);
}

StatePlayer::Exit StatePlayer::FindExit(double seconds, const AnimatorStep& step) const
{
    // The time allowed is the first limit, and each transition found lowers it. The order of the
    // calls decides between transitions due at the same moment: fromAny of the outer machines,
    // then of the inner ones, then the state's own.
    Exit next{.seconds = seconds};
    const AnimatorState& state = *visits.back().state;
    // The outermost machine comes first.
    const auto considerAround = [&](const auto& self, const AnimatorMachine* machine) -> void {
        if (!machine)
            return;
        self(self, machine->outer);
        Consider(machine->fromAny, true, step, next);
    };
    considerAround(considerAround, state.machine);
    Consider(state.transitions, false, step, next);
    return next;
}

void StatePlayer::Consider(const std::vector<AnimatorTransition>& transitions, bool isFromAny, const AnimatorStep& step, Exit& next) const
{
    const Visit& visit = visits.back();
    const double rate = GetRate(visit, step);
    // Backwards the time falls from 0, so it is mirrored for the comparison: an exit time of 0.9
    // is then reached at -0.9.
    const double direction = rate < 0 ? -1 : 1;
    const double now = visit.time * direction;
    for (const AnimatorTransition& transition : transitions) {
        if (visits.size() > 1 && !transition.interrupts)
            continue;
        const auto usesTrigger = [&](const AnimatorCondition& condition) {
            return condition.test == AnimatorCondition::Test::IsSet &&
                   step.states.allParameters[static_cast<std::size_t>(condition.index)].isTrigger;
        };
        // Without a trigger, which is used up when taken, such a transition would start its own
        // target again for as long as its conditions hold.
        const bool isThere = transition.machine ? IsWithin(*transition.machine, *visit.state) : transition.state == visit.state;
        if (isFromAny && isThere && std::ranges::none_of(transition.conditions, usesTrigger))
            continue;
        if (!Holds(transition, step))
            continue;
        double time = now;
        // Without conditions or an exit time, the end of the first run counts. If the exit time
        // has passed, a looping state waits for the same point of a later run: at 2.3 with an exit
        // time of 0.75 that is 0.75 + ceil(1.55) = 2.75. One that doesn't loop can leave at once.
        if (transition.exitTime || transition.conditions.empty()) {
            const double earliest = transition.exitTime.value_or(1);
            time = now <= earliest ? earliest : visit.isLooping ? earliest + std::ceil(now - earliest) : now;
        }
        // A state that stands still never reaches a later time, but it can leave at the one it
        // has.
        const double wait = time == now ? 0 : rate == 0 ? std::numeric_limits<double>::infinity() : (time - now) / std::abs(rate);
        // The strict comparison keeps the one considered first when two are due together. The
        // second part admits one that is due exactly at the limit.
        if (wait < next.seconds || (wait == next.seconds && !next.transition))
            next = {&transition, time * direction, wait};
    }
}

bool StatePlayer::Holds(const AnimatorTransition& transition, const AnimatorStep& step)
{
    // No conditions at all count as fulfilled.
    return std::ranges::all_of(transition.conditions, [&](const AnimatorCondition& condition) {
        const float value = step.parameters[static_cast<std::size_t>(condition.index)];
        switch (condition.test) {
        case AnimatorCondition::Test::IsSet:
            return value != 0;
        case AnimatorCondition::Test::IsNotSet:
            return value == 0;
        case AnimatorCondition::Test::Above:
            return value > condition.value;
        case AnimatorCondition::Test::Below:
            return value < condition.value;
        case AnimatorCondition::Test::Equals:
            return value == condition.value;
        case AnimatorCondition::Test::Differs:
            return value != condition.value;
        }
        return false;
    });
}

void StatePlayer::UseUp(const AnimatorTransition& transition, AnimatorStep& step)
{
    for (const AnimatorCondition& condition : transition.conditions) {
        const auto index = static_cast<std::size_t>(condition.index);
        // Zero keeps other transitions in this step from being set off by the same trigger. One
        // that is 0 already isn't noted again.
        if (step.states.allParameters[index].isTrigger && step.parameters[index] != 0) {
            step.parameters[index] = 0;
            step.usedTriggers.push_back(condition.index);
        }
    }
}

void StatePlayer::Take(const AnimatorTransition& transition, AnimatorStep& step)
{
    const AnimatorMachine& from = *visits.back().state->machine;
    // Without a target the present state goes on, though the triggers on the way there are used
    // up.
    if (const AnimatorState* target = FindTarget(transition, from, 0, step))
        Begin(*target, transition.offset, transition.duration, step);
}

// Follows a transition until it comes to a state. One with neither a state nor a machine leaves
// the machine it is in: the exits of that are tried in order, and if none holds, the outer machine
// is entered anew, or the outermost one itself. Triggers are used up at each transition on the
// way.
const AnimatorState* StatePlayer::FindTarget(const AnimatorTransition& transition, const AnimatorMachine& from, int depth,
                                             AnimatorStep& step)
{
    UseUp(transition, step);
    if (transition.state)
        return transition.state;
    if (transition.machine)
        return Enter(*transition.machine, depth, step);
    if (depth > mostChanges)
        return nullptr;
    for (const AnimatorTransition& exit : from.exits)
        if (Holds(exit, step))
            return FindTarget(exit, from.outer ? *from.outer : from, depth + 1, step);
    return Enter(from.outer ? *from.outer : from, depth, step);
}

const AnimatorState* StatePlayer::Enter(const AnimatorMachine& machine, int depth, AnimatorStep& step)
{
    // Entries and exits can lead round in a circle; the growing depth ends that with no state.
    if (depth > mostChanges)
        return nullptr;
    // The first entry that holds wins, then the machine's first state, then its first inner
    // machine.
    for (const AnimatorTransition& entry : machine.entries)
        if (Holds(entry, step))
            return FindTarget(entry, machine, depth + 1, step);
    if (!machine.states.empty())
        return &machine.states.front();
    return machine.machines.empty() ? nullptr : Enter(machine.machines.front(), depth + 1, step);
}

void StatePlayer::Begin(const AnimatorState& state, double time, float fadeDuration, AnimatorStep& step)
{
    const bool fades = fadeDuration > 0 && !visits.empty();
    // A state whose time is a parameter ignores the time that is asked for.
    Visit& visit = visits.emplace_back(Visit{.state = &state, .time = GetParameter(step.parameters, state.timeIndex, time)});
    // Takes over memory that a finished visit left, to save an allocation. ChooseClips empties it
    // before use.
    visit.clips.swap(idleClips);
    if (fades) {
        visit.fadeDuration = fadeDuration;
        visit.fade = 0;
    }
    visit.place = visit.time + GetOffset(state, step.parameters);
    // Must come before Tell, which passes on the length and whether the state loops.
    ChooseClips(visit, step);
    Tell(Call::Kind::Entered, visit, step);
    // The older ones go only now that the new visit is in the list, as Leave compares each with
    // its successor. Entered is therefore queued before their Left.
    if (!fades)
        Leave(visits.size() - 1, step);
    else if (visits.size() > mostVisits) // Somebody plays another one in each frame.
        Leave(visits.size() - mostVisits, step);
}

// The count must be below the number of visits, since each one that goes needs one after it.
void StatePlayer::Leave(std::size_t count, AnimatorStep& step)
{
    for (std::size_t i = 0; i < count; ++i) {
        const AnimatorState& next = *visits[i + 1].state;
        Tell(Call::Kind::Left, visits[i], step);
        // Climbs from the inside until a machine also holds the next state. From
        // Arms.Reload.Tactical to Arms.Idle, Reload is left but Arms isn't.
        for (const AnimatorMachine* machine = visits[i].state->machine; machine && !IsWithin(*machine, next); machine = machine->outer)
            if (!machine->behaviours.all.empty())
                step.calls.push_back({Call::Kind::MachineLeft, number, visits[i].state, machine, {}});
    }
    if (count > 0)
        idleClips.swap(visits.front().clips);
    visits.erase(visits.begin(), visits.begin() + static_cast<std::ptrdiff_t>(count));
}

void StatePlayer::Play(const AnimatorState& state, double time, float fadeDuration, AnimatorStep& step)
{
    // A state that plays already gets a second visit and begins again.
    Begin(state, time, fadeDuration, step);
}

void StatePlayer::SetTime(double time, AnimatorStep& step)
{
    if (visits.empty())
        Start(step);
    if (visits.empty())
        return;
    Visit& visit = visits.back();
    // Going back makes events at exactly the new time due again. The place is set directly below,
    // so events that are jumped over are not sent.
    visit.isNew = time < visit.time;
    visit.time = time;
    visit.place = time + GetOffset(*visit.state, step.parameters);
}

float StatePlayer::GetWeight(std::size_t visit) const
{
    // The oldest counts in full whatever its fade, so the shares add up to 1. Fades of 1, 0.5 and
    // 0.25 give 0.375, 0.375 and 0.25.
    float share = visit == 0 ? 1 : visits[visit].fade;
    for (std::size_t i = visit + 1; i < visits.size(); ++i)
        share *= 1 - visits[i].fade;
    return share;
}

void StatePlayer::Move(double seconds, AnimatorStep& step, std::optional<double> arrival)
{
    Visit& newest = visits.back();
    const double fading = GetSecondsToFade();
    // At the end of the fade this is exactly 1, without rounding. A visit without a fade comes
    // here too, which avoids a division by its duration of 0.
    const float fade = seconds < fading ? newest.fade + static_cast<float>(seconds) / newest.fadeDuration : 1;
    // Meanwhile each state moves the figure as much as in the middle of that time, however long it is.
    newest.fade = (newest.fade + fade) / 2;
    MoveClips(seconds, step, arrival);
    newest.fade = fade;
}

void StatePlayer::MoveClips(double seconds, AnimatorStep& step, std::optional<double> arrival)
{
    AnimationClip::Pose moved;
    Vector4 turn;
    float turned = 0;
    for (std::size_t i = 0; i < visits.size(); ++i) {
        Visit& visit = visits[i];
        const double run = GetRate(visit, step) * seconds;
        const double from = visit.place;
        visit.time = GetParameter(step.parameters, visit.state->timeIndex, arrival.value_or(visit.time + run));
        double to = visit.time + GetOffset(*visit.state, step.parameters);
        // A parameter that goes round, such as the phase of a step, jumps back at its end: the clip goes on.
        if (visit.isLooping)
            to -= std::round(to - (from + run));
        // For a phase that went from 0.95 to 0.05, the rounding has made 1.05 of it: events and
        // motion cover 0.1 forwards, not 0.9 backwards.
        visit.place = to;
        // A layer above the first sends no events while its weight is 0, but its time goes on.
        if (number == 0 || weight > 0)
            SendEvents(visit, from, to, step);
        visit.isNew = false;
        for (const PlayingClip& playing : visit.clips) {
            const AnimationClip* clip = step.targets.clips[static_cast<std::size_t>(playing.clip)].clip;
            if (!clip || !clip->HasWay())
                continue;
            const float share = playing.weight * GetWeight(i);
            const auto [position, rotation] = clip->GetMotion(from, to);
            moved.position += position * share;
            // A quaternion and its negative are the same rotation. Bringing w to one sign keeps
            // nearly equal turns from cancelling out in the sum.
            turn += Vector4{rotation.x, rotation.y, rotation.z, rotation.w} * (rotation.w < 0 ? -share : share);
            turned += share;
        }
    }
    if (turned == 0)
        return;
    // What the clips with a way don't make up counts as no turn: with shares of 0.6 in all, 0.4 of
    // the identity is added.
    turn.w += 1 - turned;
    // The way is seen from where this piece began, so the turns of the earlier pieces are applied
    // to it first.
    motion.position += motion.rotation * moved.position;
    motion.rotation = Normalize(motion.rotation * Normalize(Quaternion{turn.x, turn.y, turn.z, turn.w}));
}

/// Those of the heaviest clip alone, or one throw would make two grenades.
void StatePlayer::SendEvents(const Visit& visit, double from, double to, AnimatorStep& step)
{
    const PlayingClip* heaviest = FindHeaviest(visit);
    AnimationClip* clip = heaviest ? step.targets.clips[static_cast<std::size_t>(heaviest->clip)].clip.Get() : nullptr;
    if (!clip || clip->GetEvents().empty())
        return;
    const std::vector<AnimationEvent>& events = clip->GetEvents();
    const bool isLooping = clip->IsLooping();
    const auto sendRun = [&](double run, std::size_t i) {
        // In runs, like from and to: an event at 0.5 s in a clip of 2 s is at 2.25 in the third
        // run.
        const double time = run + events[i].time / clip->GetLength();
        // The start is left out and the end is included, so an event on the border of two pieces
        // is sent once. A new visit has no piece before it and includes its start.
        if ((time > from && time <= to) || (time < from && time >= to) || (visit.isNew && time == from))
            step.events.push_back({clip, i});
    };
    if (to >= from) {
        const double last = isLooping ? std::floor(to) : 0;
        // An event at the very end of a run belongs to that run, so it can be due when the next one has begun.
        const double first = std::floor(from) - (visit.isNew ? 0 : 1);
        // A clip that doesn't loop has run 0 alone. After a jump from 0 to 100, only runs 90 to
        // 100 are searched.
        for (double run = isLooping ? std::max(first, last - mostRuns) : 0; run <= last; ++run)
            for (std::size_t i = 0; i < events.size(); ++i)
                sendRun(run, i);
    } else {
        // One run further back, because an event at the end of run 1 is at 2, which is still due
        // when the clip stops there. Runs and events go in reverse, in the order in which they are
        // passed.
        const double last = isLooping ? std::floor(to) - 1 : 0;
        for (double run = isLooping ? std::min(std::floor(from), last + mostRuns) : 0; run >= last; --run)
            for (std::size_t i = events.size(); i-- > 0;)
                sendRun(run, i);
    }
}

void StatePlayer::ChooseClips(Visit& visit, const AnimatorStep& step)
{
    visit.clips.clear();
    Blend(*visit.state, 1, visit, step);
    float length = 0, share = 0;
    for (const PlayingClip& playing : visit.clips) {
        length += step.targets.clips[static_cast<std::size_t>(playing.clip)].clip->GetLength() * playing.weight;
        share += playing.weight;
    }
    // The mean by weight, as all clips of a visit go through a run together: 1 s at 0.75 and 2 s
    // at 0.25 make 1.25 s. Without clips it is 1, so that GetRate can divide by it.
    visit.length = share > 0 ? length / share : 1;
    const PlayingClip* heaviest = FindHeaviest(visit);
    visit.isLooping = heaviest && step.targets.clips[static_cast<std::size_t>(heaviest->clip)].clip->IsLooping();
}

void StatePlayer::Blend(const AnimatorMotion& of, float share, Visit& visit, const AnimatorStep& step)
{
    // A clip ends the recursion, and its weight is the product of the shares above it. A missing
    // one is left out, so the weights may add up to less than 1.
    if (of.clipIndex >= 0) {
        if (step.targets.clips[static_cast<std::size_t>(of.clipIndex)].clip)
            visit.clips.push_back({of.clipIndex, share});
        return;
    }
    const Vector2 wanted{static_cast<float>(GetParameter(step.parameters, of.blendIndices[0], 0)),
                         static_cast<float>(GetParameter(step.parameters, of.blendIndices[1], 0))};
    // Each motion has its full weight at its own place, and none from where any other has it.
    const auto getShare = [&](const AnimatorMotion& blended) {
        // For motions at 0, 1 and 3 on one axis and a wanted 0.25, the shares are 0.75, 0.25 and
        // 0: the last gets -0.375 from its neighbour at 1, which becomes 0.
        float least = 1;
        for (const AnimatorMotion& other : of.motions) {
            const Vector2 way = other.at - blended.at;
            // Motions at the same place would divide by zero, so they don't limit each other.
            if (SquaredLength(way) > 0)
                least = std::min(least, 1 - Dot(wanted - blended.at, way) / SquaredLength(way));
        }
        return std::max(least, 0.f);
    };
    // Used as a stack: an inner Blend appends its shares behind these and cuts them off again. It
    // may move the memory, so the shares are reached by index.
    const std::size_t first = blendShares.size();
    float sum = 0;
    for (const AnimatorMotion& blended : of.motions)
        sum += blendShares.emplace_back(getShare(blended));
    // The shares needn't add up to 1, hence the division. The sum can't be 0 where one of them is
    // above it.
    for (std::size_t i = 0; i < of.motions.size(); ++i)
        if (const float its = blendShares[first + i]; its > 0)
            Blend(of.motions[i], share * its / sum, visit, step);
    blendShares.resize(first);
}

double StatePlayer::GetOffset(const AnimatorState& state, const std::vector<float>& parameters)
{
    return state.offset + GetParameter(parameters, state.offsetIndex, 0);
}

double StatePlayer::GetRate(const Visit& visit, const AnimatorStep& step)
{
    // The parameter alone sets the time of such a state, so it doesn't run by itself.
    if (visit.state->timeIndex >= 0)
        return 0;
    // A speed of 2 with clips of 0.5 s makes 4 runs a second.
    return GetParameter(step.parameters, visit.state->speedIndex, 1) * visit.state->speed / visit.length;
}

void StatePlayer::Tell(Call::Kind kind, const Visit& visit, AnimatorStep& step) const
{
    // Without a behaviour in the state or a machine around it, nothing is queued. The info is
    // taken now, as the visit may have moved on or be gone when the call is made.
    bool isHeard = !visit.state->behaviours.all.empty();
    for (const AnimatorMachine* machine = visit.state->machine; machine && !isHeard; machine = machine->outer)
        isHeard = !machine->behaviours.all.empty();
    if (isHeard)
        step.calls.push_back({kind, number, visit.state, nullptr, GetInfo(visit, step.parameters, step.speed)});
}

AnimatorStateInfo StatePlayer::GetInfo(const Visit& visit, const std::vector<float>& parameters, float animatorSpeed)
{
    const AnimatorState& state = *visit.state;
    const auto multiplier = static_cast<float>(GetParameter(parameters, state.speedIndex, 1));
    const float speed = std::abs(state.speed * multiplier * animatorSpeed);
    // A length of 1 s at half speed is told as 2 s, backwards as well. At a standstill the plain
    // length is given instead of a division by zero.
    return {state.pathHash, state.nameHash, state.tagHash,  static_cast<float>(visit.time), speed > 0 ? visit.length / speed : visit.length,
            state.speed,    multiplier,     visit.isLooping};
}
