/*
 * Plays the first bundle of the reward queue as a chain of stages, moved on by taps and by the end
 * events of animations. On entry the bundle is fetched, the recap is filled beforehand if there
 * will be one, and either the box or the first reward begins. A tap does early what the end event
 * would have done, and an end event counts only in its own stage, so a step isn't taken twice.
 * Finish takes the bundle out of the queue, and the pointer to it is cleared then.
 */
#include "game/app/PlayerProfile.h"
#include "game/gameplay/GameSoundManager.h"
#include "game/screens/GameScreenManager.h"
#include "game/screens/RewardQueue.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// Shows the first bundle of the reward queue: what research brought comes in a box, then each reward by itself, then
// all together. A tap hurries each of these along.
class RewardScreen final : public ScreenBase
{
public:
    RewardScreen() : ScreenBase(PopupReward) {}
    void OnBack() override {} // there is a button for taking the rewards

private:
    // The box stages come only with a research bundle. RewardArrives and RewardShown alternate
    // until each reward had its turn, unless the player skips to the recap.
    enum class Stage
    {
        BoxArrives,
        BoxWaits,
        BoxOpens,
        RewardArrives,
        RewardShown,
        RecapArrives,
        RecapShown
    };

    void OnEnterRunning() override;
    void OnEvent(const ScreenEvent& event) override;
    void OnTap();
    void ShowNextReward();
    void Reveal();
    void FillRecap();
    void ShowRecap();
    void Finish();

    // Null means that there is nothing to show, or that Finish has run; events are ignored then.
    const RewardBundle* bundle = nullptr;
    Stage stage = Stage::RewardArrives;
    size_t next = 0; // reward to show
    // Zero means that this bundle has no recap, and so no skip button either.
    size_t recapCells = 0;
    AsciiString soundCue; // of the reward that is shown
};

const RegisterScreen<RewardScreen> registration(PopupReward);

constexpr size_t MostCells = 6; // of the recap, as many as the layout has

// Each side of the world keeps its colour: gold, gems, what fizzes, and what is worn.
Colour GetCardColour(RewardType type)
{
    switch (type)
    {
    case RewardType::Gold:
    case RewardType::XP: return Colour::FromBytes(255, 207, 51);
    case RewardType::HC: return Colour::FromBytes(185, 139, 255);
    case RewardType::Powerup:
    case RewardType::Energy:
    case RewardType::GachaToken: return Colour::FromBytes(62, 207, 214);
    default: return Colour::FromBytes(127, 176, 255);
    }
}

// Amounts are "+5", names stand alone.
AsciiString GetValueText(const RewardLook& look)
{
    // Only the first character is tested: "250" becomes "+250", while a text key that starts with
    // a letter stays as it is.
    const bool isNumber = !look.value.IsEmpty() && look.value[0] >= '0' && look.value[0] <= '9';
    return isNumber ? Format("+{0}", look.value) : look.value;
}

void RewardScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    bundle = RewardQueue::GetInstance()->GetFirst();
    next = 0;
    // Without a bundle or without rewards the screen ends here, before anything below reads the
    // first reward.
    if (!bundle || bundle->rewards.empty())
        return Finish();

    const bool hasBox = bundle->source == RewardSource::Research;
    // Zero stays for a prestige bundle of any size and for a single reward from elsewhere.
    // Research gets a recap even for one reward.
    recapCells = 0;
    if (hasBox || (bundle->rewards.size() > 1 && bundle->source != RewardSource::Prestige))
        FillRecap();
    FireTrigger("ok_disable");
    // Skipping leads straight to the recap, so the button is offered only if the recap was filled.
    FireTrigger(recapCells ? "skip_show" : "skip_disable");
    SetTextByKey("rewards_tap", hasBox ? "REWARDS_SHAKE" : "REWARDS_TAP");
    stage = hasBox ? Stage::BoxArrives : Stage::RewardArrives;
    FireTrigger(hasBox ? "set_box_machine" : "set_box_none");
    if (!hasBox)
        ShowNextReward();
}

void RewardScreen::ShowNextReward()
{
    // The index moves on at once, so afterwards it counts the rewards already begun. Callers must
    // make sure that one is left.
    const RewardLook look = DescribeReward(bundle->rewards[next++]);
    SetTextByKey("rewards_tap", "REWARDS_TAP");
    SetText("reward_title", look.title.IsEmpty() ? AsciiString() : GetGameText(look.title));
    const AsciiString value = GetValueText(look);
    // GetValueText has put a plus before numbers, which marks them here as ready text; anything
    // else that isn't empty is looked up as a key.
    SetText("reward_subtitle", value.IsEmpty() || value[0] == '+' ? value : GetGameText(value));
    SetTexture("reward_default_icon", look.icon.texture, look.icon.atlas);
    soundCue = look.soundCue;
    stage = Stage::RewardArrives;
    FireTrigger("set_reward");
}

void RewardScreen::Reveal()
{
    stage = Stage::RewardShown;
    FireTrigger("play_god_rays");
}

void RewardScreen::FillRecap()
{
    // Of 8 rewards the first 6 fill the cells, and the other two are left out of the recap. With
    // 4, cells recap_1 to recap_4 are shown and the last two are hidden.
    recapCells = std::min(bundle->rewards.size(), MostCells);
    for (size_t i = 0; i < MostCells; ++i)
    {
        const AsciiString cell = Format("recap_{0}", i + 1);
        FireTrigger(JoinElementPath(cell, i < recapCells ? "cell_show" : "cell_hide"));
        if (i >= recapCells)
            continue;
        const RewardLook look = DescribeReward(bundle->rewards[i]);
        SetText(JoinElementPath(cell, "recap_reward_name"),
                look.title.IsEmpty() ? AsciiString() : GetGameText(look.title));
        SetText(JoinElementPath(cell, "recap_reward_value"), GetValueText(look));
        SetColour(JoinElementPath(cell, "card_top"), GetCardColour(look.type));
        SetTexture(JoinElementPath(cell, "reward_default_icon"), look.icon.texture, look.icon.atlas);
    }
    FireTrigger(Format("set_cells_{0}", recapCells));
}

void RewardScreen::ShowRecap()
{
    // Leaving the earlier stages makes late end events of the box or reward harmless, and further
    // taps do nothing: only the ok button ends the recap.
    stage = Stage::RecapArrives;
    FireTrigger("skip_hide");
    FireTrigger("set_recap");
    FireTrigger("ok_show");
}

void RewardScreen::OnTap()
{
    switch (stage)
    {
    case Stage::BoxArrives:
        FireTrigger("skip_box_in");
        stage = Stage::BoxWaits;
        break;
    // No animation event leads out of this stage: the box stays shut until the player taps or
    // skips.
    case Stage::BoxWaits:
        FireTrigger("open_box");
        stage = Stage::BoxOpens;
        break;
    case Stage::BoxOpens: ShowNextReward(); break;
    case Stage::RewardArrives:
        FireTrigger("skip_reward");
        Reveal();
        break;
    case Stage::RewardShown:
        // After the third of 3 rewards next is 3, so the tap goes on to the recap, or closes the
        // screen if there is none.
        if (next < bundle->rewards.size())
            ShowNextReward();
        else if (recapCells)
            ShowRecap();
        else
            Finish();
        break;
    case Stage::RecapArrives:
    case Stage::RecapShown: break;
    }
}

void RewardScreen::OnEvent(const ScreenEvent& event)
{
    // This check lets OnTap and the methods it calls use the bundle without testing it again.
    if (!bundle || event.kind != ScreenEvent::Kind::Trigger)
        return;
    if (event.Is("reward_pressed"))
        OnTap();
    else if (event.Is("skip_pressed"))
        ShowRecap();
    else if (event.Is("ok_pressed"))
        Finish();
    else if (event.Is("anim_event_box_in_end") && stage == Stage::BoxArrives)
        stage = Stage::BoxWaits;
    else if (event.Is("anim_event_box_open_end") && stage == Stage::BoxOpens)
        ShowNextReward();
    else if (event.Is("anim_event_play_reward_sound"))
        GameSoundManager::GetInstance()->PlaySound(soundCue);
    else if (event.Is("anim_event_reward_end") && stage == Stage::RewardArrives)
        Reveal();
}

// The bundle that was shown goes, whatever has come after it.
void RewardScreen::Finish()
{
    // The pointer is cleared in the same step, so a second press of ok finds no bundle and is
    // ignored.
    RewardQueue::GetInstance()->Remove(std::exchange(bundle, nullptr));
    Close();
}
}
}
