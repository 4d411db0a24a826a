/*
 * Covers a panel with an element that claims touches everywhere except at its targets, and reports
 * the interactions that count. Hit testing does the blocking through ContainsPoint, while
 * listeners at the panel's root do the counting, so a touch that passes through a hole is still
 * noticed. Both depend on the same list of targets, which a timer renews once none of them is laid
 * out, and both stand back while another overlay has precedence.
 */
#include "screens/fte/TargetElementOverlay.h"

#include <algorithm>
#include <cmath>

#include "toolkit/core/Panel.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

using simulation::TargetInteractionEventType;

bool HasValidLayout(const toolkit::Element& element) {
    if (!element.GetPanel()) return false;
    // Display is checked on each ancestor too, since an element with a hidden parent may have a
    // visible style of its own.
    for (const auto* part = &element; part; part = part->Parent()) {
        if (part->ResolvedStyle().Display == toolkit::Display::None) return false;
    }
    // A comparison with NaN is false, so the size needs no NaN check of its own, but the position
    // does.
    const toolkit::Rect bound = element.WorldBound();
    return !std::isnan(bound.x) && !std::isnan(bound.y) && bound.width > 0 && bound.height > 0;
}

TargetElementOverlay::TargetElementOverlay(Search search)
    : _search(std::move(search)), _targets(_search()) {
    AddClass("layer");
}

std::shared_ptr<TargetElementOverlay> TargetElementOverlay::Show(const Search& search,
                                                                 std::function<void()> interacted) {
    // The constructor already runs the search, so the targets are known before the overlay is
    // added anywhere.
    const auto overlay = std::make_shared<TargetElementOverlay>(search);
    const auto found = std::ranges::find_if(overlay->_targets, [](const auto& target) {
        return target.VisualElement->GetPanel() != nullptr;
    });
    if (found == overlay->_targets.end()) return nullptr;
    overlay->_interacted = std::move(interacted);
    found->VisualElement->GetPanel()->Root().Add(overlay);
    return overlay;
}

void TargetElementOverlay::RemoveOverlay() {
    // Dropping the callback first means that nothing is reported after removal, even if a listener
    // still runs.
    _interacted = nullptr;
    RemoveFromHierarchy();
}

void TargetElementOverlay::LookAgain() {
    const auto isThere = [](const auto& target) { return HasValidLayout(*target.VisualElement); };
    // One target with a valid layout is enough to keep the whole list. The search runs again only
    // when all are gone, for example after a screen was rebuilt with new elements.
    if (std::ranges::none_of(_targets, isThere)) _targets = _search();
}

bool TargetElementOverlay::IsBehindOverlay() const {
    const auto* const screens = ScreenManager::Instance();
    const auto* const top = screens ? screens->TopOfOverlayStackInternal() : nullptr;
    return top && std::ranges::none_of(_targets, [top](const auto& target) {
               return top->Contains(*target.VisualElement);
           });
}

// Returning true claims the touch for the overlay, and returning false lets it reach what is
// below. The point is converted through panel coordinates because each target has its own local
// space.
bool TargetElementOverlay::ContainsPoint(toolkit::Vector2 local) const {
    if (IsBehindOverlay()) return false;
    const toolkit::Vector2 at = LocalToPanel(local);
    bool isAnyThere = false;
    for (const auto& target : _targets) {
        if (target.FullScreenClick) return true;
        if (!HasValidLayout(*target.VisualElement)) continue;
        isAnyThere = true;
        if (target.VisualElement->ContainsPoint(target.VisualElement->PanelToLocal(at))) {
            return false;
        }
    }
    // If no target had a valid layout, this is false everywhere, so a missing target can't lock
    // the player out.
    return isAnyThere;
}

template <class E>
void TargetElementOverlay::Notice(TargetInteractionEventType type) {
    // Listen in the trickle phase, so that touches on a disabled target count too.
    Subs.Add(GetPanel()->Root().On<E>(
        [this, type](E& event) {
            if (IsBehindOverlay()) return;
            // The callback may call RemoveOverlay and release the last reference to this overlay,
            // so it is kept alive until the listener ends.
            const auto hold = shared_from_this();
            // One full-screen target lifts the position check for all targets, but the type of the
            // event must still match.
            const bool isFullScreen =
                std::ranges::any_of(_targets, &TargetElementOverlayData::FullScreenClick);
            const bool counts = std::ranges::any_of(_targets, [&](const auto& target) {
                const Element& element = *target.VisualElement;
                return target.TargetInteractionEventType == type &&
                       (isFullScreen ||
                        (HasValidLayout(element) &&
                         element.ContainsPoint(element.PanelToLocal(event.Position))));
            });
            if (!counts) return;
            // Calls a copy, because RemoveOverlay clears the member and would otherwise destroy
            // the function while it runs.
            if (const auto interacted = _interacted) interacted();
        },
        toolkit::Phase::Trickle));
}

void TargetElementOverlay::Bind() {
    constexpr double milliseconds = 250;
    Schedule([this](auto) { LookAgain(); })->Every(milliseconds);
    Notice<toolkit::PointerDownEvent>(TargetInteractionEventType::PointerDown);
    Notice<toolkit::PointerUpEvent>(TargetInteractionEventType::PointerUp);
    Notice<toolkit::ClickEvent>(TargetInteractionEventType::Click);
}

}  // namespace ui
