/*
 * Changes the pixels of a layer in place: it mixes them with their gray, blurs them, or runs the
 * effect that was registered under a material's name. The gray and the blur work directly on
 * premultiplied bytes, without dividing by alpha first. Registration and lookup share one map,
 * which has no lock.
 */
#include "toolkit/look/Effects.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

namespace toolkit {

namespace {

std::unordered_map<std::string, MaterialEffect>& MaterialEffects() {
    static std::unordered_map<std::string, MaterialEffect> effects;
    return effects;
}

/// Replaces each pixel with the average of the pixels up to `radius` before and after it.
void BoxBlur(uint32_t* line, int count, int step, int radius, std::vector<uint32_t>& copy) {
    copy.resize(count);
    // The sums still need the old values of pixels that the loop below has already overwritten, so
    // they read from this copy.
    for (int i = 0; i < count; ++i) copy[i] = line[i * step];
    const uint32_t width = 2 * radius + 1;
    uint32_t sums[4] = {};
    // Pixels outside the line count as zero while the divisor stays the full width, so the ends of
    // a line fade out. With radius 1, the first of a row of 255s becomes (0 + 255 + 255 + 1) / 3 =
    // 170.
    const auto add = [&](int i, int sign) {
        if (i < 0 || i >= count) return;
        for (int part = 0; part < 4; ++part) sums[part] += sign * (copy[i] >> (8 * part) & 255);
    };
    for (int i = -radius; i < radius; ++i) add(i, 1);
    for (int i = 0; i < count; ++i) {
        add(i + radius, 1);
        uint32_t pixel = 0;
        for (int part = 0; part < 4; ++part)
            pixel |= (sums[part] + width / 2) / width << (8 * part);
        line[i * step] = pixel;
        add(i - radius, -1);
    }
}

}  // namespace

void ApplyGrayscale(const LayerPixels& pixels, float share) {
    const int part = static_cast<int>(share * 256);
    for (int y = 0; y < pixels.Height; ++y) {
        for (int x = 0; x < pixels.Width; ++x) {
            uint32_t& pixel = pixels.Pixels[y * pixels.Stride + x];
            if (pixel == 0) continue;
            const int r = pixel >> 16 & 255, g = pixel >> 8 & 255, b = pixel & 255;
            // The weights add up to 256, so the gray of a premultiplied pixel can't exceed its
            // alpha. Opaque red gives 255 * 77 >> 8 = 76.
            const int gray = (r * 77 + g * 150 + b * 29) >> 8;
            const auto mix = [&](int c) { return uint32_t(c + ((gray - c) * part >> 8)); };
            pixel = (pixel & 0xFF000000) | mix(r) << 16 | mix(g) << 8 | mix(b);
        }
    }
}

void ApplyBlur(const LayerPixels& pixels, float radius) {
    // Three box blurs approximate a Gaussian blur with this radius.
    const int box = std::max(1, static_cast<int>(radius * 0.94f + 0.5f));
    std::vector<uint32_t> copy;
    for (int pass = 0; pass < 3; ++pass) {
        for (int y = 0; y < pixels.Height; ++y) {
            BoxBlur(pixels.Pixels + y * pixels.Stride, pixels.Width, 1, box, copy);
        }
        for (int x = 0; x < pixels.Width; ++x) {
            BoxBlur(pixels.Pixels + x, pixels.Height, pixels.Stride, box, copy);
        }
    }
}

void SetMaterialEffect(const std::string& name, MaterialEffect effect) {
    MaterialEffects()[name] = std::move(effect);
}

void ApplyMaterial(const Material& material, const LayerPixels& pixels) {
    const auto effect = MaterialEffects().find(material.Name);
    if (effect != MaterialEffects().end()) effect->second(material, pixels);
}

}  // namespace toolkit
