/*
 * Shows required items as slots in a row, one of which can be selected. `SetData` rebuilds the row
 * through `AddSlot`, which ties each slot's press to `SelectSlot` by index. The row keeps plain
 * pointers to its child elements, so the children and `_slots` must be cleared together.
 */
#include "ui/widgets/gears/GearSlotRow.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

namespace {

constexpr PressLook Look{.Ground = "",
                         .Top = "icon",
                         .DownSound = AudioEvents::Select,
                         .DisabledSound = AudioEvents::NonActive};

}  // namespace

GearSlot::GearSlot() : ButtonOfParts("button", Look) {}

void GearSlot::SetData(GearSlotData data) {
    // Needs the old icon to remove its class, so `_data` is replaced only at the end.
    ReplaceClass(Q("icon"), _data.Icon, data.Icon);
    WriteText(*this, "label",
              std::to_string(data.CurAmount) + "/" + std::to_string(data.MaxAmount));
    SetVisible(Q("empty"), data.CurAmount <= 0);
    _data = std::move(data);
}

void GearSlotRow::SetData(const std::vector<GearSlotData>& slots,
                          std::function<void(int slot)> selected) {
    Clear();
    _slots.clear();
    _selected = std::move(selected);
    for (const GearSlotData& slot : slots) AddSlot(slot);
}

void GearSlotRow::AddSlot(const GearSlotData& data) {
    auto& slot = AddInstance<GearSlot>(*this);
    slot.SetData(data);
    // The size is read before the slot is added, so the first slot gets index 0.
    slot.ButtonCallback = [this, index = static_cast<int>(_slots.size())] { SelectSlot(index); };
    _slots.push_back(&slot);
}

GearSlot* GearSlotRow::GetGearSlot(int index) const {
    return index >= 0 && index < std::ssize(_slots) ? _slots[index] : nullptr;
}

void GearSlotRow::UpdateGearSlotData(int index, const GearSlotData& data) {
    if (GearSlot* const slot = GetGearSlot(index)) slot->SetData(data);
}

void GearSlotRow::SelectSlot(int index) {
    GearSlot* const selected = GetGearSlot(index);
    if (!selected) return;
    for (GearSlot* const slot : _slots) slot->SetSelected(slot == selected);
    // Calls a copy, because the callback may fill the row again through `SetData`, which replaces
    // `_selected` during the call.
    if (const auto callback = _selected) callback(index);
}

// One slot with 2 of 5 is enough for true. A row without slots returns false.
bool GearSlotRow::GetIsEmpty() const {
    return std::ranges::any_of(_slots, [](const GearSlot* slot) {
        return slot->Data().CurAmount < slot->Data().MaxAmount;
    });
}

}  // namespace ui
