#pragma once

#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/widgets/items/Tag.h"

namespace ui {

/// One sort or filter option.
struct FilterItem {
    std::string Name;
    std::function<void()> Callback;  ///< called when the player picks or toggles it
    bool Value = false;              ///< whether it is selected when the drawer opens
    std::string Icon = {};           ///< a style class; for tags, an image key
    std::optional<ui::TagStyle> TagStyle = {};
    /// Updates the selection while the drawer is open.
    std::optional<base::Observable<bool>> Subject = {};
};

struct FilterGroupData {
    std::string SectionName;
    std::vector<FilterItem> FilterItems = {};
};

/// The sort and filter options of a list. Parts that are absent aren't shown. The drawer doesn't
/// store the selection; its opener does, in the callbacks.
struct FilterDrawerData : SideDrawerBaseData {
    FilterDrawerData() : SideDrawerBaseData(UIPosition::Right, false, true) {
        IsInSnapshots = false;  // a restored screen no longer has the list to filter
    }

    using Groups = std::optional<std::vector<FilterGroupData>>;
    Groups SortData;         ///< radio buttons: one option per group
    Groups FilterData;       ///< check boxes
    Groups TagDataSections;  ///< check boxes in the form of tags
    std::optional<std::vector<FilterItem>>
        TagData;  ///< a single group of tags, used without `TagDataSections`
    std::function<void()> ResetCallback;          ///< called when the player clears the selection
    std::function<void()> UpdateResultsCallback;  ///< called before the drawer closes
};

/// Shows the sort and filter options of a list: radio groups in "SortTabSection", check boxes and
/// tags in "FiltersTabSection".
class SideDrawerInventoryFilters : public ScreenWithSideDrawer<FilterDrawerData> {
protected:
    void OnInit() override;

private:
    void AddRadioGroup(Element& into, const FilterGroupData& group);
    void AddCheckboxGroup(Element& into, const FilterGroupData& group);
    void AddTagData(Element& into, const FilterGroupData& group);
    void ResetAllSelections();
};

}  // namespace ui
