#pragma once

#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/widgets/items/Tag.h"

namespace ui {

/// One choice of order or filter.
struct FilterItem {
    std::string Name;
    std::function<void()> Callback;  ///< when the player picks or toggles it
    bool Value = false;              ///< whether it is chosen when the drawer opens
    std::string Icon = {};           ///< a style class; of a tag an image's key
    std::optional<ui::TagStyle> TagStyle = {};
    std::optional<base::Observable<bool>> Subject = {};  ///< followed while the drawer is open
};

struct FilterGroupData {
    std::string SectionName;
    std::vector<FilterItem> FilterItems = {};
};

/// The choices for a list, in order. A part that is absent isn't shown. Who opens the drawer keeps
/// what is chosen.
struct FilterDrawerData : SideDrawerBaseData {
    FilterDrawerData() : SideDrawerBaseData(UIPosition::Right, false, true) {
        IsInSnapshots = false;  // the list that it is for is gone then
    }

    using Groups = std::optional<std::vector<FilterGroupData>>;
    Groups SortData;         ///< one choice of each group holds
    Groups FilterData;       ///< each choice is ticked or not
    Groups TagDataSections;  ///< the same, as tags
    std::optional<std::vector<FilterItem>>
        TagData;                                  ///< in place of `TagDataSections`, without names
    std::function<void()> ResetCallback;          ///< nothing is chosen any more
    std::function<void()> UpdateResultsCallback;  ///< before the drawer closes
};

/// Order and filters of a list: radio groups in "SortTabSection", check boxes and tags in
/// "FiltersTabSection".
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
