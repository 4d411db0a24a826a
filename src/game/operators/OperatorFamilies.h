#pragma once

#include <span>

namespace game {

class ErrorOperator;
class Operator;

/// The functions that register the handlers for messages and errors. They are called in this order,
/// and the first handler for a class wins. Must be set before an operator is created.
struct OperatorFamilies {
    static inline std::span<void (*const)(Operator&)> OfMessages;
    static inline std::span<void (*const)(ErrorOperator&)> OfErrors;
};

}  // namespace game
