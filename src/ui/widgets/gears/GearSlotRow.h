#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

struct GearSlotData {
    std::string Icon;  ///< a style class
    int CurAmount = 0, MaxAmount = 0;
};

/// A slot for a required item, which shows how many of them there are: the icon "icon", the label
/// "label", and "empty" while there are none. The button "button" lies on top.
class GearSlot : public ButtonOfParts {
public:
    GearSlot();

    const GearSlotData& Data() const { return _data; }
    void SetData(GearSlotData data);
    void SetIsEnabled(bool enabled) { Press.IsEnabled = enabled; }
    void SetSelected(bool selected) { EnableClass("selected-slot", selected); }

private:
    GearSlotData _data;
};

/// A row of slots, each an instance of the document "GearSlot". The slot that was pressed last is
/// selected.
class GearSlotRow : public toolkit::Element {
public:
    /// Calls `selected` with the slot's index at each press.
    void SetData(const std::vector<GearSlotData>& slots, std::function<void(int slot)> selected);
    void AddSlot(const GearSlotData& data);
    /// Returns null if there is no such slot.
    GearSlot* GetGearSlot(int index) const;
    void UpdateGearSlotData(int index, const GearSlotData& data);
    void SelectSlot(int index);
    /// Returns whether at least one slot isn't full.
    bool GetIsEmpty() const;

private:
    std::vector<GearSlot*> _slots;
    std::function<void(int slot)> _selected;
};

}  // namespace ui
