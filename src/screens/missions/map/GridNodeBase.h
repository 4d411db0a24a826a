#pragma once

#include "screens/missions/map/GridElementData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// The parts that the documents of all node contents have in common: the images "grid-node__here"
/// and "grid-node__exit", and optionally "map-node__glow", which pulsates while the node can be
/// chosen.
class GridNodeSigns : public VisualElementWithSubscriptions {
protected:
    /// Throws if one of the images is missing.
    void BindSigns();
    void ShowSigns(const GridNodeElementData& node);
    /// Sets one of the classes "<prefix>unreachable", "<prefix>reachable" and "<prefix>choosable".
    void ShowReachability(const std::string& prefix, MapElementReachability reachability);

private:
    Animation _glow{*this};
};

/// Base class for the content of a node on a mission's map. The element is the root of its
/// document. `T` derives from `GridNodeContentElement`.
template <class T>
class GridNodeBase : public VisualElementWithSubscriptionsOf<T, GridNodeSigns> {
protected:
    void Bind() override {
        this->BindSigns();
        this->RegisterPropertyChangeCallback("NodeElement", [this](T& data) {
            this->ShowSigns(*data.NodeElement());
            ShowNode(data, *data.NodeElement());
        });
    }
    /// Called after each change of the node's state.
    virtual void ShowNode(T& data, const GridNodeElementData& node) = 0;
};

}  // namespace ui
