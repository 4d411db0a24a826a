#pragma once

#include "ui/foundation/elements/IconBase.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

// Small widgets that each show one side of an item: the icon "icon", by a style class, and labels.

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

/// The base of those with an icon and a tooltip.
class ItemFacet : public VisualElementWithSubscriptions {
protected:
    explicit ItemFacet(bool fullscreenOverlay = false) : _explanation(*this, fullscreenOverlay) {}

    void OnAttach() override { _explanation.Attach(); }

    /// Sets the icon, in the place of the last one.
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

/// With the class "locked" or "unlocked".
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

/// An icon whose tint tells its state.
class TrovIconBase final : public IconBase {
public:
    void SetState(TrovIconState state);
};

/// Lies over what is chosen: its parent takes the place and size of the chosen element, which has
/// the same parent. Then "bar" grows, and the "halftones" open with "halftone-left" and "-right".
class ActiveSelection final : public VisualElementWithSubscriptions {
public:
    /// Once that is laid out.
    void HighlightElement(toolkit::Element& chosen);

protected:
    void Dispose() override;

private:
    void Cover(const toolkit::Element& chosen);

    base::Subscription _layout;
    Animation _animShow{*this};
};

}  // namespace ui
