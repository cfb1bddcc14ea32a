/*
 * Turns the credits file into rows of a data source and shows them in a scrolling popup. The
 * constructor reads the file, so the rows are in place before the popup runs. Entering then only
 * greets with the hero and rewinds the list.
 */
#include "engine/core/XmlFile.h"
#include "engine/entity/DataSource.h"
#include "engine/ui/components/ComponentCredits.h"
#include "game/screens/base/GameScreenManager.h"

namespace Tavrel
{
namespace
{
constexpr const char* White = "255,255,255,255";

// The keys are the ones that the layout's rows are bound to, so they have to change together with
// it.
Json::Value MakeRow(const AsciiString& name, const AsciiString& colour, const Json::Value& isKey)
{
    Json::Value row;
    row["name"] = name.CString();
    row["colour"] = colour.CString();
    row["localiseText"] = isKey;
    return row;
}

// A credit without a colour becomes white. For "localise" only its presence counts, not its value.
Json::Value ReadRow(const TiXmlElement& credit)
{
    const AsciiString colour = XmlFile::GetAttribute(credit, "colour");
    return MakeRow(XmlFile::GetText(credit), colour.IsEmpty() ? White : colour,
                   credit.Attribute("localise") != nullptr);
}

// Gives the layout a row for each line of the file, with gaps between and after the blocks.
void LoadCredits()
{
    constexpr int GapsAtEnd = 16; // so that the last names scroll out of sight
    const Json::Value gap = MakeRow({}, White, "false");

    TiXmlDocument document;
    // Without a readable file the data source keeps what it had.
    if (!XmlFile::Load("xml/credits.xml", document) || !document.RootElement())
        return;
    // Built anew and set as a whole, so opening the popup again doesn't double the names. Two
    // blocks of 3 and 2 credits give 3 + 1 + 2 + 1 + 16 = 23 rows.
    Json::Value rows(Json::arrayValue);
    for (const TiXmlElement& block : XmlFile::Children(*document.RootElement()))
    {
        if (!XmlFile::IsNamed(block, "block"))
            continue;
        for (const TiXmlElement& credit : XmlFile::Children(block))
            if (XmlFile::IsNamed(credit, "credit"))
                rows.append(ReadRow(credit));
        rows.append(gap);
    }
    for (int i = 0; i < GapsAtEnd; ++i)
        rows.append(gap);
    VelloUI::DataSource::GetOrCreate("zv2_credits")->Edit().Child("allRows").Set(rows);
}

// Names of those who made the game, scrolling by
class CreditsPopup final : public ScreenBase
{
public:
    explicit CreditsPopup(ScreenId id) : ScreenBase(id) { LoadCredits(); }

private:
    void OnEnterRunning() override
    {
        ScreenBase::OnEnterRunning();
        ShowHero(layout["spine_telmo"]);
        // The component is looked up by name and may be of another type, so the cast is checked
        // before the list goes back to its start.
        flow.Change(GetId(), "credits",
                    [](Component& found)
                    {
                        if (auto* credits = GameCore::Cast<ComponentCredits>(&found))
                            credits->ResetScrollPosition();
                    });
    }
};

const RegisterScreen<CreditsPopup> registration(PopupCredits);
}
}
