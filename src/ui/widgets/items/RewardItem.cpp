#include "ui/widgets/items/RewardItem.h"

#include "toolkit/controls/Label.h"

namespace ui {

void RewardItem::SetData(const std::string& type, int amount) {
    if (Element* const icon = Q("reward-asset")) {
        if (!_type.empty()) icon->RemoveClass(_type);
        if (!type.empty()) icon->AddClass(type);
    }
    _type = type;
    if (auto* const label = Q<toolkit::Label>("amount-label")) {
        label->SetText("x " + std::to_string(amount));
    }
}

}  // namespace ui
