/*
 * Paints two material effects pixel by pixel and changes the material values that control them.
 * Register ties the painters to effect names. SetFloat and SetColor write values under property
 * names, and the painters look up the same names and use defaults for absent ones. Pulsing and the
 * reading of seconds are separate helpers for the elements of the HUD.
 */
#include "screens/hud/HudLook.h"

#include <charconv>
#include <cmath>
#include <numbers>

#include "toolkit/look/Effects.h"

namespace ui::HudLook {
namespace {

using toolkit::Color, toolkit::LayerPixels, toolkit::Material;

template <class T>
T ValueOf(const std::map<std::string, T>& values, const char* name, T otherwise) {
    const auto found = values.find(name);
    return found == values.end() ? otherwise : found->second;
}

// Packs a color with alpha in the top byte, then red, green and blue, each already multiplied by
// alpha. Red with an alpha of 0.5 gives 0x80800000.
uint32_t Premultiplied(const Color& color) {
    const auto part = [](float share) {
        return static_cast<uint32_t>(std::clamp(share, 0.f, 1.f) * 255 + 0.5f);
    };
    return part(color.a) << 24 | part(color.r * color.a) << 16 | part(color.g * color.a) << 8 |
           part(color.b * color.a);
}

void PaintPortrait(const Material& material, const LayerPixels& pixels) {
    const float saturation = ValueOf(material.Floats, "_Saturation", 1.f);
    const float flash = ValueOf(material.Floats, "_GradientOverlayOpacity", 0.f);
    const Color tint = ValueOf(material.Colors, "_Tint", Color::White);
    if (saturation < 1) toolkit::ApplyGrayscale(pixels, 1 - saturation);
    // Spares the loop over all pixels in the usual state without flash and tint.
    if (flash <= 0 && tint == Color::White) return;
    // In the order of the bytes from the lowest up, so that `part` serves as index and as shift.
    const float tints[] = {tint.b, tint.g, tint.r};
    for (int y = 0; y < pixels.Height; ++y) {
        // Grows by row up to the full flash in the last one. With 100 rows and a flash of 0.5 it
        // runs from 0.005 to 0.5.
        const float red = flash * static_cast<float>(y + 1) / static_cast<float>(pixels.Height);
        for (int x = 0; x < pixels.Width; ++x) {
            uint32_t& pixel = pixels.Pixels[y * pixels.Stride + x];
            const uint32_t alpha = pixel >> 24;
            uint32_t dyed = alpha << 24;
            for (int part = 0; part < 3; ++part) {
                const float own = static_cast<float>(pixel >> (8 * part) & 255) * tints[part];
                // Full red in a premultiplied pixel equals its alpha; a higher value would be
                // invalid. In an opaque pixel with 100 in each part, a share of 0.5 gives red 177
                // and green and blue 50.
                const float aim = part == 2 ? static_cast<float>(alpha) : 0;
                dyed |= static_cast<uint32_t>(own + (aim - own) * red) << (8 * part);
            }
            pixel = dyed;
        }
    }
}

void PaintBadge(const Material& material, const LayerPixels& pixels) {
    const float middle = ValueOf(material.Floats, "_Size", 0.f) / 2;
    const float progress = ValueOf(material.Floats, "_Progress", 1.f);
    const uint32_t fill = Premultiplied(ValueOf(material.Colors, "_FillColor", Color::White));
    const uint32_t ground = Premultiplied(ValueOf(material.Colors, "_BackgroundColor", {}));
    for (int y = 0; y < pixels.Height; ++y) {
        for (int x = 0; x < pixels.Width; ++x) {
            uint32_t& pixel = pixels.Pixels[y * pixels.Stride + x];
            // Keep the shape of the picture, including its soft edge.
            const uint32_t alpha = pixel >> 24;
            if (alpha == 0) continue;
            // Uses the pixel's center in the element's units, in which `_Size` is given too, so
            // the layer's scale doesn't matter. Straight right of the middle, atan2 gives a
            // negative quarter turn, and -0.25 + 0.5 is 0.25.
            const auto at = pixels.ToElement.Apply(toolkit::Vector2{x + 0.5f, y + 0.5f});
            // Clockwise from the top.
            const float turn =
                std::atan2(middle - at.x, at.y - middle) / (2 * std::numbers::pi_v<float>)+0.5f;
            const uint32_t color = turn <= progress ? fill : ground;
            uint32_t painted = 0;
            for (int part = 0; part < 4; ++part) {
                // The color is scaled by the picture's alpha, and so stays premultiplied: 128 at
                // an alpha of 128 becomes 64.
                painted |= (color >> (8 * part) & 255) * alpha / 255 << (8 * part);
            }
            pixel = painted;
        }
    }
}

template <class T>
void Set(toolkit::Element& element, std::map<std::string, T> Material::*values, const char* name,
         const T& value) {
    const toolkit::MaterialPtr now = element.ResolvedStyle().Material;
    if (!now) return;
    // An equal value returns before the copy, so setting it in every frame costs no new material.
    const auto known = ((*now).*values).find(name);
    if (known != ((*now).*values).end() && known->second == value) return;
    const auto own = std::make_shared<Material>(*now);
    ((*own).*values)[name] = value;
    element.InlineStyle().SetMaterial(own);
}

}  // namespace

void Register() {
    toolkit::SetMaterialEffect("hud-portrait", &PaintPortrait);
    toolkit::SetMaterialEffect("status-badge", &PaintBadge);
}

void SetFloat(toolkit::Element& element, const char* property, float value) {
    Set(element, &Material::Floats, property, value);
}

void SetColor(toolkit::Element& element, const char* property, Color value) {
    Set(element, &Material::Colors, property, value);
}

void SetPulsing(toolkit::Element& element, Animation& beat, bool pulsing) {
    // Can be called repeatedly: a beat that is already playing isn't restarted.
    if (pulsing == beat.IsPlaying()) return;
    if (!pulsing) {
        beat.End();
        // The beat may end at any scale between 1 and 1.06, so the scale is reset.
        return element.InlineStyle().SetScale({});
    }
    // Elements on the right side are mirrored, and must stay so.
    const float side = element.ResolvedStyle().Scale.x < 0 ? -1 : 1;
    const auto sequence = beat.Begin();
    // Half a second up and, through the loop type, half a second back, without end. The callback
    // refers to the element, so the beat must not outlive it.
    sequence->Insert(0, MarbolenTween::FloatUpdate(1, 1.06f, 0.5f, engine::Ease::InOutSine, 0,
                                                   [&element, side](float s) {
                                                       element.SetTransformScale({side * s, s, 1});
                                                   }));
    sequence->Loops = -1;
    sequence->LoopType = engine::LoopType::BackAndForth;
}

float GetSeconds(const toolkit::Element& element, const char* property, float otherwise) {
    const std::string text = element.CustomStyle<std::string>(property).value_or("");
    float seconds = otherwise;
    // Stops at the first character that isn't part of the number, and leaves `seconds` alone if
    // there is none. Units aren't converted: "350ms" would give 350.
    std::from_chars(text.data(), text.data() + text.size(), seconds);
    return seconds;
}

}  // namespace ui::HudLook
