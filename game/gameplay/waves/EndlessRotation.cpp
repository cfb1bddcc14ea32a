/*
 * Varies an endless run by counting finished waves. OnWaveFinished raises the counters, and Update
 * compares them with drawn limits to change the laboratory, move the difficulty tier or book a
 * reward. Special waves come in two calls of QueueSpecial, one for the announcement and one for
 * the fight, and Update stands still from the first until OnSpecialDefeated. The laboratory's
 * music resumes through a short timer, which is held back while something else is about to
 * interrupt it.
 */
#include "game/gameplay/waves/EndlessRotation.h"

#include "game/defs/MetaTables.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/gameplay/waves/WaveDifficulty.h"
#include "game/gameplay/waves/WaveDirector.h"
#include "game/gameplay/world/GameplayWorld.h"
#include "game/gameplay/world/RunPowerups.h"
#include "game/gameplay/world/RunScore.h"

namespace Tavrel
{
namespace
{
int DrawBetween(const Vector2& range) { return Random::GetGlobal().NextBetween(int(range.x), int(range.y)); }
}

void EndlessRotation::Begin()
{
    isOn = world.GetKind() == RunKind::Endless;
    labs.Reset();
    tiers.Reset();
    specials.Reset();
    specialWaves.clear();
    special.reset();
    isSpecialPrepared = false;
    wavesInLab = wavesInTier = wavesSinceReward = killsAtReward = reward = tier = 0;
    untilMusic = -1;
    if (!isOn)
        return;

    const EndlessLabs& settings = GetDefs<DefLab>().endless;
    const Loadout& loadout = world.GetLoadout();
    // A story laboratory of 3 opens the entries that need 0 to 2. The minimum of 1 keeps those
    // that need 0 open to a new player, and a finished story opens them all.
    for (const EndlessLabEntry& entry : settings.labs)
        if (entry.lab && (entry.storyLabNeeded < std::max(loadout.storyLab, 1) || // there is always one to play in
                          loadout.hasFinishedStory))
            labs.Add(entry.lab.Get(), {}, 1);
    for (int i = 0; i < int(settings.tierWeights.size()); ++i)
        tiers.Add(i, {}, settings.tierWeights[size_t(i)]);
    for (size_t i = 0; i < settings.specialTypeWeights.size(); ++i)
        specials.Add(SpecialWaves(i), {}, settings.specialTypeWeights[i]);
    wavesUntilLab = DrawBetween(settings.wavesRangeToChangeLab);
    ResetTier();
    if (const DefLab* lab = labs.Draw().value_or(nullptr))
        director.ChangeLab(lab);
    const DifficultyStep* step = director.GetDifficulty().GetStep();
    // Without a difficulty step this stays at -1, and no special wave comes: the countdown touches
    // only positive values, and QueueSpecial wants exactly 0.
    untilSpecial = step ? step->special.Pick() : -1;
}

void EndlessRotation::Update(float seconds)
{
    // A new laboratory between announcement and fight would replace the set of waves that was
    // announced.
    if (!isOn || isSpecialPrepared)
        return;
    // During a boss fight or a ride the change is merely put off; the counter stays over its
    // limit, so a later update makes it.
    if (wavesInLab >= wavesUntilLab && !director.IsBossFight() && !director.GetWowMoment())
        ChangeLab();
    if (wavesInTier >= wavesUntilTier)
        ChangeTier();
    if (wavesSinceReward >= GetMetaTables()->currencyEndless.waves)
    {
        // ComputeReward reads the wave counter and the kills at the last reward, so both may be
        // reset only afterwards.
        reward += ComputeReward();
        wavesSinceReward = 0;
        killsAtReward = world.GetScore().GetKills();
    }
    UpdateMusic(seconds);
}

void EndlessRotation::OnWaveFinished()
{
    ++wavesInLab;
    ++wavesInTier;
    ++wavesSinceReward;
}

// Music

bool EndlessRotation::ContinueMusicSoon()
{
    constexpr float Pause = 1.5f; // by then it is known what comes next
    if (isOn)
        untilMusic = Pause;
    return isOn;
}

// Waits while a ride or a special wave is near, which would interrupt the laboratory's music after a few seconds.
void EndlessRotation::UpdateMusic(float seconds)
{
    constexpr float TimeToBoard = 3; // the vehicle comes after its wave
    // The timer stops here without losing its value. An untilSpecial of 0 means that a special
    // wave is due.
    if (untilMusic < 0 || director.GetWowMoment() || untilSpecial == 0)
        return;
    const WaveInstance* wave = director.GetCurrent();
    // While the wave that opens a ride lasts, the timer is set back to 3 seconds again and again,
    // so it runs down only after that wave.
    untilMusic = wave && wave->opensWowMoment ? TimeToBoard : untilMusic - seconds;
    if (untilMusic < 0)
        director.ContinueMusic();
}

// Laboratories

void EndlessRotation::ChangeLab()
{
    wavesInLab = 0;
    wavesUntilLab = DrawBetween(GetDefs<DefLab>().endless.wavesRangeToChangeLab);
    const DefLab* lab = labs.Draw().value_or(nullptr);
    // Drawing the present laboratory changes nothing, but the counter has been restarted, so the
    // next try comes after a new number of waves.
    if (!lab || lab == director.GetLab())
        return;
    director.ChangeLab(lab);
    ContinueMusicSoon();
}

// Difficulty

void EndlessRotation::ResetTier()
{
    tier = wavesInTier = 0;
    wavesUntilTier = DrawBetween(GetDefs<DefLab>().endless.wavesRangeToChangeTier);
    DrawTargetTier();
}

void EndlessRotation::ChangeTier()
{
    wavesInTier = 0;
    wavesUntilTier = DrawBetween(GetDefs<DefLab>().endless.wavesRangeToChangeTier);
    // Moves one tier at a time: from 1 towards 4 it goes to 2, from 3 towards 0 also to 2. On
    // arrival a new target is drawn.
    tier += (targetTier > tier) - (targetTier < tier);
    if (tier == targetTier)
        DrawTargetTier();
}

// If the bag yields nothing, the target is the present tier; the next ChangeTier then stays put
// and draws again.
void EndlessRotation::DrawTargetTier() { targetTier = tiers.Draw({tier}).value_or(tier); }

// Special waves: an announcement, then the fight

const DefLabWaveSet* EndlessRotation::GetSpecialWaves() const
{
    return special && director.GetLab() ? director.GetLab()->GetSpecialWaves(*special) : nullptr;
}

const DefWave* EndlessRotation::DrawWave(const DefLabWaveSet& set)
{
    // Each set has a bag of its own, created empty at its first use and filled whenever it is
    // found empty.
    RandomBag<const DefWave*>& bag = specialWaves[&set];
    if (bag.IsEmpty())
        for (const DefRef<DefWave>& wave : set.waves)
            bag.Add(wave.Get(), {}, 1);
    return bag.Draw().value_or(nullptr);
}

bool EndlessRotation::QueueSpecial(bool isExcluded)
{
    const DifficultyStep* step = director.GetDifficulty().GetStep();
    if (world.GetPowerups().GetActive() || isExcluded || untilSpecial != 0 || !step || !step->special.isEnabled)
        return false;
    // Drawn only before the announcement, so that the fight belongs to the same kind. If the
    // laboratory has no waves for it, nothing is marked as prepared and the next call draws again.
    if (!isSpecialPrepared)
        special = specials.Draw();
    const DefLabWaveSet* set = GetSpecialWaves();
    if (!set || set->waves.empty())
        return false;
    const auto playMusic = [&]
    {
        if (set->music)
            GameSoundManager::GetInstance()->PlayMusicDef(set->music.Get());
    };
    // True only for the first call of a special wave. Without an announcement wave it goes
    // straight on to the fight in the same call.
    if (!std::exchange(isSpecialPrepared, true))
    {
        if (special == SpecialWaves::Pinata)
            playMusic();
        if (set->preWave)
        {
            director.Queue({.wave = set->preWave, .kind = WavesType::Preboss, .isPreBoss = true});
            return true;
        }
    }
    if (special != SpecialWaves::Pinata)
        playMusic();
    director.Queue({.wave = DrawWave(*set), .kind = WavesType::Shoot, .isBoss = true});
    // Until the fight is queued the count stays at 0, which lets the second call pass the check at
    // the top.
    untilSpecial = step->special.Pick();
    return true;
}

void EndlessRotation::OnSpecialDefeated()
{
    if (!isOn || !special)
        return;
    // Lets Update work again. The kind itself is kept, as the tally below and the getters still
    // need it.
    isSpecialPrepared = false;
    ContinueMusicSoon();
    ++world.GetScore().tally.specialWaves[size_t(*special)];
}

// Experience

int EndlessRotation::ComputeReward() const
{
    const EndlessCurrencyMeta& meta = GetMetaTables()->currencyEndless;
    const DefLab* lab = GetDefs<DefLab>().GetStoryLab(world.GetLoadout().storyLab - 1); // the last one that was beaten
    const float whole = std::floor(meta.factor * float(GetMetaTables()->GetLabBase(lab)));
    // Caps the count, so more waves or kills than the limit earn nothing extra; a limit of 0 gives
    // no share.
    const auto share = [](int count, int most) { return most > 0 ? float(std::min(count, most)) / float(most) : 0; };
    const int kills = world.GetScore().GetKills() - killsAtReward;
    // With a whole of 100, shares of 0.25, 0.5 and 0.25, and half of the waves and kills reached,
    // this is 100 * (0.25 + 0.25 + 0.125) = 62.5, cut to 62.
    return int(whole * (meta.baseShare + meta.waveShare * share(wavesSinceReward, meta.waves) +
                        meta.statShare * share(kills, meta.statCap)));
}

// Adds the unfinished stretch to the booked rewards without changing either, so it can be asked at
// any time.
int EndlessRotation::GetExperience() const { return isOn ? reward + ComputeReward() : 0; }
}
