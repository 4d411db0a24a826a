#pragma once

#include <functional>
#include <optional>

#include "simulation/model/Enums.h"
#include "toolkit/controls/Documents.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Asks for a document's instance at an element.
struct FTEElementsOverlayTargetData {
    toolkit::ElementPtr TargetVisualElement;
    std::string AddressableAsset;  ///< the document
    toolkit::Vector2 Offset;
    /// At this edge of the element; without one its corner is in the element's middle.
    std::optional<simulation::FEAnchorPosition> AnchorPosition;
    /// Without an anchor: stands in the layer, aligned like this, whatever the element.
    bool CenterElementBounds = false;
    toolkit::Align Align = toolkit::Align::Auto;
    /// Fills the instance, once it is in the layer.
    std::function<void(toolkit::Element& instance)> Fill = {};
};

/// Shows documents on top of all screens, where other elements are, which they follow. It takes no
/// touches.
class FTEElementsOverlay final : public VisualElementWithSubscriptions {
public:
    FTEElementsOverlay();

    /// The layer on top of all screens; null without a screen manager.
    static toolkit::Element* Layer();
    /// In the layer. What has no document is left out.
    static std::shared_ptr<FTEElementsOverlay> Show(
        const std::vector<FTEElementsOverlayTargetData>& targets);

    void RemoveElements() { RemoveFromHierarchy(); }

protected:
    void Bind() override;

private:
    /// Its instance; null where there is nothing to show.
    toolkit::ElementPtr Present(const FTEElementsOverlayTargetData& target);
    void Place();

    struct Presented {
        std::weak_ptr<Element> Target;  ///< the layer itself, at times
        std::optional<simulation::FEAnchorPosition> AnchorPosition;
        bool CenterElementBounds;
        toolkit::ElementPtr Instance;
    };
    std::vector<Presented> _presented;
};

}  // namespace ui
