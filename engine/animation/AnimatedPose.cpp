/*
 * Blends the clips that an animator plays into one pose and writes it to transforms, fields and
 * parameters. Bind looks up what the clips drive and remembers the original values of bones;
 * Refresh looks again when the hierarchy has changed. Apply adds up values and their shares for
 * each layer, lays the layers over each other and writes the result. Where the shares stay below
 * one, the old value fills the gap, and what is no longer driven gets its old value back. The two
 * mixes are shared by all poses, so their contents count during a single Apply.
 */
#include "engine/animation/AnimatedPose.h"

#include <bit>

#include "engine/HierarchyChanges.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"

namespace
{

/// Sums of values times their shares. What is missing to a whole share is the old value.
template<class T>
struct Mix {
    void Clear(std::size_t size)
    {
        // Rounded up to whole fours, 5 to 8 for instance, because FindFactors reads four at a
        // time. The shares keep the exact size, and a share of 0 marks a target that no clip has
        // driven.
        sums.assign((size + 3) / 4 * 4, T());
        shares.assign(size, 0);
    }

    std::vector<T> sums; ///< in whole fours
    std::vector<float> shares;
};

/// Four numbers that the processor treats as one.
using Floats = AnimationClip::FourRotations::Floats;
using Bits [[gnu::vector_size(16)]] = std::int32_t;

/// In each of the four places.
Floats Dot(Floats a, Floats b)
{
    // Adding the swapped halves gives p0+p2 and p1+p3, and adding the swapped neighbours then
    // gives the full sum in each place.
    Floats product = a * b;
    product += __builtin_shufflevector(product, product, 2, 3, 0, 1);
    return product + __builtin_shufflevector(product, product, 1, 0, 3, 2);
}

/// Quaternions only add up if they lie on the same side. That can't be foretold, so a branch would cost more than this.
Floats Align(Floats turn, Floats sum)
{
    // Takes the sign bit of the dot product and flips all four signs with it. A quaternion and its
    // negative are the same rotation: with a sum of (0, 0, 0, 1), a turn of (0, 0, 0, -0.5) is
    // added as 0.5 instead of cancelling half of the sum.
    const auto sign = std::bit_cast<Bits>(Dot(turn, sum)) & std::numeric_limits<std::int32_t>::min();
    return std::bit_cast<Floats>(std::bit_cast<Bits>(turn) ^ sign);
}

Vector4 AddUp(Vector4 sum, Vector4 a, float shareOfA, Vector4 b, float shareOfB)
{
    // This overload wins over the template below for Vector4, which is how rotations get aligned.
    // The signs are settled for a and b together, so these two must already lie on the same side.
    const auto known = std::bit_cast<Floats>(sum);
    return std::bit_cast<Vector4>(known + Align(std::bit_cast<Floats>(a) * shareOfA + std::bit_cast<Floats>(b) * shareOfB, known));
}

template<class T>
T AddUp(T sum, T a, float shareOfA, T b, float shareOfB)
{
    return sum + a * shareOfA + b * shareOfB;
}

template<class T>
void Add(const AnimationClip::Frames<T>& frames, const std::vector<std::uint32_t>& tracks, AnimationClip::Moment moment, float share,
         Mix<T>& mix)
{
    // A frame holds one value per track and the next frame follows directly, so from[i + count] is
    // the same track one frame later. That frame must exist, too.
    const std::size_t count = tracks.size();
    const T* from = frames.values.data() + moment.frame * count;
    // A share of 0.5 at a quarter of the way between two frames gives 0.125 to the later and 0.375
    // to the earlier one.
    const float second = moment.part * share, first = share - second;
    for (std::size_t i = 0; i < count; ++i) {
        const std::uint32_t target = tracks[i];
        mix.sums[target] = AddUp(mix.sums[target], from[i], first, from[i + count], second);
        mix.shares[target] += share;
    }
}

using FourRotations = AnimationClip::FourRotations;

/// Rows become columns.
std::array<Floats, 4> Transpose(Floats a, Floats b, Floats c, Floats d)
{
    // Pairs first: ab is a0 b0 a1 b1 and cd is c0 d0 c1 d1, whose first halves make a0 b0 c0 d0. A
    // second call undoes the first.
    const Floats ab = __builtin_shufflevector(a, b, 0, 4, 1, 5), cd = __builtin_shufflevector(c, d, 0, 4, 1, 5);
    const Floats ab2 = __builtin_shufflevector(a, b, 2, 6, 3, 7), cd2 = __builtin_shufflevector(c, d, 2, 6, 3, 7);
    return {__builtin_shufflevector(ab, cd, 0, 1, 4, 5), __builtin_shufflevector(ab, cd, 2, 3, 6, 7),
            __builtin_shufflevector(ab2, cd2, 0, 1, 4, 5), __builtin_shufflevector(ab2, cd2, 2, 3, 6, 7)};
}

/// A clip between two moments, and how much each of them counts.
struct ShownRotations {
    // Both point into the values of the clip, at the first block of four of a frame and of the one
    // after it.
    const FourRotations* from;
    const FourRotations* to;
    // Together with second this is the whole share of the clip.
    float first;
    float second;
};

/// All clips must drive the same bones in the same order. The first to come find empty sums.
void AddRotations(std::span<const ShownRotations> clips, const std::vector<std::uint32_t>& tracks, bool isFirst, Mix<Vector4>& mix)
{
    // All these clips drive the same bones, so each bone gets the same total, which is added once.
    float share = 0;
    for (const ShownRotations& clip : clips)
        share += clip.first + clip.second;
    // Handles up to four bones at once. For whole fours, count is a constant in the type, so the
    // compiler knows the length of the inner loops; the rest comes with a plain number.
    const auto addFour = [&](std::size_t begin, auto count) {
        const std::uint32_t* targets = &tracks[begin];
        std::array<Floats, 4> sums{};
        // If the sums are known to be empty, neither loading nor transposing them is needed.
        // Places beyond count stay zero.
        for (std::size_t i = 0; i < count && !isFirst; ++i)
            sums[i] = std::bit_cast<Floats>(mix.sums[targets[i]]);
        // From here on x holds the x of four bones, and so on, which matches the layout of the
        // clips.
        auto [x, y, z, w] = isFirst ? sums : Transpose(sums[0], sums[1], sums[2], sums[3]);
        for (const auto& [from, to, first, second] : clips) {
            const FourRotations &a = from[begin / 4], &b = to[begin / 4];
            const Floats turnX = a.x * first + b.x * second, turnY = a.y * first + b.y * second;
            const Floats turnZ = a.z * first + b.z * second, turnW = a.w * first + b.w * second;
            // Quaternions only add up if they lie on the same side. That can't be foretold, so a branch would cost more than this.
            const auto sign = std::bit_cast<Bits>(x * turnX + y * turnY + z * turnZ + w * turnW) & std::numeric_limits<std::int32_t>::min();
            // Each place has its own sign, so one bone may be flipped while its neighbours are
            // not.
            const auto align = [&](Floats part) { return std::bit_cast<Floats>(std::bit_cast<Bits>(part) ^ sign); };
            x += align(turnX);
            y += align(turnY);
            z += align(turnZ);
            w += align(turnW);
        }
        sums = Transpose(x, y, z, w);
        // Goes up to count, as an incomplete four has no targets for its last places.
        for (std::size_t i = 0; i < count; ++i) {
            mix.sums[targets[i]] = std::bit_cast<Vector4>(sums[i]);
            mix.shares[targets[i]] += share;
        }
    };
    std::size_t begin = 0;
    // Ten tracks make fours at 0 and 4 and a rest of two at 8.
    for (; begin + 4 <= tracks.size(); begin += 4)
        addFour(begin, std::integral_constant<std::size_t, 4>());
    if (begin < tracks.size())
        addFour(begin, tracks.size() - begin);
}

/// Puts a layer over those below it.
template<class T>
void Cover(Mix<T>& below, const Mix<T>& layer, float weight, const std::vector<bool>& mask)
{
    for (std::size_t i = 0; i < layer.shares.size(); ++i) {
        // The sums of the layer already contain its shares, so they are multiplied by the weight
        // alone, while what is below shrinks by share times weight. A value of 10 below a full 4
        // with weight 0.25 becomes 10 * 0.75 + 4 * 0.25 = 8.5.
        const float share = layer.shares[i] * weight;
        // An empty mask lets everything through. What the layer doesn't drive keeps the value from
        // below.
        if (share <= 0 || (!mask.empty() && !mask[i]))
            continue;
        below.sums[i] = AddUp(below.sums[i] * std::max(1 - share, 0.f), layer.sums[i], weight, T(), 0);
        below.shares[i] = below.shares[i] * std::max(1 - share, 0.f) + share;
    }
}

/// Then the old value counts, too.
bool IsPart(float share)
{
    // The tolerance absorbs rounding: shares that add up to 0.99995 count as whole.
    return 1 - share > 1e-4f;
}

template<class T>
T Finish(const Mix<T>& mix, std::size_t i, T old)
{
    // A sum of 3 with a share of 0.6 and an old value of 10 gives 3 + 10 * 0.4 = 7. For rotations,
    // AddUp also aligns the old one.
    return IsPart(mix.shares[i]) ? AddUp(mix.sums[i], old, 1 - mix.shares[i], T(), 0) : mix.sums[i];
}

/// What gives each turn the length 1, or 0 for none. Four at once, as roots and divisions take long.
void FindFactors(const std::vector<Vector4>& turns, std::vector<float>& factors)
{
    factors.resize(turns.size());
    // Relies on Mix keeping its sums in whole fours, or turns[i + 3] would lie beyond the end.
    for (std::size_t i = 0; i < turns.size(); i += 4) {
        const auto square = [&](std::size_t k) {
            const auto turn = std::bit_cast<Floats>(turns[i + k]);
            return turn * turn;
        };
        const auto [x, y, z, w] = Transpose(square(0), square(1), square(2), square(3));
        const Floats squaredLengths = x + y + z + w;
        // Chosen for each place separately: a squared length of 0.25 gives 2, and an empty sum
        // gives 0 instead of infinity.
        const Floats four = squaredLengths > 0 ? 1 / __builtin_elementwise_sqrt(squaredLengths) : Floats{};
        std::memcpy(&factors[i], &four, sizeof(four));
    }
}

/// Finds transforms by their names. Of several, the first is meant.
class BoneFinder
{
public:
    explicit BoneFinder(Transform& root) : root(root)
    {
        root.GetSceneObject().VisitSubtree([&](SceneObject& object) {
            all.push_back(&object.GetTransform());
            // An entry that exists is left alone, so the first object visited keeps the name.
            byName.emplace(object.GetName(), &object.GetTransform());
        });
    }

    /// Null if there is none.
    Transform* Find(std::string_view path) const
    {
        // The empty path means the root itself.
        if (path.empty())
            return &root;
        // The whole path is tried as a name first, which is quick and also finds a name that
        // contains a slash. The slow search below is for real paths.
        if (const auto found = byName.find(path); found != byName.end())
            return found->second;
        const auto found =
            std::ranges::find_if(all, [&](const Transform* each) { return path.find('/') != path.npos && HasPath(each, path); });
        return found == all.end() ? nullptr : *found;
    }

private:
    static bool HasPath(const Transform* transform, std::string_view path)
    {
        // For "Arm/Hand" the transform must be called Hand and its parent Arm. The path may start
        // at any depth, and the way up doesn't stop at the root of the finder.
        const std::size_t slash = path.rfind('/');
        if (!transform || transform->GetName() != path.substr(slash + 1))
            return false;
        return slash == std::string_view::npos || HasPath(transform->GetParent(), path.substr(0, slash));
    }

    Transform& root;
    std::vector<Transform*> all;
    // The keys are views of the names, so a finder is made for one search or one binding and not
    // kept.
    std::unordered_map<std::string_view, Transform*> byName;
};

// Stands in places for a path that has no transform. It must be tested before it is used as an
// index.
constexpr std::uint32_t nowhere = ~0U;

/// Tells whether the same objects are below a transform, in the same order.
std::uint64_t HashHierarchy(const Transform& transform)
{
    // Instance ids and their order go in, names do not. Multiplying before each child makes the
    // order count.
    std::uint64_t hash = static_cast<std::uint32_t>(transform.GetInstanceId());
    for (const Transform* child : transform.GetChildren())
        hash = hash * 0x9E3779B97F4A7C15 + HashHierarchy(*child);
    return hash;
}

} // namespace

struct AnimatedPose::Mixes {
    /// What no clip has at all is left empty.
    void Clear(const AnimatorTargets& of)
    {
        rotations.Clear(of.bones.size());
        positions.Clear(of.moves ? of.bones.size() : 0);
        scales.Clear(of.scales ? of.bones.size() : 0);
        curves.Clear(of.curves.size());
    }

    Mix<Vector4> rotations;
    std::vector<float> factors; ///< of the rotations: see FindFactors
    Mix<Vector3> positions;
    Mix<Vector3> scales;
    Mix<float> curves;
};

// Shared by all poses, which saves each from keeping its own buffers. Apply clears them before
// use, and a nested Apply would overwrite them: see WriteCurves.
AnimatedPose::Mixes AnimatedPose::whole;
AnimatedPose::Mixes AnimatedPose::ofLayer;

void AnimatedPose::Bind(Transform& newRoot, const AnimatorStates& states, std::shared_ptr<const AnimatorTargets> newTargets)
{
    // Comes before the new targets, as BindCurves clears the list that knows the old values of the
    // fields. Bones need no release here: BindBones notes those that have to be given back.
    ReleaseMembers();
    root = &newRoot;
    targets = std::move(newTargets);
    changes = hierarchyChanges;
    hierarchy = HashHierarchy(newRoot);
    BindBones(states);
    BindCurves(states);
}

void AnimatedPose::Refresh(const AnimatorStates& states)
{
    // Cheap test first: the counter tells whether any hierarchy has changed at all. The hash then
    // tells whether it was this one.
    if (std::exchange(changes, hierarchyChanges) == hierarchyChanges)
        return;
    const std::uint64_t now = HashHierarchy(*root);
    if (std::exchange(hierarchy, now) == now)
        return;
    BindBones(states);
    for (std::size_t i = 0; i < driven.size(); ++i) {
        // Parameters don't depend on the hierarchy. A name without a dot is a parameter even if
        // the controller lacks it.
        if (driven[i].parameter >= 0 || targets->curves[i].find('.') == std::string::npos)
            continue;
        const Driven found = FindMember(targets->curves[i]);
        // The same object as before keeps its entry, and with it the old value that is still to be
        // given back.
        if (found.object == driven[i].object)
            continue;
        Release(driven[i]);
        driven[i] = found;
    }
}

void AnimatedPose::BindBones(const AnimatorStates& states)
{
    const BoneFinder finder(*root);
    // What was taken to another place has nothing to get back there.
    std::vector<Bone> kept;
    std::vector<Origin> keptOrigins;
    for (std::size_t i = 0; i < bones.size(); ++i) {
        const Transform* transform = bones[i].transform;
        // A bone that stays keeps its first origin. Reading it again would take an animated
        // position for the original one.
        if (transform && (transform == root || transform->GetParent() == origins[i].parent)) {
            kept.push_back(bones[i]);
            keptOrigins.push_back(origins[i]);
        }
    }
    bones = std::move(kept);
    origins = std::move(keptOrigins);
    std::unordered_map<Transform*, std::uint32_t> known;
    for (std::size_t i = 0; i < bones.size(); ++i)
        known.emplace(bones[i].transform, static_cast<std::uint32_t>(i));
    places.clear();
    for (const std::string& path : targets->bones) {
        Transform* transform = finder.Find(path);
        const auto place = static_cast<std::uint32_t>(bones.size());
        // A new transform gets the next index; a known one, or one that a second path leads to,
        // gets the index it has. Thus places runs parallel to the paths while bones holds each
        // transform once.
        places.push_back(transform ? known.emplace(transform, place).first->second : nowhere);
        // Any other place means that the bone is already there or that the path leads nowhere.
        if (places.back() != place)
            continue;
        bones.push_back({transform});
        origins.push_back({transform->GetParent(), transform->GetLocalPosition(), std::bit_cast<Vector4>(transform->GetLocalRotation()),
                           transform->GetLocalScale()});
    }
    others.clear();
    // Bones that earlier clips have changed and no present path names. WriteBones gives them back
    // at the next Apply.
    for (std::uint32_t i = 0; i < bones.size(); ++i)
        if (bones[i].changed && std::ranges::find(places, i) == places.end())
            others.push_back(i);

    masks.clear();
    for (const AnimatorLayer& layer : states.layers) {
        std::vector<bool>& mask = masks.emplace_back();
        // The empty mask stays in the list, so that masks and layers have the same indices.
        if (layer.mask.empty())
            continue;
        std::vector<const Transform*> tops;
        for (const std::string& top : layer.mask)
            if (const Transform* found = finder.Find(top))
                tops.push_back(found);
        // One entry for each path, not for each bone, as the mixes are indexed by path as well. If
        // none of the tops is found, the mask lets nothing through.
        for (const std::uint32_t place : places)
            mask.push_back(place != nowhere &&
                           std::ranges::any_of(tops, [&](const Transform* top) { return bones[place].transform->IsChildOf(top); }));
        mask.push_back(false); // It also has an entry if no clip drives any bone.
    }
}

void AnimatedPose::BindCurves(const AnimatorStates& states)
{
    driven.clear();
    for (const std::string& target : targets->curves) {
        if (target.find('.') == std::string::npos) { // Clips may be shared by controllers that lack a parameter.
            driven.push_back({.parameter = states.FindParameter(AnimatorStates::HashOf(target))});
            continue;
        }
        // A member that isn't found still takes its entry, as driven must have the same indices as
        // the curves.
        driven.push_back(FindMember(target));
        if (!driven.back().object)
            Log::Warning(fmt::format("A clip of \"{}\" drives {}, which doesn't exist or is no number.", root->GetName(), target));
    }
}

AnimatedPose::Driven AnimatedPose::FindMember(std::string_view path) const
{
    // "Door/Hinge/Light.intensity" splits into the path "Door/Hinge", the type "Light" and the
    // member "intensity". Without a slash, the root is the holder.
    const std::size_t slash = path.rfind('/');
    const std::string_view member = path.substr(slash + 1);
    const std::size_t dot = member.rfind('.');
    const Transform* holder = slash == std::string_view::npos ? root.Get() : BoneFinder(*root).Find(path.substr(0, slash));
    const reflect::Type* type = reflect::Type::Find(member.substr(0, dot));
    if (!holder || !type)
        return {};
    Driven found;
    // A scene object isn't among its own components, so it is asked for separately.
    found.object = type == reflect::TypeOf<SceneObject>() ? static_cast<Object*>(&holder->GetSceneObject())
                                                          : holder->GetSceneObject().GetComponent(*type);
    if (!found.object)
        return {};
    try {
        found.member = found.object->GetType().FindMember(member.substr(dot + 1));
        if (!found.member)
            return {};
        // A trial read: a member whose value can't be converted to a float throws here and counts
        // as not found.
        found.Get({});
    } catch (const std::exception&) {
        return {};
    }
    return found;
}

float AnimatedPose::Driven::Get(const std::vector<float>& parameters) const
{
    if (parameter >= 0)
        return parameters[static_cast<std::size_t>(parameter)];
    return reflect::Convert(member.Get(object.Get()), *reflect::TypeOf<float>()).As<float>();
}

void AnimatedPose::Driven::Set(float value, std::vector<float>& parameters) const
{
    if (parameter >= 0) {
        parameters[static_cast<std::size_t>(parameter)] = value;
        return;
    }
    try {
        member.Set(object.Get(), value);
    } catch (...) { // It must not keep others from their values.
        Log::Exception(fmt::format("A clip that changes {}", object ? object->GetName() : "an object"));
    }
}

void AnimatedPose::Release(Driven& member)
{
    std::vector<float> none;
    // The flag is cleared in any case, but only members get their old value back here, so Set
    // doesn't touch the empty vector.
    if (std::exchange(member.isDriven, false) && member.parameter < 0 && member.object)
        member.Set(member.old, none);
}

void AnimatedPose::ReleaseMembers()
{
    std::ranges::for_each(driven, Release);
}

void AnimatedPose::Apply(const std::vector<StatePlayer>& layers, std::vector<float>& parameters)
{
    whole.Clear(*targets);
    for (std::size_t i = 0; i < layers.size(); ++i) {
        // Written this way round, the test also skips a weight that is no number.
        if (!(layers[i].weight > 0))
            continue;
        // The lowest layer without a mask has nothing to cover, so it is mixed directly. In this
        // function its weight then merely decides whether it takes part.
        if (i == 0 && masks[i].empty()) {
            MixLayer(layers[i], whole);
            continue;
        }
        ofLayer.Clear(*targets);
        MixLayer(layers[i], ofLayer);
        Cover(whole.rotations, ofLayer.rotations, layers[i].weight, masks[i]);
        Cover(whole.positions, ofLayer.positions, layers[i].weight, masks[i]);
        Cover(whole.scales, ofLayer.scales, layers[i].weight, masks[i]);
        // Masks name bones, so curves pass without one.
        Cover(whole.curves, ofLayer.curves, layers[i].weight, {});
    }
    // Bones come first, as the setters that WriteCurves calls may overwrite the shared mixes.
    WriteBones();
    WriteCurves(parameters);
}

void AnimatedPose::MixLayer(const StatePlayer& player, Mixes& mixes) const
{
    // Clips that turn the same bones are gathered, up to eight, so that AddRotations loads and
    // stores the sums once for all of them.
    std::array<ShownRotations, 8> alike;
    std::size_t count = 0;
    const AnimatorTargets::Clip* first = nullptr; // of those
    // The first batch overwrites the sums instead of adding to them, so mixes must come in
    // cleared.
    bool isFirst = true;
    const auto addRotations = [&] {
        if (count > 0)
            AddRotations({alike.data(), std::exchange(count, 0)}, first->rotations, std::exchange(isFirst, false), mixes.rotations);
    };
    const std::vector<StatePlayer::Visit>& visits = player.GetVisits();
    for (std::size_t i = 0; i < visits.size(); ++i) {
        const float visible = player.GetWeight(i);
        const double place = visits[i].place, run = std::floor(place);
        for (const StatePlayer::PlayingClip& playing : visits[i].clips) {
            const AnimatorTargets::Clip& tracks = targets->clips[static_cast<std::size_t>(playing.clip)];
            const float share = playing.weight * visible;
            const AnimationClip* clip = tracks.clip;
            if (!clip || !(share > 0))
                continue;
            // A looping clip at place 2.25 is shown at 0.25. One that doesn't loop keeps 2.25,
            // which the curves below clamp to its end.
            const auto time = static_cast<float>(clip->IsLooping() ? place - run : place);
            const AnimationClip::Moment moment = clip->FindMoment(time);
            // A full batch, or a clip with other bones, sends off what has been gathered.
            if (count == alike.size() || (count > 0 && first->turned != tracks.turned))
                addRotations();
            if (count == 0)
                first = &tracks;
            // Ten rotations take three blocks, the last partly filled, so frame 2 starts at block
            // 6.
            const std::size_t fours = (tracks.rotations.size() + 3) / 4;
            const FourRotations* from = clip->GetRotations().values.data() + moment.frame * fours;
            const float second = moment.part * share;
            alike[count++] = {from, from + fours, share - second, second};
            Add(clip->GetPositions(), tracks.positions, moment, share, mixes.positions);
            Add(clip->GetScales(), tracks.scales, moment, share, mixes.scales);
            for (std::size_t k = 0; k < tracks.curves.size(); ++k) {
                // Curves are evaluated at a time and not at a frame: 0.25 of a clip of length 2 is
                // 0.5.
                const float value = clip->GetCurves()[k].curve.Evaluate(std::clamp(time, 0.f, 1.f) * clip->GetLength());
                mixes.curves.sums[tracks.curves[k]] += value * share;
                mixes.curves.shares[tracks.curves[k]] += share;
            }
        }
    }
    // The last batch is still waiting.
    addRotations();
}

/// Transforms that no clip drives must stay untouched, as others may move them.
void AnimatedPose::WriteBones()
{
    const auto fillUp = [this](auto& mix, auto origin) {
        // Targets with a share of 0 are left out, since write gives those back, and so are
        // complete ones.
        for (std::size_t i = 0; i < mix.shares.size(); ++i)
            if (mix.shares[i] > 0 && IsPart(mix.shares[i]) && places[i] != nowhere)
                mix.sums[i] = Finish(mix, i, origins[places[i]].*origin);
    };
    const auto write = [this](const auto& mix, std::uint8_t kind, auto set) {
        // Nothing to do if no clip has this kind and no bone still carries a change of it.
        if (mix.shares.empty() && !(changed & kind))
            return;
        // Without clips of this kind, the pass below gives all of them back, so the next Apply can
        // skip it.
        changed = mix.shares.empty() ? changed & ~kind : changed | kind;
        for (std::size_t i = 0; i < places.size(); ++i) {
            if (places[i] == nowhere)
                continue;
            Bone& bone = bones[places[i]];
            if (!mix.shares.empty() && mix.shares[i] > 0) {
                bone.changed |= kind;
                set(*bone.transform.GetLiving(), i);
            } else {
                // This does nothing to a bone that the pose hasn't changed in this way.
                GiveBack(places[i], kind);
            }
        }
    };
    fillUp(whole.rotations, &Origin::rotation);
    // Must follow fillUp, as adding the origin changes the length of the sums.
    FindFactors(whole.rotations.sums, whole.factors);
    write(whole.rotations, turned, [](Transform& transform, std::size_t i) {
        const float factor = whole.factors[i];
        const auto sum = std::bit_cast<Floats>(whole.rotations.sums[i]);
        // A factor of 0 means that the turns cancelled out and left no direction.
        transform.SetLocalRotation(factor > 0 ? std::bit_cast<Quaternion>(sum * factor) : Quaternion::identity);
    });
    fillUp(whole.positions, &Origin::position);
    write(whole.positions, moved, [](Transform& transform, std::size_t i) { transform.SetLocalPosition(whole.positions.sums[i]); });
    fillUp(whole.scales, &Origin::scale);
    write(whole.scales, scaled, [](Transform& transform, std::size_t i) { transform.SetLocalScale(whole.scales.sums[i]); });
    // The list is emptied, so each is given back once.
    for (const std::uint32_t other : std::exchange(others, {}))
        GiveBack(other, turned | moved | scaled);
}

void AnimatedPose::GiveBack(std::uint32_t place, std::uint8_t kinds)
{
    Bone& bone = bones[place];
    // Clears the kinds in the bone and keeps those that were really set: if it was turned and
    // moved, and moved and scaled are asked for, moved is given back and turned remains.
    kinds &= std::exchange(bone.changed, bone.changed & ~kinds);
    Transform* transform = kinds ? bone.transform.Get() : nullptr;
    if (!transform)
        return;
    if (kinds & turned)
        transform->SetLocalRotation(std::bit_cast<Quaternion>(origins[place].rotation));
    if (kinds & moved)
        transform->SetLocalPosition(origins[place].position);
    if (kinds & scaled)
        transform->SetLocalScale(origins[place].scale);
}

void AnimatedPose::WriteCurves(std::vector<float>& parameters)
{
    Mix<float> curves = std::exchange(whole.curves, {}); // A setter may lead to another animator.
    for (std::size_t i = 0; i < driven.size(); ++i) {
        Driven& each = driven[i];
        const bool drives = curves.shares[i] > 0;
        // A target that is neither driven now nor was before is left to others.
        if (!each.Exists() || (!drives && !each.isDriven))
            continue;
        // Read when driving begins, before the first write, as later reads would return the
        // animated value.
        if (!each.isDriven)
            each.old = each.Get(parameters);
        // An old value of 10 and a sum of 5 with a share of 0.25 give 5 + 10 * 0.75 = 12.5. When
        // driving ends, the old value is written one last time.
        const float value = drives ? Finish(curves, i, each.old) : each.old;
        each.isDriven = drives;
        each.Set(value, parameters);
    }
    // Returns the buffers, so that the next Apply can use their memory again.
    whole.curves = std::move(curves);
}
