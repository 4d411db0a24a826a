#pragma once

#include "screens/boot/LoginScreenData.h"
#include "ui/core/utils/StagedScreen.h"

namespace ui {

class NoticeCountdownTimer;

/// Shows a notice from the game's operators. It closes after a time, on a tap, with the device's
/// back button, or by its own button, which also keeps it from being shown again. Its document
/// contains the labels "title-label" and "scroll-label", a `StandardButton` and a
/// `NoticeCountdownTimer`.
class ServerNotice : public StagedScreen<ServerNoticeData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;

protected:
    void OnInit() override;
    void Bind() override;
    Parts PartsIn() override;
    Parts PartsOut() override;

private:
    void StartCountdown();
    void OnNoticeAccepted();
    void CloseNotice();

    int _remainingSeconds = 0;
    bool _isClosed = false;
    toolkit::Vector2 _pressedAt;
    toolkit::ItemPtr _schedule;
};

}  // namespace ui
