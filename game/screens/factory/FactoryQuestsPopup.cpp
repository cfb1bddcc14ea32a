/*
 * Lists the quests waiting in the profile's slots, one page each, and starts the one whose button
 * is pressed. FillList builds the pages and AddQuest stores the slot number on the accept button.
 * The press event carries that number back to Accept, which changes the profile, updates the
 * factory screen if it can be found and closes the popup.
 */
#include "game/defs/DefFactory.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/Factory.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/factory/FactoryScreen.h"
#include "game/services/AnalyticsRecorder.h"

namespace Tavrel
{
namespace
{
// Offers quests. The player can accept one at a time.
class FactoryQuestsPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnLanguageChanged() override { FillList(); }
    void OnEvent(const ScreenEvent& event) override;

    void FillList();
    void AddQuest(int slot, const DefFactoryQuest& quest, const FactoryQuestMeta& meta);
    void Accept(int slot);
};

const RegisterScreen<FactoryQuestsPopup> registration(PopupFactoryQuest);

constexpr int Slots = 3;

const char* GetRewardIcon(RewardType type)
{
    switch (type)
    {
    case RewardType::Gold: return "icon_coin_big.tex";
    case RewardType::HC: return "icon_gems_big.tex";
    case RewardType::GachaToken: return "icon_gacha_token_big.tex";
    case RewardType::Blueprint: return "icon_blueprint.tex";
    case RewardType::Energy: return "icon_energy.tex";
    default: return "";
    }
}

void FactoryQuestsPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    FillList();
}

void FactoryQuestsPopup::FillList()
{
    layout["swipie_quests"].ClearPages();
    // A slot without a known quest gets no page, so page and slot numbers can differ: with slot 0
    // empty, the first page belongs to slot 1. This is why the button stores the slot. The quest
    // is dereferenced only once its metadata has been found.
    for (int slot = 0; slot < Slots; ++slot)
    {
        const DefFactoryQuest* quest = GetProfile()->factory.quests.GetSlot(slot).quest.Get();
        if (const FactoryQuestMeta* meta = GetMetaTables()->FindFactoryQuest(quest))
            AddQuest(slot, *quest, *meta);
    }
}

void FactoryQuestsPopup::AddQuest(int slot, const DefFactoryQuest& quest, const FactoryQuestMeta& meta)
{
    const Element page = layout["swipie_quests"].AddPage();
    page["button_accept"].SetUserData(Format("{0}", slot));
    page["quest_name"].SetText(quest.name);
    page["quest_description"].SetText(quest.description);
    page["quest_icon"].SetPicture(quest.icon);
    // Times under an hour are shown in minutes: 0.5 hours gives 30 with UNIT_MINUTE, 8 hours gives
    // 8 with UNIT_HOUR.
    const bool isShort = meta.hours < 1;
    page["time_complete_value"].SetTextByKey(isShort ? "UNIT_MINUTE" : "UNIT_HOUR",
                                             int(isShort ? meta.hours * 60 : meta.hours));
    page["reward_icon"].SetTexture(GetRewardIcon(meta.rewardType), "art/textures/velloui/atlas_reward.atlas");
    page["reward_value"].SetText(Format("{0}", meta.amount));
}

void FactoryQuestsPopup::OnEvent(const ScreenEvent& event)
{
    if (event.Is("accept_pressed"))
        Accept(event.inheritedUserData.ToInt());
}

void FactoryQuestsPopup::Accept(int slot)
{
    GameScreenManager& screens = GameScreenManager::GetInstance();
    if (GetProfile()->factory.quests.GetRunning())
        return screens.ShowMessage(GetGameText("FACTORY_BUSY"));
    GetProfile()->factory.quests.Accept(slot);
    // This must follow Accept, because GetRunningId names the new quest only once it is running.
    GetAnalytics().SendQuestActivated(GetProfile()->factory.quests.GetRunningId());
    if (auto* factory = screens.Find<FactoryScreen>())
        factory->RefreshQuests();
    Close();
}
}
}
