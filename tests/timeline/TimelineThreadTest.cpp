/*
 * Checks what a thread does to its own object, and to the components on it, when the timeline
 * shows a certain time. Most tests describe curves with Animate, jump to a time with Show and
 * compare the result; tests about sound, particles and nested timelines also run frames, because
 * those go on by themselves between two updates. The fixture's thread runs from 5 to 15, so the
 * time within the thread is the timeline's time less 5. The world is shared by the tests and is
 * reset around each of them.
 */
#include "timeline/TimelineThread.h"

#include <gtest/gtest.h>

#include "core/ContentAsset.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioComponents.h"
#include "tests/timeline/Timelines.h"
#include "timeline/TimelineObjectReference.h"

namespace
{

using Types = TimelineAnimationProperty::PropertyReflectedTypes;

struct Bulb {
    REFLECTED(Bulb)

    float watts = 40;
};

// Offers a target for each kind of member that a path can lead to: plain fields, a nested struct,
// a reference to another component and a property with a setter. The fields begin at values that
// the curves don't give, so an untouched component shows.
class Lamp final : public Component
{
    REFLECTED_OBJECT(Lamp)

public:
    float GetHeight() const { return height; }
    void SetHeight(float newHeight)
    {
        height = newHeight;
        // Counts calls and not differences, so a test can tell that the setter was left alone.
        ++changes;
        if (spare)
            spare->GetStartTime(); // Its timeline gets to know it, and moves the animations of all others.
    }

    float brightness = 5;
    bool isOn = false;
    int number = 5;
    Vector4 beam{5, 5, 5, 5};
    Color color{5, 5, 5, 5};
    Rect window{5, 5, 5, 5};
    Quaternion direction;
    Bulb bulb;
    Ref<Lamp> next;

    float height = 0;
    int changes = 0;
    Ref<TimelineThread> spare;
};

DESCRIBE(Bulb){.fields = {FIELD(watts)}};
DESCRIBE(Lamp, Component){
    .fields = {FIELD(brightness), FIELD(isOn), FIELD(number), FIELD(beam), FIELD(color), FIELD(window), FIELD(direction), FIELD(bulb),
               FIELD(next)},
    .properties = {PROPERTY(Height, GetHeight, SetHeight)},
};

class TimelineThreadTest : public testing::Test
{
protected:
    ~TimelineThreadTest() override { World::Reset(); }

    /// A number for each of the property's curves, which it reaches after ten seconds, beginning at 0. Without one, the curve has no keys.
    TimelineAnimationProperty& Animate(const std::string& path, const std::vector<std::optional<float>>& values)
    {
        TimelineAnimationProperty property{.propertyName = path};
        for (const std::optional<float> value : values) {
            // At 10 on the timeline the thread has run for 5 of the 10 seconds, so a curve shows
            // half of its number: 2 gives 1.
            const AnimationCurve curve = value ? AnimationCurve::Linear(0, 0, 10, *value) : AnimationCurve();
            property.curves.push_back({std::make_shared<AnimationCurve>(curve)});
        }
        // The caller completes the property through this reference, and does so before it adds the
        // next one, which could move the elements.
        return thread.GetThreadAnimation()->animationProperties.emplace_back(std::move(property));
    }
    /// Shows the time of the timeline. The thread begins at 5.
    void Show(float time)
    {
        // MakeTimeline leaves the object inactive. The curves must be in place before the first
        // call, and later calls find it active already unless a test has switched it off.
        timeline.GetSceneObject().SetActive(true);
        timeline.SetTime(time);
        // Updates directly instead of running a frame, so no time passes and the values can be
        // compared with those of exactly this time.
        timeline.DoUpdate();
    }

    // The comma makes the reset run before the timeline is created. The members below are
    // initialized in the order of their declaration and each needs the ones above it, so they
    // can't be reordered freely.
    TimelineController& timeline = (World::Reset(), MakeTimeline(20));
    TimelineThread& thread = AddThread(timeline, 5, 15);
    SceneObject& object = thread.GetSceneObject();
    Transform& transform = thread.GetTransform();
};

TEST_F(TimelineThreadTest, MovesItsObjectByTheTimeSinceItsStart)
{
    // The third curve has no keys, so z must keep the 7 that it is given below.
    Animate("transform.localPosition", {1, 2, {}});
    // The spelling differs from the line above on purpose of the check: letter case doesn't matter
    // in a path.
    Animate("Transform.localscale", {10, 10, 10});
    transform.SetLocalPosition({7, 7, 7});
    Show(4.9f);
    EXPECT_FALSE(object.IsActiveSelf());
    EXPECT_EQ(transform.GetLocalPosition(), (Vector3{7, 7, 7}));
    Show(10);
    EXPECT_TRUE(object.IsActiveSelf());
    // After 5 of 10 seconds x is 0.5 and y is 1.
    EXPECT_TRUE(IsNear(transform.GetLocalPosition(), {0.5f, 1, 7}));
    EXPECT_TRUE(IsNear(transform.GetLocalScale(), {5, 5, 5}));
    // The end doesn't belong to the thread any more: at exactly 15 its object is off.
    Show(15);
    EXPECT_FALSE(object.IsActiveSelf());

    thread.inheritMethod = TimeModifier::InheritMethods::Local;
    thread.timeScale = 3;
    thread.TimeModifier::SetLocalTime(0);
    Show(10);
    World::Frame(0.1f);
    World::Frame(0.1f);
    World::Frame(0.1f);
    // Two of the three frames count here: 2 * 0.1 seconds at a scale of 3 make 0.6 seconds, and x
    // grows by 0.1 a second. By the timeline's time, x would be above 0.5.
    EXPECT_NEAR(transform.GetLocalPosition().x, 0.06f, 1e-4f) << "It has a time of its own.";
}

TEST_F(TimelineThreadTest, MovesOnlyItsOwnObjectAfterACopy)
{
    Animate("transform.localPosition", {1, 1, 1});
    Show(10);
    // The copy is taken after the original has been shown, when its path has already been followed
    // to a target. The copy must find its own child instead: at 12.5 that one stands at 0.75 while
    // the original stays at 0.5.
    auto& copy = World::Instantiate(timeline);
    copy.SetTime(12.5f);
    copy.DoUpdate();
    EXPECT_EQ(transform.GetLocalPosition().x, 0.5f);
    EXPECT_EQ(copy.GetTransform().GetChildren()[0]->GetLocalPosition().x, 0.75f);
}

TEST_F(TimelineThreadTest, ChangesMembersOfEveryKind)
{
    auto& lamp = object.AddComponent<Lamp>();
    lamp.next = &SceneObject::Create("next").AddComponent<Lamp>();
    // An empty name before the dot means the thread itself. The last four lead nowhere, by an
    // unknown member, an empty reference, a component that isn't there and an empty path, and must
    // not keep the others from working.
    for (const char* path : {"Lamp.brightness", "Lamp.isOn", "Lamp.number", "Lamp.bulb.watts", "Lamp.Height", "Lamp.next.brightness",
                             ".timeScaleRandom", "Lamp.nothing", "Lamp.next.next.brightness", "Candle.brightness", ""})
        Animate(path, {2});
    for (const char* path : {"Lamp.beam", "Lamp.color", "Lamp.window"})
        Animate(path, {2, 4, 6, 8});
    // With an object given, the path begins at the member. This property aims at the same field as
    // the first one and is applied after it, so its -10 stays and not the 1.
    Animate("brightness", {-20}).propertyObject = &lamp;

    Show(10);
    EXPECT_EQ(lamp.brightness, -10) << "the later of two";
    EXPECT_TRUE(lamp.isOn);
    EXPECT_EQ(lamp.number, 5) << "Whole numbers aren't animated.";
    EXPECT_EQ(lamp.bulb.watts, 1);
    EXPECT_EQ(lamp.height, 1);
    EXPECT_EQ(lamp.next->brightness, 1);
    EXPECT_EQ(thread.timeScaleRandom, 1);
    // Only x and y follow their curves here; z and w keep their 5, though the curves for them
    // stand at 3 and 4.
    EXPECT_EQ(lamp.beam, (Vector4{1, 2, 5, 5}));
    EXPECT_EQ(lamp.color, (Color{1, 2, 3, 4}));
    // The curves give the corners (1, 2) and (3, 4), which makes a width of 3 - 1 = 2 and a height
    // of 4 - 2 = 2.
    EXPECT_EQ(lamp.window, (Rect{1, 2, 2, 2})) << "from corner to corner";

    Show(10);
    EXPECT_EQ(lamp.changes, 1) << "Setters hear of changes only.";
    // The path through `next` has been followed before. Now it has to cope with a target that is
    // gone and then leads back to this lamp. The last property still wins: -20 * 0.6 = -12.
    World::DestroyImmediate(lamp.next);
    lamp.next = &lamp;
    Show(11);
    EXPECT_FLOAT_EQ(lamp.brightness, -12);
}

TEST_F(TimelineThreadTest, TurnsByUnitRotations)
{
    auto& lamp = object.AddComponent<Lamp>();
    lamp.direction = Quaternion::Euler(0, 90, 0);
    // The curves stand for x, y, z and w. As y has no keys, it must keep its first value and not
    // the one from the last normalized result, which would shrink from update to update.
    Animate("Lamp.direction", {0, {}, 0, 20});
    Animate("transform.localEulerAngles", {{}, 240, {}});
    transform.SetLocalRotation(Quaternion::Euler(30, 0, 0));
    // The step of 0.125 is exact in binary, so the loop ends at 14.875 without a rounding error.
    // The turn is 24 degrees a second and passes 90 after 3.75 seconds.
    for (float time = 5; time < 15; time += 0.125f) { // Past 90 degrees, other angles describe the same rotation.
        Show(time);
        EXPECT_NEAR(Dot(lamp.direction, lamp.direction), 1, 1e-5f);
        EXPECT_LT(AngleBetween(transform.GetLocalRotation(), Quaternion::Euler(30, 24 * (time - 5), 0)), 0.1f) << time;
    }
    // The last time shown was 14.875, which is 9.875 seconds into the thread, so w is 20 * 0.9875.
    // The y of a turn by 90 degrees is the sine of half the angle.
    const float w = 20 * 0.9875f, y = std::sin(45 * DegreesToRadians); // The y without a curve is as it was at first.
    EXPECT_LT(AngleBetween(lamp.direction, Normalize(Quaternion{0, y, 0, w})), 0.1f);
}

TEST_F(TimelineThreadTest, ChangesMaterialsOfItsOwn)
{
    auto& material = World::CreateAsset<Material>(*Shader::Find("Lit"));
    auto& renderer = object.AddComponent<MeshRenderer>();
    renderer.SetMaterial(&material);
    const Color before = material.GetColor("_Color");

    // Alpha has no keys and is expected to stay as it was in the shared material.
    Animate("MeshRenderer.material._Color", {2, 4, 6, {}}).propertyReflectedType = Types::MaterialColor;
    auto& texture = Animate("material._MainTex", {2, 4, 6, 8});
    // The four curves are the scale in x and y, then the offset in x and y.
    texture.propertyReflectedType = Types::MaterialTexEnv;
    texture.propertyObject = &renderer;
    Animate("Renderer.material._Nothing", {1}).propertyReflectedType = Types::MaterialFloat;
    Show(10);
    EXPECT_EQ(material.GetColor("_Color"), before) << "Others may show it.";
    EXPECT_EQ(renderer.GetMaterial()->GetColor("_Color"), (Color{1, 2, 3, before.a}));
    EXPECT_EQ(renderer.GetMaterial()->GetTextureScale("_MainTex"), (Vector2{1, 2}));
    EXPECT_EQ(renderer.GetMaterial()->GetTextureOffset("_MainTex"), (Vector2{3, 4}));

    // Takes away the material that the thread has been writing to and puts the shared one back.
    // The thread has to notice and go on with the renderer's present material: after 7.5 seconds
    // red is 2 * 0.75 = 1.5.
    World::DestroyImmediate(renderer.GetMaterial());
    renderer.SetMaterial(&material);
    Show(12.5f);
    EXPECT_EQ(renderer.GetMaterial()->GetColor("_Color").r, 1.5f) << "another material";
}

TEST_F(TimelineThreadTest, EasesFromTheFirstKeyToTheSecond)
{
    auto& lamp = object.AddComponent<Lamp>();
    TimelineAnimationProperty& property = Animate("Lamp.brightness", {{}});
    property.curveType = TimelineAnimationProperty::CurveTypes::EasingFunction;
    property.curvePropertyValue = 2; // QuadEaseIn
    property.curves = {{std::make_shared<AnimationCurve>(AnimationCurve{.keys = {{.time = 1, .value = 10}, {.time = 4, .value = 26}}})}};
    Show(7);
    // Two seconds have passed, and the progress is measured against the second key's time from the
    // thread's start: 2 / 4 = 0.5. Squared it is 0.25, so the value is 10 + 0.25 * (26 - 10) = 14.
    EXPECT_EQ(lamp.brightness, 14);
}

TEST_F(TimelineThreadTest, SharesLongCurvesThatAreEqual)
{
    // The keys lie a second apart and are 0 except for the last, so nine of them end at 8 seconds,
    // which is 13 on the timeline.
    const auto makeCurve = [](std::size_t keyCount, float lastValue) {
        AnimationCurve curve;
        for (std::size_t i = 0; i < keyCount; ++i)
            curve.keys.push_back({.time = static_cast<float>(i)});
        curve.keys.back().value = lastValue;
        return TimelineAnimationCurve{std::make_shared<AnimationCurve>(curve)};
    };
    TimelineAnimationProperty& property = Animate("transform.localPosition", {});
    property.curves = {makeCurve(9, 1), makeCurve(9, 1), makeCurve(9, 2)};
    // Forces a collision: the third curve claims the hash of the first but ends at 2. Equal hashes
    // alone must not make curves share, or z would come out as 1.
    property.curves[2].hashcode = property.curves[0].GetHashCode(); // Numbers of 32 bits may be equal by chance.
    Show(13);
    const std::vector<TimelineAnimationCurve>& curves = thread.GetThreadAnimation()->animationProperties[0].curves;
    // Compares pointers: the two equal curves have become one object.
    EXPECT_EQ(curves[0].curve, curves[1].curve);
    EXPECT_EQ(transform.GetLocalPosition(), (Vector3{1, 1, 2}));
}

TEST_F(TimelineThreadTest, MayChangeItsOwnTimeline)
{
    auto& lamp = object.AddComponent<Lamp>();
    lamp.spare = &SceneObject::Create("spare", &timeline.GetTransform()).AddComponent<TimelineThread>();
    // Only the property Height is reflected, so this path runs the setter, which touches the spare
    // thread in the middle of the update.
    Animate("Lamp.height", {1});
    Animate("Lamp.brightness", {1});
    Show(10);
    // The spare thread has added its animation while the first property was being applied. The
    // second property must still get its value after that.
    EXPECT_EQ(timeline.threadAnimations.size(), 2);
    EXPECT_EQ(lamp.brightness, 0.5f);
}

TEST_F(TimelineThreadTest, HasACopyOfAnObjectWhileItIsActive)
{
    auto& original = SceneObject::Create("Explosion");
    auto& nested = original.AddComponent<TimelineController>();
    AddThread(nested, 1, 3, "flash");
    // The original serves only as a pattern here; it must not play by itself.
    original.SetActive(false);
    auto& reference = object.AddComponent<TimelineObjectReference>();
    reference.objectReference = &original;
    reference.inheritLayer = true;
    object.SetLayer(5);
    transform.SetLocalPosition({1, 2, 3});
    // What the callback does is of no interest; it is there so that the nested timeline has
    // something to take over, which the check for IsEmpty relies on.
    timeline.eventCallback.Add(Bind([](const TimelineEventCallbackData&) { return TimelineEventCallbackData::ReturnType::Continue; }));

    Show(7);
    SceneObject* instance = reference.objectInstance;
    ASSERT_TRUE(instance);
    EXPECT_EQ(instance->GetName(), "Explosion");
    EXPECT_EQ(instance->GetTransform().GetPosition(), (Vector3{1, 2, 3}));
    const SceneObject* flash = &instance->GetTransform().GetChildren()[0]->GetSceneObject();
    EXPECT_EQ(flash->GetLayer(), 5);
    EXPECT_FALSE(instance->RequireComponent<TimelineController>().eventCallback.IsEmpty());
    EXPECT_EQ(instance->RequireComponent<TimelineController>().GetTime(), 2) << "the time since the thread began";
    // The copy has been given its time but is updated here by hand. At 2 it is within the flash,
    // which runs from 1 to 3.
    instance->RequireComponent<TimelineController>().DoUpdate();
    EXPECT_TRUE(flash->IsActive());

    Show(8);
    // While the thread goes on, the same copy is kept. Switching the timeline off removes it at
    // once, and showing the time again makes a new one.
    EXPECT_EQ(reference.objectInstance, instance);
    timeline.GetSceneObject().SetActive(false);
    EXPECT_FALSE(reference.objectInstance);
    Show(8);
    EXPECT_TRUE(reference.objectInstance);
    Show(16);
    World::Frame(0);
    EXPECT_FALSE(reference.objectInstance);
    EXPECT_TRUE(transform.GetChildren().empty());
}

TEST_F(TimelineThreadTest, ATimelineThatRefersToItselfEndsThere)
{
    const LogCapture log;
    // Static, because the member functions of a local struct can't use the automatic variables
    // around it.
    static Ref<SceneObject> effect;
    // Copied before the test's own object gets a reference, so the effect holds just the one that
    // is added to it below.
    effect = &World::CopyTemplate(timeline.GetSceneObject());
    struct Loaded : ContentAsset {
        Object* Asset() const override { return effect; }
        bool Error() const override { return false; }
        bool UnloadAsset() override { return false; }
    };
    ContentAsset::load = Bind([](const std::string&) -> std::shared_ptr<ContentAsset> { return std::make_shared<Loaded>(); });
    auto& inEffect = effect->GetComponentInChildren<TimelineThread>(true)->GetSceneObject().AddComponent<TimelineObjectReference>();
    inEffect.pathReference = true;

    auto& reference = object.AddComponent<TimelineObjectReference>();
    const auto countTimelines = [&] {
        Show(7);
        // Four seconds bring the nested timeline from 2 to 6, past the start of its own thread at
        // 5. There its reference would make the next copy, if nothing stopped it.
        for (int i = 0; i < 40; ++i)
            World::Frame(0.1f);
        const std::size_t count = timeline.GetSceneObject().GetComponentsInChildren<TimelineController>(true).size();
        // Ends the copies of this round, so that the next count begins with the timeline alone.
        timeline.GetSceneObject().SetActive(false);
        return count;
    };
    reference.objectReference = &timeline.GetSceneObject();
    EXPECT_EQ(countTimelines(), 1);
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    reference.pathReference = true;
    EXPECT_EQ(countTimelines(), 2) << "The effect's own reference leads to the effect.";
    EXPECT_EQ(log.Count(LogLevel::Error), 2);
}

TEST_F(TimelineThreadTest, HoldsWhatLiesInAContentPack)
{
    struct Packed : ContentAsset {
        // Gives nothing while the pack is waiting, as a load that isn't finished would.
        Object* Asset() const override { return KeepWaiting() ? nullptr : original; }
        bool Error() const override { return false; }
        bool UnloadAsset() override { return --users == 0; }
        SceneObject* original = &SceneObject::CreateTemplate("Explosion");
        int users = 0;
    };
    // Static, so that the lambda can use it without a capture.
    static std::shared_ptr<Packed> pack;
    pack = std::make_shared<Packed>();
    ContentAsset::load = Bind([](const std::string& path) -> std::shared_ptr<ContentAsset> {
        EXPECT_EQ(path, "effects/Explosion.json");
        ++pack->users;
        return pack;
    });
    auto& reference = object.AddComponent<TimelineObjectReference>();
    reference.pathReference = true;
    reference.objectReferencePath = "effects/Explosion.json";

    pack->SetWaiting();
    Show(6);
    Show(16);
    // The thread has ended while the pack was still waiting, and the use that it counted on
    // loading is already given back.
    EXPECT_EQ(pack->users, 0);
    pack->ClearWaiting();
    World::Frame(0.1f);
    EXPECT_FALSE(reference.objectInstance) << "The thread has ended before.";

    pack->SetWaiting();
    Show(6);
    World::Frame(0.1f);
    EXPECT_FALSE(reference.objectInstance);
    pack->ClearWaiting();
    World::Frame(0.1f);
    EXPECT_TRUE(reference.objectInstance);
    EXPECT_EQ(pack->users, 1);
    // Destroying the timeline must also give the pack back, not only reaching the end of the
    // thread.
    World::DestroyImmediate(&timeline.GetSceneObject());
    EXPECT_EQ(pack->users, 0);
}

TEST_F(TimelineThreadTest, HearsTheEventsOfNestedTimelines)
{
    auto& original = SceneObject::Create("Explosion");
    AddEvent(AddThread(original.AddComponent<TimelineController>(), 1, 3, "flash"), {TimelineEvent::EventTypes::OnStartTime});
    original.SetActive(false);
    object.AddComponent<TimelineObjectReference>().objectReference = &original;
    std::vector<float> times;
    timeline.eventCallback.Add(Bind([&](const TimelineEventCallbackData&) {
        times.push_back(timeline.GetTime());
        return TimelineEventCallbackData::ReturnType::Continue;
    }));
    Show(4);
    // 200 frames of 0.017 seconds lead from 4 to 7.4. The nested flash begins 1 second into the
    // thread, so its event is due at 6, and the tolerance is a little more than one frame.
    for (int i = 0; i < 200; ++i)
        World::Frame(0.017f);
    ASSERT_EQ(times.size(), 1);
    EXPECT_NEAR(times[0], 6, 0.02f);
}

TEST_F(TimelineThreadTest, KeepsItsSoundInStep)
{
    auto& source = object.AddComponent<AudioSource>();
    // 4000 samples at 1000 a second last four seconds, less than the thread's ten.
    source.clip = &World::CreateAsset<AudioClip>("tone", std::vector<std::int16_t>(4000), 1, 1000);
    Show(6);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_EQ(source.GetTime(), 1);
    // The sound is 0.2 seconds behind and is left alone, since setting its time for small
    // differences could be heard. At 8 it is 2 seconds behind and is moved.
    Show(6.2f);
    EXPECT_EQ(source.GetTime(), 1) << "near enough";
    Show(8);
    EXPECT_EQ(source.GetTime(), 3);
    source.Stop();
    Show(9.5f);
    EXPECT_FALSE(source.IsPlaying()) << "The clip is over before the thread.";
    source.looping = true;
    Show(9.5f);
    // 4.5 seconds into a looping clip of four seconds is 0.5.
    EXPECT_EQ(source.GetTime(), 0.5f);
    Show(12.9f);
    EXPECT_NEAR(source.GetTime(), 3.9f, 1e-4f);
    // The sound should be at 8.1 - 8 = 0.1 and is at 3.9. Across the end of the loop that is only
    // 0.2 away; a plain difference would be 3.8 and would make it jump.
    Show(13.1f);
    EXPECT_NEAR(source.GetTime(), 3.9f, 1e-4f) << "It begins again by itself.";
    Show(4);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(TimelineThreadTest, ItsSoundGoesAsFastAsItsTime)
{
    auto& source = object.AddComponent<AudioSource>();
    source.clip = &World::CreateAsset<AudioClip>("tone", std::vector<std::int16_t>(9000), 1, 1000);
    Show(5);
    // Runs two seconds of unscaled time and returns how far the sound has come. The four calls use
    // about 6.5 seconds in sum, which fits in the clip of nine.
    const auto play = [&](float scale) {
        Time::scale = scale;
        const float start = source.GetTime();
        float last = start;
        for (int i = 0; i < 100; ++i) {
            World::Frame(0.02f);
            EXPECT_GE(source.GetTime(), last) << "It was set back.";
            last = source.GetTime();
        }
        return last - start;
    };
    EXPECT_NEAR(play(1), 2, 0.05f);
    EXPECT_NEAR(play(0.25f), 0.5f, 0.05f);
    EXPECT_NEAR(play(0), 0, 0.05f);
    timeline.GetTimeModifierComponent().timeScale = 2;
    EXPECT_NEAR(play(1), 4, 0.05f);
}

TEST_F(TimelineThreadTest, ItsSoundMayHaveAnyPitch)
{
    auto& source = object.AddComponent<AudioSource>();
    source.clip = &World::CreateAsset<AudioClip>("tone", std::vector<std::int16_t>(9000), 1, 1000);
    source.pitch = 0.5f;
    Show(7);
    EXPECT_EQ(source.GetTime(), 1);
    float expected = 1;
    // The pitch changes from 0.5 to 2 after a second, when the sound is at 1.5. Taking the
    // thread's 3 seconds times the new pitch would put it at 6, so the position has to be carried
    // on from where it is.
    for (int i = 0; i < 150; ++i) {
        source.pitch = i < 50 ? 0.5f : 2;
        const float last = source.GetTime();
        World::Frame(0.02f);
        expected += 0.02f * source.pitch;
        EXPECT_GE(source.GetTime(), last) << "It was set back.";
        EXPECT_NEAR(source.GetTime(), expected, 0.1f);
    }
}

TEST_F(TimelineThreadTest, KeepsTheDelayOfItsParticles)
{
    auto& system = object.AddComponent<ParticleSystem>();
    system.main.startDelay = 2;
    system.emission.enabled = true;
    system.emission.rateOverTime = 100;
    Show(5);
    // These frames reach 1.8 seconds, just short of the delay of 2; the next five reach 2.3.
    for (int i = 0; i < 18; ++i)
        World::Frame(0.1f);
    EXPECT_EQ(system.GetParticleCount(), 0);
    for (int i = 0; i < 5; ++i)
        World::Frame(0.1f);
    EXPECT_GT(system.GetParticleCount(), 0);
    Show(8.5f);
    // 3.5 seconds into the thread, less the delay of 2.
    EXPECT_FLOAT_EQ(system.GetTime(), 1.5f);
}

TEST_F(TimelineThreadTest, KeepsItsParticlesInStep)
{
    auto& system = object.AddComponent<ParticleSystem>();
    system.main.duration = 2;
    system.main.playOnAwake = false;
    Animate("ParticleSystem.emissionRate", {70});
    // Pairs of a time on the timeline and the place expected in the system. At 6.2 the 0.2 seconds
    // of difference are left alone; at 7.6 the 2.6 seconds have gone once round the duration of 2.
    for (const auto [time, place] : {std::pair(6.f, 1.f), std::pair(6.2f, 1.f), std::pair(6.5f, 1.5f), std::pair(7.6f, 0.6f)}) {
        Show(time);
        EXPECT_TRUE(system.IsPlaying());
        EXPECT_NEAR(system.GetTime(), place, 1e-4f) << time;
    }
    // The rate grows by 7 a second and was last shown after 2.6 seconds.
    EXPECT_NEAR(system.emission.rateOverTime.constantMax, 7 * 2.6f, 0.01f);
    timeline.GetTimeModifierComponent().timeScale = 0.5f;
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_FLOAT_EQ(system.main.simulationSpeed, 0.5f);
    system.Stop();
    system.main.loop = false;
    Show(9);
    EXPECT_FALSE(system.IsPlaying()) << "It is over before the thread.";
}

TEST_F(TimelineThreadTest, GivesItsAnimatorItsPace)
{
    AnimatorStates states;
    states.layers.emplace_back().states.emplace_back(); // Without a clip, it runs for a second.
    auto& controller = World::CreateAsset<AnimatorController>();
    controller.Set(std::move(states));
    auto& animator = object.AddComponent<Animator>();
    animator.SetController(&controller);
    timeline.GetTimeModifierComponent().timeScale = 0.5f;
    Show(6);
    for (int i = 0; i < 10; ++i)
        World::Frame(0.1f);
    // One second at half speed is half of the state; a single frame moves it by 0.05, which the
    // tolerance allows for.
    EXPECT_NEAR(animator.GetCurrentState(0).normalizedTime, 0.5f, 0.06f);
    thread.SetEnabled(false);
    // Switching the thread off sets the state back to its beginning.
    EXPECT_EQ(animator.GetCurrentState(0).normalizedTime, 0);
}

} // namespace
