#pragma once

#include "screens/boot/WebViewData.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// The frame of a web page, which the device draws over the element "webview". The document also
/// contains "close-button-container" with the cross "x", and the buttons "close-button",
/// "reload-button", "back-button" and "forward-button".
class WebViewModal : public Screen<WebViewData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void OnInit() override;
    void Bind() override;
    void Awake() override {}  // `OnClosePressed` replaces the default close handler

private:
    MarbolenTween::Sequence Begin(Callback done);
    void OnClosePressed();
    void UpdateWebViewMargins();

    Animation _animShowHide{*this};
};

}  // namespace ui
