#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// A teaser for an offer. Its parts appear one after the other: "bottom-bar-content", "buy-button"
/// and "close-button" with its "x". Both buttons, "btn-buy" and "btn-close", close it.
class NewBundleModal : public Screen<ScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void OnInit() override { CloseOnBlockingScrimClick = false; }
    void Bind() override;

private:
    Animation _animShowHide{*this}, _animPress{*this};
};

}  // namespace ui
