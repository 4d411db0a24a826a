#pragma once

#include "engagement/home/HomeLayout.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// A tile that leads somewhere: what the home layout says of it, which it follows. While it is
/// locked it stays where it is. Pictures are loaded when its owner says that it is near.
///
/// Its parts are a `ParallaxComponent` for pictures in layers and the `TrovImage` "flat-bg-image"
/// for plain ones, the labels "title", "subtitle" and "description", "fade-bottom" behind the
/// latter, a `NotificationBadge` and the button "button".
class HomeScreenPanelBase : public VisualElementWithSubscriptions {
public:
    /// `HasData` may have changed.
    std::function<void()> OnData;

    HomeScreenPanelBase();

    /// Before it is attached.
    void SetPanelLoadInfo(std::shared_ptr<const engagement::IPanelLoadInfo> loadInfo) {
        _loadInfo = std::move(loadInfo);
    }
    /// The home layout knows it; otherwise nothing of it shows.
    bool HasData() const { return _hasData; }
    bool IsLocked() const { return !_press.IsEnabled; }

    void LoadImages();
    /// From 1 at the left end of the view to -1 at its right end.
    void SetParallaxPosition(float position);

protected:
    void Bind() override;
    void Dispose() override;

private:
    /// The title is its own where it is empty.
    void ShowPanel(const engagement::IPanel* panel, const std::string& title);
    void ShowImage(const engagement::IPanel& panel);
    void SetLocked(bool locked);
    void Follow();

    std::shared_ptr<const engagement::IPanelLoadInfo> _loadInfo;
    PressHandler _press;
    std::string _link, _flatImage;
    std::vector<std::string> _redDotKeys;
    bool _hasData = false, _mayLoadImages = false;
    double _clickableFrom = 0;
    base::Subscription _dots;
};

}  // namespace ui
