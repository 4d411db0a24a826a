#pragma once

#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/items/ItemVisualElementData.h"

namespace ui {

/// An element whose view-model is a `T`. If `T` is an `ItemVisualElementData`, the element gets the
/// style classes "item--selected" and "item--disabled" according to the item's state, and the
/// item's own class. Screens derive from `Screen<T>` instead.
template <class T, class Base = VisualElementWithSubscriptions>
class VisualElementWithSubscriptionsOf : public Base {
public:
    /// Returns the element's own data source as a `T`, or null. Inherited sources don't count.
    T* DataSourceOfType() const { return dynamic_cast<T*>(this->OwnDataSource().get()); }

    /// The callback takes the data as a `T&`, or no arguments. One that takes the data is called
    /// only while there is some.
    template <class F>
    void RegisterPropertyChangeCallback(const std::string& property, F callback) {
        this->template RegisterTypedCallback<T>(property, std::move(callback));
    }

    bool SkipItemCallbacks() const { return _skipItemCallbacks; }
    void SetSkipItemCallbacks(bool skip) { _skipItemCallbacks = skip; }

    void DeclareAttributes(toolkit::Attributes& attributes) const override {
        Base::DeclareAttributes(attributes);
        attributes.Add("skip-item-callbacks",
                       &VisualElementWithSubscriptionsOf::SetSkipItemCallbacks);
    }

protected:
    void PreBind() override {
        if constexpr (std::derived_from<T, ItemVisualElementData>) {
            if (!_skipItemCallbacks) this->RegisterItemCallbacks();
        }
    }
    void PreVisualElementDataSourceChanged(const VisualElementDataPtr& previous,
                                           const VisualElementDataPtr& next) override {
        if (!_skipItemCallbacks) this->ChangeItem(next.get());
    }
    bool OnVisualElementDataSourceChanged(const VisualElementDataPtr& data) override {
        return OnDataSourceChanged(dynamic_cast<T*>(data.get()));
    }
    /// Called when the data source has been replaced. `data` may be null. Returns whether to call
    /// the property callbacks.
    virtual bool OnDataSourceChanged(T* data) { return true; }

private:
    bool _skipItemCallbacks = false;
};

/// An element with an option for the layout editor's preview, either a number or an enumeration.
template <class T, class Option = int, class Base = VisualElementWithSubscriptionsOf<T>>
class VisualElementWithEditorConfigSwitch : public Base {
public:
    Option ConfigureForEditorOption() const {
        return static_cast<Option>(this->CurrentConfigureForEditorOption);
    }
    void SetConfigureForEditorOption(Option option) {
        this->CurrentConfigureForEditorOption = static_cast<int>(option);
    }
    void DeclareAttributes(toolkit::Attributes& attributes) const override {
        Base::DeclareAttributes(attributes);
        attributes.Add("configure-for-editor-option",
                       &VisualElementWithEditorConfigSwitch::SetConfigureForEditorOption);
    }
};

}  // namespace ui
