#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

struct TrovBasicModalScreenData : ScreenData {
    using Action = std::function<void()>;
    /// The buttons from left to right. Each does what it says and closes the modal.
    explicit TrovBasicModalScreenData(std::vector<StandardButtonConfig> buttons = {})
        : ButtonDataList(std::move(buttons)) {}

    /// Empty texts of the buttons are the usual ones.
    static std::shared_ptr<TrovBasicModalScreenData> CreateConfirmationModalData(
        Action onConfirm, Action onCancel, const std::string& title, const std::string& description,
        const std::string& confirmText = {}, const std::string& cancelText = {});

    const std::vector<StandardButtonConfig> ButtonDataList;
    std::string Title, TopDescription, BottomDescription;
    /// Fills what is between the descriptions. The subscriptions end with the modal.
    std::function<void(toolkit::Element& content, base::DisposableCollection& subs)>
        ContentDelegate;
    bool ShowModalCloseButton = false;
};

/// A modal that its opener fills: the labels "title", "top-description" and "bottom-description",
/// "container", a `StandardButtonRow` and a `ModalCloseButton`.
class TrovBasicModal : public Screen<TrovBasicModalScreenData> {
protected:
    void OnInit() override;
};

}  // namespace ui
