#pragma once

#include "game/operators/Operator.h"

namespace game::UIMessageOperator {

/// Returns the operator for messages that views send with `GameUIManager::SendUIMessage`. Errors
/// are passed to the `ErrorOperator`. The operator is created on first use and receives messages
/// from then on. Its handlers are registered by `OperatorFamilies`.
Operator& Instance();

/// Handles a follow-up message as part of the current one.
template <std::derived_from<ui::IUIMessage> T>
base::Task<bool> Process(T message) {
    return Instance().Process({std::make_shared<const T>(std::move(message))});
}

}  // namespace game::UIMessageOperator
