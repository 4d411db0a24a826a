/*
 * Builds text dumps of the element tree, upward through the parents or downward through Walk, with
 * the same line format for both.
 */
#include "ui/core/utils/UIUtils.h"

#include <algorithm>
#include <vector>

#include "base/Text.h"
#include "toolkit/core/Element.h"

namespace ui::UIUtils {
namespace {

std::string LineOf(const toolkit::Element& element) {
    return "-> '" + element.Name() + "' (" + toolkit::TypeOf(element).Text() + ")";
}

}  // namespace

std::string GetHierarchy(const toolkit::Element* element) {
    if (!element) return {};
    std::vector<std::string> lines;
    for (; element; element = element->Parent()) lines.push_back(LineOf(*element));
    lines.push_back("[Panel Root]");
    // The loop climbs from the element, so the list is turned around to put the root marker first
    // and the element last.
    std::ranges::reverse(lines);
    return base::Join(lines, "\n");
}

std::string GetChildren(toolkit::Element* element) {
    if (!element) return {};
    std::vector<std::string> lines;
    element->Walk([&](toolkit::Element& each) {
        lines.push_back(LineOf(each));
        return true;
    });
    return base::Join(lines, "\n");
}

}  // namespace ui::UIUtils
