/*
 * Turns `ShapeLook` into an element that code, layouts and style sheets can configure. They all
 * write the same fields, so the latest write wins, and `Draw` hands the result to `Paint` with the
 * size of the content box. The overlay picture can come from a sprite, a texture or the element's
 * own background; `GetOverlayTexture` chooses among them at each draw. `HasOverlay` is a separate
 * switch, which the overlay setters change only on request.
 */
#include "ui/widgets/base/TrovShape.h"

#include <cmath>

#include "engine/math/Math.h"
#include "toolkit/core/Attributes.h"

namespace ui {

TrovShape::TrovShape() {
    // Style sheets can change the background image along with the shape's properties, so it is
    // captured again before the repaint.
    On<toolkit::CustomStyleEvent>([this](auto&) {
        ReadStyle(*this);
        CaptureBackgroundImageForOverlay();
        Repaint();
    }).Keep();
}

void TrovShape::SetCornerOffsets(Vector2 topLeft, Vector2 topRight, Vector2 bottomRight,
                                 Vector2 bottomLeft, std::optional<Randomness> randomness) {
    // Adds a random part between 0 and `most` to each coordinate and rounds the sum. An offset of
    // 5 with a `most` of 3 ends up as a whole number from 5 to 8. Without randomness the offset
    // stays exact, including fractions such as 1.5.
    const auto moved = [&](Vector2 offset, Vector2 most) {
        if (!randomness) return offset;
        const float x = std::nearbyint(offset.x + engine::Random::Range(0.f, most.x));
        return Vector2{x, std::nearbyint(offset.y + engine::Random::Range(0.f, most.y))};
    };
    // Both top corners share one range and both bottom corners the other, but each corner draws
    // its own numbers. The default value is never applied, since `moved` returns early without
    // randomness.
    const Randomness most = randomness.value_or(Randomness());
    topLeftOffset = moved(topLeft, most.Top);
    topRightOffset = moved(topRight, most.Top);
    bottomLeftOffset = moved(bottomLeft, most.Bottom);
    bottomRightOffset = moved(bottomRight, most.Bottom);
    Repaint();
}

// Leaves the middle stop as it is. A middle color set earlier stays in use until
// `SetMiddleGradientStop` disables it.
void TrovShape::SetGradientFill(AnyColor top, AnyColor bottom) {
    _useGradient = true;
    _gradientTopColor = top.Value;
    Put(_gradientBottomColor, bottom.Value);
}

void TrovShape::SetGradientFill(AnyColor top, AnyColor middle, AnyColor bottom, float location) {
    SetMiddleGradientStop(true, middle, location);
    SetGradientFill(top, bottom);
}

void TrovShape::SetMiddleGradientStop(bool enabled, AnyColor color, float location) {
    _useMiddleGradientStop = enabled;
    _gradientMiddleColor = color.Value;
    SetGradientMiddleLocation(location);
}

void TrovShape::FormatStroke(float width, AnyColor color) {
    HasStroke = true;
    lineWidth = width;
    SetStrokeColor(color);
}

void TrovShape::SetDashedStroke(bool dashed, std::optional<std::vector<float>> pattern,
                                float offset) {
    useDashedStroke = dashed;
    // Without a pattern the previous one stays, so dashes can be switched off and on again without
    // repeating it.
    if (pattern) dashPattern = std::move(*pattern);
    Put(dashOffset, offset);
}

void TrovShape::FormatInnerStroke(float width, float offset, AnyColor color) {
    HasInnerStroke = true;
    InnerStrokeOffset = offset;
    InnerStrokeWidth = width;
    SetInnerStrokeColor(color);
}

void TrovShape::SetOverlaySprite(toolkit::ImagePtr sprite, bool enable) {
    // With `enable`, a null sprite also switches the overlay off. Without it the switch keeps its
    // state, and only the picture changes.
    if (enable) HasOverlay = sprite != nullptr;
    Put(overlaySprite, std::move(sprite));
}

void TrovShape::SetOverlayTexture(toolkit::ImagePtr texture, bool enable) {
    if (enable) HasOverlay = texture != nullptr;
    Put(overlayTexture, std::move(texture));
}

void TrovShape::SetUseBackgroundImageAsOverlay(bool use, bool enable) {
    useBackgroundImageAsOverlay = use;
    CaptureBackgroundImageForOverlay();
    // Asks for the picture that would really be drawn, so a sprite or texture keeps the overlay on
    // even if there is no background image.
    if (enable) HasOverlay = GetOverlayTexture() != nullptr;
    Repaint();
}

void TrovShape::SetOverlayPixelsPerRepeat(float pixels) {
    // The lower limit keeps zero and negative lengths out of the tiling: 0 becomes 1, while 128
    // stays 128.
    Put(overlayPixelsPerRepeat, std::max(1.f, pixels));
}

// While the option is on, a background that has gone away doesn't erase the picture captured
// earlier; only another image replaces it. Turning the option off drops the captured picture.
void TrovShape::CaptureBackgroundImageForOverlay() {
    const toolkit::ImagePtr& now = ResolvedStyle().BackgroundImage;
    if (now || !useBackgroundImageAsOverlay)
        _background = useBackgroundImageAsOverlay ? now : nullptr;
}

// The sprite goes before the texture, and both go before the background. The background is
// captured again here, so that an image that arrived after the last style event is found.
toolkit::ImagePtr TrovShape::GetOverlayTexture() {
    if (overlaySprite) return overlaySprite;
    if (overlayTexture) return overlayTexture;
    CaptureBackgroundImageForOverlay();
    return _background;
}

void TrovShape::Draw(toolkit::DrawContext& context) {
    Paint(context, ContentRect().Size(), GetOverlayTexture());
}

void TrovShape::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    // `Owner` is deduced separately because a pointer to an inherited field has the type of the
    // base: `&TrovShape::lineWidth` is a `float ShapeLook::*`. The values go straight into the
    // fields, not through the setters.
    const auto add = [&]<class T, class Owner>(const char* name, T Owner::*field) {
        attributes.Add<T>(name, [field](Element& element, const T& value) {
            static_cast<TrovShape&>(element).*field = value;
        });
    };
    add("top-left-offset", &TrovShape::topLeftOffset);
    add("top-right-offset", &TrovShape::topRightOffset);
    add("bottom-right-offset", &TrovShape::bottomRightOffset);
    add("bottom-left-offset", &TrovShape::bottomLeftOffset);
    add("line-width", &TrovShape::lineWidth);
    add("stroke-color", &TrovShape::strokeColor);
    add("fill-color", &TrovShape::fillColor);
    add("has-stroke", &TrovShape::HasStroke);
    add("has-fill", &TrovShape::HasFill);
    add("has-inner-stroke", &TrovShape::HasInnerStroke);
    add("do-close-top-line", &TrovShape::DoCloseTopLine);
    add("inner-stroke-offset", &TrovShape::InnerStrokeOffset);
    add("inner-stroke-width", &TrovShape::InnerStrokeWidth);
    add("inner-stroke-color", &TrovShape::InnerStrokeColor);
    add("_use-gradient", &TrovShape::_useGradient);
    add("_gradient-top-color", &TrovShape::_gradientTopColor);
    add("_gradient-bottom-color", &TrovShape::_gradientBottomColor);
    add("_use-middle-gradient-stop", &TrovShape::_useMiddleGradientStop);
    add("_gradient-middle-color", &TrovShape::_gradientMiddleColor);
    add("gradient-middle-location", &TrovShape::gradientMiddleLocation);
    add("gradient-direction", &TrovShape::gradientDirection);
    add("gradient-reveal-fraction", &TrovShape::gradientRevealFraction);
    add("use-dashed-stroke", &TrovShape::useDashedStroke);
    add("dash-pattern", &TrovShape::dashPattern);
    add("dash-offset", &TrovShape::dashOffset);
    add("has-overlay", &TrovShape::HasOverlay);
    add("use-background-image-as-overlay", &TrovShape::useBackgroundImageAsOverlay);
    add("overlay-color", &TrovShape::overlayColor);
    add("overlay-opacity", &TrovShape::overlayOpacity);
    add("overlay-mapping-mode", &TrovShape::overlayMappingMode);
    add("overlay-pixels-per-repeat", &TrovShape::overlayPixelsPerRepeat);
    add("overlay-u-v-offset", &TrovShape::overlayUVOffset);
}

}  // namespace ui
