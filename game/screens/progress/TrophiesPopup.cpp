/*
 * Fills a popup with up to 14 trophies, as a row of columns that each hold one page per shelf, and
 * keeps one trophy selected for the viewer. A cell's index in cells links the parts: it decides
 * the column, goes into the element's user data and comes back with the events. On entering, the
 * shelves have to be filled before the selection is looked up, since filling them can choose the
 * trophy.
 */
#include "game/screens/progress/TrophiesPopup.h"

#include "game/defs/DefCollection.h"
#include "game/profile/PlayerProfile.h"
#include "game/profile/parts/PlayerIdentity.h"
#include "game/screens/base/GameScreenManager.h"

#include <algorithm>
#include <vector>

namespace Tavrel
{
namespace
{
// The trophy cabinet: two shelves, and a large view of the selected trophy
class TrophiesPopup final : public ScreenBase
{
public:
    using ScreenBase::ScreenBase;

private:
    struct Cell
    {
        Element element;
        const DefTrophy* trophy;
    };

    void OnEnterRunning() override;
    void OnLanguageChanged() override { RefreshViewer(); }
    void OnEvent(const ScreenEvent& event) override;

    void FillShelves();
    void AddTrophy(const Element& column, const DefTrophy& trophy);
    void RefreshViewer();
    void ShowInViewer(const DefTrophy& trophy);
    // The index comes from the address, so the cell must be an element of cells and not a copy.
    // Index 9 gives page 2.
    void ScrollTo(const Cell& cell) { layout["swipie_trophies_row"].GoToPage(int(&cell - cells.data()) % Columns); }

    static constexpr int Columns = 7;
    static constexpr int Shelves = 2;

    std::vector<Cell> cells; // shelf by shelf
    const DefTrophy* selected = nullptr;
};

const RegisterScreen<TrophiesPopup> registration(PopupTrophies);

void TrophiesPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    selected = GetRequest<TrophiesRequest>().trophy;
    FillShelves();
    const auto cell = std::find_if(cells.begin(), cells.end(), [this](const Cell& c) { return c.trophy == selected; });
    if (cell != cells.end())
        ScrollTo(*cell);
    RefreshViewer();
}

void TrophiesPopup::FillShelves()
{
    // cells.size() serves as the running index below, so it has to begin at 0.
    cells.clear();
    layout["swipie_trophies_row"].ClearPages();
    std::vector<Element> columns;
    for (int i = 0; i < Columns; ++i)
    {
        columns.push_back(layout["swipie_trophies_row"].AddPage()["swipie_trophies"]);
        columns.back().ClearPages();
    }
    for (const DefTrophy& trophy : GetDefs<DefTrophy>())
        if (cells.size() < size_t(Columns * Shelves))
            AddTrophy(columns[cells.size() % Columns], trophy);
    // Hidden pages fill the places left over, so that each column has two. With 10 trophies,
    // places 10 to 13 go to columns 3 to 6.
    for (size_t place = cells.size(); place < size_t(Columns * Shelves); ++place)
        columns[place % Columns].AddPage().FireTrigger("set_hidden");
}

void TrophiesPopup::AddTrophy(const Element& column, const DefTrophy& trophy)
{
    const bool isUnlocked = GetProfile()->identity.trophies.IsUnlocked(&trophy);
    const Element cell = column.AddPage();
    // A locked trophy without a locked texture shows its own icon; the atlas is the same in both
    // cases.
    const bool hasOwnIcon = isUnlocked || trophy.lockedTexture.IsEmpty();
    cell["trophy_icon"].SetTexture(hasOwnIcon ? trophy.icon.texture : trophy.lockedTexture, trophy.icon.atlas);
    cell.FireTrigger(isUnlocked ? "set_unlocked" : "set_locked");
    cell.SetUserData(Format("{0}", cells.size()));
    cells.push_back({cell, &trophy});
    // Only without a requested trophy does the first unlocked one become the selection.
    if (!selected && isUnlocked)
        selected = &trophy;
}

void TrophiesPopup::RefreshViewer()
{
    for (const Cell& cell : cells)
        cell.element.FireTrigger(cell.trophy == selected ? "set_selected" : "set_unselected");
    if (selected)
        ShowInViewer(*selected);
    layout.FireTrigger(selected ? "set_trophy_named" : "set_trophy_nameless");
    layout.FireTrigger(selected && GetProfile()->identity.trophies.IsUnlocked(selected) ? "set_selected_viewer"
                                                                                        : "set_locked_viewer");
}

void TrophiesPopup::ShowInViewer(const DefTrophy& trophy)
{
    layout["trophy_name"].SetText(trophy.name);
    const bool isUnlocked = GetProfile()->identity.trophies.IsUnlocked(&trophy);
    // A locked trophy shows its hint, if it has one, in place of the description.
    layout["trophy_desc"].SetText(isUnlocked || trophy.hint.IsEmpty() ? trophy.description : trophy.hint);
    layout["trophy_spine"].SetSkeleton(trophy.spineAtlas, trophy.spineSkeleton);
    layout["trophy_spine"].SetSkeletonAnimation(trophy.spineAnim);
}

void TrophiesPopup::OnEvent(const ScreenEvent& event)
{
    // A negative number turns into a huge size_t, so the one comparison with cells.size() refuses
    // it too.
    const auto index = size_t(event.inheritedUserData.ToInt());
    if (event.Is("trophy_pressed") && index < cells.size())
    {
        selected = cells[index].trophy;
        RefreshViewer();
    }
    else if (event.Is("trophy_focus") && index < cells.size())
        ScrollTo(cells[index]);
}
}
}
