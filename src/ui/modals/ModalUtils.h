#pragma once

#include <functional>
#include <memory>
#include <string>

namespace ui {
struct ModalConfirmationScreenData;
}

/// Shortcuts to the confirmation modal. Texts may be ids. Main thread.
namespace ui::ModalUtils {

using Action = std::function<void()>;

/// What the player was asked or told, for whoever wants to know whether it is still open, or to
/// take it back. Copies mean the same one; one made by default means none.
class Question {
public:
    Question() = default;
    explicit Question(const std::shared_ptr<ModalConfirmationScreenData>& data) : _data(data) {}

    /// Until the player has answered, or it was taken away.
    bool IsOpen() const;
    /// Without an answer.
    void Close() const;

private:
    std::weak_ptr<ModalConfirmationScreenData> _data;
};

/// For what the others don't say, such as costs. It lies above those that are open already.
Question Ask(const std::shared_ptr<ModalConfirmationScreenData>& data);
/// `confirmText` is that of the button; empty for the usual one.
Question Confirm(const std::string& title, const std::string& description, Action onConfirm,
                 Action onCancel = {}, const std::string& confirmText = {});
Question Inform(const std::string& title, const std::string& description, Action onConfirm = {});
/// That something went wrong of which there is no more to say.
Question InformOfUnexpected();
Question OpponentLeftMatchDialog(const std::string& opponentName = {}, Action onConfirm = {});

/// Stays until it is closed by what this returns.
[[nodiscard]] Question Blocker(const std::string& title, const std::string& description);

}  // namespace ui::ModalUtils
