#pragma once

#include <string>

#include "presentation/assets/images/client/parallax.fwd.h"

namespace presentation::assets::images::client {

/// Returns the first layer's image, for places that can show only a single image. Empty if there
/// are no layers.
std::string PrimaryImage(const ParallaxImage& image);

}  // namespace presentation::assets::images::client
