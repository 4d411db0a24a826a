#pragma once

#include <functional>
#include <memory>
#include <string>

namespace ui {
struct ModalConfirmationScreenData;
}

/// Shortcuts that open a confirmation dialog. Texts may be text ids. Main thread only.
namespace ui::ModalUtils {

using Action = std::function<void()>;

/// A handle to an open dialog. Copies refer to the same dialog; a default-constructed handle refers
/// to none.
class Question {
public:
    Question() = default;
    explicit Question(const std::shared_ptr<ModalConfirmationScreenData>& data) : _data(data) {}

    /// True until the player answers or the dialog is closed.
    bool IsOpen() const;
    /// Closes the dialog without an answer.
    void Close() const;

private:
    std::weak_ptr<ModalConfirmationScreenData> _data;
};

/// Opens a dialog with options that the functions below don't offer, such as costs. It appears
/// above dialogs that are already open.
Question Ask(const std::shared_ptr<ModalConfirmationScreenData>& data);
/// `confirmText` is the text of the confirm button; empty for the default.
Question Confirm(const std::string& title, const std::string& description, Action onConfirm,
                 Action onCancel = {}, const std::string& confirmText = {});
Question Inform(const std::string& title, const std::string& description, Action onConfirm = {});
/// Reports an unexpected error without further details.
Question InformOfUnexpected();
Question OpponentLeftMatchDialog(const std::string& opponentName = {}, Action onConfirm = {});

/// Opens a dialog without buttons. It stays open until the caller closes it with the returned
/// handle.
[[nodiscard]] Question Blocker(const std::string& title, const std::string& description);

}  // namespace ui::ModalUtils
