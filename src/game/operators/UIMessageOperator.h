#pragma once

#include "game/operators/Operator.h"

namespace game::UIMessageOperator {

/// The operator for what views send by `GameUIManager::SendUIMessage`. What fails goes to the
/// `ErrorOperator`. Made on first use, which is when it begins to listen; its handlers stand in the
/// table of `HandlerFamilies.h`.
Operator& Instance();

}  // namespace game::UIMessageOperator
