#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "toolkit/look/StyleTypes.h"

typedef struct _cairo_font_face cairo_font_face_t;
typedef struct hb_font_t hb_font_t;

namespace toolkit {

/// A font file, independent of size. Lengths are relative to the font size. Lives as long as the
/// program.
struct Font {
    hb_font_t* Shaper = nullptr;
    cairo_font_face_t* Face = nullptr;
    float Ascent = 0, Descent = 0;  // both positive
    float UnderlineAt = 0.1f, UnderlineWidth = 0.05f;
    float Slant = 0;  // makes an upright font look italic, if there is no italic one
};

/// Provides the system's fonts. If a family doesn't contain a character, another font is used for
/// it. Main thread only.
namespace Fonts {

/// Returns the font for a character. `hasIt` is set to whether it really contains the character.
/// Returns null if there are no fonts.
const Font* For(Atom family, FontWeight weight, FontStyle style, char32_t character, bool& hasIt);

/// For tests: new texts don't use any font, and all characters are half as wide as the font size,
/// so that layouts are the same on every machine.
void UseFixedMetrics(bool fixed = true);
bool AreFixed();

}  // namespace Fonts

}  // namespace toolkit
