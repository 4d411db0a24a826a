#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

struct ProcessingScreenData : ScreenData {
    ProcessingScreenData();
    /// Seconds before the player sees it; none for a second.
    std::optional<float> Delay;
};

/// Blocks the screen while the game waits for the server. Each request opens it and closes it by
/// `ScreenManager::TryCloseScreen`; it goes with the last one. At first it isn't seen, so that what
/// is quick doesn't flash: "processing__background" darkens later, with "processing__content".
class ProcessingModal : public Screen<ProcessingScreenData> {
public:
    void Show(Callback done, Direction direction, bool reused) override;
    void Hide(Callback done, Direction direction) override;
    /// Whether one request is left at most.
    bool CanClose() override { return _requests < 2; }
    void CloseAttempted() override { --_requests; }

    void SetScrimStartColor(const toolkit::Color& color) { _hidden = color; }
    void SetScrimEndColor(const toolkit::Color& color) { _shown = color; }
    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void OnInit() override;
    /// However it went: the requests that it counted don't hold the next one.
    void OnDetach() override { _requests = 0; }

private:
    void SetIsSeen(bool seen);

    toolkit::Color _hidden{0, 0, 0, 0}, _shown{0, 0, 0, 0.2f};
    int _requests = 0;
    double _seenFrom = 0;  // if it is still open then
    Animation _animShow{*this};
};

}  // namespace ui
