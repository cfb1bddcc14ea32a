#pragma once

#include "engine/ui/components/ComponentGenericPage.h"
#include "engine/ui/components/ComponentGenericScrollingPane.h"

namespace Tavrel
{
// Base of components that scroll a row or a column of pages.
//
// Pages are copies of the child "SwipiePageTemplate". They are named "SwipiePage_0" and so on, so that those in a file,
// and those that stay when their number changes, keep their content. A list in a data source may tell how many there
// are: then each page shows one of its entries.
class ComponentGenericPageArray : public ComponentGenericScrollingPane
{
public:
    Property<int32_t> numPages{this, "numPages", 0};
    Property<AsciiString> orientation{this, "orientation", "horizontal"}; // or "vertical"

    // The list, as "@(source).member", and which of its entries get a page in which order. Keys are paths in an entry.
    Property<AsciiString> pageDataSourcePath{this, "pageDataSourcePath"};
    Property<AsciiString> pageDataSourceFilterKey{this, "pageDataSourceFilterKey"};
    Property<AsciiString> pageDataSourceFilterOperator{this, "pageDataSourceFilterOperator"}; // see DataSource
    Property<AsciiString> pageDataSourceFilterValue{this, "pageDataSourceFilterValue"};       // as JSON
    Property<AsciiString> pageDataSourceSorter{this, "pageDataSourceSorter"};                 // see DataSource
    Property<AsciiString> pageDataSourceSortKey{this, "pageDataSourceSortKey"};
    Property<bool> pageDataSourceSortDescending{this, "pageDataSourceSortDescending", false};

    // Movement by a finger. Deltas are the parts of a distance that are covered in an update.
    Property<float> draggedMovementDelta{this, "draggedMovementDelta", 0.95f};
    Property<float> outOfBoundsMovementDraggedDelta{this, "outOfBoundsMovementDraggedDelta", 0.8f};
    Property<float> outOfBoundsMovementDriftDelta{this, "outOfBoundsMovementDriftDelta", 0.4f};
    Property<float> driftDelta{this, "driftDelta", 0.65f}; // what is left of the speed after an update

    // For editors: they show the template, and leave pages that code makes out of the file.
    Property<bool> autoShowTemplate{this, "autoShowTemplate", true};
    Property<bool> childrenCodeGenerated{this, "childrenCodeGenerated", false};

    int GetPageCount() const { return std::max(*numPages, 0); }
    ComponentGenericPage* GetPage(int page); // null if there is no such page
    void RegeneratePages();                  // recreates all of them
    virtual bool ScrollToPageComponent(const ComponentGenericPage& /*page*/) { return false; } // when it can
    bool IsHorizontal() const { return axis == 0; }
    float GetScroll() { return GetScrollPosition()[axis]; } // gets smaller towards later pages
    void SetScroll(float scroll);

    // For pages: what they show
    VelloUI::DataSource* GetPageDataSource() const;
    const Json::Value& GetPageEntry(int page) const; // the null value when there is none

    void OnLoaded() override;
    void OnPropertyChanged(UIPropertyMapEntryGeneric& property) override;
    void RefreshDataBindings() override;
    bool GetDropDownValues(const AsciiString& key, std::vector<AsciiString>& values) const override;

protected:
    virtual const ComponentTypeDescriptor& GetPageType() const = 0;
    virtual void OnPagesChanged(int /*formerCount*/) {}
    void UpdatePages();
    Component& GetPageRoot(); // in which they lie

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
    std::vector<Json::ArrayIndex> entries; // in the list, by page
};
}
