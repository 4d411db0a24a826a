#pragma once

#include <functional>

#include "engine/math/Math.h"
#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// Data of the frame around a web page. The device draws the page itself.
struct WebViewData : ScreenData {
    WebViewData() {
        OnBackOverride = [this] {
            if (OnClose) OnClose();
        };
    }

    bool ShowClose = false;
    /// Called with the page's rectangle in pixels, relative to the top left corner.
    std::function<void(const engine::Rect&)> SetWebViewRect;
    std::function<void()> OnClose, OnBack, OnForward, OnReload;
};

}  // namespace ui
