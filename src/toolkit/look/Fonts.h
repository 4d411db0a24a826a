#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "toolkit/look/StyleTypes.h"

typedef struct _cairo_font_face cairo_font_face_t;
typedef struct hb_font_t hb_font_t;

namespace toolkit {

/// One font file at no particular size. Lengths are shares of the font size. Lives as long as the
/// program.
struct Font {
    hb_font_t* Shaper = nullptr;
    cairo_font_face_t* Face = nullptr;
    float Ascent = 0, Descent = 0;  // both above 0
    float UnderlineAt = 0.1f, UnderlineWidth = 0.05f;
    float Slant = 0;  // of one that is upright, but should be italic
};

/// The fonts of the system. For a character that a family lacks, another font steps in. Main
/// thread.
namespace Fonts {

/// The font for a character, and whether it really has it. Without any font there is none.
const Font* For(Atom family, FontWeight weight, FontStyle style, char32_t character, bool& hasIt);

/// Every new text's characters are half as wide as the font is large and no font is read, so that
/// tests get the same layout everywhere.
void UseFixedMetrics(bool fixed = true);
bool AreFixed();

}  // namespace Fonts

}  // namespace toolkit
