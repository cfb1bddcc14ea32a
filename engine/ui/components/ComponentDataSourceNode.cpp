#include "engine/ui/components/ComponentDataSourceNode.h"

#include "engine/entity/DataSourceSchema.h"
#include "engine/ui/components/NearestDataSource.h"

namespace Tavrel::VelloUI
{
namespace
{
const RegisterComponentType<ComponentDataSourceNode, ComponentVisual> registration("ComponentDataSourceNode",
                                                                                   {.isDrawn = TakesPart::No});
}

class ComponentDataSourceNode::Provider : public DataSourceProvider
{
public:
    explicit Provider(const ComponentDataSourceNode& owner) : owner(owner) {}

    DataSource* GetDataSource() override
    {
        DataSourceProvider* origin = owner.FindOrigin();
        return origin ? origin->GetDataSource() : nullptr;
    }
    const Json::Value& GetValue() override
    {
        DataSourceProvider* origin = owner.FindOrigin();
        return origin ? owner.path.Resolve(origin->GetValue()) : Json::Value::nullSingleton();
    }

private:
    const ComponentDataSourceNode& owner;
};

ComponentDataSourceNode::ComponentDataSourceNode() : provider(MakeSmart<Provider>(*this)) {}

ComponentDataSourceNode::~ComponentDataSourceNode() = default;

// A caret in its own path refers to a node further up, never to itself.
DataSourceProvider* ComponentDataSourceNode::FindOrigin() const
{
    if (path.source.IsEmpty())
        return nullptr;
    return path.source == "^" ? ComponentVisual::FindDataSource(path.source) : FindDataSource(path.source);
}

DataSourceProvider* ComponentDataSourceNode::FindDataSource(const AsciiString& name) const
{
    if (name == "^")
        return FindOrigin() ? provider.Get() : nullptr;
    return ComponentVisual::FindDataSource(SkipNearest(name));
}

std::vector<std::pair<AsciiString, DataSourceProvider*>> ComponentDataSourceNode::GetDataSources() const
{
    return AddNearest(ComponentVisual::GetDataSources(), provider.Get());
}

bool ComponentDataSourceNode::GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const
{
    if (!key.EqualsNoCase(std::string_view("SubDataSource")))
        return false;
    for (const auto& [name, source] : ComponentVisual::GetDataSources())
    {
        DataSourcePath place;
        place.source = name;
        DataSourceSchema(source->GetValue()).AddMemberPaths(place, &DataSourceSchema::HasContent, values);
    }
    return true;
}

void ComponentDataSourceNode::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (&property != &dataSourcePath)
        return;
    path = DataSourcePath(dataSourcePath->View());
    WatchDataSource("^", provider.Get());
    MarkDataBindingsDirty();
}

// Called whenever the origin has changed. The components below notice the new version in the next frame.
void ComponentDataSourceNode::RefreshDataBindings()
{
    ComponentVisual::RefreshDataBindings();
    if (!path.IsEmpty())
        WatchDataSource(path.source, FindOrigin());
    provider->BumpVersion();
}
}
