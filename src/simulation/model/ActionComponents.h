#pragma once

#include "simulation/model/Records.h"

/// Components that carry a player's input from intent to action.
namespace simulation {

/// What the player has pressed lately. On the team entity.
struct InputBuffer {
    int32_t Frame{};  // tick the intent was buffered
    IntentType BufferedIntent{};
    int32_t BufferedSpecialIndex{};
    int32_t BufferedFailReason{};
    FIELDS(InputBuffer, Frame, BufferedIntent, BufferedSpecialIndex, BufferedFailReason)
};

/// The intent of this tick.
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

/// Intents that are filtered out.
struct FilterIntentComponent {
    BitSet32 Filter;  // one bit per IntentType value
    FIELDS(FilterIntentComponent, Filter)
};

/// Tick the block button last went down.
struct BlockButtonComponent {
    int32_t BlockButtonDownFrame{};
    FIELDS(BlockButtonComponent, BlockButtonDownFrame)
};

/// The current hold of the charge button is used up.
struct ChargeButtonConsumedComponent {
    FIELDS(ChargeButtonConsumedComponent)
};

struct ActionsOverrideComponent {
    QDictionaryPtr<ActionType, ActionSlot> Any;
    QDictionaryPtr<ActionSlot, ActionSlot> Specific;
    static constexpr bool kAllocates = true;
    FIELDS(ActionsOverrideComponent, Any, Specific)
};

/// The action chosen this tick.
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
