/*
 * Turns a color message into an engine color, with unclamped channels and a missing alpha kept
 * distinct from zero.
 */
#include "platform/assets/Colors.h"

#include "zek/assets/utility/common/color.pb.h"

namespace platform {

std::optional<engine::Color> ZekToColor(const zek::assets::utility::common::Color* color) {
    if (!color) return std::nullopt;
    const float alpha = color->has_alpha() ? color->alpha().value() : 1;
    return engine::Color{color->red(), color->green(), color->blue(), alpha};
}

}  // namespace platform
