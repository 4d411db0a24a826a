#pragma once

#include "simulation/model/Records.h"

/// Components that carry a player's input from intent to action.
namespace simulation {

/// The player's latest intent, which is kept for a few ticks so that it can still be carried out.
/// On the team entity.
struct InputBuffer {
    int32_t Frame{};  // the tick in which the intent was buffered
    IntentType BufferedIntent{};
    int32_t BufferedSpecialIndex{};
    int32_t BufferedFailReason{};
    FIELDS(InputBuffer, Frame, BufferedIntent, BufferedSpecialIndex, BufferedFailReason)
};

/// The player's intent in the current tick.
struct IntentTempComponent {
    IntentType Intent{};
    int32_t SpecialIndex{};
    int32_t Priority{};
    FIELDS(IntentTempComponent, Intent, SpecialIndex, Priority)
};

struct PreviousIntentComponent {
    IntentType Intent{};
    int32_t SpecialIndex{};
    FIELDS(PreviousIntentComponent, Intent, SpecialIndex)
};

/// The intents that are currently disabled.
struct FilterIntentComponent {
    BitSet32 Filter;  // one bit per IntentType value
    FIELDS(FilterIntentComponent, Filter)
};

/// The tick in which the block button was last pressed.
struct BlockButtonComponent {
    int32_t BlockButtonDownFrame{};
    FIELDS(BlockButtonComponent, BlockButtonDownFrame)
};

/// Present if holding the charge button has already started an action. Removed when the button is
/// released.
struct ChargeButtonConsumedComponent {
    FIELDS(ChargeButtonConsumedComponent)
};

struct ActionsOverrideComponent {
    QDictionaryPtr<ActionType, ActionSlot> Any;
    QDictionaryPtr<ActionSlot, ActionSlot> Specific;
    static constexpr bool kAllocates = true;
    FIELDS(ActionsOverrideComponent, Any, Specific)
};

/// The action chosen in the current tick.
struct ActionsTempComponent {
    ActionSlot Slot;
    FIELDS(ActionsTempComponent, Slot)
};

struct ComboSelectionComponent {
    int32_t FillerLength{};
    AIAction Ender{};
    FIELDS(ComboSelectionComponent, FillerLength, Ender)
};

}  // namespace simulation
