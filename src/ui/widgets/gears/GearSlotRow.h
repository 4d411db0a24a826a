#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

struct GearSlotData {
    std::string Icon;  ///< a style class
    int CurAmount = 0, MaxAmount = 0;
};

/// A place for something that is needed, with how much of it there is: the icon "icon", the label
/// "label", and "empty" while there is none. The button "button" lies over them.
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

/// Such places, each in the document "GearSlot". One of them is selected once the player has
/// pressed one.
class GearSlotRow : public toolkit::Element {
public:
    /// `selected` gets the slot's index at each press.
    void SetData(const std::vector<GearSlotData>& slots, std::function<void(int slot)> selected);
    void AddSlot(const GearSlotData& data);
    /// None beyond the last one.
    GearSlot* GetGearSlot(int index) const;
    void UpdateGearSlotData(int index, const GearSlotData& data);
    void SelectSlot(int index);
    /// Whether any of them isn't full yet.
    bool GetIsEmpty() const;

private:
    std::vector<GearSlot*> _slots;
    std::function<void(int slot)> _selected;
};

}  // namespace ui
