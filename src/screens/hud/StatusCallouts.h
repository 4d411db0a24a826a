#pragma once

#include "fight/core/FightUI.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// One of the texts below, in the `OutlinedLabel` of "status-callout-element__label", with its
/// picture in the `AsyncImage` "status-callout-element__icon". How it comes and goes is its
/// style's.
class StatusCalloutElement final : public VisualElementWithSubscriptions {
public:
    void Show(const fight::UICalloutData& callout);
    void Hide(bool skipAnim);
};

/// Tells what has befallen a side: the newest on top, three at a time. What stands there already
/// isn't said again.
class StatusCalloutGroupElement final : public VisualElementWithSubscriptions {
public:
    void SetTeam(const fight::IVisualTeamUI* team);
    void HandleCallout(const fight::UICalloutData& callout);
    void HideAll(bool skipAnim);

protected:
    void Awake() override { EnsureSlots(); }
    void OnDetach() override;

private:
    static constexpr size_t MaxVisibleCallouts = 3, SlotCount = 6;

    struct Slot {
        explicit Slot(Element& owner) : AutoHide(owner), Shift(owner) {}
        toolkit::ElementPtr Root;  // the document's instance
        StatusCalloutElement* Callout = nullptr;
        std::string Message;
        Animation AutoHide, Shift;
    };

    bool EnsureSlots();
    float SlotHeight() const;
    Slot& AcquireSlot();
    void ReleaseSlot(Slot& slot, bool skipAnim);
    void LayoutSlots();
    void ShiftSlot(Slot& slot, float y);

    std::vector<std::unique_ptr<Slot>> _slots;
    std::vector<Slot*> _active, _free;  // from the top, and from the one that waits longest
    bool _slotsFailed = false;
    base::Subscription _callouts;
};

}  // namespace ui
