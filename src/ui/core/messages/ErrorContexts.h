#pragma once

#include <functional>

#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

// Interfaces that a message can implement, so that the code that tells the player of its failure
// can call back.

/// `OnRPCError` is called after a call to the server has failed and the player has been told.
struct IRPCErrorMessage {
    virtual ~IRPCErrorMessage() = default;
    virtual const std::function<void()>& OnRPCError() const = 0;
};

/// `OnNSFCancel` is called if the player lacks the funds and declines to buy what is missing.
struct INsfErrorMessage {
    virtual ~INsfErrorMessage() = default;
    virtual const std::function<void()>& OnNSFCancel() const = 0;
};

/// `OnSummonNotAvailableError` is called if the summon is no longer available and the player has
/// been told.
struct ISummonNotAvailableErrorMessage {
    virtual ~ISummonNotAvailableErrorMessage() = default;
    virtual const std::function<void()>& OnSummonNotAvailableError() const = 0;
};

/// Marks messages that are sent again once the player has bought what was missing.
struct INsfReplayable {
    virtual ~INsfReplayable() = default;
};

}  // namespace ui
