#pragma once

#include <functional>
#include <optional>

#include "simulation/model/Enums.h"
#include "toolkit/controls/Documents.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// A document to be shown at an element.
struct FTEElementsOverlayTargetData {
    toolkit::ElementPtr TargetVisualElement;
    std::string AddressableAsset;  ///< name of the document
    toolkit::Vector2 Offset;
    /// The edge or corner of the element at which the instance is placed. If unset, the instance's
    /// top left corner is placed at the element's center.
    std::optional<simulation::FEAnchorPosition> AnchorPosition;
    /// Only without an anchor: places the instance in the layer itself, aligned by `Align`,
    /// wherever the element is.
    bool CenterElementBounds = false;
    toolkit::Align Align = toolkit::Align::Auto;
    /// Fills the instance once it has been added to the layer.
    std::function<void(toolkit::Element& instance)> Fill = {};
};

/// Shows documents on top of all screens, attached to other elements, which they follow. The
/// overlay ignores touches.
class FTEElementsOverlay final : public VisualElementWithSubscriptions {
public:
    FTEElementsOverlay();

    /// Returns the layer on top of all screens, or null if there is no screen manager.
    static toolkit::Element* Layer();
    /// Shows the targets in `Layer`. Targets without a valid document are skipped.
    static std::shared_ptr<FTEElementsOverlay> Show(
        const std::vector<FTEElementsOverlayTargetData>& targets);

    /// Fades out and then removes the overlay.
    void RemoveElements();

protected:
    void Bind() override;

private:
    /// Adds the target's instance and returns it, or null if the target has no valid document.
    toolkit::ElementPtr Present(const FTEElementsOverlayTargetData& target);
    void Place();

    struct Presented {
        std::weak_ptr<Element> Target;  ///< may be the layer itself
        std::optional<simulation::FEAnchorPosition> AnchorPosition;
        bool CenterElementBounds;
        toolkit::ElementPtr Instance;
    };
    std::vector<Presented> _presented;
};

}  // namespace ui
