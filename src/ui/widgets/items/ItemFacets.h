#pragma once

#include "ui/foundation/elements/IconBase.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

// Small widgets that each show one aspect of an item, with labels and the icon "icon", which is set
// by a style class.

struct ItemGearData {
    std::string IconClass;
    bool IsLocked = false;
};
struct ItemSpecialAbilityData {
    std::string IconClass, TitleString, SubTitleString, DescriptionString;
};
struct ItemStatData {
    std::string IconClass, ValueString;
};
struct ItemTagData {
    std::string TagString;
};

/// Base class of the widgets with an icon and a tooltip.
class ItemFacet : public VisualElementWithSubscriptions {
protected:
    explicit ItemFacet(bool fullscreenOverlay = false) : _explanation(*this, fullscreenOverlay) {}

    void OnAttach() override { _explanation.Attach(); }

    /// Replaces the previous icon.
    void SetIcon(const std::string& iconClass);
    Explanation& Tooltip() { return _explanation; }

private:
    std::string _iconClass;
    Explanation _explanation;
};

class ItemConsumable final : public ItemFacet {
public:
    ItemConsumable();
};

/// Has the class "locked" or "unlocked".
class ItemGear final : public ItemFacet {
public:
    void SetData(const ItemGearData& data);
};

class ItemSpecialAbility final : public ItemFacet {
public:
    void SetData(const ItemSpecialAbilityData& data);
};

class ItemStat final : public ItemFacet {
public:
    void SetData(const ItemStatData& data);
};

class ItemTag final : public ItemFacet {
public:
    void SetData(const ItemTagData& data);
};

enum class TrovIconState : int32_t { DEFAULT, SELECTED, CANCEL, COOLDOWN, DISABLED, DARK, MUTED };

/// An icon whose tint shows its state.
class TrovIconBase final : public IconBase {
public:
    void SetState(TrovIconState state);
};

/// A marker for the selected element. Its parent is moved on top of that element and takes the same
/// size; the two must be siblings. Then "bar" grows, and "halftones" opens with "halftone-left" and
/// "halftone-right".
class ActiveSelection final : public VisualElementWithSubscriptions {
public:
    /// Waits until the element has been laid out.
    void HighlightElement(toolkit::Element& chosen);

protected:
    void Dispose() override;

private:
    void Cover(const toolkit::Element& chosen);

    base::Subscription _layout;
    Animation _animShow{*this};
};

}  // namespace ui
