#pragma once

#include <string_view>

#include "toolkit/look/Atom.h"

namespace toolkit {

class Element;

namespace detail {
/// Removes namespaces and template arguments: "ui::hud::PauseMenu<int>" becomes "PauseMenu".
constexpr std::string_view ClassName(std::string_view qualified) {
    qualified = qualified.substr(0, qualified.find('<'));
    const auto colons = qualified.rfind("::");
    return colons == std::string_view::npos ? qualified : qualified.substr(colons + 2);
}

template <class T>
constexpr std::string_view QualifiedName() {
    constexpr std::string_view text = __PRETTY_FUNCTION__;
    constexpr auto begin = text.find("T = ") + 4;
    return text.substr(begin, text.rfind(']') - begin);
}
}  // namespace detail

/// Returns the name of a class without its namespaces. Used as an element's tag in markup (with
/// "ui:" in front for the toolkit's own), as its type in style sheets, and as a screen's id.
template <class T>
constexpr std::string_view TypeName() {
    return detail::ClassName(detail::QualifiedName<T>());
}

/// Returns the tag of the element's actual class: "PauseMenu", or "ui:Label" for the toolkit's own.
Atom TypeOf(const Element& element);

/// Returns the tag of the class `T`.
template <class T>
Atom TagOf() {
    const bool own = detail::QualifiedName<T>().starts_with("toolkit::");
    return own ? Atom("ui:" + std::string(TypeName<T>())) : Atom(TypeName<T>());
}

}  // namespace toolkit
