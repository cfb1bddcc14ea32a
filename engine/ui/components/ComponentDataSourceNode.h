#pragma once

#include "engine/entity/DataSource.h"
#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel::VelloUI
{
// Gives the components below it a part of a data source, under the name "^". Below several of them each further caret
// climbs one up.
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

    DataSourceProvider* FindOrigin() const; // of its own path; none if that leads nowhere

    DataSourcePath path;
    SmartPtr<Provider> provider;
};
}
