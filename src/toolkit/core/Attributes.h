#pragma once

#include <functional>
#include <vector>

#include "toolkit/core/Convert.h"
#include "toolkit/core/Element.h"

namespace toolkit {

/// The attributes that markup and bindings can set on the elements of one class, in the order in
/// which they are applied.
class Attributes {
public:
    struct Attribute {
        Atom Name;
        std::function<bool(Element&, const Value&)> Set;  // returns false if the value is invalid
    };

    static const Attributes& Of(const Element& element);

    /// Adds an attribute that is set by a setter of the class. The setter's parameter may be a
    /// bool, int, float, string, enumeration with `ENUM_NAMES`, color, `Vector2`, list of floats,
    /// image, data source or list of items.
    template <class E, class T>
    void Add(Atom name, void (E::*setter)(T)) {
        Add<std::remove_cvref_t<T>>(name, [setter](Element& element, const auto& value) {
            (static_cast<E&>(element).*setter)(value);
        });
    }
    /// Adds an attribute that is set by a function. `set` may return whether the value is valid.
    template <class T, class Set>
    void Add(Atom name, Set set) {
        std::erase_if(_all, [&](const Attribute& known) { return known.Name == name; });
        _all.push_back(
            {name, [set = std::move(set)](Element& element, const Value& value) {
                 const std::optional<T> converted = ConvertTo<T>(value);
                 if (!converted) return false;
                 if constexpr (std::is_same_v<decltype(set(element, *converted)), bool>) {
                     return set(element, *converted);
                 } else {
                     set(element, *converted);
                     return true;
                 }
             }});
    }

    const std::vector<Attribute>& All() const { return _all; }
    const Attribute* Find(std::string_view name) const;

private:
    std::vector<Attribute> _all;
};

}  // namespace toolkit
