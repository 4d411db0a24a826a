#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

struct ScreenBannerData : ScreenData {
    /// `contentId` is the layout document of the screen to show on the band. That screen receives
    /// the same data.
    explicit ScreenBannerData(std::string contentId = {}) : ContentId(std::move(contentId)) {
        IgnoreDuplicates = false;
        UpdateExisting = true;
    }
    std::string ContentId;
    std::function<void()> BackgroundButtonCallback;
};

/// An overlay with a band across the screen, on which another screen is shown, such as a
/// `TitleBanner`. If it is shown again while it is open, it closes, changes its content and
/// reopens. Its parts are "banner__container" with a `BannerBackground`, "banner__contents" and the
/// button "banner__background-button".
class ScreenBanner final : public Screen<ScreenBannerData> {
public:
    void Show(Callback done = {}, Direction direction = {}, bool reused = false) override {
        if (!reused) Screen::Show(std::move(done), direction);
    }
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;
    void OnInit() override;

private:
    void SetContents(const toolkit::ElementPtr& contents);
    void Open();

    ScreenBase* _content = nullptr;
    Animation _animShowHide{*this};
};

}  // namespace ui
