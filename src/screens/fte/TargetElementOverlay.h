#pragma once

#include <functional>

#include "simulation/model/Enums.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// An element that the player may touch, and the interaction that counts.
struct TargetElementOverlayData {
    toolkit::ElementPtr VisualElement;
    simulation::TargetInteractionEventType TargetInteractionEventType{};
    /// If true, a touch anywhere counts, and no element below receives it.
    bool FullScreenClick = false;
};

/// Lets the player touch only certain elements: covers the whole panel except for holes at the
/// targets. While no target is on screen, it lets all touches through and keeps searching. It also
/// lets them through while an overlay without any target is open, since dialogs take precedence
/// over tutorials.
class TargetElementOverlay final : public VisualElementWithSubscriptions {
public:
    using Targets = std::vector<TargetElementOverlayData>;
    using Search = std::function<Targets()>;

    explicit TargetElementOverlay(Search search);

    /// Adds the overlay on top of the targets' panel. Returns null if there are no targets.
    /// `interacted` is called for each interaction that counts.
    static std::shared_ptr<TargetElementOverlay> Show(const Search& search,
                                                      std::function<void()> interacted);
    void RemoveOverlay();

    bool ContainsPoint(toolkit::Vector2 local) const override;

protected:
    void Bind() override;

private:
    void LookAgain();
    bool IsBehindOverlay() const;
    template <class E>
    void Notice(simulation::TargetInteractionEventType type);

    const Search _search;
    Targets _targets;
    std::function<void()> _interacted;
};

/// True if the element is in a panel, is shown, and has a size.
bool HasValidLayout(const toolkit::Element& element);

}  // namespace ui
