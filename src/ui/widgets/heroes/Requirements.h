#pragma once

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovVisualElement.h"
#include "ui/widgets/inputs/SelectableList.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// Shows how much the player has of something, in "requirement__quantity-label", and how much is
/// required, in "requirement__required-label". If it is too little, the element has the class
/// "requirement--unmet".
class RankUpRequirement : public TrovVisualElement {
public:
    void SetData(int64_t quantity, int64_t requiredAmount);
};

/// Also shows the item's image, in the `TrovImage` "item-requirement__icon", and its name, in
/// "item-requirement__name".
class ItemRequirement : public RankUpRequirement {
public:
    void SetIconAddress(const std::string& key);
    void SetTitle(const std::string& name) { WriteText(*this, "item-requirement__name", name); }
    void SetTooltip(const std::string& id, const std::string& title,
                    const std::string& description) {
        _explanation.Set(id, title, description, UIPosition::Top);
    }

protected:
    void UpdateElement() override { _explanation.Attach(); }

private:
    Explanation _explanation{*this, false};
};

/// Requires a level, which is shown in "level-requirement__level-label".
class LevelRequirement : public RankUpRequirement {
public:
    void SetData(int32_t level, int32_t requiredLevel);
};

/// An item that can be fed to a hero: how many the player has, and how many are selected.
class MaterialButton : public SelectableButton {
public:
    void SetQuantity(int64_t quantity);
    void SetSelectedQuantity(int64_t quantity);
};

}  // namespace ui
