/*
 * Swaps between fetched content and a notice, depending on the state. Await ties the end of a task
 * to the latest request, then runs `show` or Fail and sets the state. Update shows either the
 * content or the notice, which ShowNotice creates at first need and fills anew on each call.
 * Children from a document go into `_content`, which keeps them apart from the notice.
 */
#include "ui/widgets/menus/FetchedContent.h"

#include "engine/device/Log.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/core/Attributes.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/RefusalNotice.h"
#include "ui/core/utils/Loaders.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

namespace {

/// The loading indicator appears after this delay, so that it doesn't flash for short requests.
constexpr double MillisecondsUnseen = 300;

// Takes its parameters by value, since the coroutine's frame must own them while it is suspended.
// A failed task also gets to `ended`, which looks at the error itself.
base::Task<> CallAfter(base::AnyTask task, std::function<void()> ended) {
    co_await task.Ended();
    ended();
}

}  // namespace

FetchedContent::FetchedContent() : _content(std::make_shared<Element>()) {
    _content->AddClass("flex-grow");
    AddPart(_content);
}

void FetchedContent::Await(const base::AnyTask& result, std::function<bool()> show) {
    if (!_isFilled) SetState(ContentState::Waiting);
    const auto ended = WhileLatest(*this, _result, [this, result, show = std::move(show)] {
        // The error is checked first, because `show` reads the result, which a failed task doesn't
        // have.
        _isFilled = !result.Error() && show();
        if (result.Error()) return Fail(result.Error());
        SetState(_isFilled ? ContentState::Ready : ContentState::Empty);
    });
    base::FireAndForget(CallAfter(result, ended));
}

void FetchedContent::Fail(const std::exception_ptr& error) {
    engine::Log::Exception(error, "Fetching the content of " + Name());
    SetState(ContentState::Failed);
    const auto notice = FindRefusalNotice(error);
    if (!notice || notice->Description.empty()) return;
    // SetState has created the notice and written the general text, which this replaces.
    MustQ<LocalizedLabel>(*_notice, "text").SetLocalizationKey(notice->Description);
}

void FetchedContent::SetState(ContentState state) {
    _state = state;
    Update();
}

void FetchedContent::SetEmptyText(const std::string& text) {
    _emptyText = text;
    Update();
}

void FetchedContent::SetEmptyIcon(const std::string& icon) {
    _emptyIcon = icon;
    Update();
}

void FetchedContent::Update() {
    SetVisible(_content.get(), _state == ContentState::Ready);
    SetVisible(_notice.get(), _state != ContentState::Ready);
    if (_state != ContentState::Ready) ShowNotice();
}

void FetchedContent::ShowNotice() {
    if (!_notice) {
        _notice = UserInterface::Current().Documents().Instantiate("ContentNotice");
        _notice->AddClass("flex-grow");
        AddPart(_notice);
    }
    auto& loader = MustQ<HeroLoader>(*_notice);
    // Stops a loader that is still to come, so that it can't appear in a later state. Waiting
    // again starts the delay anew: with fetches at 0 and 200 ms, the loader comes at 500 ms.
    if (_patience) _patience->Pause();
    ui::Hide(&loader);
    if (_state == ContentState::Waiting) {
        _patience = Schedule([&loader](auto) { ui::Show(&loader); });
        _patience->StartingIn(MillisecondsUnseen);
    }

    const bool isEmpty = _state == ContentState::Empty, hasFailed = _state == ContentState::Failed;
    Element& icon = MustQ(*_notice, "icon");
    ReplaceClass(&icon, _icon, hasFailed ? "icon_warning" : isEmpty ? _emptyIcon : "");
    // ReplaceClass has put the new class into `_icon`, which is empty while waiting.
    SetVisible(&icon, !_icon.empty());
    auto& text = MustQ<LocalizedLabel>(*_notice, "text");
    text.SetLocalizationKey(hasFailed ? std::string(ErrorStrings::ContentFailed)
                            : isEmpty ? _emptyText
                                      : "");
    auto& again = MustQFromInstance<StandardButton>(*_notice, "try-again");
    // OnTryAgain is looked at here, so it has to be set before the state.
    SetVisible(&again, hasFailed && OnTryAgain);
    again.SetUp(StandardButtonStyle::Secondary, CommonStrings::TryAgainText, [this] {
        // The callback may replace OnTryAgain while it runs, so a copy is called.
        if (const auto tryAgain = OnTryAgain) tryAgain();
    });
}

void FetchedContent::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add("empty-text", &FetchedContent::SetEmptyText);
    attributes.Add("empty-icon", &FetchedContent::SetEmptyIcon);
    attributes.Add("state", &FetchedContent::SetState);
}

}  // namespace ui
