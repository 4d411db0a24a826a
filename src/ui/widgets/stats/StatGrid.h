#pragma once

#include "ui/foundation/items/ItemVisualElementData.h"
#include "ui/foundation/items/SelectionContainers.h"

namespace ui {

/// A value with a label.
class StatEntryData : public ItemVisualElementData {
public:
    StatEntryData() = default;
    StatEntryData(const std::string& label, const std::string& value) {
        SetLabel(label);
        SetValue(value);
    }

    UI_PROP(std::string, Label)
    UI_PROP(std::string, Value)
};

/// `Stats` contains `StatEntryData`.
class StatGridData : public VisualElementData {
public:
    UI_PROP(toolkit::ItemsPtr, Stats)
};
class StatListData : public StatGridData {};

/// Shows a `StatEntryData`.
class StatEntry : public VisualElementWithEditorConfigSwitch<StatEntryData> {};

/// Shows stats side by side.
class StatGrid : public ItemViewSingleSelectionContainer {
public:
    StatGrid() : ItemViewSingleSelectionContainer("stat-grid__grid") {}
};

/// Shows stats one below the other.
class StatList : public ItemViewSingleSelectionContainer {
public:
    StatList() : ItemViewSingleSelectionContainer("stat-list__list") {}
};

}  // namespace ui
