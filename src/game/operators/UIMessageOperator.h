#pragma once

#include "game/operators/Operator.h"

namespace game::UIMessageOperator {

/// The operator for what views send by `GameUIManager::SendUIMessage`. What fails goes to the
/// `ErrorOperator`. Made on first use, which is when it begins to listen; its handlers come
/// from the `OperatorFamilies`.
Operator& Instance();

/// Handles what follows from a message before that one has ended.
template <std::derived_from<ui::IUIMessage> T>
base::Task<bool> Process(T message) {
    return Instance().Process({std::make_shared<const T>(std::move(message))});
}

}  // namespace game::UIMessageOperator
