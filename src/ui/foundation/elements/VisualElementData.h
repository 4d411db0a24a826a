#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "base/Equal.h"
#include "base/Observable.h"
#include "toolkit/core/Data.h"

/// Declares a property of a class derived from `ui::VisualElementData`: a getter `Name()`, a setter
/// `SetName(value)` that notifies subscribers and returns whether the value has changed, and an
/// entry in the table that bindings in layout documents use. The initial value is optional.
///
///     class ShopItemData : public ui::VisualElementData {
///         UI_PROP(std::string, Title)
///         UI_PROP(int, Price, 10)
///     };
#define UI_PROP(type, Name, ...)                                                                \
public:                                                                                         \
    const type& Name() const { return Name##_; }                                                \
    bool Set##Name(type value) { return this->SetAndNotify(Name##_, std::move(value), #Name); } \
    UI_FIELD(type, Name, __VA_ARGS__)

/// Declares only the field `Name_` and its entry in the table, for classes that define the
/// accessors themselves. Bindings read the property through `Name()`.
#define UI_FIELD(type, Name, ...)                                            \
private:                                                                     \
    const ::ui::VisualElementData::Row* Name##Row() {                        \
        using Self = std::remove_cvref_t<decltype(*this)>;                   \
        static const ::ui::VisualElementData::Row row{                       \
            #Name,                                                           \
            [](const ::ui::VisualElementData& data) {                        \
                return ::ui::ToValue(static_cast<const Self&>(data).Name()); \
            },                                                               \
            this->_rows};                                                    \
        return &row;                                                         \
    }                                                                        \
    type Name##_ = (this->_rows = Name##Row(), type{__VA_ARGS__});           \
                                                                             \
public:

namespace ui {

/// Converts a property to a value for bindings. Types that bindings don't support give an empty
/// value.
template <class T>
toolkit::Value ToValue(const T& value) {
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string> ||
                  std::is_same_v<T, toolkit::Color> || std::is_same_v<T, toolkit::Vector2> ||
                  std::is_same_v<T, toolkit::ImagePtr> || std::is_same_v<T, toolkit::ItemsPtr> ||
                  std::is_same_v<T, toolkit::TemplatePtr>) {
        return value;
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
        return static_cast<int64_t>(value);
    } else if constexpr (std::is_floating_point_v<T>) {
        return static_cast<double>(value);
    } else if constexpr (std::is_convertible_v<T, toolkit::DataPtr>) {
        return toolkit::DataPtr(value);
    } else if constexpr (requires { value.has_value(), ToValue(*value); }) {
        return value ? ToValue(*value) : toolkit::Value();
    } else {
        return {};
    }
}

/// A view-model: the data that an element shows. It notifies subscribers of each change by the
/// property's name, and counts versions so that bindings can detect changes. Always create it with
/// `std::make_shared`. Main thread, except that handlers can be added and removed on any thread.
class VisualElementData : public toolkit::DataSource {
public:
    explicit VisualElementData(bool publishAfterNotify = true)
        : PublishAfterNotify(publishAfterNotify) {}
    VisualElementData(const VisualElementData&) = delete;

    /// Whether each notification also increments the version.
    bool PublishAfterNotify;
    int64_t ViewVersion() const { return _viewVersion; }
    int64_t GetViewHashCode() const final { return _viewVersion; }
    void Publish() { ++_viewVersion; }

    base::Subscription OnPropertyChanged(
        std::function<void(DataSource&, std::string_view)> handler) override;
    toolkit::Value GetProperty(std::string_view name) const override;

    /// An entry in the table of properties. `Previous` is the property declared before it, in the
    /// same class or a base class.
    struct Row {
        std::string_view Name;
        toolkit::Value (*Get)(const VisualElementData&);
        const Row* Previous;
    };

protected:
    /// Calls the handlers, then increments the version (if `PublishAfterNotify` is set).
    void Notify(std::string_view property);
    void NotifyAndPublish(std::string_view property);

    /// Returns false if the value is equal. Otherwise writes the field, notifies subscribers and
    /// returns true.
    template <class T>
    bool SetAndNotify(T& field, std::type_identity_t<T> value, std::string_view property) {
        if (base::Equal(field, value)) return false;
        field = std::move(value);
        Notify(property);
        OnSet();
        return true;
    }
    template <class T>
    bool SetAndPublish(T& field, std::type_identity_t<T> value, std::string_view property) {
        if (base::Equal(field, value)) return false;
        field = std::move(value);
        NotifyAndPublish(property);
        return true;
    }

    /// Called after `SetAndNotify` has changed a property.
    virtual void OnSet() {}

    const Row* _rows = nullptr;  // the property declared last

private:
    int64_t _viewVersion = 0;
    base::Subject<std::string_view> _propertyChanged;
};

/// A view-model with properties that are computed from others.
class VisualElementDataWithComputedProperties : public VisualElementData {
public:
    using VisualElementData::VisualElementData;

    /// Override it to update the computed properties. Called after each change by `SetAndNotify`,
    /// and when an element takes the data as its source.
    virtual void UpdateComputedProperties() {}

protected:
    void OnSet() final { UpdateComputedProperties(); }
};

/// For elements that need no data.
class EmptyVisualElementData final : public VisualElementData {};

}  // namespace ui
