#pragma once

#include <string>

namespace toolkit {
class Element;
}

/// Describes the hierarchy of elements for debugging, with one line per element. Empty for null.
namespace ui::UIUtils {

/// Lists the elements from the panel's root down to this one.
std::string GetHierarchy(const toolkit::Element* element);
/// Lists the element and all its descendants.
std::string GetChildren(toolkit::Element* element);

}  // namespace ui::UIUtils
