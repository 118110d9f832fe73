/*
 * Mixes the game's sounds: it decides which clip plays and how loud, high and filtered it is, and
 * leaves the device to Voice. Load turns a SoundBank into Channels, linked to their groups, and
 * into Presets; Play adds a Playing that refers to its Channel. Most setters just write a value
 * into the Mixer, which the next Update applies. There the channels and presets move on first,
 * then the playing sounds follow their objects, share their volume, get their mix and leave the
 * list when they are done.
 */
#include "engine/sound/Sound.h"

#include "engine/GlobalState.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioOutput.h"
#include "engine/sound/SoundBank.h"
#include "engine/sound/Voice.h"

namespace
{

/// Seconds in which a sound that is stopped fades away, so that it doesn't click.
constexpr float StopTime = 0.05f;

/// A value on its way to another.
class Fader
{
public:
    explicit Fader(float value) : value(value), target(value) {}

    // The value itself moves only in Update, so even a time of 0 takes effect there. Called during
    // a fade, it goes on from the present value and takes the whole new time.
    void Go(float newTarget, float time)
    {
        target = newTarget;
        timeLeft = time;
    }
    void Update(float seconds)
    {
        // Goes evenly, as both the way and the time that are left shrink. From 1 to 0 in 0.05 s
        // with frames of 0.02 s: 0.6, 0.2, then the target itself, which is therefore reached
        // exactly.
        value = timeLeft > seconds ? value + (target - value) * seconds / timeLeft : target;
        timeLeft -= seconds;
    }
    operator float() const { return value; }

private:
    float value;
    float target;
    float timeLeft = 0;
};

/// A sound or a group, and how it is set just now.
struct Channel {
    SoundDefinition definition;
    Channel* group = nullptr;
    // Counts the clips chosen so far, which gives the next one its turn.
    std::size_t played = 0;
    // Starts at the maximum, so that no shortest interval holds back the first playing.
    float sinceLast = std::numeric_limits<float>::max(); ///< in seconds of real time
    bool paused = false;
    float volume = 1;
    float presetVolume = 1;
    float pitch = 1;
    Fader lowPass{VoiceMix{}.lowPass};
    Fader highPass{VoiceMix{}.highPass};

    // A channel is in itself, so a name finds its own sounds as well as those below it. The
    // recursion ends because Load refuses groups that contain themselves.
    bool IsIn(const Channel* other) const { return this == other || (group && group->IsIn(other)); }
};

struct Preset {
    SoundPreset definition;
    bool active = false;
    Fader weight{0};

    // Turning back halfway through a fade starts at the present weight and takes the full fadeTime
    // again.
    void SetActive(bool newActive)
    {
        active = newActive;
        weight.Go(active, definition.fadeTime);
    }
};

using Parameters = std::map<std::string, float, std::less<>>;

/// Equal sounds that began in the same frame.
struct Crowd {
    float nearest = 0;
    float sum = 0; ///< of how near they are
};

struct Playing {
    Playing(Channel& channel, AudioClip& clip, SceneObject* object)
        : channel(channel), voice(clip, channel.definition.looping), object(object), hasObject(object)
    {
        // Takes the position at once, in case the object is gone before the next Update.
        Follow();
    }

    void Follow()
    {
        if (!hasObject || hasLeft)
            return;
        const bool isActive = object && object->IsActive();
        // An object that has not been active yet is waited for; one that was active and no longer
        // is has left. Once left, the sound doesn't follow it again, even if it comes back.
        if (object && (isActive || !wasActive))
            position = object->GetTransform().GetPosition();
        else
            Leave();
        wasActive |= isActive;
    }
    /// It goes on where it is.
    void Leave()
    {
        hasLeft = true;
        if (channel.definition.looping && !stopped)
            Stop(StopTime);
    }

    void Stop(float fadeTime)
    {
        stopped = true;
        // What has not begun makes no wave that could click, so it needs no fade.
        fade.Go(0, voice.HasBegun() ? fadeTime : 0);
    }
    bool IsActive() const { return !stopped && !voice.IsOver(); }
    // Comparing with 0 is exact, as a Fader ends on its target. A voice whose time is over stays
    // until its source has fallen silent, too.
    bool IsDone() const { return (stopped && fade == 0) || (voice.IsOver() && !voice.IsHeard()); }

    // Refers into Mixer::channels, so a channel must not be removed while a sound of it is in the
    // list.
    Channel& channel;
    Voice voice;
    Ref<SceneObject> object;
    // Remembers that there was an object after the reference to it is null, so the sound keeps its
    // place in the world.
    const bool hasObject;
    bool wasActive = false; ///< the object, at some time since the sound began
    bool hasLeft = false;
    Vector3 position;             ///< where the object was seen last
    std::shared_ptr<Crowd> crowd; ///< since its first frame
    float share = 1;              ///< of its volume, as others play with it
    Parameters parameters;
    Fader fade{1};
    bool stopped = false;
};

void Tell(std::string_view name, std::string_view event, const VoiceMix& mix)
{
    if (Sound::observer)
        Sound::observer(name, event, mix);
}

struct Mixer {
    std::map<std::string, Channel, std::less<>> channels;
    std::map<std::string, Preset, std::less<>> presets;
    std::map<std::string, std::string, std::less<>> switches;
    Parameters parameters;
    std::vector<std::shared_ptr<Playing>> playing;

    // A switch that isn't set, or whose value has no entry, leaves the usual clips. An entry with
    // an empty list plays nothing. Three clips play as 0, 1, 2, 0; the count goes on when the
    // switch changes the list.
    AudioClip* ChooseClip(Channel& channel) const
    {
        const SoundDefinition& sound = channel.definition;
        const auto setting = switches.find(sound.switchName);
        const auto switched = setting == switches.end() ? sound.clipsBySwitch.end() : sound.clipsBySwitch.find(setting->second);
        const auto& clips = switched == sound.clipsBySwitch.end() ? sound.clips : switched->second;
        return clips.empty() ? nullptr : clips[channel.played++ % clips.size()].Get();
    }

    // What was set for this one sound goes before what was set for all; a parameter that nobody
    // set is 0.
    float GetParameter(const Playing& sound, const std::string& name) const
    {
        for (const Parameters* values : {&sound.parameters, &parameters})
            if (const auto found = values->find(name); found != values->end())
                return found->second;
        return 0;
    }

    VoiceMix GetMix(const Playing& sound) const
    {
        VoiceMix mix{.volume = sound.fade * sound.share};
        for (const SoundParameter& parameter : sound.channel.definition.parameters) {
            const float value = GetParameter(sound, parameter.name);
            // With 1 at 0 and 0.5 at 1, a parameter of 0.5 makes the volume 0.75 times what it
            // was.
            mix.volume *= std::lerp(parameter.volumeAt0, parameter.volumeAt1, value);
            mix.pitch *= std::lerp(parameter.pitchAt0, parameter.pitchAt1, value);
        }
        // Goes from the sound up to its topmost group. Volumes and pitches multiply, the narrowest
        // filter of each kind wins, and one paused channel is enough to pause the sound.
        for (const Channel* channel = &sound.channel; channel; channel = channel->group) {
            mix.volume *= channel->definition.volume * channel->volume * channel->presetVolume;
            mix.pitch *= channel->definition.pitch * channel->pitch;
            mix.lowPass = std::min<float>(mix.lowPass, channel->lowPass);
            mix.highPass = std::max<float>(mix.highPass, channel->highPass);
            mix.paused |= channel->paused;
        }
        // Without an object or a range the position stays empty, and the sound is heard
        // everywhere.
        if (sound.hasObject && sound.channel.definition.range > 0) {
            mix.position = sound.position;
            mix.range = sound.channel.definition.range;
        }
        return mix;
    }

    void UpdateChannels(float seconds)
    {
        for (auto& [name, channel] : channels) {
            channel.lowPass.Update(seconds);
            channel.highPass.Update(seconds);
            // Presets multiply into this below, so it must start from 1 each frame.
            channel.presetVolume = 1;
            channel.sinceLast += seconds;
        }
        for (auto& [name, preset] : presets) {
            preset.weight.Update(seconds);
            // At weight 0 a preset changes nothing. One with volume 0.2 at weight 0.5 gives 0.6,
            // and several on the same channel multiply.
            for (const auto& [channel, volume] : preset.definition.volumes)
                if (const auto found = channels.find(channel); found != channels.end())
                    found->second.presetVolume *= std::lerp(1.f, volume, preset.weight);
        }
    }

    /// Waves that begin together add up to more than the device can play: all that are equal are turned down to what two of the nearest
    /// would be, until some of them have ended.
    void ShareVolume(float seconds)
    {
        constexpr float changePerSecond = 4;

        std::map<const Channel*, std::shared_ptr<Crowd>> begun;
        for (const auto& sound : playing) {
            // Only sounds that have not begun are gathered, by channel. The others keep the crowd
            // of their first frame, so what begins later never joins them.
            if (!sound->voice.HasBegun()) {
                std::shared_ptr<Crowd>& crowd = begun[&sound->channel];
                sound->crowd = crowd = crowd ? crowd : std::make_shared<Crowd>();
            }
            *sound->crowd = {};
        }
        for (const auto& sound : playing) {
            // A sound alone in its crowd counts as 0, which gives it a share of 1 below. The fade
            // is a factor so that a sound on its way out makes room for the rest.
            const float nearness = sound->crowd.use_count() > 1 ? sound->fade * GetMix(*sound).GetNearness() : 0;
            sound->crowd->nearest = std::max(sound->crowd->nearest, nearness);
            sound->crowd->sum += nearness;
        }
        for (const auto& sound : playing) {
            const Crowd& crowd = *sound->crowd;
            // Five sounds at nearness 1 have the sum 5 and get 2 / 5 = 0.4 each, together as much
            // as two. Nearnesses of 1 and 0.5 add up to 1.5, less than 2, and keep their full
            // volume.
            const float share = crowd.sum > 2 * crowd.nearest ? 2 * crowd.nearest / crowd.sum : 1;
            // In its first frame a sound takes its share at once, as nothing is heard of it yet.
            // Later it glides: from 0.4 back to 1 takes 0.15 s.
            const float change = sound->voice.HasBegun() ? changePerSecond * seconds : 1;
            sound->share += std::clamp(share - sound->share, -change, change);
        }
    }

    void UpdatePlaying(float seconds)
    {
        // Positions come first, since the shares depend on how near the sounds are.
        for (const auto& sound : playing)
            sound->Follow();
        ShareVolume(seconds);
        for (const auto& sound : playing) {
            sound->fade.Update(seconds);
            const VoiceMix mix = GetMix(*sound);
            // Asked before the voice is updated, so that the beginning is told.
            if (!sound->voice.HasBegun())
                Tell(sound->channel.definition.name, "begins", mix);
            sound->voice.Update(mix, seconds);
        }
        std::erase_if(playing, [this](const auto& sound) {
            if (sound->IsDone())
                Tell(sound->channel.definition.name, "ends", GetMix(*sound));
            return sound->IsDone();
        });
    }
};
Global<Mixer> mixer;

/// Null if there is none of that name.
template<class T>
T* Find(std::map<std::string, T, std::less<>>& things, std::string_view name)
{
    const auto found = things.find(name);
    return found == things.end() ? nullptr : &found->second;
}

/// Calls the function for each sound that plays by that name, and for that object if one is given.
template<class Function>
void ForEachActive(std::string_view name, const SceneObject* object, Function function)
{
    // Sounds that are stopped but still fading are passed over, so stopping them again by name
    // doesn't restart their fade.
    if (const Channel* channel = Find(mixer->channels, name))
        for (const auto& sound : mixer->playing)
            if (sound->IsActive() && sound->channel.IsIn(channel) && (!object || sound->object == object))
                function(*sound);
}

} // namespace

void Sound::Load(const SoundBank& bank)
{
    // Everything is built aside, so that a bank that throws leaves the present sounds as they
    // were.
    Mixer loaded;
    for (const SoundDefinition& sound : bank.sounds)
        loaded.channels[sound.name].definition = sound;
    for (auto& [name, channel] : loaded.channels) {
        // A group that nobody has defined gives null, as an empty name does, and makes the channel
        // a topmost one.
        channel.group = Find(loaded.channels, channel.definition.group);
        // Links are made one by one and checked at once. With A in B and B in A, the link from A
        // passes, and the one from B finds that A is already in B.
        if (channel.group && channel.group->IsIn(&channel))
            throw std::invalid_argument(fmt::format("The sound group {} is in itself", name));
    }
    for (const SoundPreset& preset : bank.presets)
        loaded.presets[preset.name].definition = preset;
    for (auto& [name, channel] : loaded.channels) {
        const Channel* before = Find(mixer->channels, name);
        if (!before)
            continue;
        // The count of clips and the time since the last playing are not taken over, so both start
        // afresh.
        channel.paused = before->paused;
        channel.volume = before->volume;
        channel.pitch = before->pitch;
        channel.lowPass = before->lowPass;
        channel.highPass = before->highPass;
    }
    for (auto& [name, preset] : loaded.presets) {
        if (const Preset* before = Find(mixer->presets, name)) {
            preset.active = before->active;
            // Takes the whole Fader, so a fade under way goes on.
            preset.weight = before->weight;
        }
    }
    loaded.switches = std::move(mixer->switches);
    loaded.parameters = std::move(mixer->parameters);
    // The list of what plays is empty in the new mixer, so the old sounds go together with the
    // channels they refer to. The group pointers stay valid, as a moved std::map hands over its
    // nodes.
    mixer = std::move(loaded);
}

bool Sound::IsLoaded()
{
    // A bank without sounds counts as not loaded.
    return !mixer->channels.empty();
}

void Sound::Play(std::string_view name, SceneObject* object)
{
    Channel* channel = Find(mixer->channels, name);
    // An empty name stands for no sound on purpose and isn't reported.
    if (!channel && !name.empty())
        Tell(name, "is unknown", {});
    if (!channel || channel->sinceLast < channel->definition.shortestInterval)
        return;
    if (AudioClip* clip = mixer->ChooseClip(*channel)) {
        mixer->playing.push_back(std::make_shared<Playing>(*channel, *clip, object));
        // Only a playing that found a clip starts the interval anew.
        channel->sinceLast = 0;
    }
}

void Sound::LeaveObjects(const SceneObject& top)
{
    for (const auto& sound : mixer->playing) {
        if (!sound->object || !sound->object->GetTransform().IsChildOf(&top.GetTransform()))
            continue;
        sound->Leave();
        // From now on, asking by that object no longer finds the sound.
        sound->object = nullptr;
    }
}

void Sound::Stop(std::string_view name, const SceneObject* object)
{
    ForEachActive(name, object, [](Playing& sound) { sound.Stop(StopTime); });
}

bool Sound::IsActive(std::string_view name, const SceneObject* object)
{
    bool active = false;
    ForEachActive(name, object, [&](const Playing&) { active = true; });
    return active;
}

void Sound::StopEverything(float fadeTime)
{
    // Includes those that are fading already, which then take the new time from where they are.
    for (const auto& sound : mixer->playing)
        sound->Stop(fadeTime);
}

void Sound::SetPaused(std::string_view name, bool paused)
{
    if (Channel* channel = Find(mixer->channels, name))
        channel->paused = paused;
}

bool Sound::IsPaused(std::string_view name)
{
    const Channel* channel = Find(mixer->channels, name);
    // Looks at this channel only: a sound whose group is paused still answers false.
    return channel && channel->paused;
}

void Sound::SetVolume(std::string_view name, float volume)
{
    if (Channel* channel = Find(mixer->channels, name))
        channel->volume = volume;
}

void Sound::SetPitch(std::string_view name, float pitch)
{
    if (Channel* channel = Find(mixer->channels, name))
        channel->pitch = pitch;
}

void Sound::SetLowPass(std::string_view name, float frequency, float fadeTime)
{
    if (Channel* channel = Find(mixer->channels, name))
        channel->lowPass.Go(frequency, fadeTime);
}

void Sound::SetHighPass(std::string_view name, float frequency, float fadeTime)
{
    if (Channel* channel = Find(mixer->channels, name))
        channel->highPass.Go(frequency, fadeTime);
}

void Sound::SetTime(std::string_view name, float time)
{
    ForEachActive(name, nullptr, [=](Playing& sound) { sound.voice.SetTime(time); });
}

void Sound::SetParameter(std::string_view parameter, float value)
{
    mixer->parameters[std::string(parameter)] = value;
}

void Sound::SetParameter(std::string_view name, const SceneObject* object, std::string_view parameter, float value)
{
    // Goes to the sounds that play now; one played afterwards starts without it.
    ForEachActive(name, object, [&](Playing& sound) { sound.parameters[std::string(parameter)] = value; });
}

void Sound::SetSwitch(std::string_view name, std::string_view value)
{
    // Matters when the next clip is chosen; what plays keeps its clip.
    mixer->switches[std::string(name)] = value;
}

void Sound::AddPreset(std::string_view preset)
{
    // Presets aren't counted: after adding one twice, a single removal turns it off.
    if (Preset* found = Find(mixer->presets, preset))
        found->SetActive(true);
}

void Sound::RemovePreset(std::string_view preset)
{
    if (Preset* found = Find(mixer->presets, preset))
        found->SetActive(false);
}

bool Sound::IsPresetActive(std::string_view preset)
{
    const Preset* found = Find(mixer->presets, preset);
    return found && found->active;
}

void Sound::Update()
{
    // The device comes first, so that voices notice a lost one in the same frame. Channels come
    // before the sounds whose mix reads them, and the voices' ended sources last, as this frame
    // may have added some.
    AudioOutput::Update();
    mixer->UpdateChannels(Time::unscaledDelta);
    mixer->UpdatePlaying(Time::unscaledDelta);
    Voice::FadeEnded(Time::unscaledDelta);
}
