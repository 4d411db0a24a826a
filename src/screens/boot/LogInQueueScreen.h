#pragma once

#include "screens/boot/LoginScreenData.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

/// Shows how long the player has to wait in the login queue, in the labels "title" and "details".
class LogInQueueScreen : public Screen<LogInQueueData> {
protected:
    void OnInit() override;

private:
    void SetTimeLabel();

    int _minutesRemaining = 0;
};

}  // namespace ui
