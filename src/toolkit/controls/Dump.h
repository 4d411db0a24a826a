#pragma once

#include <string>

#include "toolkit/core/Element.h"

namespace toolkit {

/// Returns an element tree as text, for tests and debugging. Each line shows an element's type,
/// #name, .classes, position and size in its parent, and text. Elements that aren't displayed are
/// omitted.
///
///     PauseMenu .layer 0,0 640x360
///       ui:Label #title 20,20 600x29 "Paused"
std::string Dump(const Element& element);
/// Like `Dump`, but without positions and sizes, for tests that shouldn't depend on the layout.
std::string DumpContent(const Element& element);

}  // namespace toolkit
