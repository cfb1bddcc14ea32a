#include "engine/ui/components/ComponentDataSource.h"

#include "engine/ui/components/ComponentScreen.h"

namespace Tavrel::VelloUI
{
namespace
{
constexpr const char* OverriddenByCode = "<overridden by code>";

const RegisterComponentType<ComponentDataSource, Component>
    registration("ComponentDataSource", {.isUpdated = TakesPart::No, .isDrawn = TakesPart::No});
}

class ComponentDataSource::Provider : public DataSourceProvider
{
public:
    explicit Provider(const ComponentDataSource& owner) : owner(owner) {}

    DataSource* GetDataSource() override { return owner.source.Get(); }
    const Json::Value& GetValue() override
    {
        return owner.source ? owner.source->GetRoot() : Json::Value::nullSingleton();
    }
    AsciiString GetName() const override { return owner.GetName(); }

private:
    const ComponentDataSource& owner;
};

ComponentDataSource::ComponentDataSource() : provider(MakeSmart<Provider>(*this)) {}

ComponentDataSource::~ComponentDataSource()
{
    if (source)
        source->changed.Remove({this, &ComponentDataSource::OnSourceChanged});
}

DataSourceProvider* ComponentDataSource::GetProvider() const { return source ? provider.Get() : nullptr; }

bool ComponentDataSource::CanBeChildOf(const GameCoreEntity& newParent) const
{
    return newParent.IsKindOf<ComponentScreen>();
}

void ComponentDataSource::OnPropertyChanged(UIPropertyMapEntryGeneric& property)
{
    Component::OnPropertyChanged(property);
    if (&property != &dataSource || dataSource.GetValue() == OverriddenByCode)
        return;
    const AsciiString name = dataSource;
    if (const SmartPtr<DataSource> named = DataSource::GetOrCreate(name); named != source)
    {
        SetDataSource(named);
        dataSource = name;
    }
}

void ComponentDataSource::SetDataSource(SmartPtr<DataSource> newSource)
{
    if (newSource == source)
        return;
    const bool wasUnknown = !source;
    if (source)
        source->changed.Remove({this, &ComponentDataSource::OnSourceChanged});
    source = std::move(newSource);
    dataSource = AsciiString(OverriddenByCode);
    if (source)
        source->changed.Add({this, &ComponentDataSource::OnSourceChanged});
    provider->BumpVersion();
    Component* screen = GetUIParent();
    for (Component* component = wasUnknown ? screen : nullptr; component; component = component->GetNextInTree(screen))
        component->MarkDataBindingsDirty(); // nobody could watch the source before it existed
}

void ComponentDataSource::OnSourceChanged(const DataSource&) { provider->BumpVersion(); }
}
