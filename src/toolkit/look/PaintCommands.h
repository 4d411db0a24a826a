#pragma once

#include <vector>

#include "toolkit/look/Drawing.h"

typedef struct _cairo cairo_t;

namespace toolkit {

/// Replaces the current path of `c`.
void Trace(cairo_t* c, const Path& path);

/// Paints an element's drawing. `c` must already have the element's transformation.
void PaintCommands(cairo_t* c, const std::vector<DrawCommand>& commands, float opacity);

}  // namespace toolkit
