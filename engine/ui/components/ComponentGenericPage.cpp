/*
 * Gives the components on a page access to the one list entry that the page stands for, and
 * switches parts of the page off. The provider stores no data: each request looks up the array
 * among the ancestors and asks it for the entry at dataSourceIndex. The array calls OnDataChanged
 * when its choice of entries was made anew, which raises the provider's version.
 */
#include "engine/ui/components/ComponentGenericPage.h"

#include "engine/ui/components/ComponentGenericPageArray.h"
#include "engine/ui/components/NearestDataSource.h"
#include "engine/ui/core/UserInterfaceManager.h"

namespace Tavrel
{
namespace
{
const RegisterComponentType<ComponentGenericPage, ComponentVisual> registration("ComponentGenericPage",
                                                                                {.isDrawn = TakesPart::No});
}

class ComponentGenericPage::Provider : public VelloUI::DataSourceProvider
{
public:
    explicit Provider(const ComponentGenericPage& page) : page(page) {}

    VelloUI::DataSource* GetDataSource() override
    {
        const ComponentGenericPageArray* array = page.GetPageArray();
        return array ? array->GetPageDataSource() : nullptr;
    }
    const Json::Value& GetValue() override
    {
        const ComponentGenericPageArray* array = page.GetPageArray();
        return array ? array->GetPageEntry(page.dataSourceIndex) : Json::Value::nullSingleton();
    }

private:
    // Only a reference, so the page must outlive its provider.
    const ComponentGenericPage& page;
};

ComponentGenericPage::ComponentGenericPage() : provider(MakeSmart<Provider>(*this)) {}

ComponentGenericPage::~ComponentGenericPage() = default;

ComponentGenericPageArray* ComponentGenericPage::GetPageArray() const
{
    // With a negative index the search doesn't even start, so a page that no array has numbered
    // acts as a plain component, even inside an array.
    Component* ancestor = dataSourceIndex < 0 ? nullptr : GetUIParent();
    while (ancestor && !ancestor->IsKindOf<ComponentGenericPageArray>())
        ancestor = ancestor->GetUIParent();
    return static_cast<ComponentGenericPageArray*>(ancestor);
}

// Culling

bool ComponentGenericPage::IsEnabled() const { return culling != Culling::Enabled && ComponentVisual::IsEnabled(); }

void ComponentGenericPage::SetCulling(Culling newCulling)
{
    if (newCulling == culling)
        return;
    // IsEnabled depends on the culling as well as on the property, so it is compared before and
    // after the change. Listeners hear of "enabled" only if the result differs, for example not
    // when going from Updating to Visible.
    const bool wasEnabled = IsEnabled();
    culling = newCulling;
    HoldBack(culling != Culling::None, culling == Culling::Enabled || culling == Culling::Updating);
    if (IsEnabled() != wasEnabled)
        OnPropertyChanged(enabled);
}

// Data

void ComponentGenericPage::OnDataChanged() { provider->BumpVersion(); }

// Older files refer to the array by its path, newer ones by a caret.
bool ComponentGenericPage::IsPathOfArray(const AsciiString& name) const
{
    if (name.IndexOf('.') < 0)
        return false;
    const AsciiString root = UserInterfaceManager::GetInstance().GetRoot()->GetName();
    // The caller must have checked that there is an array. A name that starts with "$" is compared
    // as it is; others get the root's name in front.
    return GetPageArray()->GetFullPath().EqualsNoCase(name.StartsWith("$") ? name : root + "." + name);
}

VelloUI::DataSourceProvider* ComponentGenericPage::FindDataSource(const AsciiString& name) const
{
    if (!GetPageArray())
        return ComponentVisual::FindDataSource(name);
    if (name == "^" || IsPathOfArray(name))
        return provider.Get();
    return ComponentVisual::FindDataSource(SkipNearest(name));
}

std::vector<std::pair<AsciiString, VelloUI::DataSourceProvider*>> ComponentGenericPage::GetDataSources() const
{
    DataSources outer = ComponentVisual::GetDataSources();
    return GetPageArray() ? AddNearest(std::move(outer), provider.Get()) : outer;
}
}
