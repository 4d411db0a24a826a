/*
 * Puts the data of small item widgets into their labels, icon classes and tooltips, and moves the
 * selection marker. The facets share `SetIcon` and the tooltip of their base class, and each
 * `SetData` overwrites what the previous one wrote. `ActiveSelection` works in two steps:
 * `HighlightElement` waits for a layout if necessary, then `Cover` places the marker and plays its
 * animation.
 */
#include "ui/widgets/items/ItemFacets.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/WidgetStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;
using toolkit::Length;

void ItemFacet::SetIcon(const std::string& iconClass) {
    // `_iconClass` names the class from the previous call, which has to come off so that two icons
    // don't apply at once.
    ReplaceClass(Q("icon"), _iconClass, iconClass);
}

ItemConsumable::ItemConsumable() : ItemFacet(true) {
    Tooltip().Set("item_consumable", WidgetStrings::Consumable, WidgetStrings::ConsumableInfo,
                  UIPosition::Top);
}

void ItemGear::SetData(const ItemGearData& data) {
    SetIcon(data.IsLocked ? "icon-locked" : data.IconClass);
    EnableClass("locked", data.IsLocked);
    EnableClass("unlocked", !data.IsLocked);
    // The id is built from the item's own icon class even when the lock is shown: a locked "might"
    // has the icon "icon-locked" and the id "item_gear_might".
    Tooltip().Set("item_gear_" + data.IconClass, WidgetStrings::Rune, WidgetStrings::RuneInfo,
                  UIPosition::Top);
}

void ItemSpecialAbility::SetData(const ItemSpecialAbilityData& data) {
    SetIcon(data.IconClass);
    WriteText(*this, "title-label", data.TitleString);
    WriteText(*this, "description-label", data.DescriptionString);
    Tooltip().Set("item_special_ability_" + data.IconClass, data.TitleString,
                  data.DescriptionString, UIPosition::Left, data.SubTitleString);
}

void ItemStat::SetData(const ItemStatData& data) {
    SetIcon(data.IconClass);
    WriteText(*this, "value-label", data.ValueString);
}

void ItemTag::SetData(const ItemTagData& data) { WriteText(*this, "label", data.TagString); }

void TrovIconBase::SetState(TrovIconState state) {
    // `at` below throws for a state that is missing here, so a new `TrovIconState` needs an entry.
    static const std::map<TrovIconState, const char*> colors = {
        {TrovIconState::DEFAULT, "grey-300"},  {TrovIconState::SELECTED, "white"},
        {TrovIconState::CANCEL, "white"},      {TrovIconState::COOLDOWN, "white"},
        {TrovIconState::DISABLED, "grey-700"}, {TrovIconState::DARK, "grey-900"},
        {TrovIconState::MUTED, "grey-400"}};
    // COOLDOWN has the same tint as SELECTED and differs only in opacity. The other states must
    // set 1 again to undo it.
    SetOpacity(state == TrovIconState::COOLDOWN ? 0.2f : 1);
    SetColor(colors.at(state));
}

void ActiveSelection::HighlightElement(toolkit::Element& chosen) {
    // Drops the wait for an element chosen earlier, whose late layout would otherwise pull the
    // marker away from the new one.
    _layout.End();
    if (toolkit::IsPlaced(chosen.Layout())) return Cover(chosen);
    _layout = chosen.On<toolkit::GeometryEvent>([this, &chosen](auto&) {
        // Moving the subscription into a local ends it when the handler returns, so later layouts
        // of the element don't replay the animation. It must outlive the call of `Cover`, because
        // it holds the handler that is running.
        const auto once = std::move(_layout);
        Cover(chosen);
    });
}

void ActiveSelection::Cover(const toolkit::Element& chosen) {
    if (!Parent()) return;
    const toolkit::Rect& place = chosen.Layout();
    toolkit::Style& style = Parent()->InlineStyle();
    style.SetLeft(Length(place.x));
    style.SetTop(Length(place.y));
    style.SetWidth(Length(place.width));
    style.SetHeight(Length(place.height));

    using namespace MarbolenTween;
    const auto sequence = _animShow.Begin();
    if (Element* const bar = Q("bar")) sequence->Insert(0, WidthFromTo(*bar, 24, 74, 0.25f));
    if (Element* const dots = Q("halftones")) {
        // The fade starts at 0.05, so without this the dots would be visible for a moment before
        // it.
        dots->InlineStyle().SetOpacity(0);
        sequence->Insert(0.05f, FadeFromTo(*dots, 0, 0.6f, 1, Ease::OutQuad));
        sequence->Insert(0.05f, WidthFromTo(*dots, 0, 100, 0.35f, Ease::OutCirc, 0, {}, true));
    }
    // The wings start turned by 25 degrees in opposite directions and reach 0 together, at 0.05 +
    // 0.35 = 0.4.
    for (const auto& [name, degrees] :
         {std::pair("halftone-left", 25.f), std::pair("halftone-right", -25.f)}) {
        if (Element* const wing = Q(name)) {
            sequence->Insert(0.05f, Rotation(*wing, degrees, 0, 0.35f, Ease::OutCirc));
        }
    }
}

void ActiveSelection::Dispose() {
    // The waiting handler uses `this`, so it is ended before the rest is disposed.
    _layout.End();
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
