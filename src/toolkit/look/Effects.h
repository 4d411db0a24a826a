#pragma once

#include <functional>
#include <string>

#include "toolkit/look/StyleTypes.h"

namespace toolkit {

/// Pixels that may be changed: alpha, red, green and blue from the highest byte down, the colours
/// times alpha.
struct LayerPixels {
    uint32_t* Pixels;
    int Width, Height, Stride;  // in pixels
    Affine ToElement;           // from a pixel to the space of the element with the material
};

void ApplyGrayscale(const LayerPixels& pixels, float share);
void ApplyBlur(const LayerPixels& pixels, float radius);

/// What a material of some name does with the pixels of an element that has it. Without an effect
/// the element looks as usual.
using MaterialEffect = std::function<void(const Material& material, const LayerPixels& pixels)>;
void SetMaterialEffect(const std::string& name, MaterialEffect effect);
void ApplyMaterial(const Material& material, const LayerPixels& pixels);

}  // namespace toolkit
