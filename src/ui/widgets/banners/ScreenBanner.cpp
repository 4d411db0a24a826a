/*
 * Creates the screen named by the data's ContentId and shows it on a band whose background opens
 * and closes with it. OnInit places that screen directly when none is showing. Otherwise it hides
 * the old one, closes the background, swaps the contents and opens again. The change, show and
 * hide sequences all begin on the shared _animShowHide.
 */
#include "ui/widgets/banners/ScreenBanner.h"

#include "engine/device/Log.h"
#include "toolkit/controls/Button.h"
#include "toolkit/controls/Documents.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/banners/BannerBackground.h"

namespace ui {

void ScreenBanner::Bind() {
    if (auto* const button = Q<toolkit::Button>("banner__background-button")) {
        Subs.Add(button->OnClicked([this] {
            // Reading the callback at the click lets data from a later update take effect.
            if (const auto callback = Data()->BackgroundButtonCallback) callback();
        }));
    }
}

void ScreenBanner::OnInit() {
    SetVisible(Q("banner__background-button"), Data()->BackgroundButtonCallback != nullptr);
    if (Data()->ContentId.empty()) return;
    const auto next = UserInterface::Current().Documents().Instantiate(Data()->ContentId);
    if (!next || !next->Q<ScreenBase>()) {
        engine::Log::Error("ScreenBanner: there is no screen '" + Data()->ContentId + "'");
        return;
    }
    if (!_content || !IsAttached()) return SetContents(next);
    const auto change = _animShowHide.Begin();
    change->Append(_content->HideSequence({}, {}));
    change->AppendCallback([this] {
        if (auto* const background = Q<BannerBackground>()) background->Close();
    });
    change->AppendInterval(0.15f);
    // Capturing next by value keeps the new instance alive until the old screen has gone.
    change->AppendCallback([this, next] {
        SetContents(next);
        Open();
    });
}

void ScreenBanner::SetContents(const toolkit::ElementPtr& contents) {
    Element* const place = Q("banner__contents");
    if (!place) return;
    place->Clear();
    // OnInit has already checked that the instance holds a ScreenBase.
    _content = contents->Q<ScreenBase>();
    _content->Setup("", Data(), true);
    place->Add(contents);
}

void ScreenBanner::Open() {
    if (auto* const background = Q<BannerBackground>()) background->Open(Q("banner__contents"));
    if (_content) _content->ShowSequence({}, {});
}

std::shared_ptr<engine::Sequence> ScreenBanner::ShowSequence(Callback done, Direction) {
    const auto show = _animShowHide.Begin();
    show->InsertCallback(0, [this] { Open(); });
    // Open isn't waited for, so this interval sets when done runs.
    show->AppendInterval(0.3f);
    show->OnComplete = std::move(done);
    return show;
}

std::shared_ptr<engine::Sequence> ScreenBanner::HideSequence(Callback done, Direction) {
    const auto hide = _animShowHide.Begin();
    // Forgetting the content here makes a following OnInit place its screen directly.
    if (_content) hide->Append(std::exchange(_content, nullptr)->HideSequence({}, {}));
    hide->AppendCallback([this] {
        if (auto* const background = Q<BannerBackground>()) background->Close();
    });
    hide->AppendInterval(0.15f);
    hide->OnComplete = std::move(done);
    return hide;
}

}  // namespace ui
