#pragma once

#include "screens/missions/map/GridElementData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// What all contents of nodes have in their documents: the images "grid-node__here" and
/// "grid-node__exit". Throws without them.
void BindNodeSigns(toolkit::Element& content);
/// Whether the player is there, and whether the mission ends behind it.
void ShowNodeSigns(toolkit::Element& content, const GridNodeElementData& node);
/// One of the classes "<prefix>unreachable", "<prefix>reachable" and "<prefix>choosable".
void ShowReachability(toolkit::Element& content, const std::string& prefix,
                      MapElementReachability reachability);

/// The content of a node on a mission's map, the root of its document. `T` is a
/// `GridNodeContentElement`.
template <class T>
class GridNodeBase : public VisualElementWithSubscriptionsOf<T> {
protected:
    void Bind() override {
        BindNodeSigns(*this);
        this->RegisterPropertyChangeCallback("NodeElement", [this](T& data) {
            ShowNodeSigns(*this, *data.NodeElement());
            ShowNode(data, *data.NodeElement());
        });
    }
    /// With each change of the node.
    virtual void ShowNode(T& data, const GridNodeElementData& node) = 0;
};

}  // namespace ui
