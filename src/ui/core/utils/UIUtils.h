#pragma once

#include <string>

namespace toolkit {
class Element;
}

/// For developers: where an element stands, a line for each element. Empty for none.
namespace ui::UIUtils {

/// The elements from the panel's root down to this one.
std::string GetHierarchy(const toolkit::Element* element);
/// The element and all below it.
std::string GetChildren(toolkit::Element* element);

}  // namespace ui::UIUtils
