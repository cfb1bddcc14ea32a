/*
 * Gives the program one place to play effects, interface sounds and music. Effects share a mixer
 * whose channel feeds the output. Music passes through a mixer of its own, so that pieces can
 * overlap during a crossfade, and then through the output's music mixer. Init builds this and
 * Shutdown takes it apart in an order that keeps the cache alive for its users. Before Init and
 * after Shutdown, the sound and music calls mostly do nothing.
 */
#include "engine/audio/SoundBank.h"

#include "engine/core/FileSystem.h"
#include "engine/platform/ios/AppEventHub.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
constexpr float ChannelVolume = 0.8f; // leaves room for effects and music together

// Decodes a list of effects on a worker. If an effect is needed earlier, the thread that needs it loads it.
class PreloadTask : public PoolTask
{
public:
    PreloadTask(SoundCache& soundCache, std::vector<AsciiString> soundNames)
        : cache(soundCache), names(std::move(soundNames))
    {
    }
    // Called here because Run uses the names, which are destroyed after this body.
    ~PreloadTask() override { Finish(); }

private:
    void Run() override
    {
        // A cancelled task still completes the sound it is loading.
        for (size_t i = 0; i < names.size() && !IsCancelRequested(); ++i)
            cache.Load(names[i]);
    }

    SoundCache& cache;
    const std::vector<AsciiString> names;
};

std::optional<SoundBank::Info> ReadInfo(const AsciiString& path, uint32_t rate)
{
    // Opened without buffering, so only the header is read. The rate and length are those after
    // conversion to the output's rate, not the file's own.
    const SmartPtr<SampleStream> stream = OpenSoundStream(path, false, false, rate);
    if (!stream)
        return std::nullopt;
    return SoundBank::Info{stream->GetSampleRate(), stream->GetLength(), stream->GetChannelCount()};
}
}

SoundBank& SoundBank::GetInstance()
{
    static SoundBank bank;
    return bank;
}

void SoundBank::Init(uint32_t sampleRate)
{
    // A second call changes nothing, so the event handlers aren't added twice.
    if (output)
        return;
    output = OpenALMixerOut::GetInstance(sampleRate);
    cache = std::make_unique<SoundCache>(sampleRate);
    effectsMixer = MakeSmart<AudioMixer>(sampleRate);
    effectsChannel = MakeSmart<MixerChannel>(effectsMixer);
    effectsChannel->SetVolume(ChannelVolume);
    output->AddInput(effectsChannel);
    // Needs the output, whose music mixer receives the new channel.
    ConnectMusic();

    AppEventHub& events = GetAppEventHub();
    events.enteredBackground.Add(&OpenALMixerOut::BeginInterruption);
    events.enteringForeground.Add(&OpenALMixerOut::EndInterruption);
    events.becameActive.Add(&OpenALMixerOut::EndInterruption);
    events.resignedActive.Add(&OpenALMixerOut::LowerMusic);
    events.becameActive.Add(&OpenALMixerOut::RaiseMusic);
    PreloadListed();
}

void SoundBank::Shutdown()
{
    if (!output)
        return;
    // The handlers go first, so that no event reaches the output through them during the rest.
    AppEventHub& events = GetAppEventHub();
    events.enteredBackground.Remove(&OpenALMixerOut::BeginInterruption);
    events.enteringForeground.Remove(&OpenALMixerOut::EndInterruption);
    events.becameActive.Remove(&OpenALMixerOut::EndInterruption);
    events.resignedActive.Remove(&OpenALMixerOut::LowerMusic);
    events.becameActive.Remove(&OpenALMixerOut::RaiseMusic);

    if (preloading)
    {
        // The task holds a reference to the cache, so it must have ended before the cache is
        // deleted at the end.
        preloading->Cancel();
        preloading->Wait();
        preloading.Reset();
    }
    uiSounds.clear();
    // Someone else may still hold the output, so the inputs are removed explicitly instead of
    // relying on its destruction.
    output->RemoveInput(effectsChannel);
    output->GetMusicMixer()->RemoveInput(musicChannel);
    piece.Reset();
    musicChannel.Reset();
    pieceMixer.Reset();
    effectsChannel.Reset();
    effectsMixer.Reset();
    output.Reset();
    cache.reset();
}

// The file lists names, each followed by a comma.
void SoundBank::PreloadListed()
{
    const std::optional<FileBytes> bytes = FileSystem::GetInstance().Load("sfx/info.txt");
    if (!bytes)
        return;
    std::vector<AsciiString> names;
    std::string_view text = AsText(*bytes);
    // Text after the last comma is ignored: "click, jump,rest" gives click and jump.
    for (size_t comma; (comma = text.find(',')) != std::string_view::npos; text.remove_prefix(comma + 1))
        names.push_back(AsciiString(text.substr(0, comma)).Trim());
    preloading = MakeSmart<PreloadTask>(*cache, std::move(names));
    GetWorkerPool().EnsureWorkers(1);
    GetWorkerPool().Submit(preloading);
}

void SoundBank::Preload(const AsciiString& name, bool isStreamed)
{
    // A streamed sound is only marked here; nothing is loaded by this call.
    if (cache && isStreamed)
        cache->SetStreamed(name);
    else
        Load(name);
}

void SoundBank::Unload(const AsciiString& name)
{
    if (cache)
        cache->Unload(name);
}

void SoundBank::UnloadUnused()
{
    if (cache)
        cache->UnloadUnused();
}

SmartPtr<SoundSource> SoundBank::Load(const AsciiString& name)
{
    // Null also covers an empty name and the time outside Init and Shutdown.
    return cache && !name.IsEmpty() ? cache->Load(name) : nullptr;
}

void SoundBank::PlayOneShot(const AsciiString& name, float pitchOctaves)
{
    const SmartPtr<SoundSource> sound = Load(name);
    // The sound is checked first: without Init it is null, and effectsMixer isn't touched. Beyond
    // MaxEffects, new effects are dropped and the running ones go on.
    if (!sound || effectsMixer->GetInputCount() >= MaxEffects)
        return;
    const SmartPtr<MixerChannel> channel = MakeSmart<MixerChannel>(sound);
    channel->SetPitch(pitchOctaves);
    effectsMixer->AddInput(channel); // keeps it until it has ended
}

void SoundBank::PauseEffects()
{
    if (effectsChannel)
        effectsChannel->SetPaused(true);
}

void SoundBank::ResumeEffects()
{
    if (effectsChannel)
        effectsChannel->SetPaused(false);
}

bool SoundBank::PlayUISound(const AsciiString& name)
{
    // Reuses a player that has finished, so the list grows only to the largest number of interface
    // sounds playing at once.
    auto sound =
        std::find_if(uiSounds.begin(), uiSounds.end(), [](const UISound& each) { return !each.player->IsPlaying(); });
    if (sound == uiSounds.end())
        sound = uiSounds.insert(sound, {name, MakeSmart<SoundPlayer>()});
    // A reused player gets the new name, by which StopUISound finds it.
    sound->name = name;
    const bool isThere = sound->player->Load(name);
    sound->player->Play();
    return isThere;
}

void SoundBank::StopUISound(const AsciiString& name, bool all)
{
    for (const UISound& sound : uiSounds)
    {
        if (sound.name != name || !sound.player->IsPlaying())
            continue;
        sound.player->Stop();
        // Without all, the first match in the list is stopped, which needn't be the oldest,
        // because players are reused.
        if (!all)
            return;
    }
}

// Stops the current piece. The next one starts at its own volume, without a fade.
void SoundBank::ConnectMusic()
{
    // Removing the channel cuts off everything in its mixer, including older pieces that are still
    // fading out.
    if (musicChannel)
        output->GetMusicMixer()->RemoveInput(musicChannel);
    pieceMixer = MakeSmart<AudioMixer>(output->GetSampleRate(), AudioMixer::NarrowPan);
    musicChannel = MakeSmart<MixerChannel>(pieceMixer);
    // Set before the channel is added, so that the mixing thread never plays it at another volume.
    ApplyMusicVolume();
    output->GetMusicMixer()->AddInput(musicChannel);
}

void SoundBank::PlayMusic(const AsciiString& name, const MusicStart& start)
{
    if (!output)
        return;
    // If this fails, the old piece still stops or fades out, and no new one follows.
    const SmartPtr<SampleStream> stream = OpenSoundStream(name + ".ogg", false, false, output->GetSampleRate());
    const SmartPtr<MixerChannel> old = std::exchange(piece, nullptr);
    // From here on musicVolume is the new value. For a change from 0.8 to 0.4, the old piece's own
    // volume of 1 becomes 1 * 0.8 / 0.4 = 2, and 2 * 0.4 is still 0.8. The lower limit of 0.01
    // avoids a division by zero.
    const float oldVolume = std::exchange(musicVolume, std::clamp(start.volume, 0.0f, 1.0f));
    if (start.crossfade <= 0.0f)
        ConnectMusic();
    else if (old)
    {
        // Both pieces share a channel, so the old one has to compensate for the new one's volume.
        old->FadeVolume(old->GetVolume() * oldVolume / std::max(musicVolume, 0.01f), 0.0f, start.crossfade);
        old->SetStopWhenSilent(true);
    }
    ApplyMusicVolume();
    // A crossfade keeps the existing channel, which may still be paused.
    ResumeMusic();
    if (!stream)
        return;

    piece = MakeSmart<MixerChannel>(MakeSmart<SoundSource>(stream, name));
    if (start.crossfade > 0.0f)
        piece->FadeVolume(0.0f, 1.0f, start.crossfade);
    if (start.keepsPosition && old)
        piece->StartAt(0, old);
    else
        piece->StartAtSeconds(start.position);
    // Added last, when its fade and position are set, because the mixing thread can play it from
    // now on.
    pieceMixer->AddInput(piece);
}

void SoundBank::StopMusic()
{
    piece.Reset();
    // Also ends older pieces that are still fading out. The channel stays connected for the next
    // piece.
    if (pieceMixer)
        pieceMixer->RemoveAll();
}

void SoundBank::PauseMusic()
{
    if (musicChannel)
        musicChannel->SetPaused(true);
}

void SoundBank::ResumeMusic()
{
    if (musicChannel)
        musicChannel->SetPaused(false);
}

void SoundBank::SetMusicVolume(float volume)
{
    musicVolume = std::clamp(volume, 0.0f, 1.0f);
    ApplyMusicVolume();
}

void SoundBank::SetMusicMasterFactor(float factor)
{
    // Unlike the volume, the factor isn't limited to the range from 0 to 1.
    musicMasterFactor = factor;
    ApplyMusicVolume();
}

void SoundBank::ApplyMusicVolume()
{
    // A volume of 0.5 with a factor of 1 gives 0.5 * 1 * 0.8 = 0.4.
    if (musicChannel)
        musicChannel->SetVolume(musicVolume * musicMasterFactor * ChannelVolume);
}

float SoundBank::GetMusicPosition() const { return piece ? float(std::max(piece->GetPositionSeconds(), 0.0)) : 0.0f; }

// A piece exists only while musicChannel does: PlayMusic needs the output, and Shutdown drops the
// piece first.
bool SoundBank::IsMusicPlaying() const { return piece && piece->IsPlaying() && !musicChannel->IsPaused(); }

std::optional<SoundBank::Info> SoundBank::GetSoundInfo(const AsciiString& name) const
{
    // The file is opened anew for each call, so the result is worth keeping if it is needed often.
    return output ? ReadInfo(AsciiString("sound/") + name + ".ogg", output->GetSampleRate()) : std::nullopt;
}

std::optional<SoundBank::Info> SoundBank::GetMusicInfo(const AsciiString& name) const
{
    return output ? ReadInfo(name + ".ogg", output->GetSampleRate()) : std::nullopt;
}

void SoundBank::PauseOutput()
{
    if (output)
        output->SetPaused(true);
}

void SoundBank::ResumeOutput()
{
    if (output)
        output->SetPaused(false);
}
}
