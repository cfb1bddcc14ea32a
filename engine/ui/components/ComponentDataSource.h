#pragma once

#include "engine/ui/core/Component.h"

namespace Tavrel::VelloUI
{
// Makes a data source known to the components of its screen, under the component's own name.
class ComponentDataSource : public Component
{
public:
    ComponentDataSource();
    ~ComponentDataSource() override;

    Property<AsciiString> dataSource{this, "dataSource"}; // its name; "<overridden by code>" if code has set it

    void SetDataSource(SmartPtr<DataSource> newSource); // may be null
    DataSourceProvider* GetProvider() const;            // null without a source

    bool CanBeChildOf(const GameCoreEntity& newParent) const override; // only of a screen
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    class Provider;

    void OnSourceChanged(const DataSource&);

    SmartPtr<DataSource> source;
    SmartPtr<Provider> provider;
};
}
