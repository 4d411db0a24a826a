/*
 * Shows instances of documents in the tutorial's layer and keeps them placed at their target
 * elements. `Show` instantiates each target's document through `Present`, adds the overlay to the
 * layer, lets the targets fill their instances, then places them and fades everything in.
 * `Present` records what it created in `_presented`, and `Place` goes through that list again
 * whenever the schedule from `Bind` fires. `RemoveElements` ends the overlay by fading it out and
 * taking it from the hierarchy.
 */
#include "screens/fte/FTEElementsOverlay.h"

#include <cmath>

#include "engine/device/Log.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

namespace {

constexpr float FadeSeconds = 0.15f;

}  // namespace

using simulation::FEAnchorPosition;
using toolkit::Align;
using toolkit::Picking;
using toolkit::Position;

FTEElementsOverlay::FTEElementsOverlay() {
    AddClass("layer");
    SetPicking(Picking::Ignore);
}

void FTEElementsOverlay::Bind() {
    // Repeats without an interval, so that the instances follow targets that move or change their
    // size.
    Schedule([this](auto) { Place(); })->Every(0);
}

toolkit::Element* FTEElementsOverlay::Layer() {
    const auto* const screens = ScreenManager::Instance();
    return screens ? screens->GetLayer("fte-container") : nullptr;
}

std::shared_ptr<FTEElementsOverlay> FTEElementsOverlay::Show(
    const std::vector<FTEElementsOverlayTargetData>& targets) {
    const auto overlay = std::make_shared<FTEElementsOverlay>();
    std::vector<toolkit::ElementPtr> instances;
    // Null results are kept, so that `instances[i]` still belongs to `targets[i]` when the
    // instances are filled.
    for (const auto& target : targets) instances.push_back(overlay->Present(target));
    if (auto* const layer = Layer()) {
        layer->Add(overlay);
        for (size_t i = 0; i < targets.size(); ++i) {
            if (instances[i] && targets[i].Fill) targets[i].Fill(*instances[i]);
        }
        // Placing once right away spares the instances from showing at a wrong spot until the
        // schedule first fires.
        overlay->Place();
        MarbolenTween::FadeFromTo(*overlay, 0, 1, FadeSeconds);
    } else {
        // The overlay is still returned in this case, but it is attached to nothing and no `Fill`
        // has run.
        engine::Log::Error("Could not find target for fte element overlay!");
    }
    return overlay;
}

// The callback holds a shared pointer to the overlay, which keeps it alive until the fade ends
// even if the caller drops its own.
void FTEElementsOverlay::RemoveElements() {
    // Start slowly, because the tutorial's next overlay may follow only some frames later.
    MarbolenTween::FadeFromTo(*this, 1, 0, FadeSeconds, engine::Ease::InQuad, 0,
                              [hold = shared_from_this()] { hold->RemoveFromHierarchy(); });
}

toolkit::ElementPtr FTEElementsOverlay::Present(const FTEElementsOverlayTargetData& target) {
    if (target.AddressableAsset.empty()) return nullptr;
    const auto layout = UserInterface::Current().Documents().Layout(target.AddressableAsset);
    if (!layout) {
        engine::Log::Error("There is no document " + target.AddressableAsset);
        return nullptr;
    }
    const toolkit::ElementPtr instance = layout->Instantiate();
    instance->Walk([](toolkit::Element& part) {
        part.SetPicking(Picking::Ignore);
        return true;
    });
    toolkit::Style& style = instance->InlineStyle();
    style.SetPosition(Position::Absolute);
    if (target.AnchorPosition) {
        // The wrapper takes on the target's bounds in `Place`, and the instance is pinned to its
        // edges. An axis without a pinned edge stays centered by the wrapper: `Top` fixes the top
        // and centers horizontally, `TopLeft` fixes both axes, `Center` fixes none.
        const auto wrapper = std::make_shared<Element>();
        wrapper->SetPicking(Picking::Ignore);
        wrapper->InlineStyle().SetPosition(Position::Absolute);
        wrapper->InlineStyle().SetAlignItems(Align::Center);
        wrapper->InlineStyle().SetJustifyContent(toolkit::Justify::Center);
        wrapper->Add(instance);
        Add(wrapper);
        const auto isAt = [at = *target.AnchorPosition](auto... sides) {
            return ((at == sides) || ...);
        };
        using enum FEAnchorPosition;
        if (isAt(Top, TopLeft, TopRight)) style.SetTop(0.f);
        if (isAt(Bottom, BottomLeft, BottomRight)) style.SetBottom(0.f);
        if (isAt(Left, TopLeft, BottomLeft)) style.SetLeft(0.f);
        if (isAt(Right, TopRight, BottomRight)) style.SetRight(0.f);
    } else {
        Add(instance);
        if (target.CenterElementBounds) style.SetAlignSelf(target.Align);
    }
    // The offset counts only in these two modes. An instance that is placed by its corner at the
    // target's center ignores it.
    if (target.AnchorPosition || target.CenterElementBounds) {
        style.SetTranslate(toolkit::Translation{target.Offset.x, target.Offset.y});
    }
    _presented.push_back(
        {target.TargetVisualElement, target.AnchorPosition, target.CenterElementBounds, instance});
    return instance;
}

void FTEElementsOverlay::Place() {
    for (const auto& [target, anchor, isCentered, instance] : _presented) {
        const auto element = target.lock();
        // If the target is gone or detached, its instance stays where it was last placed.
        if (!element || !element->GetPanel()) continue;
        toolkit::Rect bound = element->WorldBound();
        // A single NaN makes the whole sum NaN, so one test covers all four values.
        if (std::isnan(bound.x + bound.y + bound.width + bound.height)) continue;
        if (element.get() == Parent()) {  // for the layer itself, use the safe area
            const SafeAreaRectOffset safe = SafeAreaHandler::GetSafeArea(*element->GetPanel());
            // For a layer of 400 by 800 at the origin with safe offsets of 40 at the top and 20 at
            // the bottom, this gives y 40 and height 740.
            bound = {bound.x + safe.Left, bound.y + safe.Top, bound.width - safe.Left - safe.Right,
                     bound.height - safe.Top - safe.Bottom};
        }
        // Convert from the panel's to the layer's coordinates, as the layer may not begin at the
        // panel's corner.
        const toolkit::Vector2 from =
            Parent() ? Parent()->PanelToLocal({bound.x, bound.y}) : toolkit::Vector2();
        if (anchor) {
            toolkit::Style& wrapper = instance->Parent()->InlineStyle();
            wrapper.SetLeft(from.x);
            wrapper.SetTop(from.y);
            wrapper.SetWidth(bound.width);
            wrapper.SetHeight(bound.height);
        } else if (!isCentered) {
            // With `from.x` 100 and a width of 80, the left edge goes to 140. Centered instances
            // get no position here, as their alignment and translation suffice.
            instance->InlineStyle().SetLeft(from.x + bound.width / 2);
            instance->InlineStyle().SetTop(from.y + bound.height / 2);
        }
    }
}

}  // namespace ui
