#pragma once

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovVisualElement.h"
#include "ui/widgets/inputs/SelectableList.h"

namespace ui {

/// How much the player has of what is asked for, in "requirement__quantity-label", and how much
/// that is, in "requirement__required-label". With too little it has the class
/// "requirement--unmet".
class RankUpRequirement : public TrovVisualElement {
public:
    void SetData(int64_t quantity, int64_t requiredAmount);
};

/// Shows its picture too, in the `TrovImage` "item-requirement__icon", and its name in
/// "item-requirement__name".
class ItemRequirement : public RankUpRequirement {
public:
    void SetIconAddress(const std::string& key);
    void SetTitle(const std::string& name) { WriteText(*this, "item-requirement__name", name); }
};

/// Asks for a level, which "level-requirement__level-label" names.
class LevelRequirement : public RankUpRequirement {
public:
    void SetData(int32_t level, int32_t requiredLevel);
};

/// An item to feed with: how many there are, and how many of them are chosen.
class MaterialButton : public SelectableButton {
public:
    void SetQuantity(int64_t quantity);
    void SetSelectedQuantity(int64_t quantity);
};

}  // namespace ui
