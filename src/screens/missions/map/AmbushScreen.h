#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

struct AmbushScreenData : ScreenData {
    explicit AmbushScreenData(std::string title = {}) : Title(std::move(title)) {}
    const std::string Title;
};

/// Announces an ambush for about three seconds: first the attackers in "ambush__ground", then a
/// `Banner`.
class AmbushScreen : public Screen<AmbushScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

private:
    Animation _animShowHide{*this};
};

}  // namespace ui
