/*
 * Declares plain structs that hold the authored parameters of the front end nodes. The node
 * classes contain them singly or in vectors, and nothing here acts on them. Each struct registers
 * its members with `FIELDS`, so a new member also has to be added to that list. `PositionData` is
 * the common part of the structs for pointers, portraits and labeled elements. The numbers, flags
 * and enums have initializers, so a default-constructed struct has defined values.
 */
#pragma once

#include <string>
#include <vector>

#include "simulation/model/Enums.h"
#include "toolkit/look/StyleTypes.h"

/// The authored data of the front end's script nodes. The simulation doesn't use it; it is for the
/// client, which displays the nodes.
namespace simulation {

// Used here only for the points that are kept for editors; the place to display is in a
// `PositionData`.
struct Point2D {
    float X = 0, Y = 0;
    FIELDS(Point2D, X, Y)
};

// Describes a place relative to a named element, by an anchor and an offset, instead of by
// absolute coordinates.
struct PositionData {
    std::string VisualElementName;
    bool IsHudElement = false;
    FEAnchorPosition AnchorPosition{};
    float OffsetX = 0, OffsetY = 0;
    FIELDS(PositionData, VisualElementName, IsHudElement, AnchorPosition, OffsetX, OffsetY)
};

struct PresentElementHighlightNodeData {
    std::string VisualElementName;
    std::string HighlightAddressableAsset;
    FEHighlightSize HighlightSize{};
    FEHighlightShape HighlightShape{};
    float Delay = 0;
    // `PointerAnchorPosition` and `PointerStyle` hold values even if this is false, so their
    // contents don't tell whether a pointer is wanted.
    bool WithPointer = false;
    FEAnchorPosition PointerAnchorPosition{};
    FEPointerStyle PointerStyle{};
    bool IsHudElement = false;
    FIELDS(PresentElementHighlightNodeData, VisualElementName, HighlightAddressableAsset,
           HighlightSize, HighlightShape, Delay, WithPointer, PointerAnchorPosition, PointerStyle,
           IsHudElement)
};

struct ElementInteractionOverlayNodeData {
    bool FullScreenClick = false;
    std::string VisualElementName;
    // The type is qualified because the member has the same name. Without the qualification, the
    // name would change its meaning within the struct, which C++ doesn't allow.
    simulation::TargetInteractionEventType TargetInteractionEventType{};
    FIELDS(ElementInteractionOverlayNodeData, FullScreenClick, VisualElementName,
           TargetInteractionEventType)
};

struct PresentPointerStateNodeData {
    FERotationDirection PointerDirection{};
    PositionData PointerPosition;
    FEPointerStyle PointerStyle{};
    FIELDS(PresentPointerStateNodeData, PointerDirection, PointerPosition, PointerStyle)
};

struct PresentAnimatedPointerStateNodeData {
    FEPointerStyle PointerStyle{};
    FERotationDirection PointerRotation{};
    Point2D ReferenceOnly_StartPoint, ReferenceOnly_EndPoint;  // for editors
    // These two carry the element names and offsets of both ends; the points above have only
    // coordinates.
    PositionData StartPosition, EndPosition;
    FIELDS(PresentAnimatedPointerStateNodeData, PointerStyle, PointerRotation,
           ReferenceOnly_StartPoint, ReferenceOnly_EndPoint, StartPosition, EndPosition)
};

struct PresentComicLabelNodeData {
    float OffsetX = 0, OffsetY = 0;
    toolkit::Align Allign{};
    std::string LabelTextID;
    std::string LabelAddressableAsset;
    FIELDS(PresentComicLabelNodeData, OffsetX, OffsetY, Allign, LabelTextID, LabelAddressableAsset)
};

struct PresentIconStateNodeData {
    float OffsetX = 0, OffsetY = 0;
    toolkit::Align Align{};
    std::string IconAddressableAsset;
    FIELDS(PresentIconStateNodeData, OffsetX, OffsetY, Align, IconAddressableAsset)
};

struct PresentLabeledElementStateNodeData {
    float ReferenceOnly_OffsetX = 0, ReferenceOnly_OffsetY = 0;  // for editors
    // A list, so one element can have several texts, whereas a portrait has a single `TextLocID`.
    std::vector<std::string> TextLocIDs;
    simulation::FTELabeledElement FTELabeledElement{};
    PositionData Position;
    FIELDS(PresentLabeledElementStateNodeData, ReferenceOnly_OffsetX, ReferenceOnly_OffsetY,
           TextLocIDs, FTELabeledElement, Position)
};

struct PresentPortraitStateNodeData {
    std::string TextLocID;
    std::string HeroTemplateID;
    simulation::BubblePosition BubblePosition{};
    float ReferenceOnly_PortraitOffsetX = 0, ReferenceOnly_PortraitOffsetY = 0;  // for editors
    PositionData Position;
    FIELDS(PresentPortraitStateNodeData, TextLocID, HeroTemplateID, BubblePosition,
           ReferenceOnly_PortraitOffsetX, ReferenceOnly_PortraitOffsetY, Position)
};

struct HudVisibilityActionNodeData {
    VisibilityOptions VisibilitySelection{};
    // The selection above and these names form one setting and travel together in
    // `SetHudVisibilityActionNode`.
    std::vector<std::string> ElementNames;
    FIELDS(HudVisibilityActionNodeData, VisibilitySelection, ElementNames)
};

struct DisabledHomeElementsNodeData {
    // The default is named here, unlike the enums initialized with `{}`, which start with the
    // value zero. It therefore doesn't depend on the order of the enumerators.
    EnableOptions EnabledType = EnableOptions::DisableAllExcept;
    std::vector<std::string> ElementNames;
    FIELDS(DisabledHomeElementsNodeData, EnabledType, ElementNames)
};

}  // namespace simulation
