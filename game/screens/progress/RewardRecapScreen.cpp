#include "game/defs/DefPowerup.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/gear/PowerupUpgrade.h"

#include <algorithm>
#include <utility>

namespace Tavrel
{
namespace
{
// Shows the first bundle of the reward queue: what research brought comes in a box, then each reward by itself, then
// all together. A tap hurries each of these along.
class RewardRecapScreen final : public ScreenBase
{
public:
    RewardRecapScreen() : ScreenBase(PopupReward) {}
    void OnBack() override {} // there is a button for taking the rewards

private:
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
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnEvent(const ScreenEvent& event) override;

    void OnTap();
    void ShowReward();
    void ShowCard(const GrantedReward& reward);
    void CountCards(float seconds);
    void Reveal();
    void FillRecap();
    void FillCell(const AsciiString& cell, const GrantedReward& reward);
    void ShowNextCell();
    void ShowRecap(const char* trigger, Stage nextStage);
    void Finish();

    // Of a power-up: how many of the cards for its next level there are
    void ShowCardCount(const AsciiString& where, int cards, int needed);

    const RewardBundle* bundle = nullptr;
    Stage stage = Stage::RewardArrives;
    size_t next = 0;                // reward to show
    std::vector<AsciiString> cells; // of the recap; empty when there is none
    size_t nextCell = 0;
    AsciiString soundCue; // of the reward that is shown
    const char* revealTrigger = "";
    bool isNewCard = false;
    bool isRevealedAsNew = false;

    struct CardCounter // counts up to what there are now
    {
        int from = 0;
        int to = 0;
        int needed = 0;
        float time = 0;
        bool isRunning = false;
    } counter;
};

const RegisterScreen<RewardRecapScreen> registration(PopupReward);

constexpr size_t CellsInRow = 8;
constexpr float CountTime = 0.5f;

// Each side of the world keeps its colour: gold, gems, what fizzes, and the rest.
Colour GetCardColour(RewardType type)
{
    switch (type)
    {
    case RewardType::Gold:
    case RewardType::XP: return Colour::FromBytes(255, 207, 51);
    case RewardType::HC: return Colour::FromBytes(185, 139, 255);
    case RewardType::Energy:
    case RewardType::GachaToken: return Colour::FromBytes(62, 207, 214);
    default: return Colour::FromBytes(127, 176, 255);
    }
}

// Amounts are "+5", names stand alone; what is worn has its name above already.
AsciiString GetValueText(const RewardLook& look)
{
    if (look.value.IsEmpty() || look.type == RewardType::Section || look.type == RewardType::Building)
        return {};
    const bool isAmount = look.value[0] >= '0' && look.value[0] <= '9';
    return isAmount ? Format("+{0}", look.value) : ScreenBase::GetGameText(look.value);
}

AsciiString GetTitle(const RewardLook& look)
{
    return look.title.IsEmpty() ? AsciiString() : ScreenBase::GetGameText(look.title);
}

bool IsSkin(RewardType type) { return type == RewardType::SkinHero || type == RewardType::SkinJetpack; }

void RewardRecapScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    bundle = RewardQueue::GetInstance()->GetFirst();
    next = 0;
    nextCell = 0;
    counter = {};
    cells.clear();
    if (!bundle || bundle->rewards.empty())
        return Finish();

    const bool hasBox = bundle->source == RewardSource::Research;
    if (hasBox || (bundle->rewards.size() > 1 && bundle->source != RewardSource::Mission))
        FillRecap();
    FireTrigger("ok_disable");
    FireTrigger(cells.empty() ? "skip_disable" : "skip_show");
    ShowReward();
    stage = hasBox ? Stage::BoxArrives : Stage::RewardArrives;
    SetSkeletonSkin("spine_box", bundle->isBulk ? "purple" : "orange");
    FireTrigger(!hasBox ? "set_box_none" : bundle->isBulk ? "set_box_machine_bulk" : "set_box_machine");
    if (!hasBox)
        FireTrigger("set_reward");
}

void RewardRecapScreen::ShowReward()
{
    const GrantedReward& reward = bundle->rewards[next++];
    const RewardLook look = DescribeReward(reward);
    counter.isRunning = false;
    isNewCard = false;
    isRevealedAsNew = IsSkin(look.type);
    soundCue = look.soundCue;

    SetText("reward_title", GetTitle(look));
    SetText("reward_subtitle", GetValueText(look));
    SetTextByKey("rewards_tap", "REWARDS_TAP");
    if (look.type == RewardType::Powerup)
        ShowCard(reward);
    else
        SetTexture("reward_default_icon", look.icon.texture, look.icon.atlas);
    revealTrigger = look.type == RewardType::Powerup ? "set_reward_powerup"
                    : IsSkin(look.type)              ? "set_reward_skin"
                                                     : "set_reward_default";
    FireTrigger(revealTrigger);
    if (look.type == RewardType::Prestige && !look.value.IsEmpty())
        FireTrigger("set_reward_prestige_5");
    FireTrigger(look.type == RewardType::Prestige ? "set_show_fx_confetti" : "set_stop_fx_confetti");
}

void RewardRecapScreen::ShowCard(const GrantedReward& reward)
{
    const PowerupUpgrade upgrade(GetDefs<DefPowerup>().FindById(reward.id.View()));
    const RewardLook look = DescribeReward(reward);
    SetTexture("powerup_icon", look.icon.texture, look.icon.atlas);
    FireTrigger(GetRarityTrigger(upgrade.meta));
    SetTextByKey("powerup_level", "LEVEL", upgrade.level + 1);
    ShowCardCount({}, reward.cardsBefore, upgrade.cardsNeeded);
    FireTrigger(reward.isNew ? "powerup_new_enable" : "powerup_new_disable");
    counter = {reward.cardsBefore, reward.cardsBefore + reward.amount, upgrade.cardsNeeded};
    isNewCard = isRevealedAsNew = reward.isNew;
}

void RewardRecapScreen::ShowCardCount(const AsciiString& where, int cards, int needed)
{
    SetText(JoinElementPath(where, "powerup_cards"), Format("{0}/{1}", cards, needed));
    FireTrigger(JoinElementPath(where, needed <= cards ? "bar_set_complete" : "bar_set_incomplete"));
    SetPercentageSize(JoinElementPath(where, "powerup_bar_fill"), {float(GetPercent(cards, needed)), 0});
}

void RewardRecapScreen::OnUpdateRunning(float seconds, float)
{
    if (counter.isRunning)
        CountCards(seconds);
}

void RewardRecapScreen::CountCards(float seconds)
{
    counter.time = std::min(counter.time + seconds, CountTime);
    const float part = counter.time / CountTime;
    ShowCardCount({}, counter.from + int(part * float(counter.to - counter.from)), counter.needed);
    counter.isRunning = counter.time < CountTime;
}

void RewardRecapScreen::Reveal()
{
    stage = Stage::RewardShown;
    FireTrigger(revealTrigger);
    FireTrigger("play_god_rays");
    FireTrigger(isRevealedAsNew ? "powerup_new_enable" : "powerup_new_disable");
}

void RewardRecapScreen::FillRecap()
{
    ClearPages("swipie_recap_row");
    AsciiString row;
    for (const GrantedReward& reward : bundle->rewards)
    {
        if (cells.size() % CellsInRow == 0)
            row = AddPage("swipie_recap_row");
        cells.push_back(JoinElementPath(row, AddPage(JoinElementPath(row, "swipie_recap_column"))));
        FillCell(cells.back(), reward);
    }
    constexpr size_t Few = 3; // stay as large as they are
    FireTrigger(cells.size() <= Few          ? "set_cells_few"
                : cells.size() <= CellsInRow ? "set_cells_row"
                                             : "set_cells_rows");
}

void RewardRecapScreen::FillCell(const AsciiString& cell, const GrantedReward& reward)
{
    const RewardLook look = DescribeReward(reward);
    const auto in = [&cell](const AsciiString& element) { return JoinElementPath(cell, element); };
    const bool isCard = look.type == RewardType::Powerup;
    SetTexture(in(isCard ? "reward_powerup_icon" : "reward_default_icon"), look.icon.texture, look.icon.atlas);
    if (!isCard)
    {
        SetColour(in("card_top"), GetCardColour(look.type));
        FireTrigger(in(IsSkin(look.type) ? "set_recap_reward_skin_color" : "set_recap_reward_default"));
        if (look.type == RewardType::Prestige && !look.value.IsEmpty())
            FireTrigger(in("set_recap_reward_prestige_5"));
        SetText(in("recap_reward_name"), GetTitle(look));
        SetText(in("recap_reward_value"), reward.amount >= 1 ? Format("+{0}", reward.amount) : AsciiString());
        return;
    }

    const PowerupUpgrade upgrade(GetDefs<DefPowerup>().FindById(reward.id.View()));
    const int now = reward.cardsBefore + reward.amount;
    FireTrigger(in("set_recap_reward_powerup"));
    FireTrigger(in(GetRarityTrigger(upgrade.meta)));
    SetText(in("reward_powerup_name"), GetTitle(look));
    SetTextByKey(in("reward_powerup_level"), "LEVEL", upgrade.level + 1);
    ShowCardCount(cell, now, upgrade.cardsNeeded);
    FireTrigger(in(reward.isNew ? "powerup_new_enable" : "powerup_new_disable"));
    if (!upgrade.IsHighest())
        FireTrigger(in(upgrade.hasCoins && now >= upgrade.cardsNeeded ? "powerup_set_upgrade_available"
                                                                      : "powerup_set_upgrade_unavailable"));
}

void RewardRecapScreen::ShowNextCell()
{
    if (stage != Stage::RecapArrives)
        return;
    FireTrigger(JoinElementPath(cells[nextCell++], "play_recap_reward_in"));
    if (nextCell == cells.size())
        stage = Stage::RecapShown;
}

void RewardRecapScreen::ShowRecap(const char* trigger, Stage nextStage)
{
    stage = nextStage;
    FireTrigger("skip_hide");
    FireTrigger("ok_show");
    FireTrigger(trigger);
    constexpr size_t Few = 3; // these have room
    FireTrigger(cells.size() <= Few          ? "set_cells_few"
                : cells.size() <= CellsInRow ? "set_cells_row"
                                             : "set_cells_rows");
}

void RewardRecapScreen::OnTap()
{
    switch (stage)
    {
    case Stage::BoxArrives:
        GameSoundManager::GetInstance()->StopAllSounds();
        FireTrigger("skip_box_in");
        stage = Stage::BoxWaits;
        break;
    case Stage::BoxWaits:
        FireTrigger("open_box");
        stage = Stage::BoxOpens;
        break;
    case Stage::BoxOpens:
        FireTrigger("skip_box_open");
        Reveal();
        break;
    case Stage::RewardArrives:
        FireTrigger("skip_reward");
        Reveal();
        break;
    case Stage::RewardShown:
        if (next < bundle->rewards.size())
        {
            stage = Stage::RewardArrives;
            ShowReward();
            FireTrigger("set_reward");
            FireTrigger("tap_box");
        }
        else if (cells.empty())
            Finish();
        else
            ShowRecap("set_recap", Stage::RecapArrives);
        break;
    case Stage::RecapArrives:
        FireTrigger("skip_recap");
        stage = Stage::RecapShown;
        break;
    case Stage::RecapShown: break;
    }
}

void RewardRecapScreen::OnEvent(const ScreenEvent& event)
{
    if (!bundle || event.kind != ScreenEvent::Kind::Trigger)
        return;
    if (event.Is("reward_pressed"))
        OnTap();
    else if (event.Is("skip_pressed"))
    {
        GameSoundManager::GetInstance()->StopAllSounds();
        ShowRecap("skip_all", Stage::RecapShown);
    }
    else if (event.Is("ok_pressed"))
    {
        FireTrigger("ok_hide");
        Finish();
    }
    else if (event.Is("anim_event_box_in_end") && stage == Stage::BoxArrives)
        stage = Stage::BoxWaits;
    else if (event.Is("anim_event_box_open_end") && stage == Stage::BoxOpens)
        stage = Stage::RewardArrives;
    else if (event.Is("anim_event_reward_end") && stage == Stage::RewardArrives)
        Reveal();
    else if (event.Is("anim_event_next_recap"))
        ShowNextCell();
    else if (event.Is("anim_event_start_fill"))
        counter.isRunning = counter.to > counter.from;
    else if (event.Is("anim_event_play_reward_sound"))
    {
        GameSoundManager::GetInstance()->PlaySound(soundCue);
        if (isNewCard)
            FireTrigger("play_sound_new_card");
    }
}

// The bundle that was shown goes, whatever has come after it.
void RewardRecapScreen::Finish()
{
    RewardQueue::GetInstance()->Remove(std::exchange(bundle, nullptr));
    Close();
}
}
}
