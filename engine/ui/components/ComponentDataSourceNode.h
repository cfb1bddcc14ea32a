#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel::VelloUI
{
// Gives the components below it a part of a data source as a source of their own, named "^". Below several nodes "^^"
// is what the second one gives, and so on outwards.
class ComponentDataSourceNode : public ComponentVisual
{
public:
    ComponentDataSourceNode();
    ~ComponentDataSourceNode() override;

    Property<AsciiString> dataSourcePath{this, "dataSourcePath"}; // "@(source).member[index]"

    DataSourceProvider* FindDataSource(const AsciiString& source) const override;
    std::vector<std::pair<AsciiString, DataSourceProvider*>> GetDataSources() const override;
    void RefreshDataBindings() override;
    bool GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    class Provider;

    DataSourceProvider* FindOrigin() const; // of what the path leads to

    DataSourcePath path;
    SmartPtr<Provider> provider;
};
}
