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

    Property<AsciiString> dataSource{this, "dataSource"}; // its name; "<overridden by code>" when code gave the source

    void SetDataSource(SmartPtr<DataSource> newSource); // may be none
    DataSourceProvider* GetProvider() const;            // none without a source

    bool CanBeChildOf(const GameCoreEntity& newParent) const override; // a screen alone
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;

private:
    class Provider;

    void OnSourceChanged(const DataSource&);

    SmartPtr<DataSource> source;
    SmartPtr<Provider> provider;
};
}
