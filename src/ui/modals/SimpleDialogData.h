#pragma once

#include <string>

#include "ui/foundation/screens/ScreenData.h"
#include "ui/widgets/buttons/ButtonData.h"

namespace ui {

/// A message with buttons below it. All properties can change while the dialog is open.
class SimpleDialogData : public ScreenData {
    UI_PROP(std::string, Title)
    UI_PROP(std::string, Message)
    UI_PROP(StandardButtons, Buttons)
    UI_PROP(bool, HasCloseButton, true)
};

}  // namespace ui
