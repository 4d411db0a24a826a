#pragma once

/// Shows errors in the log to developers as they come.
namespace game::ExceptionHandler {

enum class ExceptionHandlingBehaviour { None, ShowToast };
inline ExceptionHandlingBehaviour Behaviour = ExceptionHandlingBehaviour::None;

/// Follows the log from now on.
void Init();

}  // namespace game::ExceptionHandler
