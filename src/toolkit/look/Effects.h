#pragma once

#include <functional>
#include <string>

#include "toolkit/look/StyleTypes.h"

namespace toolkit {

/// Pixels that an effect can change. Alpha is the highest byte, followed by red, green and blue,
/// which are premultiplied.
struct LayerPixels {
    uint32_t* Pixels;
    int Width, Height, Stride;  // in pixels
    Affine ToElement;           // from pixels to the coordinates of the element with the material
};

void ApplyGrayscale(const LayerPixels& pixels, float share);
void ApplyBlur(const LayerPixels& pixels, float radius);

/// Changes the pixels of an element with a certain material. If a material has no effect, the
/// element looks as usual.
using MaterialEffect = std::function<void(const Material& material, const LayerPixels& pixels)>;
void SetMaterialEffect(const std::string& name, MaterialEffect effect);
void ApplyMaterial(const Material& material, const LayerPixels& pixels);

}  // namespace toolkit
