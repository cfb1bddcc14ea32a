#include "engine/ui/components/ComponentDataSourceNode.h"

#include "engine/ui/core/DataSourceSchema.h"

namespace Tavrel::VelloUI
{
namespace
{
constexpr char Caret = '^';

const RegisterComponentType<ComponentDataSourceNode, ComponentVisual> registration("ComponentDataSourceNode",
                                                                                   {.isDrawn = TakesPart::No});

void AddPaths(const DataSourceSchema& schema, DataSourcePath& path, std::vector<AsciiString>& values)
{
    for (const auto& [name, member] : schema.GetMembers())
    {
        path.members.push_back(name);
        if (member.HasContent())
            values.push_back(path.ToString());
        AddPaths(member, path, values);
        path.members.pop_back();
    }
}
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

// In the node's own path "^^" stands for the node around it, as it does for the components below. A single caret would
// be the node itself, and means the one around it, too.
DataSourceProvider* ComponentDataSourceNode::FindOrigin() const
{
    if (path.source.IsEmpty())
        return nullptr;
    return path.source.GetLength() == 1 ? ComponentVisual::FindDataSource(path.source) : FindDataSource(path.source);
}

DataSourceProvider* ComponentDataSourceNode::FindDataSource(const AsciiString& source) const
{
    const std::string_view name = source.View();
    if (!name.starts_with(Caret))
        return ComponentVisual::FindDataSource(source);
    if (name.size() == 1)
        return FindOrigin() ? provider.Get() : nullptr;
    return name[1] == Caret ? ComponentVisual::FindDataSource(name.substr(1)) : nullptr;
}

std::vector<std::pair<AsciiString, DataSourceProvider*>> ComponentDataSourceNode::GetDataSources() const
{
    auto sources = ComponentVisual::GetDataSources();
    for (auto& [name, source] : sources)
        if (name.View().starts_with(Caret))
            name = AsciiString(std::string(1, Caret).append(name.View()));
    sources.emplace_back(std::string_view(&Caret, 1), provider.Get());
    return sources;
}

// The components below look again when the provider's version has changed.
void ComponentDataSourceNode::RefreshDataBindings()
{
    ComponentVisual::RefreshDataBindings();
    if (path.source.IsEmpty())
        return;
    if (DataSourceProvider* origin = FindOrigin())
        WatchDataSource(*origin);
    provider->BumpVersion();
}

bool ComponentDataSourceNode::GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const
{
    if (!key.EqualsNoCase(std::string_view("SubDataSource")))
        return false;
    for (const auto& [name, source] : ComponentVisual::GetDataSources())
    {
        DataSourcePath place;
        place.source = name;
        AddPaths(DataSourceSchema(source->GetValue()), place, values);
    }
    return true;
}

void ComponentDataSourceNode::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    ComponentVisual::OnPropertyChanged(property);
    if (&property != &dataSourcePath)
        return;
    path = DataSourcePath(dataSourcePath->View());
    WatchDataSource(*provider); // so that its bindings are looked after
    MarkDataBindingsDirty();
}
}
