/*
 * Keeps a number between two limits and passes its position, as a share from 0 to 1, to the Show
 * method of the derived control. Changes of the value or of a limit both lead there, so a control
 * draws itself from the share alone. Limits should be set before the value: a value of 150 set
 * while the upper limit is 100 becomes 100, and raising the limit later doesn't restore it.
 */
#include "toolkit/controls/Slider.h"

#include <algorithm>

namespace toolkit {

void RangeField::SetLow(float low) {
    _low = low;
    // Brings the current value within the new limits. Show follows because the share changes even
    // if the value doesn't.
    SetValue(Value());
    Show(Share());
}

void RangeField::SetHigh(float high) {
    _high = high;
    SetValue(Value());
    Show(Share());
}

void RangeField::SetValueWithoutNotify(const float& value) {
    // Orders the limits first, so that a reversed range works, which std::clamp wouldn't allow.
    Field::SetValueWithoutNotify(
        std::max(std::min(value, std::max(_low, _high)), std::min(_low, _high)));
    Show(Share());
}

// Equal limits give 0 instead of a division by zero. In a range from 100 down to 0, the value 25
// gives -75 / -100 = 0.75.
float RangeField::Share() const { return _high == _low ? 0 : (Value() - _low) / (_high - _low); }

void RangeField::DeclareLimits(Attributes& attributes) const {
    attributes.Add("low-value", &RangeField::SetLow);
    attributes.Add("high-value", &RangeField::SetHigh);
}

Slider::Slider() {
    AddClass("ui-slider");
    _track->AddClass("ui-slider__track");
    _handle->AddClass("ui-slider__handle");
    _track->AddPart(_handle);
    AddPart(_track);
    _track
        ->On<PointerDownEvent>([this](PointerDownEvent& down) {
            if (_pointer >= 0) return;
            _pointer = down.PointerId;
            // The handle keeps following a pointer that leaves the track, and a surrounding scroll
            // view doesn't take over the drag.
            _track->Capture(_pointer);
            DragTo(down.Position);
        })
        .Keep();
    _track
        ->On<PointerMoveEvent>([this](PointerMoveEvent& move) {
            if (move.PointerId == _pointer) DragTo(move.Position);
        })
        .Keep();
    _track
        ->On<PointerCaptureOutEvent>([this](PointerCaptureOutEvent& out) {
            if (out.PointerId == _pointer) _pointer = -1;
        })
        .Keep();
}

void Slider::DragTo(Vector2 position) {
    const Rect track = _track->ContentRect();
    const float at = _track->PanelToLocal(position).x - track.x;
    // On a track 200 wide, a press at 50 with limits 0 and 10 gives 2.5. Positions outside the
    // track count as its ends.
    if (track.width > 0)
        SetValue(Low() + (High() - Low()) * std::clamp(at / track.width, 0.f, 1.f));
}

// The center of the handle marks the value.
void Slider::Show(float share) { _handle->InlineStyle().SetLeft(Length::Percent(share * 100)); }

ProgressBar::ProgressBar() {
    AddClass("ui-progress");
    _track->AddClass("ui-progress__track");
    _fill->AddClass("ui-progress__fill");
    _title->AddClass("ui-progress__title");
    _track->AddPart(_fill);
    _track->AddPart(_title);
    AddPart(_track);
}

void ProgressBar::Show(float share) { _fill->InlineStyle().SetWidth(Length::Percent(share * 100)); }

void ProgressBar::DeclareAttributes(Attributes& attributes) const {
    RangeField::DeclareAttributes(attributes);
    attributes.Add("title", &ProgressBar::SetTitle);
}

}  // namespace toolkit
