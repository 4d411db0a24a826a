/*
 * Turns the messages of a team into a short stack of animated rows. A callout from the
 * subscription gets a slot from `_free`, which moves to the front of `_active`, and a timer later
 * gives it back. `_slots` owns the slots, so the plain pointers in the two lists stay valid while
 * slots move between them. Nothing may take a slot before `EnsureSlots` has succeeded.
 */
#include "screens/hud/StatusCallouts.h"

#include "engine/device/Log.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

using fight::CalloutType;

void StatusCalloutElement::Show(const fight::UICalloutData& callout) {
    EnableClass("callout--buff", callout.Type == CalloutType::Buff);
    EnableClass("callout--debuff", callout.Type == CalloutType::Debuff);
    EnableClass("callout--none", callout.Type == CalloutType::None);
    auto* const label = TryQFromInstance<OutlinedLabel>(*this, "status-callout-element__label");
    if (label) label->SetText(Text{callout.Message});
    if (auto* const icon = Q<AsyncImage>("status-callout-element__icon")) {
        icon->SetImageKey(callout.IconAddress);
        SetVisible(icon, !callout.IconAddress.empty());
    }
    RemoveClass("animate-out");
    AddClass("animate-in");
}

void StatusCalloutElement::Hide(bool skipAnim) {
    RemoveClass("animate-in");
    // With `skipAnim` neither animation class is left on the element.
    EnableClass("animate-out", !skipAnim);
}

void StatusCalloutGroupElement::SetTeam(const fight::IVisualTeamUI* team) {
    if (!team) return;
    _callouts = team->CalloutTextObservable().Subscribe(
        [this](const auto& callout) { HandleCallout(callout); });
}

void StatusCalloutGroupElement::OnDetach() {
    // The subscription goes first, so that no further callout fills a row after they have been
    // hidden.
    _callouts = {};
    HideAll(true);
}

bool StatusCalloutGroupElement::EnsureSlots() {
    // Both results are remembered. The slots are created once, and after a failure the error isn't
    // logged again, even if some slots already exist.
    if (!_slots.empty() || _slotsFailed) return !_slotsFailed;
    const auto document = UserInterface::Current().Documents().Layout("StatusCalloutElement");
    for (size_t i = 0; i < SlotCount; ++i) {
        auto slot = std::make_unique<Slot>(*this);
        slot->Root = document ? document->Instantiate() : nullptr;
        slot->Callout = slot->Root ? slot->Root->Q<StatusCalloutElement>() : nullptr;
        if (!slot->Callout) {
            engine::Log::Error("StatusCalloutGroupElement: there is no StatusCalloutElement");
            _slotsFailed = true;
            return false;
        }
        slot->Root->AddClass("status-callout-group__slot");
        Utils::IgnoreDownTheHierarchy(slot->Root.get(), true);
        Add(slot->Root);
        _free.push_back(slot.get());
        _slots.push_back(std::move(slot));
    }
    return true;
}

float StatusCalloutGroupElement::SlotHeight() const {
    const float height = Layout().height;
    // Before the first layout the height is 0, so a height of 60 is assumed, which makes rows of
    // 20. A height of 90 makes rows of 30.
    return (height > 0 ? height : 60) / MaxVisibleCallouts;
}

void StatusCalloutGroupElement::HandleCallout(const fight::UICalloutData& callout) {
    const auto isThere = [&](const Slot* slot) { return slot->Message == callout.Message; };
    // Only the message is compared, not the type or icon. Releasing a slot clears its message, so
    // the same text can be shown again afterwards.
    if (callout.Message.empty() || !EnsureSlots() || std::ranges::any_of(_active, isThere)) return;
    // The oldest callout is at the end and makes room, which keeps `_active` at three and leaves
    // enough free slots for `AcquireSlot`.
    if (_active.size() >= MaxVisibleCallouts) ReleaseSlot(*_active.back(), false);
    Slot& slot = AcquireSlot();
    slot.Message = callout.Message;
    slot.Callout->Show(callout);
    _active.insert(_active.begin(), &slot);
    LayoutSlots();
    const float others = static_cast<float>(_active.size() - 1);
    // A callout stays for 2 seconds if it is alone, 2.3 with one other and 2.6 with two, which
    // leaves more time to read a fuller stack.
    slot.AutoHide.Begin()->InsertCallback(2 + 0.3f * others, [this, &slot] {
        ReleaseSlot(slot, false);
        LayoutSlots();
    });
}

StatusCalloutGroupElement::Slot& StatusCalloutGroupElement::AcquireSlot() {
    Slot& slot = *_free.front();  // never empty: at most three of six are in use
    // Slots are taken from the front and returned at the back, so one that is still sliding out is
    // reused as late as possible.
    _free.erase(_free.begin());
    // The old shift must end before the translation is reset, or it would go on moving the row.
    slot.Shift.End();
    slot.Callout->Hide(true);
    slot.Root->InlineStyle().SetTranslate(toolkit::Translation{});
    return slot;
}

void StatusCalloutGroupElement::ReleaseSlot(Slot& slot, bool skipAnim) {
    slot.AutoHide.End();
    // A slot that was already released stops here. Otherwise it would be in `_free` twice and
    // could serve two callouts at once.
    if (std::erase(_active, &slot) == 0) return;
    _free.push_back(&slot);
    slot.Message.clear();
    slot.Callout->Hide(skipAnim);
    // The callout slides out below the last row.
    skipAnim ? slot.Shift.End() : ShiftSlot(slot, MaxVisibleCallouts * SlotHeight());
}

// Each release removes its slot from `_active`, which is what ends the loop.
void StatusCalloutGroupElement::HideAll(bool skipAnim) {
    while (!_active.empty()) ReleaseSlot(*_active.back(), skipAnim);
}

void StatusCalloutGroupElement::LayoutSlots() {
    for (size_t i = 0; i < _active.size(); ++i) {
        // Index 0 is the newest, so a new callout pushes the others down by one row: with rows of
        // 30 they go to 0, 30 and 60.
        ShiftSlot(*_active[i], static_cast<float>(i) * SlotHeight());
    }
}

void StatusCalloutGroupElement::ShiftSlot(Slot& slot, float y) {
    slot.Shift.Begin()->Insert(0, TrovUtils::TranslateY(*slot.Root, y, 0.2f));
}

}  // namespace ui
