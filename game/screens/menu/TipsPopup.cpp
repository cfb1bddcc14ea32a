#include "game/defs/DefBossRush.h"
#include "game/screens/base/GameScreenManager.h"

namespace Tavrel
{
namespace
{
// What the player may want to know about the screen from which he has asked: a group of the layout for each of them.
class TipsPopup final : public ScreenBase
{
public:
    TipsPopup() : ScreenBase(PopupTips) {}

private:
    void OnEnterRunning() override;
    void OnExitRunning() override { FireTrigger(JoinElementPath(group, "disable_tip")); }
    void OnLanguageChanged() override { ShowBossRushTips(); }

    void ShowBossRushTips();

    AsciiString group;
};

const RegisterScreen<TipsPopup> registration(PopupTips);

constexpr const char* Groups[] = {"info_powerups", "info_missions",  "info_garage",     "info_factory",
                                  "info_gadgets",  "info_jetpacks",  "info_skins",      "info_arcade",
                                  "info_endless",  "info_events",    "info_minievents", "info_boss_rush",
                                  "info_stickers", "info_challenges"}; // by topic

void TipsPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    group = Groups[size_t(GameScreenManager::GetInstance().GetHelpTopic())];
    FireTrigger(JoinElementPath(group, "enable_tip"));
    ShowBossRushTips();
}

void TipsPopup::ShowBossRushTips()
{
    const auto& rules = GetDefs<DefBossRushBoss>();
    SetTextByKey("br_info_1", "BR_INFO_POPUP_1");
    SetTextByKey("br_info_2", "BR_INFO_POPUP_2", rules.initialLives, rules.maxLives, rules.numWavesRecoverLife);
    SetTextByKey("br_info_3", "BR_INFO_POPUP_3");
    SetTextByKey("br_info_4", "BR_INFO_POPUP_4");
}
}
}
