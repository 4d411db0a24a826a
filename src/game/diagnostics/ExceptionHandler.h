#pragma once

/// Shows logged exceptions to developers as toasts.
namespace game::ExceptionHandler {

enum class ExceptionHandlingBehaviour { None, ShowToast };
inline ExceptionHandlingBehaviour Behaviour = ExceptionHandlingBehaviour::None;

/// Starts to observe the log.
void Init();

}  // namespace game::ExceptionHandler
