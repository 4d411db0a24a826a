/*
 * Joins the messages of several errors into one text for the exception that carries them all.
 */
#include "base/Exception.h"

#include "base/Unhandled.h"

namespace base {

namespace {

std::string JoinMessages(const std::vector<std::exception_ptr>& errors) {
    std::string text;
    for (const std::exception_ptr& error : errors) {
        if (!text.empty()) text += "; ";
        text += MessageOf(error);
    }
    return text;
}

}  // namespace

// The base is initialized before `_errors`, so `errors` is still intact when it's read here.
AggregateError::AggregateError(std::vector<std::exception_ptr> errors)
    : Exception(JoinMessages(errors), errors.empty() ? nullptr : errors.front()),
      _errors(std::move(errors)) {}

}  // namespace base
