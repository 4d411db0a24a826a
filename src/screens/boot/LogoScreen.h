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
    /// A hidden gesture: a fourth finger that moves.
    std::function<void()> TapCallback;
};

/// Whose game this is.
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
