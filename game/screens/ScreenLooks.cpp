#include "game/app/PlayerProfile.h"
#include "game/defs/DefSprite.h"
#include "game/screens/ScreenBase.h"

// What several menus show alike: the hero as he is dressed, and the room behind them.
namespace Tavrel
{
// He carries his jetpack: it is a part of his skeleton that the skin names.
void ScreenBase::ShowHero(const AsciiString& element, const DefHeroSkin* heroSkin, const DefJetpackSkin* jetpackSkin)
{
    const PlayerProfile& profile = *GetProfile();
    heroSkin = profile.ResolveHeroSkin(heroSkin);
    if (!jetpackSkin)
        jetpackSkin = profile.GetJetpackSkin();
    if (!heroSkin || !heroSkin->sprite)
        return;
    AsciiString worn = heroSkin->sprite->skin;
    if (jetpackSkin && jetpackSkin->showsBar && jetpackSkin->sprite)
        worn = worn.IsEmpty() ? jetpackSkin->sprite->skin : worn + "+" + jetpackSkin->sprite->skin.View();
    SetSkeleton(element, heroSkin->sprite->filename, heroSkin->sprite->filenameSkel);
    SetSkeletonSkin(element, worn);
}

void ScreenBase::ShowEventBackground()
{
    const DefEvent* event = GetProfile()->GetCurrentEvent();
    SetTexture("bg_main_menu", event ? event->mainMenuBack.texture : AsciiString(),
               event ? event->mainMenuBack.atlas : AsciiString());
}
}
