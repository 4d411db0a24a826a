#pragma once

#include <functional>

#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

// What a message may be besides, so that those who tell the player of its failure can go on from
// it.

/// A call to the server failed, and the player has read so.
struct IRPCErrorMessage {
    virtual ~IRPCErrorMessage() = default;
    virtual const std::function<void()>& OnRPCError() const = 0;
};

/// The player doesn't want to buy what was missing.
struct INsfErrorMessage {
    virtual ~INsfErrorMessage() = default;
    virtual const std::function<void()>& OnNSFCancel() const = 0;
};

/// The summon is no longer offered, and the player has read so.
struct ISummonNotAvailableErrorMessage {
    virtual ~ISummonNotAvailableErrorMessage() = default;
    virtual const std::function<void()>& OnSummonNotAvailableError() const = 0;
};

/// Is sent again once the player has bought what was missing.
struct INsfReplayable {
    virtual ~INsfReplayable() = default;
};

}  // namespace ui
