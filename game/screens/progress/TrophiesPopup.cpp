#include "game/defs/DefCollection.h"
#include "game/profile/PlayerProfile.h"
#include "game/screens/base/GameScreenManager.h"
#include "game/screens/base/MenuRequest.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace Tavrel
{
namespace
{
// The cupboard of trophies: two shelves, and one trophy large beside them.
class TrophiesPopup final : public ScreenBase
{
public:
    TrophiesPopup() : ScreenBase(PopupTrophies) {}

private:
    struct Cell
    {
        AsciiString name;
        AsciiString path;
        const DefTrophy* trophy;
    };

    void OnEnterRunning() override;
    void OnLanguageChanged() override { RefreshViewer(); }
    void OnEvent(const ScreenEvent& event) override;

    void FillShelves();
    void AddTrophy(const AsciiString& column, const DefTrophy& trophy);
    void RefreshViewer();
    void ShowInViewer(const DefTrophy& trophy);
    void ScrollTo(const Cell& cell) { GoToPage("swipie_trophies_row", int(&cell - cells.data()) % Columns); }

    static constexpr int Columns = 7;
    static constexpr int Shelves = 2;

    std::vector<Cell> cells; // shelf by shelf
    const DefTrophy* selected = nullptr;
};

const RegisterScreen<TrophiesPopup> registration(PopupTrophies);

// Beside each trophy's picture lies one of the same name for those still to win.
AsciiString GetPicture(const DefTrophy& trophy, bool isUnlocked)
{
    const std::string_view won = trophy.icon.texture.View();
    return isUnlocked ? trophy.icon.texture : Format("{0}_locked.tex", AsciiString(won.substr(0, won.rfind('.'))));
}

void TrophiesPopup::OnEnterRunning()
{
    ScreenBase::OnEnterRunning();
    selected = GetDefs<DefTrophy>().FindById(std::exchange(MenuRequest::GetInstance().trophy, {}).View());
    FillShelves();
    const auto cell = std::find_if(cells.begin(), cells.end(), [this](const Cell& c) { return c.trophy == selected; });
    if (cell != cells.end())
        ScrollTo(*cell);
    RefreshViewer();
}

void TrophiesPopup::FillShelves()
{
    cells.clear();
    ClearPages("swipie_trophies_row");
    std::vector<AsciiString> columns;
    for (int i = 0; i < Columns; ++i)
    {
        columns.push_back(JoinElementPath(AddPage("swipie_trophies_row"), "swipie_trophies"));
        ClearPages(columns.back());
    }
    for (const DefTrophy& trophy : GetDefs<DefTrophy>())
        if (cells.size() < size_t(Columns * Shelves))
            AddTrophy(columns[cells.size() % Columns], trophy);
    for (size_t place = cells.size(); place < size_t(Columns * Shelves); ++place)
    {
        const AsciiString& column = columns[place % Columns];
        FireTrigger(JoinElementPath(JoinElementPath(column, AddPage(column)), "set_hidden"));
    }
}

void TrophiesPopup::AddTrophy(const AsciiString& column, const DefTrophy& trophy)
{
    const bool isUnlocked = GetProfile()->identity.trophies.IsUnlocked(&trophy);
    const AsciiString name = AddPage(column);
    const AsciiString path = JoinElementPath(column, name);
    SetTexture(JoinElementPath(path, "trophy_icon"), GetPicture(trophy, isUnlocked), trophy.icon.atlas);
    FireTrigger(JoinElementPath(path, isUnlocked ? "set_unlocked" : "set_locked"));
    SetUserData(path, name);
    cells.push_back({name, path, &trophy});
    if (!selected && isUnlocked)
        selected = &trophy;
}

void TrophiesPopup::RefreshViewer()
{
    for (const Cell& cell : cells)
        FireTrigger(JoinElementPath(cell.path, cell.trophy == selected ? "set_selected" : "set_unselected"));
    if (selected)
        ShowInViewer(*selected);
    else
    {
        SetText("trophy_name", {});
        SetTextByKey("trophy_desc", "TROPHY_NONE_YET");
    }
    FireTrigger(selected && GetProfile()->identity.trophies.IsUnlocked(selected) ? "set_selected_viewer"
                                                                                 : "set_locked_viewer");
}

void TrophiesPopup::ShowInViewer(const DefTrophy& trophy)
{
    SetTextByKey("trophy_name", trophy.name);
    SetTextByKey("trophy_desc", trophy.description);
    SetSkeleton("trophy_spine", trophy.spineAtlas, trophy.spineSkeleton);
    SetSkeletonAnimation("trophy_spine", trophy.spineAnim);
}

void TrophiesPopup::OnEvent(const ScreenEvent& event)
{
    const auto cell =
        std::find_if(cells.begin(), cells.end(), [&event](const Cell& c) { return c.name == event.inheritedUserData; });
    if (cell == cells.end())
        return;
    if (event.Is("trophy_pressed"))
    {
        selected = cell->trophy;
        RefreshViewer();
    }
    else if (event.Is("trophy_focus"))
        ScrollTo(*cell);
}
}
}
