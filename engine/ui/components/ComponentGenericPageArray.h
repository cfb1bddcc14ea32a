#pragma once

#include "engine/ui/components/ComponentGenericPage.h"
#include "engine/ui/components/ComponentGenericScrollingPane.h"

namespace Tavrel
{
// Base of components that scroll a row or a column of pages.
//
// Pages are copies of the child "SwipiePageTemplate", named "SwipiePage_0" and so on. Pages that a file already has, or
// that remain when the number of pages changes, keep their content. If a data source's list is given, there is a page
// for each entry.
class ComponentGenericPageArray : public ComponentGenericScrollingPane
{
public:
    Property<int32_t> numPages{this, "numPages", 0};
    Property<AsciiString> orientation{this, "orientation", "horizontal"}; // or "vertical"

    // The list, as "@(source).member", and how its entries are filtered and sorted. Keys are paths within an entry.
    Property<AsciiString> pageDataSourcePath{this, "pageDataSourcePath"};
    Property<AsciiString> pageDataSourceFilterKey{this, "pageDataSourceFilterKey"};
    Property<AsciiString> pageDataSourceFilterOperator{this, "pageDataSourceFilterOperator"}; // see DataSource
    Property<AsciiString> pageDataSourceFilterValue{this, "pageDataSourceFilterValue"};       // as JSON
    Property<AsciiString> pageDataSourceSorter{this, "pageDataSourceSorter"};                 // see DataSource
    Property<AsciiString> pageDataSourceSortKey{this, "pageDataSourceSortKey"};
    Property<bool> pageDataSourceSortDescending{this, "pageDataSourceSortDescending", false};

    // Movement by a finger. Deltas are the fraction of a distance that is covered in a sixtieth of a second.
    Property<float> draggedMovementDelta{this, "draggedMovementDelta", 0.95f};
    Property<float> outOfBoundsMovementDraggedDelta{this, "outOfBoundsMovementDraggedDelta", 0.8f};
    Property<float> outOfBoundsMovementDriftDelta{this, "outOfBoundsMovementDriftDelta", 0.4f};
    Property<float> driftDelta{this, "driftDelta", 0.65f}; // fraction of the speed that remains after that time

    // For editors, which show the template and don't save generated pages.
    Property<bool> autoShowTemplate{this, "autoShowTemplate", true};
    Property<bool> childrenCodeGenerated{this, "childrenCodeGenerated", false};

    static constexpr int32_t MaxPages = 2000; // more would take all memory
    int GetPageCount() const { return std::clamp(*numPages, 0, MaxPages); }
    ComponentGenericPage* GetPage(int page); // null if there is no such page
    virtual bool ScrollToPageComponent(const ComponentGenericPage& /*page*/) { return false; } // false if it can't
    bool IsHorizontal() const { return axis == 0; }
    float GetScroll() { return GetScrollPosition()[axis]; } // decreases towards later pages
    void SetScroll(float scroll);

    // The data that the pages show
    VelloUI::DataSource* GetPageDataSource() const;
    const Json::Value& GetPageEntry(int page) const; // a null value if there is no such entry

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void RefreshDataBindings() override;
    bool GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const override;

protected:
    virtual const ComponentTypeDescriptor& GetPageType() const = 0;
    virtual void OnPagesChanged(int /*formerCount*/) {}
    void UpdatePages();
    Component& GetPageRoot(); // parent of the pages

    // Along the axis
    float GetLength(const ComponentVisual& component) const { return axis == 0 ? component.width : component.height; }

    std::vector<SmartPtr<ComponentGenericPage>> pages;
    int axis = 0;

private:
    ComponentGenericPage& GetTemplate();
    ComponentGenericPage& AsPage(Component& component);
    void ReadOrientation();

    // ComponentGenericPageData.cpp
    void OnDataPropertyChanged(const UIPropertyMapEntryGeneric& property);
    VelloUI::DataSourceProvider* FindPageSource() const;
    const Json::Value& GetPageList() const;
    std::vector<Json::ArrayIndex> ChooseEntries() const;

    VelloUI::DataSourcePath listPath;
    std::vector<Json::ArrayIndex> entries; // index in the data list for each page
};
}
