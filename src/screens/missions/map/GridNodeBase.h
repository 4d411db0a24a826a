#pragma once

#include "screens/missions/map/GridElementData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// What the contents of all nodes have in their documents: the images "grid-node__here" and
/// "grid-node__exit", and perhaps a "map-node__glow", which breathes while the node can be chosen.
class GridNodeSigns : public VisualElementWithSubscriptions {
protected:
    /// Throws where an image is missing.
    void BindSigns();
    void ShowSigns(const GridNodeElementData& node);
    /// One of the classes "<prefix>unreachable", "<prefix>reachable" and "<prefix>choosable".
    void ShowReachability(const std::string& prefix, MapElementReachability reachability);

private:
    Animation _glow{*this};
};

/// The content of a node on a mission's map, the root of its document. `T` is a
/// `GridNodeContentElement`.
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
    /// With each change of the node.
    virtual void ShowNode(T& data, const GridNodeElementData& node) = 0;
};

}  // namespace ui
