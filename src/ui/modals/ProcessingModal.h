#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

struct ProcessingScreenData : ScreenData {
    ProcessingScreenData();
    /// Seconds until the modal becomes visible; one second if unset.
    std::optional<float> Delay;
};

/// Blocks the screen while the game waits for the server. Each request opens the modal and closes
/// it with `ScreenManager::TryCloseScreen`; it disappears with the last request. It is invisible at
/// first, so that short requests don't make it flash. After the delay, "processing__background"
/// darkens and "processing__content" appears.
class ProcessingModal : public Screen<ProcessingScreenData> {
public:
    void Show(Callback done, Direction direction, bool reused) override;
    void Hide(Callback done, Direction direction) override;
    /// True if at most one request is left.
    bool CanClose() override { return _requests < 2; }
    void CloseAttempted() override { --_requests; }

    void SetScrimStartColor(const toolkit::Color& color) { _hidden = color; }
    void SetScrimEndColor(const toolkit::Color& color) { _shown = color; }
    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void OnInit() override;
    /// Resets the count however the modal was closed, so that it doesn't keep the next one open.
    void OnDetach() override { _requests = 0; }

private:
    /// The request may already have opened a notice, whose text must remain readable.
    void PlaceBehindNotice();
    void SetIsSeen(bool seen);

    toolkit::Color _hidden{0, 0, 0, 0}, _shown{0, 0, 0, 0.2f};
    int _requests = 0;
    double _seenFrom = 0;  // when the modal becomes visible, if it is still open
    Animation _animShow{*this};
};

}  // namespace ui
