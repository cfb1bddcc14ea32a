#include "game/profile/parts/Wardrobe.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/gear/SkinPage.h"

namespace Tavrel
{
namespace
{
// Tells the player once that he has enough skins, for the hero or the jetpack, to get a random one in each run.
class RandomSkinUnlockPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    void OnBack() override
    {
        if (!ShowNext())
            ScreenBase::OnBack();
    }

private:
    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        if (!ShowNext())
            Close();
    }

    bool ShowNext() // false if there is nothing left to tell
    {
        PlayerProfile& profile = *GetProfile();
        struct
        {
            const char* trigger;
            int skins;
            bool& isKnown;
        } const news[] = {
            {"set_hero_skin", profile.wardrobe.CountHeroSkins(), profile.wardrobe.isRandomHeroSkinDiscovered},
            {"set_jetpack_skin", profile.wardrobe.CountJetpackSkins(), profile.wardrobe.isRandomJetpackSkinDiscovered},
        };
        for (const auto& [trigger, skins, isKnown] : news)
        {
            if (isKnown || skins < SkinPage::SkinsForRandomOne)
                continue;
            isKnown = true;
            profile.RequestSave();
            layout.FireTrigger(trigger);
            return true;
        }
        return false;
    }
};

const RegisterScreen<RandomSkinUnlockPopup> registration(PopupRandomSkinUnlock);
}
}
