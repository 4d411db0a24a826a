#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "economy/brokerage/BrokerageManager.h"
#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// The data of a dialog with one or two answers. Texts that begin with "ID_" are text ids.
struct ModalConfirmationScreenData : ScreenData {
    std::function<void()> OnCancelClicked;
    std::function<void()> OnConfirmClicked;  ///< without it there is no confirm button
    std::string Title = "Default Title";
    std::string Description = "Default lorem ipsum description text.";
    std::string ConfirmButtonText;
    std::string ConfirmationButtonInnerIcon;
    std::string CancelButtonText;  ///< empty for the default text
    /// Shows the first of the costs on the button, instead of all costs above it.
    bool ShowCostsOnButton = false;
    bool IncludeCloseButton = true;
    bool IncludeCancelButton = true;
    /// Makes the close and back buttons confirm as well, for dialogs with only one answer.
    bool ClosingConfirms = false;
    /// Seconds until the buttons are enabled.
    std::optional<int> ButtonCountdown;
    /// The costs of confirming, and what the player has of them.
    economy::BrokerageListPtr ConfirmCosts;
    std::optional<std::vector<std::optional<economy::SimpleBrokerageTakeBalance>>>
        BrokerageBalances;
    std::string BottomDescriptionText;
};

}  // namespace ui
