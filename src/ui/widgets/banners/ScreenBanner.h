#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

struct ScreenBannerData : ScreenData {
    /// `contentId` names the document of the screen that lies on the band and is given this data.
    explicit ScreenBannerData(std::string contentId = {}) : ContentId(std::move(contentId)) {
        IgnoreDuplicates = false;
        UpdateExisting = true;
    }
    std::string ContentId;
    std::function<void()> BackgroundButtonCallback;
};

/// A band across the screen, as an overlay, with another screen on it, such as a `TitleBanner`.
/// Shown again it closes, changes its content and opens. Its parts are "banner__container" with a
/// `BannerBackground`, "banner__contents" and the button "banner__background-button".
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
