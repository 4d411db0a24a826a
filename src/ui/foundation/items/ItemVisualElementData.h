#pragma once

#include "ui/foundation/elements/VisualElementData.h"

namespace ui {

/// The view-model of an item in an item view; cards and rows derive theirs from it. Item views and
/// selection containers write its state into it, and name the item's element after it.
class ItemVisualElementData : public VisualElementDataWithComputedProperties {
public:
    using VisualElementDataWithComputedProperties::VisualElementDataWithComputedProperties;

    virtual bool IsItemSelected() const { return IsItemSelected_; }
    virtual void SetIsItemSelected(bool selected);
    virtual bool IsItemDisabled() const { return IsItemDisabled_; }
    virtual void SetIsItemDisabled(bool disabled);
    /// For screens: such as the order of choosing. -1 is none.
    virtual int ItemSelectedIndex() const { return ItemSelectedIndex_; }
    virtual void SetItemSelectedIndex(int index);
    /// One more style class for the item's element.
    virtual const std::string& ItemClassName() const { return ItemClassName_; }
    virtual void SetItemClassName(std::string name);
    /// The class name before the last change. During the notification of a change it is empty.
    virtual const std::string& ItemClassNameToRemove() const { return _itemClassNameToRemove; }

    /// Prefix and specifier one after the other, as of the last `UpdateComputedProperties`; none
    /// before either was set.
    virtual const std::optional<std::string>& ItemVisualElementName() const {
        return ItemVisualElementName_;
    }
    const std::string& ItemVisualElementNamePrefix() const { return ItemVisualElementNamePrefix_; }
    void SetItemVisualElementNamePrefix(std::string prefix);
    const std::string& ItemVisualElementNameSpecifier() const {
        return ItemVisualElementNameSpecifier_;
    }
    void SetItemVisualElementNameSpecifier(std::string specifier);

    void UpdateComputedProperties() override;

private:
    std::string _itemClassNameToRemove;
    std::string _lastPrefix, _lastSpecifier;

    UI_FIELD(bool, IsItemSelected, false)
    UI_FIELD(bool, IsItemDisabled, false)
    UI_FIELD(int, ItemSelectedIndex, -1)
    UI_FIELD(std::string, ItemClassName)
    UI_FIELD(std::string, ItemVisualElementNamePrefix)
    UI_FIELD(std::string, ItemVisualElementNameSpecifier)
    UI_FIELD(std::optional<std::string>, ItemVisualElementName)
};

}  // namespace ui
