#pragma once

#include "ui/foundation/elements/VisualElementData.h"

namespace ui {

/// The view-model of an item in an item view. The view-models of cards and rows derive from it.
/// Item views and selection containers store the item's state in it, and name the item's element
/// after `ItemVisualElementName`.
class ItemVisualElementData : public VisualElementDataWithComputedProperties {
public:
    using VisualElementDataWithComputedProperties::VisualElementDataWithComputedProperties;

    virtual bool IsItemSelected() const { return IsItemSelected_; }
    virtual void SetIsItemSelected(bool selected);
    virtual bool IsItemDisabled() const { return IsItemDisabled_; }
    virtual void SetIsItemDisabled(bool disabled);
    /// A number for screens to use, such as the position in the order of selection; -1 for none.
    virtual int ItemSelectedIndex() const { return ItemSelectedIndex_; }
    virtual void SetItemSelectedIndex(int index);
    /// An additional style class for the item's element.
    virtual const std::string& ItemClassName() const { return ItemClassName_; }
    virtual void SetItemClassName(std::string name);
    /// The class name before the last change; empty while the change is being notified.
    virtual const std::string& ItemClassNameToRemove() const { return _itemClassNameToRemove; }

    /// The prefix followed by the specifier, as of the last `UpdateComputedProperties`. Empty until
    /// either has been set.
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
