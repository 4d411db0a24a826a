#pragma once

#include "engagement/home/HomeLayout.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// A tile that links to another place in the game. It shows and follows an entry of the home
/// layout. A locked tile stays visible, but can't be pressed. Pictures are loaded when the owner
/// calls `LoadImages`.
///
/// Its document contains a `ParallaxComponent` for layered pictures and the `TrovImage`
/// "flat-bg-image" for plain ones, the labels "title", "subtitle" and "description", "fade-bottom"
/// behind the description, a `NotificationBadge`, and the button "button".
class HomeScreenPanelBase : public VisualElementWithSubscriptions {
public:
    /// Called when `HasData` may have changed.
    std::function<void()> OnData;

    HomeScreenPanelBase();

    /// Call this before the element is attached.
    void SetPanelLoadInfo(std::shared_ptr<const engagement::IPanelLoadInfo> loadInfo) {
        _loadInfo = std::move(loadInfo);
    }
    /// True if there is data for the tile. Otherwise the tile is hidden.
    bool HasData() const { return _hasData; }
    bool IsLocked() const { return !_press.IsEnabled; }

    void LoadImages();
    /// Takes the tile's position, from 1 at the left end of the viewport to -1 at the right end.
    void SetParallaxPosition(float position);

protected:
    void Bind() override;
    void Dispose() override;

private:
    /// If `title` is empty, the tile shows the title of `panel`.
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
