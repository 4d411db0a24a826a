#pragma once

#include <string>

#include "presentation/assets/images/client/parallax.fwd.h"

namespace presentation::assets::images::client {

/// The image that stands for the whole where only one fits: the first layer's. Empty without any.
std::string PrimaryImage(const ParallaxImage& image);

}  // namespace presentation::assets::images::client
