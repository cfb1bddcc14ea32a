#pragma once

#include "game/screens/base/ScreenBase.h"
#include "game/screens/gear/SkinPage.h"

namespace Tavrel
{
struct SkinsRequest
{
    bool isForJetpacks = false; // the page that is shown first
};

// The wardrobe: a page of cards for the hero's skins, and one for those of his jetpack. A card that is pressed is tried
// on; the button below the hero wears it, buys it, or tells how to get it.
class SkinsScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    // For who sells skins; one at most is tried on
    const DefHeroSkin* GetSelectedHeroSkin() const;
    const DefJetpackSkin* GetSelectedJetpackSkin() const;
    void RefreshSoon() { isRefreshDue = true; } // the player has got one

private:
    struct Cell
    {
        const DefSkin* skin;
        Element element;
    };

    void OnEnterRunning() override;
    void OnExitRunning() override;
    void OnUpdateRunning(float seconds, float stateTime) override;
    void OnLanguageChanged() override;
    void OnEvent(const ScreenEvent& event) override;

    SkinPage& GetPage() { return isForJetpacks ? jetpacks : heroes; }
    void ShowPage(bool isItForJetpacks);
    void ShowFilters();
    void ShowChoice();
    void ShowWay(const SkinPage& page, const DefSkin& skin);

    void FillList();
    void FillCell(const SkinPage& page, const Cell& cell);
    void Refresh();

    void Try(const AsciiString& id);
    void Wear();
    void Buy();
    void TellHowToGet();
    void OpenOffer(const DefSkin& skin);
    void ScrollTo(const AsciiString& id);
    bool ChangeFilters(const ScreenEvent& event);

    SkinPage heroes{SkinPage::Heroes};
    SkinPage jetpacks{SkinPage::Jetpacks};
    bool isForJetpacks = false; // the page that is shown
    std::vector<Cell> cells;    // of the page that is shown
    bool isRefreshDue = false;
    bool isPromotionOpen = false;
};
}
