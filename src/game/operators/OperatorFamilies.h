#pragma once

#include <span>

namespace game {

class ErrorOperator;
class Operator;

/// Who registers the handlers for messages and for errors, in their order; the first handler for a
/// class counts. Set before an operator is made.
struct OperatorFamilies {
    static inline std::span<void (*const)(Operator&)> OfMessages;
    static inline std::span<void (*const)(ErrorOperator&)> OfErrors;
};

}  // namespace game
