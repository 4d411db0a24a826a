/*
 * Turns the tutorial's node data into overlays. The builders look up the named elements in the HUD
 * or the tutorial's screens, or take the layer itself, and describe them as targets for
 * `FTEElementsOverlay::Show`; interactions go to `TargetElementOverlay::Show` instead. Texts and
 * looks are mostly applied by `Fill` callbacks, which run once the instance is in the layer, while
 * the portrait and the animated pointer are set up through the returned overlay. Builders can
 * return null when there is no layer or nothing to point at, so callers must check the result.
 */
#include "screens/fte/FTEOverlayHelpers.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "screens/fte/FTEHighlight.h"
#include "screens/fte/FTEPortraitDialogue.h"
#include "screens/hud/Hud.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui::FTEOverlayHelpers {

using FTELocalization::LocalizeDynamicText;
using simulation::PositionData;
using toolkit::ElementPtr;
using Target = FTEElementsOverlayTargetData;

namespace {

ElementPtr LayerPtr() {
    auto* const layer = FTEElementsOverlay::Layer();
    return layer ? layer->shared_from_this() : nullptr;
}

List<ElementPtr> Find(const PositionData& position) {
    return FTEOverlayHelpers::Find(position.VisualElementName, position.IsHudElement);
}

/// Returns the first element of that name, or the layer if there is none.
ElementPtr FindOrLayer(const PositionData& position) {
    const auto found = Find(position);
    return found.empty() ? LayerPtr() : found.front();
}

Target At(ElementPtr element, const PositionData& position, const char* document) {
    return {.TargetVisualElement = std::move(element),
            .AddressableAsset = document,
            .Offset = {position.OffsetX, position.OffsetY},
            .AnchorPosition = position.AnchorPosition};
}

// Pairs labels and texts by position up to the shorter list: two labels and three ids set two
// texts. The result tells whether there are labels of this type, not whether a text was set.
template <class Label>
bool SetTextsOf(toolkit::Element& instance, const List<std::string>& ids) {
    const auto labels = instance.All<Label>();
    for (size_t i = 0; i < std::min(labels.size(), ids.size()); ++i) {
        labels[i]->SetText(LocalizeDynamicText(ids[i]));
    }
    return !labels.empty();
}

/// Sets the texts of the labels in order. Labels beyond the last text remain unchanged.
void SetTexts(toolkit::Element& instance, const List<std::string>& ids) {
    // Plain labels get the texts only if the instance has no `LineHeightLabel` at all, so a
    // document that mixes both types has just the latter filled.
    if (!SetTextsOf<LineHeightLabel>(instance, ids)) SetTextsOf<toolkit::Label>(instance, ids);
}

void Fill(FTEHighlight& highlight, const simulation::PresentElementHighlightNodeData& look,
          const ElementPtr& element) {
    // The size comes before the element, because setting the element calls `Fit`. With the size
    // still `Unset`, that would write the element's measurements to the container although a fixed
    // size is wanted.
    highlight.SetSize(look.HighlightSize);
    highlight.SetShape(look.HighlightShape);
    highlight.SetHighlightedElement(element);
    // `AnimateIn` reads the delay while it builds its sequence, so a later change does not affect
    // a running one.
    highlight.Delay = look.Delay;
    highlight.SetShowArrow(look.WithPointer);
    if (!look.WithPointer) return;
    highlight.SetArrowPosition(look.PointerAnchorPosition);
    if (auto* const arrow = highlight.Q<FTEArrowPointer>()) arrow->SetType(look.PointerStyle);
}

}  // namespace

// Returns an empty list if the names are empty, nothing matches, or the HUD or screen manager does
// not exist.
List<ElementPtr> Find(const std::string& names, bool isInHud) {
    List<ElementPtr> found;
    // A generic lambda, because the two places have different types.
    const auto add = [&](const auto* place) {
        if (!place || names.empty()) return;
        for (auto* const element : place->GetElementsByNameWithAncestry(names)) {
            found.push_back(element->shared_from_this());
        }
    };
    isInHud ? add(Hud::Instance()) : add(FTEScreenManager::Instance());
    return found;
}

OverlayPtr BuildHighlightOverlay(const List<simulation::PresentElementHighlightNodeData>& data) {
    List<Target> targets;
    for (const auto& entry : data) {
        for (const ElementPtr& element : Find(entry.VisualElementName, entry.IsHudElement)) {
            // Without a valid layout the element has no usable bounds to fit the highlight to.
            if (!HasValidLayout(*element)) continue;
            // Every match gets its own highlight, so an entry whose name fits three elements adds
            // three targets. With neither an anchor nor centering, `Place` puts the instance's
            // corner at the element's center.
            targets.push_back({.TargetVisualElement = element,
                               .AddressableAsset = entry.HighlightAddressableAsset,
                               .Fill = [entry, element](toolkit::Element& instance) {
                                   if (auto* const highlight = instance.Q<FTEHighlight>()) {
                                       Fill(*highlight, entry, element);
                                   }
                               }});
        }
    }
    // Returns null rather than an empty overlay, so the caller can tell that no element was found.
    return targets.empty() ? nullptr : FTEElementsOverlay::Show(targets);
}

OverlayPtr BuildPointerOverlay(const List<simulation::PresentPointerStateNodeData>& data) {
    List<Target> targets;
    for (const auto& entry : data) {
        const PositionData& position = entry.PointerPosition;
        // Only an empty name stands for the layer. A name that matches nothing yields no pointer,
        // whereas `FindOrLayer` would fall back to the layer.
        const auto elements =
            position.VisualElementName.empty() ? List<ElementPtr>{LayerPtr()} : Find(position);
        for (const ElementPtr& element : elements) {
            // The list holds a single null if the layer was wanted but does not exist.
            if (!element) continue;
            // The reference is used only within this pass, as the next `emplace_back` may move the
            // targets.
            Target& target = targets.emplace_back(At(element, position, "FTEArrowPointer"));
            target.Fill = [entry](toolkit::Element& instance) {
                auto* const arrow = instance.Q<FTEArrowPointer>();
                if (!arrow) return;
                arrow->SetRotation(entry.PointerDirection);
                arrow->SetType(entry.PointerStyle);
            };
        }
    }
    return targets.empty() ? nullptr : FTEElementsOverlay::Show(targets);
}

OverlayPtr BuildAnimatedPointerOverlay(
    const simulation::PresentAnimatedPointerStateNodeData& data) {
    const ElementPtr layer = LayerPtr();
    if (!layer) return nullptr;
    // Gives a point in the layer's coordinates: the center of the first match plus the offset, or
    // the offset alone without a match. An offset of (10, -20) and a center at (200, 300) give
    // (210, 280).
    const auto placeOf = [&](const PositionData& position) {
        toolkit::Vector2 place{position.OffsetX, position.OffsetY};
        const auto found = Find(position);
        if (!found.empty()) {
            place = place + layer->PanelToLocal(found.front()->WorldBound().Center());
        }
        return place;
    };
    const toolkit::Vector2 from = placeOf(data.StartPosition), to = placeOf(data.EndPosition);
    // With the layer as target and centering set, `Place` leaves the instance alone, so its
    // translation decides where it is. The offset puts it at `from`, where the drag expects to
    // begin.
    const auto overlay = FTEElementsOverlay::Show({{.TargetVisualElement = layer,
                                                    .AddressableAsset = "FTEArrowPointer",
                                                    .Offset = from,
                                                    .CenterElementBounds = true}});
    // There is no arrow if the document could not be shown; the overlay is returned even so.
    if (auto* const arrow = overlay->Q<FTEArrowPointer>()) {
        arrow->SetRotation(data.PointerRotation);
        arrow->SetType(data.PointerStyle);
        arrow->StartSimpleDragAnim(from, to);
    }
    return overlay;
}

OverlayPtr BuildPortraitOverlay(const simulation::PresentPortraitStateNodeData& data) {
    const ElementPtr element = FindOrLayer(data.Position);
    if (!element) return nullptr;
    const auto overlay =
        FTEElementsOverlay::Show({At(element, data.Position, "FTEPortraitDialogue")});
    auto* const dialogue = overlay->Q<FTEPortraitDialogue>();
    // An empty text or hero id is logged and leaves the dialogue without data and without sound,
    // but the overlay is returned all the same. The text is tested first, so if both are empty
    // only that error appears.
    if (data.TextLocID.empty()) {
        engine::Log::Error(
            "Comic Bubble expected the text string but the dialogue text was empty.");
    } else if (data.HeroTemplateID.empty()) {
        engine::Log::Error(
            "Hero Card expected the heroTemplateId string, but the heroTemplateId was empty.");
    } else if (dialogue) {
        dialogue->SetData(data.BubblePosition, data.HeroTemplateID,
                          LocalizeDynamicText(data.TextLocID));
        PlayAudioEvent("event:/Sfx/_UI/Home/UI_Generic_PageChange");
    }
    return overlay;
}

OverlayPtr BuildLabeledElementOverlay(
    const List<simulation::PresentLabeledElementStateNodeData>& data) {
    List<Target> targets;
    for (const auto& entry : data) {
        const ElementPtr element = FindOrLayer(entry.Position);
        // This happens only if there is no layer to fall back to. Then nothing could be shown for
        // the other entries either, so the whole list is given up.
        if (!element) return nullptr;
        // Any kind other than `Tooltip` uses the instructional dialogue.
        const bool isTooltip = entry.FTELabeledElement == simulation::FTELabeledElement::Tooltip;
        Target& target = targets.emplace_back(
            At(element, entry.Position,
               isTooltip ? "FTEContextualTooltip" : "FTEInstructionalDialogue"));
        target.Fill = [ids = entry.TextLocIDs](toolkit::Element& instance) {
            SetTexts(instance, ids);
        };
    }
    // Empty data leads to an overlay without instances here, not to null as in the highlight and
    // pointer builders.
    return FTEElementsOverlay::Show(targets);
}

OverlayPtr BuildComicLabelOverlay(const List<simulation::PresentComicLabelNodeData>& data) {
    const ElementPtr layer = LayerPtr();
    if (!layer) return nullptr;
    List<Target> targets;
    for (const auto& entry : data) {
        // The error does not drop the entry: its document is still shown, with the texts it
        // already contains.
        if (entry.LabelTextID.empty()) {
            engine::Log::Error("Comic Label expected the text id string but text was empty.");
        }
        targets.push_back({.TargetVisualElement = layer,
                           .AddressableAsset = entry.LabelAddressableAsset,
                           .Offset = {entry.OffsetX, entry.OffsetY},
                           .CenterElementBounds = true,
                           .Align = entry.Allign,
                           .Fill = [id = entry.LabelTextID](toolkit::Element& instance) {
                               if (!id.empty()) SetTexts(instance, {id});
                           }});
    }
    return FTEElementsOverlay::Show(targets);
}

OverlayPtr BuildIconOverlay(const List<simulation::PresentIconStateNodeData>& data) {
    const ElementPtr layer = LayerPtr();
    if (!layer) return nullptr;
    List<Target> targets;
    for (const auto& entry : data) {
        // The entry's alignment picks the place within the layer and the offset shifts it from
        // there. An icon has nothing to fill in.
        targets.push_back({.TargetVisualElement = layer,
                           .AddressableAsset = entry.IconAddressableAsset,
                           .Offset = {entry.OffsetX, entry.OffsetY},
                           .CenterElementBounds = true,
                           .Align = entry.Align});
    }
    return FTEElementsOverlay::Show(targets);
}

std::shared_ptr<TargetElementOverlay> BuildInteractionOverlay(
    const List<simulation::ElementInteractionOverlayNodeData>& data,
    std::function<void()> interacted) {
    // The search is passed on as a function instead of a finished list, so that it can be run when
    // the targets are needed. It holds its own copy of the data and does not depend on the
    // caller's list.
    const auto search = [data] {
        TargetElementOverlay::Targets targets;
        for (const auto& entry : data) {
            // A full-screen click takes the layer as its target and ignores the entry's name.
            const auto elements = entry.FullScreenClick ? List<ElementPtr>{LayerPtr()}
                                                        : Find(entry.VisualElementName);
            for (const ElementPtr& element : elements) {
                if (!element) continue;
                targets.push_back(
                    {element, entry.TargetInteractionEventType, entry.FullScreenClick});
            }
        }
        return targets;
    };
    return TargetElementOverlay::Show(search, std::move(interacted));
}

// Adds the document straight to the layer, without an overlay, so it follows no element, and
// nothing here fades or removes it. The returned instance is the caller's handle for that. Null
// means that the layer or the document is missing, which is checked before anything is created.
ElementPtr ShowInLayer(const std::string& document) {
    const ElementPtr layer = LayerPtr();
    const auto layout = UserInterface::Current().Documents().Layout(document);
    if (!layer || !layout) return nullptr;
    const ElementPtr instance = layout->Instantiate();
    instance->AddClass("layer");
    // Keeps the instance from catching touches meant for the screens below it.
    instance->Walk([](toolkit::Element& part) {
        part.SetPicking(toolkit::Picking::Ignore);
        return true;
    });
    layer->Add(instance);
    // Called once the instance is in the layer, with one call for each value of the flag.
    KeepOffEdge(*instance, false);
    KeepOffEdge(*instance, true);
    return instance;
}

}  // namespace ui::FTEOverlayHelpers
