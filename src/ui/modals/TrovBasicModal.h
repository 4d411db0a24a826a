#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

struct TrovBasicModalScreenData : ScreenData {
    using Action = std::function<void()>;
    /// `buttons` are ordered from left to right. Each calls its callback and then closes the modal.
    explicit TrovBasicModalScreenData(std::vector<StandardButtonConfig> buttons = {})
        : ButtonDataList(std::move(buttons)) {}

    /// Empty button texts stand for the default texts.
    static std::shared_ptr<TrovBasicModalScreenData> CreateConfirmationModalData(
        Action onConfirm, Action onCancel, const std::string& title, const std::string& description,
        const std::string& confirmText = {}, const std::string& cancelText = {});

    const std::vector<StandardButtonConfig> ButtonDataList;
    std::string Title, TopDescription, BottomDescription;
    /// Fills the space between the descriptions. `subs` ends with the modal.
    std::function<void(toolkit::Element& content, base::DisposableCollection& subs)>
        ContentDelegate;
    bool ShowModalCloseButton = false;
};

/// A modal whose content is supplied by its opener. Its parts are the labels "title",
/// "top-description" and "bottom-description", "container", a `StandardButtonRow` and a
/// `ModalCloseButton`.
class TrovBasicModal : public Screen<TrovBasicModalScreenData> {
protected:
    void OnInit() override;
};

}  // namespace ui
