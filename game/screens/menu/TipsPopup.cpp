/*
 * Shows the group of tips that the request names and fills in the texts about the boss rush.
 * Entering fires the group's "enable_tip" trigger and leaving fires "disable_tip" on the same
 * element, so OnEnterRunning() has to set it first.
 */
#include "game/screens/menu/TipsPopup.h"

#include "game/defs/DefBossRush.h"
#include "game/screens/base/GameScreenManager.h"

namespace Tavrel
{
namespace
{
// Help for the screen that was open: the layout has a group of tips for each.
class TipsPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    void OnEnterRunning() override;
    void OnExitRunning() override { group.FireTrigger("disable_tip"); }
    void OnLanguageChanged() override { ShowBossRushTips(); }

    void ShowBossRushTips();

    Element group;
};

const RegisterScreen<TipsPopup> registration(PopupTips);

void TipsPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    group = layout[GetRequest<TipsRequest>().group];
    group.FireTrigger("enable_tip");
    ShowBossRushTips();
}

void TipsPopup::ShowBossRushTips()
{
    // Code sets these texts whichever group is shown, and again after a change of language. The
    // numbers come from the rules, so the tip follows changes to them.
    const auto& rules = GetDefs<DefBossRushBoss>();
    layout["br_info_1"].SetTextByKey("BR_INFO_POPUP_1");
    layout["br_info_2"].SetTextByKey("BR_INFO_POPUP_2", rules.initialLives, rules.numWavesRecoverLife, rules.maxLives);
    layout["br_info_3"].SetTextByKey("BR_INFO_POPUP_3");
    layout["br_info_4"].SetTextByKey("BR_INFO_POPUP_4");
}
}
}
