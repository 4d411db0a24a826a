#pragma once

#include <functional>

#include "simulation/model/Enums.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// An element that may be touched, and what with it counts.
struct TargetElementOverlayData {
    toolkit::ElementPtr VisualElement;
    simulation::TargetInteractionEventType TargetInteractionEventType{};
    /// Any place counts, and nothing below is touched.
    bool FullScreenClick = false;
};

/// Lets the player touch only some elements: it lies on top of the whole panel, with holes where
/// they are. While none of them is there it lets all touches through, and looks for them again. So
/// it does while an overlay without any of them is open: a question comes before all tutorials.
class TargetElementOverlay final : public VisualElementWithSubscriptions {
public:
    using Targets = std::vector<TargetElementOverlayData>;
    using Search = std::function<Targets()>;

    explicit TargetElementOverlay(Search search);

    /// On top of the panel of the targets. Null if there are none. `interacted` is called for each
    /// touch that counts.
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

/// Whether it is in a panel, shown, and of some size.
bool HasValidLayout(const toolkit::Element& element);

}  // namespace ui
