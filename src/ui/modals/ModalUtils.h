#pragma once

#include <functional>
#include <string>

/// Shortcuts to the confirmation modal. Texts may be ids. Main thread.
namespace ui::ModalUtils {

using Action = std::function<void()>;

/// `confirmText` is that of the button; empty for the usual one.
void Confirm(const std::string& title, const std::string& description, Action onConfirm,
             Action onCancel = {}, const std::string& confirmText = {});
void Inform(const std::string& title, const std::string& description, Action onConfirm = {});
/// That something went wrong of which there is no more to say.
void InformOfUnexpected();
void OpponentLeftMatchDialog(const std::string& opponentName = {}, Action onConfirm = {});

/// Stays until the returned action is called.
[[nodiscard]] Action Blocker(const std::string& title, const std::string& description);

}  // namespace ui::ModalUtils
