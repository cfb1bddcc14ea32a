#include "game/defs/DefFactory.h"
#include "game/defs/MetaTables.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/factory/FactoryScreen.h"
#include "game/screens/factory/FactoryTerms.h"
#include "game/services/AnalyticsRecorder.h"

namespace Tavrel
{
namespace
{
// The errands of which the player may take one.
class FactoryQuestsPopup final : public ScreenBase
{
public:
    FactoryQuestsPopup() : ScreenBase(PopupFactoryQuest) {}

private:
    void OnEnterRunning() override;
    void OnLanguageChanged() override { FillList(); }
    void OnEvent(const ScreenEvent& event) override;

    void FillList();
    void AddQuest(int slot, const DefFactoryQuest& quest, const FactoryQuestMeta& meta);
    void ShowDuration(const AsciiString& element, float hours);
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
    ClearPages("swipie_quests");
    for (int slot = 0; slot < Slots; ++slot)
    {
        const DefFactoryQuest* quest = GetProfile()->factory.quests.GetSlot(slot).quest.Get();
        if (const FactoryQuestMeta* meta = GetMetaTables()->FindFactoryQuest(quest))
            AddQuest(slot, *quest, *meta);
    }
}

void FactoryQuestsPopup::AddQuest(int slot, const DefFactoryQuest& quest, const FactoryQuestMeta& meta)
{
    const AsciiString page = AddPage("swipie_quests");
    const auto in = [&page](const char* name) { return JoinElementPath(page, name); };
    SetUserData(in("button_accept"), Format("{0}", slot));
    SetTextByKey(in("quest_name"), quest.name);
    SetTextByKey(in("quest_description"), quest.description);
    SetTexture(in("quest_icon"), quest.icon.texture, quest.icon.atlas);
    ShowDuration(in("time_complete_value"), meta.hours);
    SetTexture(in("reward_icon"), GetRewardIcon(meta.rewardType), "art/textures/velloui/atlas_reward.atlas");
    SetText(in("reward_value"), Format("{0}", meta.amount));
}

void FactoryQuestsPopup::ShowDuration(const AsciiString& element, float hours)
{
    if (hours < 1)
        SetTextByKey(element, "UNIT_MINUTE", int(hours * 60));
    else
        SetTextByKey(element, "UNIT_HOUR", int(hours));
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
    GetAnalytics().SendQuestActivated(GetRunningQuestId());
    if (auto* factory = static_cast<FactoryScreen*>(screens.GetScreen(CanvasFactory)))
        factory->RefreshQuests();
    Close();
}
}
}
