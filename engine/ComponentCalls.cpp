/*
 * Keeps the components that take part in the frames in three lists, grouped by frame order, and
 * limits how far creating and starting may nest. Join puts a component that hasn't started among
 * the newcomers. StartNewcomers marks it as started, joins it again, this time to the lists, and
 * calls WhenStarted; from then on Join and Leave work on the lists at once. These hold bare
 * pointers, so a started component must leave before it is destroyed, while newcomers are held by
 * Ref and checked when their turn comes.
 */
#include "engine/ComponentCalls.h"

#include "engine/Log.h"
#include "engine/World.h"

/// The components that get one of the calls. Each knows its place, so that it leaves at once; the gap is closed before the next run.
class ComponentCalls::List
{
public:
    explicit List(ComponentCall call) : call(call) {}

    bool Wants(const Component& component) const { return Overrides(component, call); }

    void Add(Component& component)
    {
        if (!Wants(component))
            return;
        std::vector<Component*>& components = groups[FrameOrderOf(component)].components;
        PlaceOf(component) = static_cast<std::uint32_t>(components.size());
        components.push_back(&component);
    }

    void Remove(Component& component)
    {
        if (!Wants(component))
            return;
        Group& group = groups[FrameOrderOf(component)];
        // The entry is only blanked, as Run may be walking this very vector, and erasing would
        // shift the others away from their places. The component must be in the list: its place
        // isn't checked.
        group.components[PlaceOf(component)] = nullptr;
        group.hasGaps = true;
    }

    /// Those that join during the run have to wait for the next.
    template<auto function>
    void Run()
    {
        for (auto& [order, group] : groups) {
            if (group.hasGaps)
                CloseGaps(group);
            // A call may add to this vector and move its memory, hence the index, and the count
            // taken beforehand.
            const std::size_t count = group.components.size();
            for (std::size_t i = 0; i < count; ++i) {
                Component* component = group.components[i];
                if (!component)
                    continue;
                try {
                    (component->*function)();
                } catch (...) {
                    LogException(*component);
                }
            }
        }
    }

    void Clear() { groups.clear(); }

    // The cast brings the sign back: an order of -5 lies in the upper half as 0xFFFFFFFB and comes
    // out as -5.
    static int FrameOrderOf(const Component& component) { return static_cast<std::int32_t>(component.traits >> 32); }

private:
    struct Group {
        std::vector<Component*> components;
        bool hasGaps = false;
    };

    // A list's index in lists is also its index in places, so a List works only as an element of
    // that array.
    std::uint32_t& PlaceOf(Component& component) const { return component.places[this - lists]; }

    void CloseGaps(Group& group)
    {
        // The order is kept, but places move: of A, null, C remain A and C, and C's place goes
        // from 2 to 1.
        std::erase(group.components, nullptr);
        for (std::size_t i = 0; i < group.components.size(); ++i)
            PlaceOf(*group.components[i]) = static_cast<std::uint32_t>(i);
        group.hasGaps = false;
    }

    const ComponentCall call;
    std::map<int, Group> groups; ///< by frameOrder
};

ComponentCalls::List ComponentCalls::lists[3]{List(ComponentCall::Frame), List(ComponentCall::FrameLate), List(ComponentCall::PhysicsStep)};

namespace
{

std::vector<Ref<Component>> newcomers;

/// Far more than any template needs, and far less than the stack holds.
constexpr int maximumDepth = 200;
int depth = 0; ///< of the first calls that are being made
bool isTooDeep = false;

} // namespace

void ComponentCalls::MakeFirst(ComponentCall call, void (Component::*function)(), Component& component)
{
    if (!Overrides(component, call))
        return;
    if (++depth == maximumDepth) {
        isTooDeep = true;
        LogEndlessMaking(component);
    }
    // Make catches what the call throws, so that depth is lowered again in any case.
    Make(call, function, component);
    if (--depth == 0)
        isTooDeep = false;
}

bool ComponentCalls::MayMakeFirst()
{
    return !isTooDeep;
}

void ComponentCalls::Join(Component& component)
{
    if (component.started) {
        for (List& list : lists)
            list.Add(component);
    } else if (Overrides(component, ComponentCall::Started) ||
               std::ranges::any_of(lists, [&](const List& list) { return list.Wants(component); })) {
        // One that is disabled and enabled again before its start stands here twice;
        // StartNewcomers skips the second entry.
        newcomers.emplace_back(&component);
    }
}

void ComponentCalls::Leave(Component& component)
{
    // One that hasn't started stays among the newcomers, where StartNewcomers passes over it
    // unless it is running again by then.
    if (component.started)
        for (List& list : lists)
            list.Remove(component);
}

void ComponentCalls::StartNewcomers()
{
    // What a start makes is started, too. Each counts by the starts that led to it, so that a large level stays far below the limit, but a
    // template that makes itself soon reaches it, even if it makes several.
    constexpr std::int64_t limit = 200'000;
    std::int64_t count = 0;
    // The first batch counts 0 each, what it makes 1 each, and so on. A chain in which each start
    // makes one more component ends in generation 632, as 1 + 2 + ... + 632 = 200028.
    for (std::int64_t generation = 0; !newcomers.empty(); ++generation) {
        // Taken out whole, since starts may add newcomers while the batch is walked.
        auto batch = std::exchange(newcomers, {});
        std::ranges::stable_sort(batch, {}, [](const Ref<Component>& component) { return component ? List::FrameOrderOf(*component) : 0; });
        for (const Ref<Component>& component : batch) {
            if (!component || !component->running || component->started)
                continue;
            count += generation;
            if (count > limit) {
                LogEndlessMaking(*component);
                newcomers.clear();
                return;
            }
            // Must come before Join, which would otherwise put it among the newcomers again, and
            // before WhenStarted, so that a Leave during that call takes it off the lists.
            component->started = true;
            Join(*component);
            Make(ComponentCall::Started, &Component::WhenStarted, *component);
        }
    }
}

void ComponentCalls::EachFrame()
{
    lists[0].Run<&Component::EachFrame>();
}

void ComponentCalls::EachFrameLate()
{
    lists[1].Run<&Component::EachFrameLate>();
}

void ComponentCalls::EachPhysicsStep()
{
    lists[2].Run<&Component::EachPhysicsStep>();
}

void ComponentCalls::Reset()
{
    newcomers.clear();
    for (List& list : lists)
        list.Clear();
}

std::vector<Ref<Component>> ComponentCalls::FindAll(ComponentCall call)
{
    // Gathered as Refs before the first call, because a call may destroy components that are still
    // to come.
    std::vector<Ref<Component>> found;
    for (Component* component : World::FindAllLoaded<Component>())
        if (Overrides(*component, call))
            found.emplace_back(component);
    return found;
}

void ComponentCalls::LogException(const Component& component)
{
    Log::Exception(fmt::format("{} of \"{}\"", component.GetType().name, component.GetName()));
}

void ComponentCalls::LogEndlessMaking(const Component& component)
{
    const std::string& name = component.GetName();
    // Without "(Clone)" find returns npos and the whole name stays; "Ball(Clone)(Clone)" becomes
    // "Ball".
    Log::Error(fmt::format("{} of \"{}\" makes objects that make each other without end. The last aren't started.",
                           component.GetType().name, name.substr(0, name.find("(Clone)"))));
}
