#pragma once

#include "game/screens/base/ScreenBase.h"
#include "game/screens/gear/SkinPage.h"

namespace Tavrel
{
struct SkinsRequest
{
    bool isForJetpacks = false; // opens with this page
};

// The wardrobe, with one page for the hero's skins and one for the jetpacks'. Pressing a card tries the skin on; the
// button below the hero then wears it, sells it, or says how to get it.
class SkinsScreen final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

    // For the purchase popup. At most one of them is set.
    const DefHeroSkin* GetSelectedHeroSkin() const;
    const DefJetpackSkin* GetSelectedJetpackSkin() const;
    void RefreshSoon() { isRefreshDue = true; } // after a purchase: when its reward covers the screen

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
    void ShowWorn();
    void ShowOutfit();
    void ShowInfo();
    void ShowInfoInCell(const SkinPage& page, const Cell& cell);

    void FillList();
    void ShowWornCell();
    void FillCell(const SkinPage& page, const Cell& cell);
    void FillCells();
    void Refresh();

    void Try(const AsciiString& id);
    void Take(const DefSkin& skin);
    void Wear();
    void Buy();
    void ExplainPrice();
    void ExplainHowToGet();
    void OpenOffer(const DefSkin& skin);
    void ScrollTo(const AsciiString& id);
    bool ChangeFilters(const ScreenEvent& event);

    SkinPage heroes{SkinPage::Heroes};
    SkinPage jetpacks{SkinPage::Jetpacks};
    bool isForJetpacks = false; // otherwise the heroes' page is shown
    std::vector<Cell> cells;    // cells of the current page
    bool isRefreshDue = false;
    bool areGiftsOpen = false;
};
}
