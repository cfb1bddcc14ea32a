/*
 * Tests the mixer and the resampler by listening: a tone of known frequency is played, and the
 * samples are measured for its level and for sudden corners. Mix pulls the sound in short blocks,
 * so time passes only as samples are taken, without a sound device or a clock. Requests such as
 * pausing or fading are made between two such calls, and their effect is looked for in the samples
 * that follow.
 */
#include "engine/audio/AudioMixer.h"
#include "engine/audio/ResamplingStream.h"
#include "engine/audio/SoundSource.h"
#include "tests/engine/audio/Signal.h"

#include <gtest/gtest.h>

namespace Tavrel
{
namespace
{
constexpr uint32_t Rate = 44100;
// 20 milliseconds at 44,100 samples per second.
constexpr size_t Stretch = 882;
constexpr double Frequency = 440;

SmartPtr<SoundSource> MakeTone(double seconds, uint32_t loop = SampleStream::NoLoop)
{
    return MakeSmart<SoundSource>(MakeSmart<ToneStream>(Rate, Frequency, seconds, loop), "tone");
}

// The next seconds from the mixer, left side
std::vector<float> Mix(AudioMixer& mixer, double seconds, std::vector<float>* right = nullptr)
{
    std::vector<float> left;
    AudioBlock block;
    // Takes whole blocks only, so the time is rounded up: 0.1 s is exactly 5 blocks, but 0.25 s
    // needs 12.5 and becomes 13, or 0.26 s.
    while (double(left.size()) < seconds * Rate)
    {
        block.Clear(Stretch);
        mixer.Mix(block);
        left.insert(left.end(), block.left.begin(), block.left.end());
        if (right)
            right->insert(right->end(), block.right.begin(), block.right.end());
    }
    return left;
}
}

TEST(ResamplingStream, KeepsPitchAndLevelHoweverItIsRead)
{
    for (const uint32_t rate : {22050u, 32000u, 44100u, 48000u, 96000u})
    {
        for (const bool isMono : {false, true})
        {
            // One second of stereo with its loop point in the middle. At the mixer's rate this
            // must come to about 44,100 samples and a loop point near 22,050, whatever the
            // source's rate.
            const auto source = MakeSmart<ToneStream>(rate, Frequency, 1.0, rate / 2, 2);
            ResamplingStream stream(source, isMono, Rate);
            ASSERT_NEAR(stream.GetLength(), Rate, 1) << rate;
            EXPECT_NEAR(stream.GetLoopPoint(), Rate / 2, 1) << rate;
            const uint32_t channels = isMono ? 1 : 2;
            ASSERT_EQ(stream.GetChannelCount(), channels);

            std::vector<int16_t> whole(stream.GetLength() * channels);
            stream.Read(whole.data(), 0, stream.GetLength());
            std::vector<int16_t> pieces(whole.size());
            // Reads pieces of 1, 98, 195 and more samples. If the stream carried something over
            // from one Read to the next, or lost it, the joins would differ from the reading in
            // one go.
            for (uint32_t first = 0, length = 1; first < stream.GetLength(); first += length, length += 97)
                stream.Read(pieces.data() + first * channels, first, first + length);
            EXPECT_EQ(whole, pieces) << rate;

            std::vector<int16_t> side;
            // Samples of the two sides alternate, so steps of the channel count pick the left
            // side.
            for (size_t i = 0; i < whole.size(); i += channels)
                side.push_back(whole[i]);
            EXPECT_NEAR(GetTone<int16_t>(side, Frequency, Rate), ToneStream::Amplitude, 100) << rate;
        }
    }
}

TEST(AudioMixer, PlaysToTheEndOrRoundTheLoop)
{
    const auto mixer = MakeSmart<AudioMixer>(Rate);
    const auto once = MakeSmart<MixerChannel>(MakeTone(0.5));
    const auto looping = MakeSmart<MixerChannel>(MakeTone(0.5, 0)); // 220 whole waves
    mixer->AddInput(once);
    mixer->AddInput(looping);
    Mix(*mixer, 0.4);
    EXPECT_TRUE(once->IsPlaying());
    // The position may be off by about one block, which is 0.02 s.
    EXPECT_NEAR(once->GetPositionSeconds(), 0.4, 0.021);
    // Now 0.6 s have passed, more than the 0.5 s of the tone: only the looping channel may go on.
    Mix(*mixer, 0.2);
    EXPECT_FALSE(once->IsPlaying());
    EXPECT_TRUE(looping->IsPlaying());

    const std::vector<float> later = Mix(*mixer, 2.0); // several loops
    // The loop holds whole waves, so its end meets its start smoothly. A gap or a wrong sample at
    // the join would show as a sharp corner.
    EXPECT_LT(GetSharpestCorner<float>(later), 50);
    EXPECT_GT(GetTone<float>(later, Frequency, Rate), 6000);
}

TEST(AudioMixer, PitchIsInOctaves)
{
    // The frequency is 440 times two to the power of the pitch: 1 gives 880, -1 gives 220, and
    // 7/12 gives 659.26.
    for (const auto& [octaves, frequency] : {std::pair{1.0f, 880.0}, {-1.0f, 220.0}, {7.0f / 12.0f, 659.26}})
    {
        const auto mixer = MakeSmart<AudioMixer>(Rate);
        const auto channel = MakeSmart<MixerChannel>(MakeTone(2.0, 0));
        channel->SetPitch(octaves);
        mixer->AddInput(channel);
        EXPECT_GT(GetTone<float>(Mix(*mixer, 1.0), frequency, Rate), 6500) << octaves;
    }
}

TEST(AudioMixer, ChannelsNeverClick)
{
    const auto mixer = MakeSmart<AudioMixer>(Rate);
    const auto channel = MakeSmart<PannedMixerChannel>(MakeTone(1.0, 0));
    mixer->AddInput(channel);
    std::vector<float> heard = Mix(*mixer, 0.1);
    // Each request changes what is heard while the tone is playing, and works on the state left by
    // those before it. The restart goes to 0.3 s, after exactly 132 waves, so the new position
    // itself begins at zero.
    const std::vector<std::function<void()>> requests = {
        [&] { channel->SetVolume(0.2f); },     [&] { channel->SetPanGain(1.0f, 0.5f); },
        [&] { channel->SetPaused(true); },     [&] { channel->SetPaused(false); },
        [&] { channel->SetPitch(0.5f); },      [&] { channel->FadeVolume(1.0f, 0.5f, 0.05f); },
        [&] { channel->StartAtSeconds(0.3); }, // where the tone crosses 0
        [&] { mixer->RemoveInput(channel); },
    };
    for (const auto& request : requests)
    {
        // The samples are joined into one piece, so that the moment of each change is checked too
        // and not only what follows it.
        request();
        const std::vector<float> next = Mix(*mixer, 0.1);
        heard.insert(heard.end(), next.begin(), next.end());
    }
    // The last request removed the channel, so the sound must have ended in full silence.
    EXPECT_EQ(heard.back(), 0.0f);
    EXPECT_LT(GetSharpestCorner<float>(heard), 0.06 * ToneStream::Amplitude);
}

TEST(AudioMixer, FadesInTheGivenTimeAndDropsWhatIsSilent)
{
    const auto mixer = MakeSmart<AudioMixer>(Rate);
    const auto channel = MakeSmart<MixerChannel>(MakeTone(1.0, 0));
    mixer->AddInput(channel);
    Mix(*mixer, 0.1);
    channel->SetStopWhenSilent(true);
    channel->FadeTo(0.0f, 0.5f);
    Mix(*mixer, 0.2);
    // This stretch runs from 0.2 to 0.3 s of the fade. Its middle is at 0.25 s, half of the 0.5 s,
    // hence the factor 0.5 in the expected level.
    const double middle = GetTone<float>(Mix(*mixer, 0.1), Frequency, Rate);
    EXPECT_NEAR(middle, 0.5 * ToneStream::Amplitude * std::numbers::sqrt2 / 2, 250);
    EXPECT_TRUE(channel->IsPlaying());
    // At least 0.55 s since the fade began, so it is over. The channel must have stopped, and the
    // mixer must have dropped it without RemoveInput.
    Mix(*mixer, 0.25);
    EXPECT_FALSE(channel->IsPlaying());
    EXPECT_EQ(mixer->GetInputCount(), 0u);
}

TEST(AudioMixer, PausesAndPansItsInput)
{
    const auto output = MakeSmart<AudioMixer>(Rate);
    const auto effects = MakeSmart<AudioMixer>(Rate);
    // A mixer can itself be the source of a channel: the sound goes through effects and
    // effectsChannel into output.
    const auto effectsChannel = MakeSmart<MixerChannel>(effects);
    const auto sound = MakeSmart<PannedMixerChannel>(MakeTone(1.0));
    output->AddInput(effectsChannel);
    effects->AddInput(sound);
    sound->SetPanGain(1.0471967f, 1.0f);

    std::vector<float> right;
    const std::vector<float> left = Mix(*output, 0.2, &right);
    EXPECT_GT(GetTone<float>(right, Frequency, Rate), 3 * GetTone<float>(left, Frequency, Rate));

    effectsChannel->SetPaused(true);
    // The pause needn't take hold at once, so the position is noted only after another 0.1 s.
    Mix(*output, 0.1);
    const double position = sound->GetPositionSeconds();
    // Much longer than the tone of one second, which would have ended if the inner mixer had still
    // been drawn on.
    Mix(*output, 5.0);
    EXPECT_EQ(sound->GetPositionSeconds(), position);
    effectsChannel->SetPaused(false);
    Mix(*output, 0.1);
    EXPECT_GT(sound->GetPositionSeconds(), position);
}

TEST(AudioMixer, StartsOneTrackInStepWithAnother)
{
    const auto mixer = MakeSmart<AudioMixer>(Rate);
    const auto calm = MakeSmart<MixerChannel>(MakeTone(2.0, 0));
    const auto wild = MakeSmart<MixerChannel>(MakeTone(2.0, 0));
    mixer->AddInput(calm);
    Mix(*mixer, 0.7);
    // The calm track has already played 0.7 s. The wild one must join at that point, and the
    // positions are compared without tolerance.
    wild->StartAt(0, calm);
    mixer->AddInput(wild);
    Mix(*mixer, 0.1);
    EXPECT_EQ(wild->GetPositionSeconds(), calm->GetPositionSeconds());
}
}
