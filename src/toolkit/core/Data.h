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

/// The value of a data source's property or a markup attribute. Enumerations are represented by
/// their number or name.
using Value = std::variant<std::monostate, bool, int64_t, double, std::string, Color, Vector2,
                           ImagePtr, DataPtr, ItemsPtr, TemplatePtr>;

/// The base class of objects that elements can be bound to. Main thread only, except that handlers
/// may be added and removed on any thread.
class DataSource {
public:
    virtual ~DataSource() = default;

    /// Bindings read the source again if this number has changed since the last frame.
    virtual int64_t GetViewHashCode() const { return 0; }

    /// Calls `handler` with the source and the property's name after each change. Handlers are
    /// called in the order in which they were added.
    virtual base::Subscription OnPropertyChanged(
        std::function<void(DataSource&, std::string_view)> handler) {
        return {};
    }

    /// Returns a property's value for bindings, or an empty value if there is no such property.
    virtual Value GetProperty(std::string_view name) const { return {}; }
};

/// Wraps a plain value, such as a row's index, in a data source.
class BoxedValue : public DataSource {
public:
    explicit BoxedValue(Value value) : Held(std::move(value)) {}

    const Value Held;
};

/// The rows of a list view. When the list changes, set it again or refresh the view.
class ItemList {
public:
    virtual ~ItemList() = default;
    virtual int Count() const = 0;
    /// Returns the row's data source, or null if the rows only need their index.
    virtual DataPtr At(int index) const { return nullptr; }
};

/// Creates rows that only have an index.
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

/// Returns the value at a dotted path of property names. An empty path returns the source itself.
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
    std::string_view Property;  // the id passed to `SetBinding`
    std::string_view Path;
    const DataPtr& Source;  // that of the element, or of its nearest ancestor with one
};

/// Connects an element to its data. Updated at most once per frame: after it has been activated,
/// and when the data source has been replaced or its hash has changed. Failures are logged.
class Binding {
public:
    virtual ~Binding() = default;

    virtual void OnActivated(const BindingContext& context) {}
    virtual BindingResult Update(const BindingContext& context) = 0;
    /// Sets a markup attribute other than the property and the path. Returns false if there is no
    /// such attribute.
    virtual bool SetAttribute(std::string_view name, const Value& value) { return false; }

    std::string SourcePath;
};
using BindingPtr = std::shared_ptr<Binding>;

/// Copies the value at a path to the property named by the binding's id. In markup, this is
/// `<ui:Bind property="text" path="Title"/>`.
class PropertyBinding : public Binding {
public:
    explicit PropertyBinding(std::string path = {}) { SourcePath = std::move(path); }
    BindingResult Update(const BindingContext& context) override;
};

}  // namespace toolkit
