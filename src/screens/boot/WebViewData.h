#pragma once

#include <functional>

#include "engine/math/Math.h"
#include "ui/foundation/screens/ScreenData.h"

namespace ui {

/// The frame around a web page, which the phone itself draws.
struct WebViewData : ScreenData {
    WebViewData() {
        OnBackOverride = [this] {
            if (OnClose) OnClose();
        };
    }

    bool ShowClose = false;
    /// Takes the page's place: pixels, from the top left.
    std::function<void(const engine::Rect&)> SetWebViewRect;
    std::function<void()> OnClose, OnBack, OnForward, OnReload;
};

}  // namespace ui
