#pragma once

#include "missions/state/MapElements.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// A gate on a map's path.
class GridGateData : public VisualElementData {
public:
    /// Follows the gate from now on.
    explicit GridGateData(missions::GatePtr gate = nullptr);

    const missions::GatePtr Gate;

    UI_PROP(bool, IsOpen, false)
    UI_PROP(toolkit::Vector2, Position)  ///< of its middle, in units of the map

private:
    base::Subscription _changes;
};

/// A lock, which shakes and turns into a tick once the gate opens.
class GridGate : public VisualElementWithSubscriptionsOf<GridGateData> {
protected:
    void Bind() override;

private:
    bool _wasClosed = false;
    Animation _opens{*this};
};

/// A gate that opens only for some heroes.
class CharacterTagGridGateData : public VisualElementData {
    UI_PROP(std::string, Icon)  ///< an image key
    UI_PROP(std::vector<std::string>, Restrictions)
};

/// The gate's icon, which the document binds, and in "character-tag-grid-gate__restrictions" a line
/// for each restriction.
class CharacterTagGridGate : public VisualElementWithSubscriptionsOf<CharacterTagGridGateData> {
protected:
    void Bind() override;
};

}  // namespace ui
