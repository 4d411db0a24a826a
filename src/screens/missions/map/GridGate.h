#pragma once

#include "missions/state/MapElements.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// A gate on a path of the map.
class GridGateData : public VisualElementData {
public:
    /// Keeps the data up to date with the gate.
    explicit GridGateData(missions::GatePtr gate = nullptr);

    const missions::GatePtr Gate;

    UI_PROP(bool, IsOpen, false)
    UI_PROP(toolkit::Vector2, Position)  ///< of its center, in map units

private:
    base::Subscription _changes;
};

/// A lock that shakes and turns into a check mark when the gate opens.
class GridGate : public VisualElementWithSubscriptionsOf<GridGateData> {
protected:
    void Bind() override;

private:
    bool _wasClosed = false;
    Animation _opens{*this};
};

/// A gate that only opens for certain heroes.
class CharacterTagGridGateData : public VisualElementData {
    UI_PROP(std::string, Icon)  ///< an image key
    UI_PROP(std::vector<std::string>, Restrictions)
};

/// Shows the gate's icon, which the document binds, and a row for each restriction in
/// "character-tag-grid-gate__restrictions".
class CharacterTagGridGate : public VisualElementWithSubscriptionsOf<CharacterTagGridGateData> {
protected:
    void Bind() override;
};

}  // namespace ui
