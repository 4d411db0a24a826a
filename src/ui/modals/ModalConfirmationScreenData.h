#pragma once

#include <functional>
#include <optional>
#include <string>

#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// A question with one or two answers. Texts that begin with "ID_" are looked up.
struct ModalConfirmationScreenData : ScreenData {
    std::function<void()> OnCancelClicked;
    std::function<void()> OnConfirmClicked;  ///< without one there is no button for it
    std::string Title = "Default Title";
    std::string Description = "Default lorem ipsum description text.";
    std::string ConfirmButtonText;
    std::string CancelButtonText;  ///< empty for the usual one
    bool IncludeCloseButton = true;
    bool IncludeCancelButton = true;
    /// Seconds before there can be an answer.
    std::optional<int> ButtonCountdown;
};

}  // namespace ui
