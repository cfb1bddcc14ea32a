/*
 * Offers the player a reset of the story in return for a star and presents, and carries it out
 * once he confirms. On entering, the popup is filled from the current prestige count through the
 * same helpers that later pick what is given. A press leads through a question to the reset, which
 * changes the profile, gives the rewards, closes the popup and brings up the main screen.
 */
#include "game/defs/DefLab.h"
#include "game/defs/GameProperties.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Energy.h"
#include "game/profile/parts/StoryProgress.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/Gifts.h"
#include "game/screens/base/InfoPopup.h"
#include "game/screens/base/NumberFormat.h"
#include "game/screens/menu/LevelSections.h"

#include <algorithm>

namespace Tavrel
{
namespace
{
// The end of the story. The player can start again with everything he has collected, and gets a star for it.
class PrestigePopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnEvent(const ScreenEvent& event) override;

    void Ask();
    void BeginAnew();
};

const RegisterScreen<PrestigePopup> registration(PopupPrestigeUnlock);

// The reward for the next star; after the last one it repeats
const PrestigeReward& GetNextReward()
{
    const auto& rewards = GameProperties::Get().prestigeRewards;
    // The prestige count is the index: 0 takes the first entry, and with 3 entries a count of 5
    // takes index 2. The table needs at least one entry, because the upper bound of std::clamp
    // must not be below the lower one.
    return rewards[size_t(std::clamp(GetProfile()->story.GetPrestige(), 0, int(rewards.size()) - 1))];
}

// The player is back on the first level, whose reward is there at once. Null if it has none for him.
const Reward* GetFirstLevelReward()
{
    const auto& levels = GetMetaTables()->xpLevels;
    // An amount of 0 counts as no reward. The pointer leads into the meta tables, so the caller
    // doesn't own it.
    return !levels.empty() && levels[0].rewards[1].amount > 0 ? &levels[0].rewards[1] : nullptr;
}

void PrestigePopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    const auto& icons = GameProperties::Get().prestigeIcons;
    const int next = GetProfile()->story.GetPrestige() + 1;
    // `next` counts from 1 and the icons from 0. With 5 icons, a `next` of 7 keeps the last icon,
    // index 4, and the number 7 beside it tells the stars apart.
    const Picture& star = icons[size_t(std::clamp(next, 1, int(icons.size())) - 1)];
    layout["ic_prestige"].SetPicture(star);
    layout["value_prestige"].SetText(next > int(icons.size()) ? Format("{0}", next) : AsciiString());
    // Only the first present is shown, though BeginAnew gives them all. It is copied because the
    // list is a temporary that is gone after this statement, and the list must not be empty.
    const Reward present = ListPresents(GetNextReward()).front();
    layout["reward_icon"].SetPicture(DescribeReward(present).icon);
    layout["reward_value"].SetText(present.amount > 1 ? FormatThousands(present.amount) : AsciiString());
    const Reward* levelReward = GetFirstLevelReward();
    layout["level_reward"].SetProperty("visible", levelReward != nullptr);
    if (levelReward)
    {
        layout["level_reward_icon"].SetPicture(DescribeReward(*levelReward).icon);
        layout["level_reward_value"].SetText(FormatThousands(levelReward->amount));
    }
    layout.FireTrigger(GetProfile()->story.IsPrestigeAvailable() ? "prestige_enable" : "prestige_disable");
}

void PrestigePopup::OnEvent(const ScreenEvent& event)
{
    if (event.Is("cancel_pressed"))
        Close();
    else if (event.Is("prestige_pressed") && GetProfile()->story.IsPrestigeAvailable())
        Ask();
    else if (event.Is("prestige_pressed_locked"))
    {
        const auto& labs = GetDefs<DefLab>();
        // The message names the last lab of the story, as the index runs from 0 to the count minus
        // 1.
        const DefLab* last = labs.GetStoryLab(labs.GetStoryLabCount() - 1);
        Screens().ShowMessage(Format(GetGameText("STICKER_ALBUM_LOCKED"), last ? GetGameText(last->name) : ""));
    }
}

void PrestigePopup::Ask()
{
    const DefLab* start = GetDefs<DefLab>().GetStoryLab(StoryProgress::FirstLabOfPrestige);
    const int levelOfEvents = GetOpeningLevel(GameSection::Factory);
    // Only the second button starts the reset; after another answer the profile stays as it is.
    InfoPopup::Ask({.title = GetGameText("PRESTIGE_TITLE"),
                    .message = Format(GetGameText("PRESTIGE_SURE"), start ? GetGameText(start->name) : AsciiString(),
                                      levelOfEvents),
                    .button1 = {GetGameText("NO")},
                    .button2 = {GetGameText("YES")},
                    .canBeClosed = true},
                   [this](InfoPopup::Answer answer)
                   {
                       if (answer == InfoPopup::Answer::Button2)
                           BeginAnew();
                   });
}

void PrestigePopup::BeginAnew()
{
    // Read before the reset, so that these are the presents for the prestige count the popup has
    // shown.
    const std::vector<Reward> presents = ListPresents(GetNextReward());
    PlayerProfile& profile = *GetProfile();
    profile.PrestigeReset();
    profile.energy.Add(GetMetaTables()->energy.max, EarnReason::LevelRewards); // so that the player can fly at once
    // The star comes first in the list. Its amount is the prestige count after the reset, not a
    // number of stars to add.
    std::vector<Reward> rewards{{RewardType::Prestige, {}, profile.story.GetPrestige()}};
    rewards.insert(rewards.end(), presents.begin(), presents.end());
    if (const Reward* levelReward = GetFirstLevelReward())
        rewards.push_back(*levelReward);
    GiveRewards(rewards, RewardSource::Prestige);
    Close();
    GameScreenManager& screens = GameScreenManager::GetInstance();
    // GetScreen is asked only if the main screen is open or pending. Otherwise `menu` is null and
    // opening the screen below is enough.
    if (ScreenBase* menu = screens.IsOpenOrPending(CanvasMain) ? screens.GetScreen(CanvasMain) : nullptr)
        menu->EnterAgain(); // to show the player's new state
    screens.Open(CanvasMain);
}
}
}
