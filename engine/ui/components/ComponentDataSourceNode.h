#pragma once

#include "engine/entity/DataSource.h"
#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel::VelloUI
{
// Offers part of a data source to the components below it, under the name "^". When nodes are nested, each further
// caret goes one node up.
class ComponentDataSourceNode : public ComponentVisual
{
public:
    ComponentDataSourceNode();
    ~ComponentDataSourceNode() override;

    Property<AsciiString> dataSourcePath{this, "dataSourcePath"}; // "@(source).member[2]"

    DataSourceProvider* FindDataSource(const AsciiString& name) const override;
    std::vector<std::pair<AsciiString, DataSourceProvider*>> GetDataSources() const override;
    void RefreshDataBindings() override;
    bool GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    class Provider;

    DataSourceProvider* FindOrigin() const; // where dataSourcePath starts; null if it leads nowhere

    DataSourcePath path;
    SmartPtr<Provider> provider;
};
}
