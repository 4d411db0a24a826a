#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/Subscription.h"
#include "toolkit/look/StyleTypes.h"

namespace toolkit {

class DataSource;
class Element;
class ItemList;
class Template;
using DataPtr = std::shared_ptr<DataSource>;
using ItemsPtr = std::shared_ptr<const ItemList>;
using TemplatePtr = std::shared_ptr<const Template>;

/// What a data source's property or a markup attribute holds. Enums are their number or their name.
using Value = std::variant<std::monostate, bool, int64_t, double, std::string, Color, Vector2,
                           ImagePtr, DataPtr, ItemsPtr, TemplatePtr>;

/// What elements are bound to. Main thread, except that handlers come and go on any.
class DataSource {
public:
    virtual ~DataSource() = default;

    /// Bindings read the source again when this number changed since the last frame.
    virtual int64_t GetViewHashCode() const { return 0; }

    /// Calls `handler` with the source and the property's name at each change, in the order of
    /// adding.
    virtual base::Subscription OnPropertyChanged(
        std::function<void(DataSource&, std::string_view)> handler) {
        return {};
    }

    /// The property's value for bindings; no value where there is no such property.
    virtual Value GetProperty(std::string_view name) const { return {}; }
};

/// A value that stands as a data source, such as a row's index.
class BoxedValue : public DataSource {
public:
    explicit BoxedValue(Value value) : Held(std::move(value)) {}

    const Value Held;
};

/// The rows of a list view. A list that changes is set anew, or the view refreshed.
class ItemList {
public:
    virtual ~ItemList() = default;
    virtual int Count() const = 0;
    /// The row's data source, or none where rows are only told their index.
    virtual DataPtr At(int index) const { return nullptr; }
};

/// Rows that are only told their index.
ItemsPtr MakeItems(int count);
template <class T>
ItemsPtr MakeItems(std::vector<std::shared_ptr<T>> items) {
    struct Items : ItemList {
        std::vector<std::shared_ptr<T>> All;
        int Count() const override { return static_cast<int>(All.size()); }
        DataPtr At(int index) const override { return All.at(index); }
    };
    auto list = std::make_shared<Items>();
    list->All = std::move(items);
    return list;
}

/// Follows a dotted path of property names; an empty path is the source itself.
Value GetValue(const DataPtr& source, std::string_view path);

enum class BindingStatus { Success, Failure, Pending };

struct BindingResult {
    BindingStatus Status = BindingStatus::Success;
    std::string Message;

    static BindingResult Failure(std::string message) {
        return {BindingStatus::Failure, std::move(message)};
    }
    static BindingResult Pending() { return {BindingStatus::Pending, {}}; }
};

struct BindingContext {
    Element& Target;
    std::string_view Property;  // the id that the binding was set under
    std::string_view Path;
    const DataPtr& Source;  // the element's own or nearest ancestor's
};

/// Ties an element to its data. It is updated once a frame at most: after it was activated, and
/// when the resolved source became another object or changed its hash. A failure is logged.
class Binding {
public:
    virtual ~Binding() = default;

    virtual void OnActivated(const BindingContext& context) {}
    virtual BindingResult Update(const BindingContext& context) = 0;
    /// From markup, besides the property and the path; false when there is none of that name.
    virtual bool SetAttribute(std::string_view name, const Value& value) { return false; }

    std::string SourcePath;
};
using BindingPtr = std::shared_ptr<Binding>;

/// What markup writes as `<ui:Bind property="text" path="Title"/>`: copies the value at the path to
/// the property named by the id.
class PropertyBinding : public Binding {
public:
    explicit PropertyBinding(std::string path = {}) { SourcePath = std::move(path); }
    BindingResult Update(const BindingContext& context) override;
};

}  // namespace toolkit
