#pragma once

#include <string>

#include "toolkit/core/Element.h"

namespace toolkit {

/// A tree as text, one line an element, for tests and for looking into a screen: its type, #name,
/// .classes, place in its parent and text. Undisplayed parts are left out.
///
///     PauseMenu .layer 0,0 640x360
///       ui:Label #title 20,20 600x29 "Paused"
std::string Dump(const Element& element);
/// The same without places, which tests of what a screen shows don't depend on.
std::string DumpContent(const Element& element);

}  // namespace toolkit
