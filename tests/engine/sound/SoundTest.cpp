/*
 * Tests sounds in two ways: by the engine's clock, asking what is active after some frames, and by
 * ear, measuring the samples that an OpenAL loopback device renders into memory. Fixtures load a
 * bank of generated tones or the sample content, and the tests play, move or stop sounds and
 * advance with World::Frame. The listening helpers render as much sound as the time they pass to
 * the frame, which keeps device and clock together. Changes are faded, so a measurement often
 * follows one or two that are thrown away.
 */
#include "engine/sound/Sound.h"

#include <filesystem>
#include <numbers>
#include <regex>

#define AL_ALEXT_PROTOTYPES
#include <alc.h>
#include <alext.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioComponents.h"
#include "engine/sound/AudioOutput.h"
#include "engine/sound/SoundBank.h"

namespace
{

// Clips made here and the loopback device share this rate. It divides evenly into the blocks that
// are rendered: 735 samples for a sixtieth of a second, 4410 for a tenth.
constexpr int SamplesPerSecond = 44100;

// Makes one channel with a sine of about half the 16-bit range. The phase is computed in double
// from the left, so the division by the rate isn't one of integers. One second gives 44100
// samples.
AudioClip& MakeTone(float seconds, float hertz = 440)
{
    std::vector<std::int16_t> samples(static_cast<std::size_t>(seconds * SamplesPerSecond));
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = static_cast<std::int16_t>(16000 * std::sin(2 * std::numbers::pi * hertz * i / SamplesPerSecond));
    return World::CreateAsset<AudioClip>("tone", std::move(samples), 1, SamplesPerSecond);
}

class SoundTest : public testing::Test
{
protected:
    SoundTest() { World::Reset(); }

    /// Group/All contains Group/Music with the looping Music/Title, Hud/Select of one second, and the steps of two seconds.
    static void LoadBank()
    {
        AudioClip& tone = MakeTone(1);
        // The step is the sound whose length can be changed by a parameter: with Speed at 0 its
        // pitch is 1 and it takes 2 s, with Speed at 1 its pitch is 2 and it takes 1 s.
        Load({{.name = "Group/All"},
              {.name = "Group/Music", .group = "Group/All"},
              {.name = "Music/Title", .group = "Group/Music", .clips = {&tone}, .looping = true},
              {.name = "Hud/Select", .group = "Group/All", .clips = {&tone}},
              {.name = "Foley/Step",
               .group = "Group/All",
               .clips = {&MakeTone(2)},
               .parameters = {{.name = "Speed", .pitchAt0 = 1, .pitchAt1 = 2}}}});
    }

    static void Load(std::vector<SoundDefinition> sounds)
    {
        auto& bank = World::CreateAsset<SoundBank>();
        bank.sounds = std::move(sounds);
        // Every bank made here gets the preset, even one without the group that it mutes.
        bank.presets = {{.name = "Mute_Music", .fadeTime = 0.1f, .volumes = {{"Group/Music", 0}}}};
        Sound::Load(bank);
    }

    static void Run(float seconds)
    {
        // Rounded, since a float such as 0.9f times ten need not be exactly 9, and cutting it off
        // could lose a frame.
        for (int i = 0; i < std::lround(seconds * 10); ++i)
            World::Frame(0.1f);
    }
};

} // namespace

TEST_F(SoundTest, TellsWhatPlaysByTheClock)
{
    EXPECT_FALSE(Sound::IsLoaded());
    // Without a bank this does nothing, and it isn't made up for once a bank is loaded.
    Sound::Play("Hud/Select");
    EXPECT_FALSE(Sound::IsActive("Hud/Select"));
    LoadBank();
    EXPECT_TRUE(Sound::IsLoaded());
    // An unknown name is ignored rather than reported by an exception.
    Sound::Play("Hud/Nothing");
    Sound::Play("Hud/Select");
    Sound::Play("Music/Title");
    EXPECT_FALSE(Sound::IsActive("Hud/Nothing"));
    EXPECT_TRUE(Sound::IsActive("Hud/Select"));
    World::Frame(5); // That time passed before they were played.
    // The tone takes 1 s, so it is active after 0.9 s and over after 1.1 s. Staying a tenth away
    // from the end keeps rounding out of it.
    Run(0.9f);
    EXPECT_TRUE(Sound::IsActive("Hud/Select"));
    // A group is active as long as something below it plays, however deep: the title belongs to it
    // through Group/Music.
    EXPECT_TRUE(Sound::IsActive("Group/All"));
    Run(0.2f);
    EXPECT_FALSE(Sound::IsActive("Hud/Select"));
    EXPECT_TRUE(Sound::IsActive("Music/Title"));
    Sound::Stop("Group/Music");
    EXPECT_FALSE(Sound::IsActive("Music/Title"));
    EXPECT_FALSE(Sound::IsActive("Group/All"));
}

TEST_F(SoundTest, LeavesOutWhatComesTooSoon)
{
    // The clip is over after 0.15 s, so at 0.4 s only the interval can hold back the second call.
    // The third comes at 0.6 s and is played, which also shows that a call left out doesn't start
    // the interval anew.
    Load({{.name = "Hud/Tally", .clips = {&MakeTone(0.15f)}, .shortestInterval = 0.5f}});
    Sound::Play("Hud/Tally");
    Run(0.4f);
    EXPECT_FALSE(Sound::IsActive("Hud/Tally"));
    Sound::Play("Hud/Tally");
    EXPECT_FALSE(Sound::IsActive("Hud/Tally"));
    Run(0.2f);
    Sound::Play("Hud/Tally");
    EXPECT_TRUE(Sound::IsActive("Hud/Tally"));
}

TEST_F(SoundTest, KeepsTheSoundsOfObjectsApart)
{
    LoadBank();
    SceneObject& left = SceneObject::Create("Left");
    SceneObject& right = SceneObject::Create("Right");
    Sound::Play("Music/Title", &left);
    Sound::Play("Music/Title", &right);
    Sound::Play("Foley/Step", &right);
    // Stops only what was played on this object. Asking without an object, as below, covers the
    // sounds of all objects.
    Sound::Stop("Music/Title", &left);
    EXPECT_FALSE(Sound::IsActive("Music/Title", &left));
    EXPECT_TRUE(Sound::IsActive("Music/Title", &right));
    World::DestroyImmediate(&right);
    Run(0.1f);
    EXPECT_FALSE(Sound::IsActive("Music/Title")); // A loop would never end without its object.
    EXPECT_TRUE(Sound::IsActive("Foley/Step"));
}

TEST_F(SoundTest, ANewBankKeepsHowSoundsWereSet)
{
    LoadBank();
    // Paused state, pitch and preset are kept by name, apart from the bank, so the second bank
    // takes them over.
    Sound::SetPaused("Group/Music", true);
    Sound::SetPitch("Hud/Select", 0.5f);
    Sound::AddPreset("Mute_Music");
    LoadBank();
    EXPECT_TRUE(Sound::IsPresetActive("Mute_Music"));
    Sound::Play("Hud/Select");
    // The time of the first frame after Play doesn't count for the sound. An empty frame uses that
    // up, and what follows counts in full.
    World::Frame(0);
    // At half the pitch the tone of 1 s takes 2 s. Had the pitch been lost, it would be over by
    // now.
    Run(1.5f);
    EXPECT_TRUE(Sound::IsActive("Hud/Select"));
}

TEST_F(SoundTest, ChangesHowLongSoundsTake)
{
    // The seconds tell how long the step of 2 s goes on after the change: 2 / 0.5 = 4 at half the
    // pitch, 2 / 2 = 1 with Speed at 1, and 2 - 1.5 = 0.5 after the jump. The lambdas capture
    // nothing, so they fit into plain function pointers.
    const struct {
        const char* what;
        void (*change)();
        float seconds;
    } cases[] = {
        {"pitch of a group", [] { Sound::SetPitch("Group/All", 0.5f); }, 4},
        {"global parameter", [] { Sound::SetParameter("Speed", 1); }, 1},
        {"parameter of the sound",
         [] {
             Sound::SetParameter("Speed", 1);
             // The value set for the sound goes before the global one, so the pitch is 1 again.
             Sound::SetParameter("Foley/Step", nullptr, "Speed", 0);
         },
         2},
        {"time", [] { Sound::SetTime("Foley/Step", 1.5f); }, 0.5f},
        {"pause",
         [] {
             Sound::SetPaused("Group/All", true);
             // These 3 s are longer than the sound itself and must not count.
             Run(3);
             Sound::SetPaused("Group/All", false);
         },
         2},
    };
    for (const auto& [what, change, seconds] : cases) {
        SCOPED_TRACE(what);
        // Each case needs a fresh world, as pitches and parameters would otherwise carry over to
        // the next.
        World::Reset();
        LoadBank();
        Sound::Play("Foley/Step");
        World::Frame(0);
        change();
        Run(seconds - 0.1f);
        EXPECT_TRUE(Sound::IsActive("Foley/Step"));
        Run(0.2f);
        EXPECT_FALSE(Sound::IsActive("Foley/Step"));
    }
}

TEST_F(SoundTest, ChoosesClipsBySwitchAndInTurn)
{
    // The lengths tell which clip was chosen. "Field" has no clips of its own, so the general ones
    // take turns with 1 s and 2 s, and "Cave" brings the one of 3 s.
    Load({{.name = "Shot", .clips = {&MakeTone(1), &MakeTone(2)}, .switchName = "Place", .clipsBySwitch = {{"Cave", {&MakeTone(3)}}}}});
    for (const auto& [place, length] : std::initializer_list<std::pair<const char*, float>>{{"Field", 1}, {"Field", 2}, {"Cave", 3}}) {
        Sound::SetSwitch("Place", place);
        Sound::Play("Shot");
        World::Frame(0);
        Run(length - 0.1f);
        EXPECT_TRUE(Sound::IsActive("Shot"));
        Run(0.2f);
        EXPECT_FALSE(Sound::IsActive("Shot"));
    }
    // Two groups that contain each other would have no top, so loading refuses them.
    EXPECT_THROW(Load({{.name = "a", .group = "b"}, {.name = "b", .group = "a"}}), std::invalid_argument);
}

TEST_F(SoundTest, PlaysClipsForTimelines)
{
    auto& source = SceneObject::Create("Speaker").AddComponent<AudioSource>();
    // Without a clip there is nothing to play, and the call has no effect.
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
    source.clip = &MakeTone(1);
    // A time set before Play is where it starts: 0.5 s plus 0.2 s gives 0.7 s, and after 0.4 s
    // more the clip of 1 s is over.
    source.SetTime(0.5f);
    source.Play();
    World::Frame(0);
    Run(0.2f);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_NEAR(source.GetTime(), 0.7f, 0.001f);
    Run(0.4f);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    source.GetSceneObject().SetActive(false);
    EXPECT_FALSE(source.IsPlaying());

    LoadBank();
    auto& trigger = SceneObject::Create("Place").AddComponent<SoundTrigger>();
    // The sound starts when the trigger is enabled, so the trigger is switched off until it has a
    // name to play.
    trigger.SetEnabled(false);
    trigger.sound = "Music/Title";
    trigger.SetEnabled(true);
    EXPECT_TRUE(Sound::IsActive("Music/Title"));
    trigger.SetEnabled(false);
    EXPECT_FALSE(Sound::IsActive("Music/Title"));
}

TEST_F(SoundTest, ReadsTheSampleContent)
{
    const auto earlier = std::exchange(Files::packageFolder, "sample");
    const LogCapture log;
    const auto* bank = Assets::Load<SoundBank>("sounds/Sounds.json");
    // Put back before the assertion below, which would leave the test at once and keep the other
    // folder for those that follow.
    Files::packageFolder = earlier;
    // The message is evaluated only on failure, when there is a first line to show.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines[0].second;
    ASSERT_NE(bank, nullptr);
    Sound::Load(*bank);
    Sound::Play("Music/Title");
    EXPECT_TRUE(Sound::IsActive("Group/All"));
}

TEST_F(SoundTest, ReadsWavFiles)
{
    using namespace std::string_view_literals;
    // The literal is a string_view because the zero bytes would end an ordinary C string. The note
    // has an odd length of 3 and a filling byte behind it, so a reader that skips just 3 bytes
    // misses the format. That is PCM with two channels of 16 bits and 4 samples a second.
    const std::string header("RIFF\x30\0\0\0WAVE"
                             "note\3\0\0\0abc\0"
                             "fmt \x10\0\0\0\1\0\2\0\x04\0\0\0\x10\0\0\0\4\0\x10\0"sv);
    const std::string data("data\x10\0\0\0"sv);
    const std::string samples(16, '\1');
    // 16 bytes at 4 bytes per pair of samples and 4 pairs a second make 1 s. What follows the data
    // is ignored.
    EXPECT_EQ(AudioClip::Read("whole", header + data + samples + "rest").GetLength(), 1);
    std::string compressed = header;
    // The format code is at 32: 12 bytes of RIFF header, 12 of the note, and 8 for the name and
    // size of this chunk. A 2 there is no longer plain PCM.
    compressed[32] = 2;
    // Cut off at one place after another, down to a single missing byte, then without a header,
    // and last with the compressed format.
    for (const std::string& damaged : {std::string(), std::string("RIFF"), header, header + data, header + data + samples.substr(1),
                                       data + samples, compressed + data + samples})
        EXPECT_THROW(AudioClip::Read("damaged", damaged), std::runtime_error);
}

/// What comes out of the device, rendered into memory.
class AudibleSoundTest : public SoundTest
{
protected:
    AudibleSoundTest()
    {
        // The base class has already reset the world, so device and bank are set up in a clean
        // one.
        OpenDevice();
        LoadBank();
    }
    ~AudibleSoundTest() override
    {
        // The sounds go while their device is still open, and only then is the output closed.
        World::Reset();
        AudioOutput::Close();
    }

    void OpenDevice()
    {
        // Pairs of name and value, ended by a zero. Samples as floats can exceed 1, so a mix that
        // is too loud can be seen instead of being cut off.
        const int attributes[] = {
            ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, SamplesPerSecond, 0};
        // A loopback device plays nothing by itself and advances only when samples are rendered
        // from it. Calling this again in a test hands a new device to the output, and the helpers
        // then render from that one.
        device = alcLoopbackOpenDeviceSOFT(nullptr);
        AudioOutput::Open(device, attributes);
    }

    /// The largest step from one sample to the next, in some frames of a sixtieth of a second.
    float FindLargestStep()
    {
        std::vector<float> rendered(SamplesPerSecond / 60 * 2);
        float largest = 0;
        for (int frame = 0; frame < 10; ++frame) {
            World::Frame(1 / 60.f);
            alcRenderSamplesSOFT(device, rendered.data(), SamplesPerSecond / 60);
            // Only the left side is looked at, every second value. The last sample is kept in a
            // member, so a jump between two frames or two calls is found as well.
            for (std::size_t i = 0; i < rendered.size(); i += 2)
                largest = std::max(largest, std::abs(rendered[i] - std::exchange(lastSample, rendered[i])));
        }
        return largest;
    }

    /// The mean loudness on the left and on the right in the next tenth of a second.
    std::pair<float, float> Listen()
    {
        // The frame comes first, so that the changes made before it are in the samples rendered
        // next.
        World::Frame(0.1f);
        std::vector<float> rendered(SamplesPerSecond / 10 * 2);
        alcRenderSamplesSOFT(device, rendered.data(), SamplesPerSecond / 10);
        float loudness[2] = {};
        // Left and right alternate, so the index modulo 2 picks the side. Each side has 4410
        // values, and dividing by that while adding gives the mean.
        for (std::size_t i = 0; i < rendered.size(); ++i)
            loudness[i % 2] += std::abs(rendered[i]) / (rendered.size() / 2);
        return {loudness[0], loudness[1]};
    }

    ALCdevice* device;
    float lastSample = 0;
};

TEST_F(AudibleSoundTest, NeverClicks)
{
    auto& source = SceneObject::Create("Speaker").AddComponent<AudioSource>();
    source.clip = &MakeTone(10);
    source.Play();
    // Holds the start of the tone and is thrown away. The next call measures the steady tone,
    // whose own largest step is the scale for everything below.
    FindLargestStep();
    const float smooth = FindLargestStep();
    EXPECT_GT(smooth, 0);
    source.Stop();
    // A tone cut off in the middle of a wave would jump by far more than this. Faded out, it stays
    // within its usual steps and is exactly silent ten frames later.
    EXPECT_LE(FindLargestStep(), smooth * 1.1f);
    EXPECT_EQ(FindLargestStep(), 0);

    // The time of a slow frame passed before the sound was stopped.
    source.Play();
    FindLargestStep();
    source.Stop();
    // The clock moves on without anything being rendered, so the device hasn't played the end yet.
    // It must still come out smoothly.
    World::Frame(0.2f);
    EXPECT_LE(FindLargestStep(), smooth * 1.1f);

    // The plus signs turn the lambdas into function pointers, as the list needs elements of one
    // type. A sound can end by being stopped, by a pause or by a new bank.
    for (void (*end)() : {+[] { Sound::Stop("Music/Title"); }, +[] { Sound::SetPaused("Music/Title", true); }, +[] { LoadBank(); }}) {
        // The round before may have left it paused, and a new bank would keep that.
        Sound::SetPaused("Music/Title", false);
        Sound::Play("Music/Title");
        EXPECT_LE(FindLargestStep(), smooth * 1.1f);
        end();
        EXPECT_LE(FindLargestStep(), smooth * 1.1f);
        EXPECT_EQ(FindLargestStep(), 0);
    }

    // One that is stopped at once is never heard.
    Sound::Play("Hud/Select");
    Sound::Stop("Hud/Select");
    EXPECT_EQ(FindLargestStep(), 0);
}

TEST_F(AudibleSoundTest, GoesOnAfterAPauseWhereItWas)
{
    Sound::Play("Foley/Step");
    // A round plays ten frames, a sixth of a second, and pauses as long. Ten rounds and the last
    // check use about 1.8 s of the 2 s. If the pauses counted, the step would be over after about
    // six rounds.
    for (int pause = 0; pause < 10; ++pause) {
        EXPECT_GT(FindLargestStep(), 0) << pause;
        Sound::SetPaused("Foley/Step", true);
        FindLargestStep();
        Sound::SetPaused("Foley/Step", false);
    }
    EXPECT_GT(FindLargestStep(), 0);
}

/// As when a headset was unplugged.
TEST_F(AudibleSoundTest, GoesOnOnAnotherDevice)
{
    Sound::Play("Music/Title");
    Listen();
    EXPECT_GT(Listen().first, 0.1f);
    // The title isn't played again. It has to go on by itself on the new device.
    OpenDevice();
    Listen();
    EXPECT_GT(Listen().first, 0.1f);
    Sound::Stop("Music/Title");
    Listen();
    Listen();
    EXPECT_EQ(Listen().first, 0);
}

/// The device has a few hundred sources.
TEST_F(AudibleSoundTest, LeavesTheDeviceToOthersWhenItIsOver)
{
    AudioClip& clip = MakeTone(0.1f);
    // More sources than the device can hold at once. They take 0.1 s, so after three tenths the
    // places must be free again, or the title below could not be heard.
    for (int i = 0; i < 1000; ++i) {
        auto& source = SceneObject::Create("Speaker").AddComponent<AudioSource>();
        source.clip = &clip;
        source.Play();
    }
    Listen();
    Listen();
    Listen();
    EXPECT_EQ(Listen().first, 0);
    Sound::Play("Music/Title");
    Listen();
    EXPECT_GT(Listen().first, 0);
}

TEST_F(AudibleSoundTest, IsAsLoudAsItsGroupsPresetsAndFiltersMakeIt)
{
    EXPECT_EQ(Listen().first, 0);
    Sound::Play("Music/Title");
    Listen();
    // The title at full volume. The factors below are shares of it.
    const float full = Listen().first;
    EXPECT_GT(full, 0.1f);
    // The changes add up from call to call: half for the music and half for the group above make
    // 0.25, and after a pause or a preset it has to be 0.25 again.
    const auto expectAfter = [&](auto change, float factor) {
        change();
        Listen(); // Changes take a moment.
        Listen();
        EXPECT_NEAR(Listen().first / full, factor, 0.02f);
    };
    expectAfter([] { Sound::SetVolume("Group/Music", 0.5f); }, 0.5f);
    expectAfter([] { Sound::SetVolume("Group/All", 0.5f); }, 0.25f);
    expectAfter([] { Sound::SetPaused("Group/Music", true); }, 0);
    expectAfter([] { Sound::SetPaused("Group/Music", false); }, 0.25f);
    // The preset takes 0.1 s to fade, which the two tenths before the measurement cover.
    expectAfter([] { Sound::AddPreset("Mute_Music"); }, 0);
    EXPECT_TRUE(Sound::IsPresetActive("Mute_Music"));
    expectAfter([] { Sound::RemovePreset("Mute_Music"); }, 0.25f);
    // The tone of 440 Hz is far below 5000 Hz, so little of it passes. A frequency of 0 removes
    // the filter.
    Sound::SetHighPass("Group/All", 5000, 0.1f);
    Listen();
    Listen();
    EXPECT_LT(Listen().first / full, 0.2f);
    expectAfter([] { Sound::SetHighPass("Group/All", 0, 0.1f); }, 0.25f);
    expectAfter([] { Sound::StopEverything(0.2f); }, 0);
}

/// Sounds of a level, whose range is 50 m.
class LevelSoundTest : public AudibleSoundTest
{
protected:
    LevelSoundTest()
    {
        std::vector<std::int16_t> both(2 * SamplesPerSecond);
        // Both channels get the same saw-tooth, as i / 2 is the same for a pair: 10 and 11 both
        // give 500. A difference between left and right can then come only from the place.
        for (std::size_t i = 0; i < both.size(); ++i)
            both[i] = static_cast<std::int16_t>(i / 2 % 100 * 100);
        // Replaces the bank of the base class. "Shot" has no range and is heard anywhere, the
        // others end at 50 m.
        Load({{.name = "Shot", .clips = {&MakeTone(1)}},
              {.name = "Hit", .clips = {&MakeTone(5)}, .range = 50},
              {.name = "Engine", .clips = {&MakeTone(1)}, .looping = true, .range = 50},
              {.name = "Wide", .clips = {&World::CreateAsset<AudioClip>("wide", both, 2, SamplesPerSecond)}, .range = 50}});
    }

    static SceneObject& Place(float distance)
    {
        SceneObject& object = SceneObject::Create("Thing");
        // These tests have no listener unless they create one, and distances then count from the
        // origin.
        object.GetTransform().SetPosition({0, 0, distance});
        return object;
    }
};

TEST_F(LevelSoundTest, WhatIsTooFarAwayTakesNoPlaceInTheDevice)
{
    SceneObject& crickets = Place(500);
    // As many loops as would fill a device, all ten times beyond their range. If they held
    // sources, the shot would find none.
    for (int i = 0; i < 300; ++i)
        Sound::Play("Engine", &crickets);
    Listen();
    EXPECT_EQ(Listen().first, 0);
    Sound::Play("Shot");
    Listen();
    EXPECT_GT(Listen().first, 0.1f);
    Sound::Stop("Shot");
    Listen();
    // The loops were kept in the engine meanwhile, so coming closer is enough, without a new Play.
    crickets.GetTransform().SetPosition({0, 0, 2});
    Listen();
    EXPECT_GT(Listen().first, 0.1f) << "They are heard once they are near.";
}

TEST_F(LevelSoundTest, SoundsStayWhereTheirObjectEnded)
{
    SceneObject& effect = Place(2);
    Sound::Play("Hit", &effect);
    Sound::Play("Engine", &effect);
    Listen();
    // The loop ends with its object, but the hit, 5 s long, plays on from the place 2 m away. It
    // must not follow when the object is moved out of range and switched on again.
    effect.SetActive(false);
    Listen();
    EXPECT_FALSE(Sound::IsActive("Engine"));
    effect.GetTransform().SetPosition({0, 0, 200}); // It is used again.
    effect.SetActive(true);
    Listen();
    EXPECT_GT(Listen().first, 0.1f);
    Sound::StopEverything(0);
    Listen();

    SceneObject& barrel = Place(200);
    barrel.GetTransform().SetPosition({1000, 0, 2});
    // The listener is 2 m from the barrel, while the origin is 1000 m away, so a sound that fell
    // back to the origin would be silent.
    SceneObject::Create("Head").AddComponent<AudioListener>().GetTransform().SetPosition({1000, 0, 0});
    Listen();
    Sound::Play("Hit", &barrel);
    // No frame comes between Play and the end of the barrel, so the place has to be taken in Play
    // or on destruction.
    World::DestroyImmediate(&barrel);
    Listen();
    EXPECT_GT(Listen().first, 0.1f);
}

TEST_F(LevelSoundTest, TwoChannelsAreMixedWhereThereIsAPlace)
{
    const LogCapture log;
    Sound::Play("Wide", &Place(200));
    Listen();
    EXPECT_EQ(Listen().first, 0);
    SceneObject& left = Place(0);
    left.GetTransform().SetPosition({-5, 0, 0});
    // OpenAL doesn't place buffers with two channels by itself. Only a mix into one channel makes
    // the left side louder, and the warning about it comes once for three plays.
    Sound::Play("Wide", &left);
    Sound::Play("Wide", &left);
    Listen();
    const auto [onLeft, onRight] = Listen();
    EXPECT_GT(onLeft, 2 * onRight);
    EXPECT_EQ(log.Count(LogLevel::Warning), 1u);
}

TEST_F(LevelSoundTest, ManyEqualSoundsAreNoLouderThanTwo)
{
    // Plays the same number of sounds near and beyond the range of 50 m, and clears up afterwards,
    // so that the next count starts from silence.
    const auto listenTo = [&](int count) {
        for (int i = 0; i < count; ++i)
            Sound::Play("Hit", &Place(2));
        for (int i = 0; i < count; ++i)
            Sound::Play("Hit", &Place(60)); // Nobody hears these.
        Listen();
        const float loudness = Listen().first;
        Sound::StopEverything(0);
        Listen();
        return loudness;
    };
    const float one = listenTo(1);
    // Thirty equal tones from one place would add up to thirty times the loudness. They are held
    // at twice that of one, and the far ones take no share of it.
    EXPECT_NEAR(listenTo(30) / one, 2, 0.1f);
}

TEST_F(LevelSoundTest, WhatIsLeftOfManyEqualSoundsGetsItsVolumeBack)
{
    std::vector<SceneObject*> engines;
    for (int i = 0; i < 10; ++i)
        Sound::Play("Engine", engines.emplace_back(&Place(2)));
    Listen();
    // Leaves only the first of ten, which until now was turned down together with the others.
    for (int i = 1; i < 10; ++i)
        Sound::Stop("Engine", engines[i]);
    // The volume comes back gradually, so 2 s pass before the measurement.
    const auto listenOn = [&] {
        for (int i = 0; i < 20; ++i)
            Listen();
        return Listen().first;
    };
    const float left = listenOn();
    Sound::StopEverything(0);
    Listen();
    // The same engine from the same place, but never turned down, as the scale.
    Sound::Play("Engine", engines[0]);
    EXPECT_NEAR(left / listenOn(), 1, 0.1f);
}

TEST_F(LevelSoundTest, ThePlayersOwnGunIsAsLoudOnBothSides)
{
    SceneObject& gun = Place(0.8f);
    // Some 27 degrees to the right, from where an ordinary sound would be clearly one-sided. So
    // close to the listener the sides must stay within about 30% of each other.
    gun.GetTransform().SetPosition({0.4f, -0.2f, 0.8f});
    Sound::Play("Hit", &gun);
    Listen();
    const auto [left, right] = Listen();
    EXPECT_NEAR(left / right, 1, 0.3f);
}

/// The sounds of the game itself.
class GameSoundTest : public AudibleSoundTest
{
protected:
    GameSoundTest()
    {
        const auto earlier = std::exchange(Files::packageFolder, "sample");
        // Replaces the bank of the base class with the sample content, for which the package
        // folder is changed only as long as loading takes.
        Sound::Load(*Assets::Load<SoundBank>("sounds/Sounds.json"));
        Files::packageFolder = earlier;
    }

    static SceneObject& Place(Vector3 position)
    {
        SceneObject& object = SceneObject::Create("Thing");
        object.GetTransform().SetPosition(position);
        return object;
    }

    /// Of either side, in the next frames.
    float FindPeak(int frames = 60)
    {
        // Unlike the loudness in Listen this is the highest single sample of both sides. Sixty
        // frames make one second.
        std::vector<float> rendered(SamplesPerSecond / 60 * 2);
        float peak = 0;
        for (int frame = 0; frame < frames; ++frame) {
            World::Frame(1 / 60.f);
            alcRenderSamplesSOFT(device, rendered.data(), SamplesPerSecond / 60);
            for (const float sample : rendered)
                peak = std::max(peak, std::abs(sample));
        }
        return peak;
    }
};

TEST_F(GameSoundTest, AFightIsNeitherDistortedNorHidden)
{
    Sound::Play("Amb/Yard");
    Sound::Play("Music/Alert");
    // Surroundings and music alone. The enemy, some 36 m away, has to exceed them by 30%, and the
    // rifle exceeds that by 30% again, about 1.7 times the start.
    const float before = FindPeak();
    EXPECT_GT(before, 0.02f);
    Sound::Play("Wpn/NME_Automatic", &Place({-20, 0, 30}));
    const float enemy = FindPeak();
    EXPECT_GT(enemy, 1.3f * before) << "One hears who shoots.";
    Sound::Play("Wpn/Rifle", &Place({0.3f, 0, 0.8f}));
    EXPECT_GT(FindPeak(), 1.3f * enemy) << "The player's own rifle is louder.";

    Sound::Play("Wpn/Rifle", &Place({0.3f, 0, 0.8f}));
    Sound::Play("NSV/PLR_Takehit");
    EXPECT_LT(FindPeak(), 1);
    Sound::Play("Explosion/Barrel", &Place({3, 0, 12}));
    // The shots begin one frame apart, while the explosion and the sounds before it are still
    // going, which is when a mix most easily passes 1, where an output would cut it off.
    for (const float x : {-15.f, -5.f, 10.f}) {
        Sound::Play("Wpn/NME_Automatic", &Place({x, 0, 20}));
        EXPECT_LT(FindPeak(1), 1);
    }
    EXPECT_LT(FindPeak(), 1);
}

/// The mixer leaves out what it doesn't know, so nobody would notice.
TEST_F(GameSoundTest, HasAllSoundsThatTheCodeNames)
{
    // Matches a whole string literal with its quotes, such as "Hud/Select". One that ends in a
    // slash, to be completed in the code, doesn't match.
    const std::regex sound(R"re("((Amb|Explosion|Foley|Group|Hud|Music|NME|NSV|VO|Veh|Wpn)/[A-Z][\w/]*\w)")re");
    const std::string bank = Files::Read("sample/sounds/Sounds.json").value();
    int found = 0;
    // The folders are relative, so the test has to run in the root of the project. A folder that
    // doesn't exist throws.
    for (const char* folder : {"ai", "flow", "frontend", "levelscript", "missions", "player", "program", "ui", "world"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (file.path().extension() != ".cpp" && file.path().extension() != ".h")
                continue;
            const std::string code = Files::Read(file.path()).value();
            // A default iterator marks the end. The match includes the quotes, so a name that is
            // only the beginning of a longer one in the bank isn't accepted.
            for (std::sregex_iterator name(code.begin(), code.end(), sound), end; name != end; ++name, ++found)
                EXPECT_NE(bank.find("\"name\": " + name->str()), bank.npos) << file.path() << " names " << name->str();
        }
    // Without this the test would also pass if the pattern or the folders no longer found
    // anything.
    EXPECT_GT(found, 100);
}

TEST_F(AudibleSoundTest, ComesFromItsPlace)
{
    // Here the listener isn't at the origin. The speaker is level with it and 5 m to the left,
    // well within the range of 20 m.
    SceneObject::Create("Head").AddComponent<AudioListener>().GetTransform().SetPosition({0, 0, 10});
    auto& source = SceneObject::Create("Speaker").AddComponent<AudioSource>();
    source.clip = &MakeTone(10);
    source.range = 20;
    source.GetTransform().SetPosition({-5, 0, 10});
    source.Play();
    Listen();
    const auto [left, right] = Listen();
    EXPECT_GT(left, 2 * right);
    // Now 30 m to the right and out of range, so the right side, where it would be loudest, is the
    // one to check.
    source.GetTransform().SetPosition({30, 0, 10});
    Listen();
    EXPECT_LT(Listen().second, 0.001f);
}
