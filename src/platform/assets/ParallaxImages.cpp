/*
 * Reduces a parallax image to the image of layer 0, after checking that such a layer exists.
 */
#include "platform/assets/ParallaxImages.h"

#include "presentation/assets/images/client/parallax.pb.h"

namespace presentation::assets::images::client {

std::string PrimaryImage(const ParallaxImage& image) {
    return image.parallax_layers().empty() ? "" : image.parallax_layers(0).image();
}

}  // namespace presentation::assets::images::client
