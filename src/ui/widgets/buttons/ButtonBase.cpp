/*
 * Follows one pointer from press to lift, turns the lift into an action of the button's data, and
 * mirrors the data's state in style classes. Press stores the pointer's id, and leaving,
 * cancelling, losing the capture or detaching clears it through EndPress, so a lift clicks only
 * while its id is still stored. Both lifts and clicks sent by code end in ProcessClick, which
 * picks the action.
 */
#include "ui/widgets/buttons/ButtonBase.h"

#include "toolkit/core/Panel.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

namespace {
constexpr const char* PointerDownAnimClass = "button--pointer-down";
/// How long a button keeps its look while its task runs. Most tasks end sooner, or have closed the
/// screen by then, so the button would only turn gray for a moment.
constexpr double RestingUnseen = 400;  // milliseconds
}  // namespace

void ButtonBase::Bind() {
    RegisterPropertyChangeCallback("IsEnabled",
                                   [this](BaseButtonData& data) { ApplyEnabledState(data); });
    // The end of a rest shows at once, its start only after the delay. If a task ends after 150
    // ms, the check at 400 ms finds a pressable button and changes nothing.
    RegisterPropertyChangeCallback("IsResting", [this](BaseButtonData& data) {
        if (!data.IsResting()) return ApplyEnabledState(data);
        if (!_rest) {
            _rest = Schedule([this](auto) {
                // The data may have been replaced or removed during the wait, so it is looked up
                // again.
                if (const BaseButtonData* const now = DataSourceOfType()) ApplyEnabledState(*now);
            });
        }
        _rest->ExecuteLater(RestingUnseen);
    });
    RegisterPropertyChangeCallback("IsVisible",
                                   [this](BaseButtonData& data) { ApplyVisibleState(data); });
    const auto endsPress = [this](auto& event) { EndPress(event.PointerId); };
    AddSubscription(On<toolkit::PointerDownEvent>([this](auto& down) { Press(down); }));
    AddSubscription(On<toolkit::PointerLeaveEvent>(endsPress));
    AddSubscription(On<toolkit::PointerCancelEvent>(endsPress));
    AddSubscription(On<toolkit::PointerCaptureOutEvent>(endsPress));
    AddSubscription(On<toolkit::PointerUpEvent>([this](auto& up) {
        // Noted before the id is compared, because the toolkit's click must also be ignored after
        // a lift whose press has already ended.
        _liftedInFrame = Frame();
        if (up.PointerId != _pointerId) return;
        EndPress(up.PointerId);
        if (ProcessClick()) up.StopPropagation();
    }));
    // Handles clicks that code sends. The click that the toolkit sends after a lift is ignored,
    // because it also comes if the finger had left the button in the meantime.
    AddSubscription(On<toolkit::ClickEvent>([this](auto&) {
        if (_liftedInFrame != Frame()) ProcessClick();
    }));
}

void ButtonBase::OnDetach() { EndPress(_pointerId); }

// Adding 1 keeps a panel's frame 0 apart from the initial 0 of `_liftedInFrame`, which would
// otherwise swallow a click sent in that frame.
uint64_t ButtonBase::Frame() const { return GetPanel() ? GetPanel()->FrameNumber() + 1 : 0; }

void ButtonBase::Press(const toolkit::PointerDownEvent& down) {
    const BaseButtonData* const data = DataSourceOfType();
    // Further fingers are ignored while one is down. The id is stored even if the button can't be
    // pressed, since the lift must still reach OnDisabledClick.
    if (_pointerId >= 0 || !data) return;
    _pointerId = down.PointerId;
    if (data->CanBePressed()) AddClass(PointerDownAnimClass);
}

void ButtonBase::EndPress(int pointerId) {
    if (pointerId != _pointerId) return;
    _pointerId = -1;
    RemoveClass(PointerDownAnimClass);
}

// Returns whether there was data, so a resting button also consumes the tap. The shared pointer
// keeps the data alive if the action replaces it.
bool ButtonBase::ProcessClick() {
    const auto data = std::dynamic_pointer_cast<BaseButtonData>(OwnDataSource());
    if (!data) return false;
    if (!data->IsEnabled()) {
        OnDisabledClick(*data);
    } else if (!data->IsResting()) {
        OnClick(*data);
        PlayAudioEvent(AudioEvents::Click);
    }
    return true;
}

void ButtonBase::OnClick(BaseButtonData& data) {
    // Runs a copy, so the action may assign a new `OnClick` while it is running.
    if (const auto click = data.OnClick) click(data);
}

void ButtonBase::OnDisabledClick(BaseButtonData& data) {
    if (const auto click = data.OnDisabledClick) click(data);
}

bool ButtonBase::OnDataSourceChanged(BaseButtonData* data) {
    if (!data) return false;
    RemoveClass("button--init-hidden");
    ApplyVisibleState(*data);
    ApplyEnabledState(*data);
    return true;
}

void ButtonBase::ApplyEnabledState(const BaseButtonData& data) {
    EnableClass("button--disabled", !data.CanBePressed());
}

void ButtonBase::ApplyVisibleState(const BaseButtonData& data) {
    EnableClass("hidden", !data.IsVisible());
}

void ButtonBase::ShowIcon(AsyncImage* image, const std::string& key) {
    if (!image) return;
    // An empty key leaves the previous image loaded but hidden.
    image->EnableClass("hidden", key.empty());
    if (!key.empty()) image->SetImageKey(key);
}

void IconButton::Bind() {
    auto* const icon = Part<AsyncImage>("button__icon");
    RegisterPropertyChangeCallback("Icon",
                                   [icon](IconButtonData& data) { ShowIcon(icon, data.Icon()); });
    ButtonBase::Bind();
}

}  // namespace ui
