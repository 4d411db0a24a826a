#pragma once

#include "fight/core/FightUI.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// A callout of the group below, with its text in the `OutlinedLabel` of
/// "status-callout-element__label" and its icon in the `AsyncImage` "status-callout-element__icon".
/// The style sheet defines its animations.
class StatusCalloutElement final : public VisualElementWithSubscriptions {
public:
    void Show(const fight::UICalloutData& callout);
    void Hide(bool skipAnim);
};

/// Shows what has happened to a team: up to three callouts, the newest on top. A message that is
/// already on show isn't repeated.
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
    std::vector<Slot*> _active, _free;  // from top to bottom; longest unused first
    bool _slotsFailed = false;
    base::Subscription _callouts;
};

}  // namespace ui
