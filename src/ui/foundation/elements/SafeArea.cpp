/*
 * Measures how far the device's safe area lies from the screen edges and keeps content inside it.
 * SafeAreaHandler measures at its first geometry event and emits the result through a replaying
 * subject; a SafeAreaContentFitter subscribes in Awake and turns it into padding and margins. The
 * handler must exist by then, or the fitter gets no values. KeepOffEdge measures for itself and
 * needs no handler.
 */
#include "ui/foundation/elements/SafeArea.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "toolkit/core/Attributes.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

using toolkit::Length;

namespace ui {

namespace {
SafeAreaHandler* instance = nullptr;

void SetPadding(toolkit::Element& element, const SafeAreaRectOffset& offset) {
    toolkit::Style& style = element.InlineStyle();
    style.SetPaddingLeft(Length(offset.Left));
    style.SetPaddingRight(Length(offset.Right));
    style.SetPaddingTop(Length(offset.Top));
    style.SetPaddingBottom(Length(offset.Bottom));
}

/// Moves an absolute element away from the edges to which it is pinned.
void MoveInwards(toolkit::Element& element, const SafeAreaRectOffset& offset) {
    const toolkit::Resolved& now = element.ResolvedStyle();
    if (now.Position != toolkit::Position::Absolute) return;
    toolkit::Style& style = element.InlineStyle();
    // Insets in another unit, such as percent, don't count as pinned and get no margin.
    const auto isPinned = [](Length inset) { return inset.In == toolkit::Unit::Pixel; };
    if (offset.Left > 0 && isPinned(now.Left)) style.SetMarginLeft(Length(offset.Left));
    if (offset.Right > 0 && isPinned(now.Right)) style.SetMarginRight(Length(offset.Right));
    if (offset.Top > 0 && isPinned(now.Top)) style.SetMarginTop(Length(offset.Top));
    if (offset.Bottom > 0 && isPinned(now.Bottom)) style.SetMarginBottom(Length(offset.Bottom));
}
}  // namespace

SafeAreaHandler::SafeAreaHandler() {
    // A later instance doesn't replace the first, nor does it take over when the first is
    // destroyed.
    if (!instance) instance = this;
    _firstLayout = On<toolkit::GeometryEvent>([this](auto&) { MeasureArea(); });
}

SafeAreaHandler::~SafeAreaHandler() {
    if (instance == this) instance = nullptr;
}

SafeAreaHandler* SafeAreaHandler::Instance() { return instance; }

SafeAreaRectOffset SafeAreaHandler::GetSafeArea(const toolkit::Panel& panel) {
    const engine::Device& device = engine::Device::Current();
    const toolkit::Rect& safe = device.SafeArea;  // y points up
    const auto width = static_cast<float>(device.ScreenWidth);
    const auto height = static_cast<float>(device.ScreenHeight);
    // With a 1000 x 2000 screen and a safe area at x 0, y 50, sized 1000 x 1850, the top distance
    // is 2000 - 1900 = 100 and the bottom one is 50, before conversion to panel units.
    const toolkit::Vector2 leftTop = panel.ScreenToPanel({safe.x, height - (safe.y + safe.height)});
    const toolkit::Vector2 rightBottom =
        panel.ScreenToPanel({width - (safe.x + safe.width), safe.y});
    return {leftTop.x, rightBottom.x, leftTop.y, rightBottom.y};
}

void SafeAreaHandler::MeasureArea() {
    // Ends the subscription so that later layout changes don't measure again.
    _firstLayout.End();
    _rect = GetSafeArea(*GetPanel());
    _safeArea.OnNext(*_rect);
    if (_showSafeArea) CreateAreaDisplay();
}

void SafeAreaHandler::EnableSafeArea(bool show) {
    _showSafeArea = show;
    if (_areaDisplay) {
        SetVisible(_areaDisplay.get(), show);
    } else if (show) {
        CreateAreaDisplay();
    }
}

void SafeAreaHandler::CreateAreaDisplay() {
    // Before the first layout there is no rectangle. EnableSafeArea has stored the request by
    // then, and MeasureArea creates the display after measuring.
    if (!_rect) {
        return engine::Log::Error("Cannot show safe area because it has not been calculated!");
    }
    const auto make = [](toolkit::Element& parent, toolkit::Color color) {
        const auto element = std::make_shared<toolkit::Element>();
        element->SetPicking(toolkit::Picking::Ignore);
        element->InlineStyle().SetWidth(Length::Percent(100));
        element->InlineStyle().SetHeight(Length::Percent(100));
        element->InlineStyle().SetBackgroundColor(color);
        parent.Add(element);
        return element;
    };
    // The red element covers the parent, and its padding shrinks the blue child to the safe area,
    // so the margins outside it stay red.
    _areaDisplay = make(*Parent(), {1, 0, 0, 0.5f});
    _areaDisplay->SetName("SafeArea");
    _areaDisplay->InlineStyle().SetPosition(toolkit::Position::Absolute);
    SetPadding(*_areaDisplay, *_rect);
    _areaDisplay->SendToBack();
    make(*_areaDisplay, {0, 0, 1, 0.5f});
}

void KeepOffEdge(toolkit::Element& element, bool isRight) {
    if (!element.GetPanel()) return;
    const SafeAreaRectOffset safe = SafeAreaHandler::GetSafeArea(*element.GetPanel());
    toolkit::Style& style = element.InlineStyle();
    isRight ? style.SetRight(safe.Right) : style.SetLeft(safe.Left);
}

void SafeAreaContentFitter::Awake() {
    if (SafeAreaHandler* handler = SafeAreaHandler::Instance()) {
        Subs.Add(handler->SafeArea().Subscribe([this](const auto& rect) { UpdatePadding(rect); }));
    }
}

void SafeAreaContentFitter::UpdatePadding(const SafeAreaRectOffset& offset) {
    const auto x = static_cast<float>(PaddingX), y = static_cast<float>(PaddingY);
    // The padding is the larger of the safe distance and the minimum. Absolute children get just
    // the excess as a margin: with Left 60 and PaddingX 20, the padding is 60 and the margin 40;
    // with Left 10, the padding is 20 and the margin is left alone.
    SetPadding(*this, {std::max(offset.Left, x), std::max(offset.Right, x), std::max(offset.Top, y),
                       std::max(offset.Bottom, y)});
    // Padding has no effect on absolute children. Their positions contain the minimum distance.
    for (const toolkit::ElementPtr& child : Children()) {
        // Children added after the area was emitted get no margin.
        MoveInwards(*child, {offset.Left - x, offset.Right - x, offset.Top - y, offset.Bottom - y});
    }
}

void SafeAreaContentFitter::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    // Just stores the value, so it has to be set before the safe area arrives to have an effect.
    attributes.Add<int>("fallback-padding-x", [](toolkit::Element& element, int padding) {
        static_cast<SafeAreaContentFitter&>(element).PaddingX = padding;
    });
    attributes.Add<int>("fallback-padding-y", [](toolkit::Element& element, int padding) {
        static_cast<SafeAreaContentFitter&>(element).PaddingY = padding;
    });
}

}  // namespace ui
