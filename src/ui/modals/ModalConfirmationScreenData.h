#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "economy/brokerage/BrokerageManager.h"
#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// A question with one or two answers. Texts that begin with "ID_" are looked up.
struct ModalConfirmationScreenData : ScreenData {
    std::function<void()> OnCancelClicked;
    std::function<void()> OnConfirmClicked;  ///< without one there is no button for it
    std::string Title = "Default Title";
    std::string Description = "Default lorem ipsum description text.";
    std::string ConfirmButtonText;
    std::string ConfirmationButtonInnerIcon;
    std::string CancelButtonText;  ///< empty for the usual one
    /// The first of the costs stands on the button, instead of all above it.
    bool ShowCostsOnButton = false;
    bool IncludeCloseButton = true;
    bool IncludeCancelButton = true;
    /// The close and the back button confirm too: there is nothing else to say.
    bool ClosingConfirms = false;
    /// Seconds before there can be an answer.
    std::optional<int> ButtonCountdown;
    /// What confirming costs, and what the player has.
    economy::BrokerageListPtr ConfirmCosts;
    std::optional<std::vector<std::optional<economy::SimpleBrokerageTakeBalance>>>
        BrokerageBalances;
    std::string BottomDescriptionText;
};

}  // namespace ui
