/*
 * Runs a chain of animations as a state machine, in which `stage` says what the screen is waiting
 * for and taps, animation events and passing time move it on. Entering takes the bundle, fills the
 * cells of the recap in advance if there is to be one, and prepares the first reward. From then on
 * OnTap decides what follows each stage, and the events of the layout make the same steps when the
 * player does nothing. In the end Finish gives the bundle back to the queue and closes. After that
 * `bundle` is null, which the handlers check before they use it.
 */
#include "engine/render/IRenderer.h"
#include "game/defs/DefPowerup.h"
#include "game/gameplay/sound/GameSoundManager.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/RewardQueue.h"
#include "game/profile/parts/Powerups.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/gear/UpgradePopup.h"

#include <algorithm>
#include <array>
#include <utility>

namespace Tavrel
{
namespace
{
// Shows the first bundle of the reward queue: research comes in a box; then each reward appears by itself, and in the
// end all of them together. A tap speeds things up.
class RewardRecapScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;
    void OnBack() override; // as the button, or as a tap before it comes

private:
    // The order counts: OnEvent allows skipping while the stage is below RecapArrives, so a new
    // stage has to go on the right side of it.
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
    void HitBox();
    void ShowReward();
    void ShowPicture();
    void ShowCard(const GrantedReward& reward);
    // True if nothing follows the reward on show. With a recap to come it stays false, so even the
    // last reward turns into the recap by itself.
    bool IsLastPage() const;
    float GetReadingTime() const;
    void CountCards(float seconds);
    void Reveal();
    void FillRecap();
    void SizeCells();
    void FillCell(const Element& cell, const GrantedReward& reward);
    void ShowNextCell();
    void ShowRecap(Stage newStage, const char* trigger);
    void TakeAll();
    void Finish();

    // How many cards the player has for the power-up's next level
    void ShowCardCount(const Element& where, float cards, int needed);

    // Not owned: it comes from the RewardQueue and goes back to it in Finish.
    const RewardBundle* bundle = nullptr;
    Stage stage = Stage::RewardArrives;
    float shownTime = 0; // seconds since the current reward was revealed
    // Index into BoxHits of the trigger for the next tap.
    size_t boxHits = 0;
    size_t next = 0;            // the next reward to show
    std::vector<Element> cells; // cells of the overview; empty if there is none
    size_t nextCell = 0;
    AsciiString soundCue; // sound of the current reward
    // Only ever points to string literals, so it stays valid without a copy.
    const char* revealTrigger = "";
    int stars = 0; // how many the current reward shows
    bool isNewCard = false;
    // Wider than isNewCard: it is also true for skins, which have no card.
    bool isRevealedAsNew = false;

    // ShowCard sets the numbers, but counting waits until the layout sends its event for the start
    // of the fill. CountCards then moves it on with each update.
    struct CardCounter // counts up to the player's new number of cards
    {
        int from = 0;
        int to = 0;
        int needed = 0;
        float time = 0;
        bool isRunning = false;
    } counter;
};

const RegisterScreen<RewardRecapScreen> registration(PopupReward);

constexpr std::array BoxHits = {"skip_box_in", "tap_box_again", "open_box"}; // what each tap on the box does
constexpr size_t CellsInRow = 8;
constexpr size_t FewCells = 3; // keep their full size
constexpr float CountTime = 0.5f;

// One colour each for gold, gems, drinks and everything else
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

// Amounts look like "+5", names stay as they are, unless the title already says them.
AsciiString GetValueText(const RewardLook& look)
{
    // The value of a star is shown as it is, without a plus sign.
    if (look.type == RewardType::Prestige)
        return look.value;
    if (look.value.IsEmpty() || look.value == "0" || look.value == look.title)
        return {};
    // The first character decides: "1500" is taken as a number and gets a plus sign, while a value
    // that starts with a letter is looked up as a text key. So a key must not begin with a digit.
    const bool isAmount = look.value[0] >= '0' && look.value[0] <= '9';
    return isAmount ? Format("+{0}", FormatThousands(look.value.ToInt())) : GetGameText(look.value);
}

AsciiString GetTitle(const RewardLook& look) { return look.title.IsEmpty() ? AsciiString() : GetGameText(look.title); }

// Each has its own size in the layout. The last one has a number.
int CountStars(const GrantedReward& reward)
{
    // The result becomes the end of a trigger name, so it is capped: an amount of 7 uses the
    // trigger for 5. 0 means that the reward is not a star.
    constexpr int Most = 5;
    return reward.type == RewardType::Prestige ? std::clamp(reward.amount, 1, Most) : 0;
}

// Tablets are high: there, cards are larger in two short rows than in a long one.
size_t CountCellsInRow(size_t count)
{
    const bool isTablet = GetRenderer().IsTablet();
    // Both divisions round up, which spreads the cells evenly. 20 cells need (20 + 7) / 8 = 3
    // rows, and (20 + 2) / 3 = 7 cells in each, so the rows hold 7, 7 and 6. On a tablet, 5 cells
    // make rows of 3 and 2.
    const size_t rows = count > CellsInRow             ? (count + CellsInRow - 1) / CellsInRow
                        : isTablet && count > FewCells ? 2
                                                       : 1;
    // Not below 1, because FillRecap divides by it.
    return std::max<size_t>((count + rows - 1) / rows, 1);
}

void RewardRecapScreen::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    bundle = RewardQueue::GetInstance()->GetFirst();
    // The screen can be entered again for another bundle, so everything left from the one before
    // is reset here.
    stage = Stage::RewardArrives;
    boxHits = 0;
    next = 0;
    nextCell = 0;
    counter = {};
    cells.clear();
    // With nothing to show the screen closes at once, and an empty bundle leaves the queue as
    // well.
    if (!bundle || bundle->rewards.empty())
        return Finish();

    const bool hasBox = bundle->source == RewardSource::Research;
    // Research gets a recap even for a single reward, other sources only for two or more, and
    // missions none. Whether `cells` is empty decides later on about the skip button and about
    // what follows the last reward.
    if (hasBox || (bundle->rewards.size() > 1 && bundle->source != RewardSource::Mission))
        FillRecap();
    layout.FireTrigger("ok_disable");
    layout.FireTrigger(cells.empty() ? "skip_disable" : "skip_show");
    layout.FireTrigger(bundle->level > 0 ? "new_level_enable" : "new_level_disable");
    layout["new_level_value"].SetTextByKey("NEW_LEVEL", bundle->level);
    // The first reward is prepared even if it is still hidden by the box. ShowReward leaves the
    // stage alone, so the stage for the box can be set afterwards.
    ShowReward();
    if (hasBox)
        stage = Stage::BoxArrives;
    layout["spine_box"].SetSkeletonSkin(bundle->isBulk ? "purple" : "orange");
    layout.FireTrigger(!hasBox ? "set_box_none" : bundle->isBulk ? "set_box_machine_bulk" : "set_box_machine");
    if (!hasBox)
        layout.FireTrigger("set_reward");
}

void RewardRecapScreen::ShowReward()
{
    // From here on `next` is one past the reward on show. The callers make sure that there is one
    // left.
    const GrantedReward& reward = bundle->rewards[next++];
    const RewardLook look = DescribeReward(reward);
    // Cleared before ShowCard, which sets these again for power-ups; otherwise the next reward
    // would inherit the count and the badge of a card.
    counter = {};
    isNewCard = false;
    isRevealedAsNew = IsSkin(look.type);
    soundCue = look.soundCue;

    const AsciiString title = GetTitle(look);
    // If `insteadOf` is set, the title becomes a sentence with both names in it.
    layout["reward_title"].SetText(
        reward.insteadOf.IsEmpty() ? title : Format(GetGameText("REWARD_OWNED", title), GetGameText(reward.insteadOf)));
    layout["reward_subtitle"].SetText(GetValueText(look));
    layout["rewards_tap"].SetTextByKey("REWARDS_TAP");
    layout["rewards_tap_three"].SetTextByKey("REWARDS_TAP_THREE");
    if (look.type == RewardType::Powerup)
        ShowCard(reward);
    else
        layout["reward_default_icon"].SetPicture(look.icon);
    revealTrigger = look.type == RewardType::Powerup ? "set_reward_powerup"
                    : IsSkin(look.type)              ? "set_reward_skin"
                                                     : "set_reward_default";
    stars = CountStars(reward);
    // Uses revealTrigger and stars, so both have to be set by now. Reveal calls it again with the
    // same values.
    ShowPicture();
    layout.FireTrigger(look.type == RewardType::Prestige ? "set_show_fx_confetti" : "set_stop_fx_confetti");
}

void RewardRecapScreen::ShowPicture()
{
    layout.FireTrigger(revealTrigger);
    if (stars > 0)
        layout.FireTrigger(Format("set_reward_prestige_{0}", stars));
}

void RewardRecapScreen::ShowCard(const GrantedReward& reward)
{
    const DefPowerup* powerup = GetDefs<DefPowerup>().FindById(reward.id.View());
    const Upgrade upgrade = GetProfile()->powerups.GetUpgrade(powerup);
    const RewardLook look = DescribeReward(reward);
    layout["powerup_icon"].SetPicture(look.icon);
    layout.FireTrigger("powerup_set_upgrade_unavailable");
    layout.FireTrigger(GetRarityTrigger(powerup));
    // Levels count from 0 in the profile and from 1 on the screen.
    layout["powerup_level"].SetTextByKey("LEVEL", upgrade.level + 1);
    // Starts with the cards from before the reward, so that the bar has something to fill.
    ShowCardCount(layout, float(reward.cardsBefore), upgrade.partsNeeded);
    layout.FireTrigger(reward.isNew ? "powerup_new_enable" : "powerup_new_disable");
    // With 3 cards before and 5 in the reward, it will count from 3 to 8. `isRunning` stays false
    // for now.
    counter = {reward.cardsBefore, reward.cardsBefore + reward.amount, upgrade.partsNeeded};
    isNewCard = isRevealedAsNew = reward.isNew;
}

// Works on the whole layout as well as on one cell of the recap, as both have elements with these
// names. The text drops the fraction while the bar keeps it: 5.5 cards read as 5, but the bar
// stands at 5.5.
void RewardRecapScreen::ShowCardCount(const Element& where, float cards, int needed)
{
    where["powerup_cards"].SetText(Format("{0}/{1}", int(cards), needed));
    where.FireTrigger(float(needed) <= cards ? "bar_set_complete" : "bar_set_incomplete");
    where["powerup_bar_fill"].SetPercentageSize({GetPercent(cards, needed), 0});
}

void RewardRecapScreen::OnUpdateRunning(float seconds, float)
{
    // Finish has set `bundle` to null, so nothing below may run for the old bundle.
    if (!bundle && Screens().IsOpenOrPending(GetId())) // it was about to close, and there is another one
        return EnterAgain();
    if (counter.isRunning)
        CountCards(seconds);
    // The time is added within the condition, so it runs only while a reward is on show and
    // something follows it. When it is up, the page turns just as if the player had tapped.
    if (stage == Stage::RewardShown && !IsLastPage() && (shownTime += seconds) >= GetReadingTime())
        OnTap();
}

// Pages turn by themselves. Only the last one waits for the player.
bool RewardRecapScreen::IsLastPage() const { return !bundle || (cells.empty() && next >= bundle->rewards.size()); }

float RewardRecapScreen::GetReadingTime() const
{
    constexpr float SecondsForAmount = 0.8f;
    constexpr float SecondsForCard = 1.2f; // its bar fills up
    // The reward on show is at next - 1, as ShowReward has already moved `next` on.
    const bool isExplained = !bundle->rewards[next - 1].insteadOf.IsEmpty();
    return isRevealedAsNew || isExplained || counter.to > counter.from ? SecondsForCard : SecondsForAmount;
}

void RewardRecapScreen::CountCards(float seconds)
{
    // The cap makes the last step land exactly on `to`, however long the frame was. From 3 to 8,
    // after 0.25 of the 0.5 seconds, the count is 3 + 0.5 * 5 = 5.5.
    counter.time = std::min(counter.time + seconds, CountTime);
    const float part = counter.time / CountTime;
    ShowCardCount(layout, float(counter.from) + part * float(counter.to - counter.from), counter.needed);
    counter.isRunning = counter.time < CountTime;
}

// Reached both by a tap and by the end of the animation, so the reading time starts here in either
// case.
void RewardRecapScreen::Reveal()
{
    stage = Stage::RewardShown;
    shownTime = 0;
    ShowPicture();
    layout.FireTrigger("play_god_rays");
    layout.FireTrigger(isRevealedAsNew ? "powerup_new_enable" : "powerup_new_disable");
}

void RewardRecapScreen::FillRecap()
{
    // `cells` has to be empty as well, since its size tells below when a new row begins: with 7
    // cells in a row, at 0, 7 and 14.
    layout["swipie_recap_row"].ClearPages();
    Element row;
    const size_t cellsInRow = CountCellsInRow(bundle->rewards.size());
    for (const GrantedReward& reward : bundle->rewards)
    {
        if (cells.size() % cellsInRow == 0)
            row = layout["swipie_recap_row"].AddPage();
        // The cells keep the order of the rewards, and ShowNextCell brings them in by that order.
        cells.push_back(row["swipie_recap_column"].AddPage());
        FillCell(cells.back(), reward);
    }
    SizeCells();
}

void RewardRecapScreen::SizeCells()
{
    const size_t cellsInRow = CountCellsInRow(cells.size());
    // The order of the checks matters. 6 cells fit into one row on a phone, but on a tablet
    // CountCellsInRow gives 3, so they become short rows. From 9 cells on, there are several rows
    // on every device.
    layout.FireTrigger(cells.size() <= FewCells     ? "set_cells_few"
                       : cells.size() <= cellsInRow ? "set_cells_row"
                       : cells.size() <= CellsInRow ? "set_cells_short_rows"
                                                    : "set_cells_rows");
}

void RewardRecapScreen::FillCell(const Element& cell, const GrantedReward& reward)
{
    const RewardLook look = DescribeReward(reward);
    const bool isCard = look.type == RewardType::Powerup;
    const int starsInCell = CountStars(reward);
    const int amount = reward.type == RewardType::BadgeSlot ? 1 : reward.amount; // of slots, it's the new number
    cell[isCard ? "reward_powerup_icon" : "reward_default_icon"].SetPicture(look.icon);
    // A star shows its own value, other rewards their amount, and amounts below 1 leave the text
    // empty.
    cell["recap_reward_value"].SetText(starsInCell > 0 ? look.value
                                       : amount >= 1   ? Format("+{0}", FormatThousands(amount))
                                                       : AsciiString());
    if (!isCard)
    {
        cell["card_top"].SetColour(GetCardColour(look.type));
        cell.FireTrigger(IsSkin(look.type) ? "set_recap_reward_skin_color" : "set_recap_reward_default");
        cell["recap_reward_name"].SetText(GetTitle(look));
        if (starsInCell > 0)
            cell.FireTrigger(Format("set_recap_reward_prestige_{0}", starsInCell));
        return;
    }

    const DefPowerup* powerup = GetDefs<DefPowerup>().FindById(reward.id.View());
    const Upgrade upgrade = GetProfile()->powerups.GetUpgrade(powerup);
    // The count right after this reward, taken from the reward itself and not from the profile: 3
    // before and 5 given show as 8.
    const int now = reward.cardsBefore + reward.amount;
    cell.FireTrigger("set_recap_reward_powerup");
    cell.FireTrigger(GetRarityTrigger(powerup));
    cell["reward_powerup_name"].SetText(look.title);
    cell["reward_powerup_level"].SetTextByKey("LEVEL", upgrade.level + 1);
    ShowCardCount(cell, float(now), upgrade.partsNeeded);
    cell.FireTrigger(reward.isNew ? "powerup_new_enable" : "powerup_new_disable");
    // At the highest level neither trigger is fired, as there is nothing left to upgrade.
    if (!upgrade.IsHighest())
        cell.FireTrigger(upgrade.hasCoins && now >= upgrade.partsNeeded ? "powerup_set_upgrade_available"
                                                                        : "powerup_set_upgrade_unavailable");
}

void RewardRecapScreen::ShowNextCell()
{
    // The layout sends one event for each cell. Once the player has skipped ahead, late events are
    // ignored here, and this also keeps `nextCell` within the cells, because the last one changes
    // the stage.
    if (stage != Stage::RecapArrives)
        return;
    cells[nextCell++].FireTrigger("play_recap_reward_in");
    if (nextCell == cells.size())
        stage = Stage::RecapShown;
}

// After the last reward the cells still have to come in one by one, so the stage is RecapArrives.
// After a skip they are all there at once, and it is RecapShown.
void RewardRecapScreen::ShowRecap(Stage newStage, const char* trigger)
{
    stage = newStage;
    layout.FireTrigger("skip_hide");
    layout.FireTrigger("ok_show");
    SetFocusTarget(layout["button_ok"]);
    layout.FireTrigger(trigger);
    SizeCells();
}

void RewardRecapScreen::HitBox()
{
    // Taps 1 and 2 leave the box waiting, and tap 3 opens it. OnTap comes here only while the box
    // arrives or waits, so the index can't run past the array.
    layout.FireTrigger(BoxHits[boxHits++]);
    stage = boxHits < BoxHits.size() ? Stage::BoxWaits : Stage::BoxOpens;
}

void RewardRecapScreen::OnTap()
{
    switch (stage)
    {
    // A tap on a box that is still arriving already counts as the first hit.
    case Stage::BoxArrives: GameSoundManager::GetInstance()->StopAllSounds(); [[fallthrough]];
    case Stage::BoxWaits: HitBox(); break;
    // Skipping the opening also skips the arrival of the first reward, and it is revealed right
    // away.
    case Stage::BoxOpens:
        layout.FireTrigger("skip_box_open");
        Reveal();
        break;
    case Stage::RewardArrives:
        layout.FireTrigger("skip_reward");
        Reveal();
        break;
    case Stage::RewardShown:
        // With 3 rewards, `next` is 1 and then 2 here, and each time another reward follows. At 3
        // it goes on to the recap, or ends if there is none.
        if (next < bundle->rewards.size())
        {
            stage = Stage::RewardArrives;
            ShowReward();
            layout.FireTrigger("set_reward");
            layout.FireTrigger("tap_box");
        }
        else if (cells.empty())
            Finish();
        else
            ShowRecap(Stage::RecapArrives, "set_recap");
        break;
    case Stage::RecapArrives:
        // ShowNextCell does nothing in this stage, so the cells that haven't come in yet are left
        // to the trigger.
        stage = Stage::RecapShown;
        layout.FireTrigger("skip_recap");
        break;
    case Stage::RecapShown: break;
    }
}

void RewardRecapScreen::OnBack()
{
    // A tap does nothing in the finished recap, so there Back has to act as the button.
    if (bundle)
        stage == Stage::RecapShown ? TakeAll() : OnTap();
}

void RewardRecapScreen::OnEvent(const ScreenEvent& event)
{
    if (!bundle || event.kind != ScreenEvent::Kind::Trigger)
        return;
    // The events for the end of an animation count only in the stage they belong to. If a tap has
    // already moved the screen on, the late event of the skipped animation changes nothing.
    if (event.Is("reward_pressed"))
        OnTap();
    else if (event.Is("skip_pressed") && !cells.empty() && stage < Stage::RecapArrives)
    {
        GameSoundManager::GetInstance()->StopAllSounds();
        ShowRecap(Stage::RecapShown, "skip_all");
    }
    else if (event.Is("ok_pressed"))
        TakeAll();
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
        // Played when the animation asks for it, with the cue that ShowReward has stored, so that
        // sound and picture stay together.
        GameSoundManager::GetInstance()->PlaySound(soundCue);
        if (isNewCard)
            layout.FireTrigger("play_sound_new_card");
    }
}

// Adds nothing to the profile: it hides the button and leaves the rest to Finish.
void RewardRecapScreen::TakeAll()
{
    layout.FireTrigger("ok_hide");
    Finish();
}

// Removes the bundle that was shown, even if others were added in the meantime.
void RewardRecapScreen::Finish()
{
    // `bundle` becomes null before Remove is called, so no handler can use it afterwards.
    // OnUpdateRunning also takes the null as the sign that this bundle is done.
    RewardQueue::GetInstance()->Remove(std::exchange(bundle, nullptr));
    Close();
}
}
}
