#pragma once

#include <string>

namespace toolkit {

/// A fault in a document, a style or a binding: it is logged, and the rest of the screen stands.
void Report(std::string message);

}  // namespace toolkit
