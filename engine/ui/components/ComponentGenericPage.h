#pragma once

#include "engine/ui/components/ComponentVisual.h"

namespace Tavrel
{
class ComponentGenericPageArray;

// A page of a page array. For components on it, the data source "^" is the page's entry in the array's data; each
// further caret goes one level up.
class ComponentGenericPage : public ComponentVisual
{
public:
    // What is switched off for pages that are out of sight
    enum class Culling
    {
        None,
        Enabled,  // everything
        Updating, // updating and drawing
        Visible   // drawing
    };

    ComponentGenericPage();
    ~ComponentGenericPage() override;

    Property<int32_t> dataSourceIndex{this, "dataSourceIndex", -1}; // its index, set by the array

    ComponentGenericPageArray* GetPageArray() const; // null if it isn't a page of one
    void SetCulling(Culling newCulling);
    void OnDataChanged(); // the page's entry may have changed

    bool IsEnabled() const override;
    VelloUI::DataSourceProvider* FindDataSource(const AsciiString& name) const override;
    std::vector<std::pair<AsciiString, VelloUI::DataSourceProvider*>> GetDataSources() const override;

private:
    class Provider;

    bool IsPathOfArray(const AsciiString& name) const;

    SmartPtr<Provider> provider;
    Culling culling = Culling::None;
};
}
