/*
 * Fills a tooltip and places it next to a target, within the panel. Show remembers the target, and
 * the tooltip stays transparent after attaching until Place has run, which geometry events of its
 * background trigger. Place picks a side, keeps the tooltip inside the panel and slides it in. It
 * reads the position and alignment from the stored data, so SetData comes before Show. Hide fades
 * the tooltip out before HideCompleted runs.
 */
#include "ui/widgets/texts/TrovBasicTooltip.h"

#include <algorithm>

#include "toolkit/controls/Label.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {

using engine::Ease;
using toolkit::Vector2;

namespace {

constexpr const char* HiddenClass = "tooltip__display-none";
// Gap separates the tooltip from its target, and Slide is how far it moves while it appears.
constexpr float Gap = 13, Slide = 24;

const std::map<UIPosition, std::string> PositionClasses = {{UIPosition::Top, "position-top"},
                                                           {UIPosition::Bottom, "position-bottom"},
                                                           {UIPosition::Left, "position-left"},
                                                           {UIPosition::Right, "position-right"}};

/// Returns the direction from the target to the tooltip.
Vector2 DirectionOf(UIPosition side) {
    switch (side) {
        case UIPosition::Top:
            return {0, -1};
        case UIPosition::Bottom:
            return {0, 1};
        case UIPosition::Left:
            return {-1, 0};
        case UIPosition::Right:
            return {1, 0};
        default:
            // Without a direction, CornerAt puts the tooltip on the target's own corner, and it
            // appears without a slide.
            return {};
    }
}

}  // namespace

void TrovBasicTooltip::SetText(const char* name, const std::string& text) {
    auto* const label = Q<toolkit::Label>(name);
    if (!label) return;
    label->SetText(text);
    label->EnableClass(HiddenClass, text.empty());
}

void TrovBasicTooltip::SetData(const TrovTooltipData& data) {
    _data = data;
    SetText("title", data.Title);
    SetText("subtitle", data.SubTitle);
    if (auto* const description = Q<RichTextElement>("description")) {
        description->SetRichText(data.Description);
        description->EnableClass(HiddenClass, data.Description.empty());
    }
    if (auto* const divider = Q("div")) {
        divider->EnableClass(HiddenClass, data.Title.empty() && data.SubTitle.empty());
    }
    if (auto* const image = Q("image")) image->AddClass(data.IconClass);
    if (auto* const content = Q("content"); content && data.FooterElement) {
        content->Add(data.FooterElement);
    }
}

void TrovBasicTooltip::OnAttach() {
    InlineStyle().SetOpacity(0);
    if (auto* const background = Q("background")) {
        // New content can change the size of the background, and then the tooltip has to be placed
        // again.
        AddSubscription(background->On<toolkit::GeometryEvent>([this](auto&) { Place(); }));
    }
}

void TrovBasicTooltip::Show(toolkit::Element& target) {
    // The weak reference doesn't keep the target alive; Place does nothing once it has gone.
    _target = target.weak_from_this();
    if (IsInitialized()) Place();
}

Vector2 TrovBasicTooltip::CornerAt(UIPosition side, const toolkit::Rect& target,
                                   Vector2 size) const {
    const Vector2 to = DirectionOf(side);
    if (to == Vector2()) return {target.x, target.y};
    // Centres the tooltip on the target, then moves it until their edges touch. Below a 40 by 40
    // target at (600, 300), a 200 by 100 tooltip comes to (520, 340), and Gap makes that (520,
    // 353).
    Vector2 corner = {
        target.x + (target.width - size.x) / 2 + to.x * (target.width + size.x) / 2,
        target.y + (target.height - size.y) / 2 + to.y * (target.height + size.y) / 2};
    corner = corner + to * Gap;
    const Vector2 room = {size.x - target.width, size.y - target.height};
    const float shift = _data.Align == toolkit::Align::Center    ? -0.5f
                        : _data.Align == toolkit::Align::FlexEnd ? 1.f
                                                                 : 0.f;
    (to.x == 0 ? corner.x : corner.y) += shift * (to.x == 0 ? room.x : room.y);
    return corner;
}

void TrovBasicTooltip::Place() {
    const auto target = _target.lock();
    toolkit::Element* const background = Q("background");
    if (!target || !background || !GetPanel()) return;
    const toolkit::Rect place = target->WorldBound();
    const Vector2 size = {background->Layout().width, background->Layout().height};
    const toolkit::Rect& panel = GetPanel()->Root().Layout();
    // The largest corner at which the tooltip still fits; negative if it is larger than the panel.
    const Vector2 limit = {panel.width - size.x, panel.height - size.y};

    UIPosition side = _data.Position;
    Vector2 corner = CornerAt(side, place, size);
    // Only checks the side of the target, because the tooltip can be shifted along the other axis.
    const auto hasRoom = [&] {
        switch (side) {
            case UIPosition::Top:
                return corner.y >= 0;
            case UIPosition::Bottom:
                return corner.y <= limit.y;
            case UIPosition::Left:
                return corner.x >= 0;
            case UIPosition::Right:
                return corner.x <= limit.x;
            default:
                return true;
        }
    };
    if (_data.AutoAdjustPosition) {
        // Tries the other sides in the order of the map until one has room. If none has, the last
        // one tried stays, and the clamping below moves it into the panel.
        for (const auto& [other, name] : PositionClasses) {
            if (hasRoom()) break;
            if (other != _data.Position) corner = CornerAt(side = other, place, size);
        }
    }
    // The outer max wins over a negative limit, so a tooltip that is too large keeps its top left
    // corner in view.
    corner = {std::max(0.f, std::min(corner.x, limit.x)),
              std::max(0.f, std::min(corner.y, limit.y))};
    // The class follows the side that was chosen, which can differ from the one in the data.
    SwapInClassList(*background, side, PositionClasses);

    const auto sequence = _animShowHide.Begin();
    InlineStyle().SetOpacity(1);
    // Starts 24 closer to the target: a tooltip that ends below it at (520, 353) comes from (520,
    // 329).
    const Vector2 start = corner - DirectionOf(side) * Slide;
    SetTransformPosition({start.x, start.y, 0});
    sequence->Insert(0, MarbolenTween::PosXYFromTo(*this, start, corner, 0.2f, Ease::OutBack));
}

void TrovBasicTooltip::Hide() {
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(0, MarbolenTween::Fade(*this, 0, 0.1f, Ease::InCirc));
    // The fade ends after this call has returned, when the tooltip may no longer exist.
    sequence->OnComplete = WhileAlive(*this, [this] { HideCompleted(); });
}

}  // namespace ui
