#include <algorithm>

#include "toolkit/core/Convert.h"
#include "toolkit/core/ElementRare.h"
#include "toolkit/core/Panel.h"

namespace toolkit {

void Element::SetDataSource(DataPtr source) {
    if (source == _dataSource) return;
    _dataSource = std::move(source);
    if (_panel) ++_panel->_dataChanges;
}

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
    if (!_panel || _attachPending) return;  // activated with the attach
    _panel->AddBound(*this);
    const DataPtr source = ResolvedDataSource();
    binding->OnActivated({*this, id, binding->SourcePath, source});
}

void Element::ActivateBindings() {
    if (_rare->Bindings.empty()) return;
    _panel->AddBound(*this);
    const auto bindings = _rare->Bindings;
    for (auto& bound : _rare->Bindings) bound.Fresh = true;
    const DataPtr source = ResolvedDataSource();
    for (const auto& bound : bindings) {
        bound.Is->OnActivated({*this, bound.Id, bound.Is->SourcePath, source});
    }
}

bool Element::SetProperty(std::string_view name, const Value& value) {
    if (name == "name") return With<std::string>(value, [&](const auto& v) { SetName(v); });
    if (name == "enabled") return With<bool>(value, [&](bool v) { SetEnabled(v); });
    if (name == "focusable") return With<bool>(value, [&](bool v) { SetFocusable(v); });
    if (name == "picking-mode") {
        return With<std::string>(value, [&](const std::string& v) {
            SetPicking(v == "ignore" || v == "Ignore" ? Picking::Ignore : Picking::Position);
        });
    }
    if (name == "data-source") {
        const auto* source = std::get_if<DataPtr>(&value);
        if (source) SetDataSource(*source);
        return source != nullptr;
    }
    if (name == "class") {
        return With<std::string>(value, [&](const std::string& names) {
            for (const std::string_view one : Words(names)) AddClass(one);
        });
    }
    const std::vector<Declaration> styles = ToDeclarations(name, value);
    for (const Declaration& style : styles) _inline.Set(style.Property, style.Value);
    return !styles.empty();
}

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
