#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

struct LogoScreenData : ScreenData {
    explicit LogoScreenData(std::function<void()> tapCallback = {})
        : TapCallback(std::move(tapCallback)) {
        BgType = "NONE";
    }
    /// Called when a fourth finger moves on the screen: a hidden gesture.
    std::function<void()> TapCallback;
};

/// Shows the publisher's logo.
class LogoScreen : public Screen<LogoScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;

private:
    MarbolenTween::Sequence Fade(float from, float to, float seconds, Callback done);

    Animation _animShowHide{*this};
};

}  // namespace ui
