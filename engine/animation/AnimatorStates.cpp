/*
 * Resolves the names in a controller's states into indices and pointers. Parameters come first,
 * since their indices are places in the sorted list. Then each layer is walked twice: Enlist
 * numbers its machines and states and links them to what surrounds them, and ConnectMachine uses
 * those links to resolve motions, parameters and the targets of transitions. A name that can't be
 * resolved ends the work with an exception, which leaves the states partly connected.
 */
#include "engine/animation/AnimatorStates.h"

#include "engine/Json.h"

namespace
{

/// Gives each name its meaning.
class Connector
{
public:
    explicit Connector(AnimatorStates& all) : all(all) {}

    void Connect()
    {
        for (const auto& [name, value] : all.parameters)
            AddParameter(name, value, false);
        for (const std::string& name : all.triggers)
            AddParameter(name, 0, true);
        // FindParameter bisects this list, and the indices that Find gives out are places in it,
        // so it must be sorted before the first layer and stay as it is. Equal hashes are then
        // neighbours, be it a name given both as parameter and as trigger or two names with the
        // same hash.
        std::ranges::sort(all.allParameters, {}, &AnimatorParameter::hash);
        const auto same = std::ranges::adjacent_find(all.allParameters, {}, &AnimatorParameter::hash);
        if (same != all.allParameters.end())
            Fail("two parameters can't be told apart", same->name);
        for (AnimatorLayer& each : all.layers) {
            layer = &each;
            Enlist(each, nullptr, each.name);
            ConnectMachine(each);
        }
    }

private:
    [[noreturn]] static void Fail(std::string_view problem, std::string_view name)
    {
        throw std::runtime_error(fmt::format("{}: {:.100}", problem, name));
    }

    // The comparison is negated so that NaN, for which it is false, is refused as well.
    static void Check(std::initializer_list<float> numbers)
    {
        for (const float number : numbers)
            if (!(std::abs(number) < 1e6f))
                throw std::runtime_error("a number is out of range");
    }

    void AddParameter(const std::string& name, float value, bool isTrigger) const
    {
        Check({value});
        all.allParameters.push_back({name, AnimatorStates::HashOf(name), value, isTrigger});
    }

    // An empty name that matches nothing gives -1, which stands for a parameter that wasn't given;
    // any other unknown name throws.
    int Find(const std::string& parameter) const
    {
        const int found = all.FindParameter(AnimatorStates::HashOf(parameter));
        if (found < 0 && !parameter.empty())
            Fail("there is no parameter", parameter);
        return found;
    }

    // Numbers are taken before the entry is added, so they are places in allMachines and
    // allStates, counted on through all layers. A state "Land" in the machine "Jump" of the layer
    // "Base" gets the hash of "Base.Jump.Land" as its pathHash. The lists hold pointers into the
    // vectors of the machines, which therefore must not grow afterwards.
    void Enlist(AnimatorMachine& machine, const AnimatorMachine* outer, const std::string& path) const
    {
        machine.outer = outer;
        machine.number = all.allMachines.size();
        all.allMachines.push_back(&machine);
        for (AnimatorState& state : machine.states) {
            state.machine = &machine;
            state.number = all.allStates.size();
            state.layer = static_cast<int>(layer - all.layers.data());
            state.nameHash = AnimatorStates::HashOf(state.name);
            state.pathHash = AnimatorStates::HashOf(path + "." + state.name);
            state.tagHash = AnimatorStates::HashOf(state.tag);
            all.allStates.push_back(&state);
        }
        for (AnimatorMachine& inner : machine.machines)
            Enlist(inner, &machine, path + "." + inner.name);
    }

    void ConnectMachine(AnimatorMachine& machine) const
    {
        for (AnimatorState& state : machine.states) {
            ConnectMotion(state);
            Check({state.speed, state.offset});
            state.speedIndex = Find(state.speedParameter);
            state.offsetIndex = Find(state.offsetParameter);
            state.timeIndex = Find(state.timeParameter);
            ConnectAll(state.transitions, machine);
        }
        ConnectAll(machine.entries, machine);
        ConnectAll(machine.fromAny, machine);
        // Who leaves a machine goes on to something beside it, so these names are looked up in the
        // surrounding one. A layer has none and searches itself.
        ConnectAll(machine.exits, machine.outer ? *machine.outer : machine);
        std::ranges::for_each(machine.machines, [this](AnimatorMachine& inner) { ConnectMachine(inner); });
    }

    void ConnectMotion(AnimatorMotion& motion) const
    {
        if (motion.clip) {
            const auto known = std::ranges::find(all.clips, motion.clip);
            // For a new clip this is the size of the list, just where push_back puts it: with two
            // clips known, a third gets 2. The iterator can't be used after push_back, so the
            // index is taken before.
            motion.clipIndex = static_cast<int>(known - all.clips.begin());
            if (known == all.clips.end())
                all.clips.push_back(motion.clip);
        }
        if (motion.blendedBy.size() > motion.blendIndices.size())
            Fail("more than two parameters blend the motions of", motion.blendedBy[0]);
        for (std::size_t i = 0; i < motion.blendedBy.size(); ++i)
            motion.blendIndices[i] = Find(motion.blendedBy[i]);
        Check({motion.at.x, motion.at.y});
        std::ranges::for_each(motion.motions, [this](AnimatorMotion& part) { ConnectMotion(part); });
    }

    void ConnectAll(std::vector<AnimatorTransition>& transitions, const AnimatorMachine& machine) const
    {
        for (AnimatorTransition& transition : transitions) {
            // Find lets an empty name pass as -1, but a condition has nothing to test then, so it
            // fails here.
            for (AnimatorCondition& condition : transition.conditions)
                if ((condition.index = Find(condition.parameter)) < 0)
                    Fail("a condition needs a parameter", transition.to);
            Check({transition.duration, transition.offset, transition.exitTime.value_or(0)});
            // An empty target leaves both pointers null, which means leaving the machine.
            // Otherwise what is beside wins over the rest of the layer; other layers aren't
            // searched.
            if (!transition.to.empty() && !FindBeside(transition, machine) && !FindBelow(transition, *layer))
                Fail("there is no state", transition.to);
        }
    }

    // Sets one of the two pointers at most: a state goes before a machine of the same name.
    static bool FindBeside(AnimatorTransition& transition, const AnimatorMachine& machine)
    {
        const auto state = std::ranges::find(machine.states, transition.to, &AnimatorState::name);
        const auto inner = std::ranges::find(machine.machines, transition.to, &AnimatorMachine::name);
        if (state != machine.states.end())
            transition.state = &*state;
        else if (inner != machine.machines.end())
            transition.machine = &*inner;
        return transition.state || transition.machine;
    }

    // Goes depth first and stops at the first hit. If machine A holds a machine with a state
    // "Idle" and its neighbour B has an "Idle" of its own, the one inside A is found, though it
    // lies deeper.
    static bool FindBelow(AnimatorTransition& transition, const AnimatorMachine& machine)
    {
        return FindBeside(transition, machine) ||
               std::ranges::any_of(machine.machines, [&](const AnimatorMachine& inner) { return FindBelow(transition, inner); });
    }

    AnimatorStates& all;
    const AnimatorLayer* layer = nullptr;
};

} // namespace

// Meant to run once: a second run would add the parameters again and fail on the first pair.
void AnimatorStates::Connect()
{
    Connector(*this).Connect();
}

int AnimatorStates::FindParameter(std::int32_t hash) const
{
    // This finds the first hash that isn't smaller, so it still has to be compared. Among -5, 3
    // and 9, a search for 3 gives 1, while one for 4 stops at 9 and gives -1.
    const auto found = std::ranges::lower_bound(allParameters, hash, {}, &AnimatorParameter::hash);
    return found != allParameters.end() && found->hash == hash ? static_cast<int>(found - allParameters.begin()) : -1;
}

#include "engine/animation/AnimatorStates.described.h"
