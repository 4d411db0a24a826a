/*
 * Connects elements to data and to properties by name. An element without a data source uses that
 * of its nearest ancestor that has one, and a binding carries a value from a path in that source
 * to a property. `PropertyBinding::Update` joins the two sides, reading with `GetValue` and
 * writing with `SetProperty`, which tries the attributes of the element's type before the style
 * properties.
 */
#include <algorithm>

#include "toolkit/core/Attributes.h"
#include "toolkit/core/Convert.h"
#include "toolkit/core/ElementRare.h"
#include "toolkit/core/Panel.h"
#include "toolkit/core/StyleSheet.h"

namespace toolkit {

void Element::SetDataSource(DataPtr source) {
    if (source == _dataSource) return;
    _dataSource = std::move(source);
    // Descendants may resolve to another source now, so sources that were resolved at an earlier
    // count are out of date.
    if (_panel) ++_panel->_dataChanges;
}

// Without any source up to the root, this is the root's null pointer. It refers to a member, so
// the callers here copy it before they run a binding.
const DataPtr& Element::ResolvedDataSource() const {
    const Element* e = this;
    while (!e->_dataSource && e->_parent) e = e->_parent;
    return e->_dataSource;
}

void Element::SetBinding(std::string_view id, BindingPtr binding) {
    auto& all = GetRare().Bindings;
    std::erase_if(all, [&](const Rare::Bound& bound) { return bound.Id == id; });
    if (!binding) return;
    all.push_back({std::string(id), binding});
    if (!_panel || _attachPending) return;  // activated when the element is attached
    _panel->AddBound(*this);
    const DataPtr source = ResolvedDataSource();
    binding->OnActivated({*this, id, binding->SourcePath, source});
}

void Element::ActivateBindings() {
    if (_rare->Bindings.empty()) return;
    _panel->AddBound(*this);
    // A copy, so that `OnActivated` may change this element's bindings during the loop. Requires
    // `_rare` and `_panel`.
    const auto bindings = _rare->Bindings;
    for (auto& bound : _rare->Bindings) bound.Fresh = true;
    const DataPtr source = ResolvedDataSource();
    for (const auto& bound : bindings) {
        bound.Is->OnActivated({*this, bound.Id, bound.Is->SourcePath, source});
    }
}

bool Element::SetProperty(std::string_view name, const Value& value) {
    if (const auto* attribute = Attributes::Of(*this).Find(name))
        return attribute->Set(*this, value);
    // One name can yield several declarations, which all become inline styles.
    const std::vector<Declaration> styles = ToDeclarations(name, value);
    for (const Declaration& style : styles) _inline.Set(style.Property, style.Value);
    return !styles.empty();
}

void Element::DeclareAttributes(Attributes& attributes) const {
    attributes.Add<std::string>("name", [](Element& e, const std::string& v) { e.SetName(v); });
    attributes.Add<std::string>("class", [](Element& e, const std::string& names) {
        for (const std::string_view one : Words(names)) e.AddClass(one);
    });
    attributes.Add("enabled", &Element::SetEnabled);
    attributes.Add("focusable", &Element::SetFocusable);
    attributes.Add("picking-mode", &Element::SetPicking);
    attributes.Add<DataPtr>("data-source",
                            [](Element& e, const DataPtr& v) { e.SetDataSource(v); });
    attributes.Add<std::string>("style", [](Element& e, const std::string& declarations) {
        std::vector<Declaration> styles;
        const bool fits = ParseInlineStyle(declarations, styles);
        for (const Declaration& one : styles) e._inline.Set(one.Property, one.Value);
        return fits;
    });
}

// The first element of each dynamic type declares the attributes for all later ones, so
// `DeclareAttributes` mustn't depend on an element's state.
const Attributes& Attributes::Of(const Element& element) {
    static std::unordered_map<const std::type_info*, Attributes> known;
    const auto [at, isNew] = known.try_emplace(&typeid(element));
    if (isNew) element.DeclareAttributes(at->second);
    return at->second;
}

const Attributes::Attribute* Attributes::Find(std::string_view name) const {
    for (const Attribute& attribute : _all) {
        if (attribute.Name.Text() == name) return &attribute;
    }
    return nullptr;
}

ItemsPtr MakeItems(int count) {
    struct Items : ItemList {
        int All = 0;
        int Count() const override { return All; }
    };
    auto list = std::make_shared<Items>();
    list->All = count;
    return list;
}

// For "a.b", asks the source for "a" and the result for "b". An empty path yields the source
// itself, and a null or non-data value before the end of the path yields an empty value.
Value GetValue(const DataPtr& source, std::string_view path) {
    Value value = source;
    while (!path.empty()) {
        const auto* at = std::get_if<DataPtr>(&value);
        if (!at || !*at) return {};
        const auto dot = std::min(path.find('.'), path.size());
        value = Value((*at)->GetProperty(path.substr(0, dot)));
        path.remove_prefix(std::min(dot + 1, path.size()));
    }
    return value;
}

// A missing source or value is pending rather than a failure. It fails if the element rejects the
// value.
BindingResult PropertyBinding::Update(const BindingContext& context) {
    if (!context.Source) return BindingResult::Pending();
    const Value value = GetValue(context.Source, context.Path);
    if (std::holds_alternative<std::monostate>(value)) return BindingResult::Pending();
    if (context.Target.SetProperty(context.Property, value)) return {};
    return BindingResult::Failure(TypeOf(context.Target).Text() + " can't take \"" +
                                  std::string(context.Path) + "\" as its \"" +
                                  std::string(context.Property) + "\"");
}

}  // namespace toolkit
