#include "ui/widgets/items/RarityTag.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

namespace {

const std::map<Rarity, std::string> RarityClasses = {{Rarity::T1, "common"},
                                                     {Rarity::T2, "uncommon"},
                                                     {Rarity::T3, "rare"},
                                                     {Rarity::T4, "epic"},
                                                     {Rarity::T5, "legendary"}};
const std::map<RarityTagSize, std::string> SizeClasses = {
    {RarityTagSize::Small, "rarity-size-small"}, {RarityTagSize::Medium, "rarity-size-medium"}};

}  // namespace

std::string RarityTag::MapRarityToClass(ui::Rarity rarity) {
    const auto found = RarityClasses.find(rarity);
    return found == RarityClasses.end() ? "" : found->second;
}

void RarityTag::SetRarity(ui::Rarity rarity) {
    _rarity = rarity;
    SwapInClassList(*this, rarity, RarityClasses);
    const std::string id =
        "ID_COMMON_HEROES_BASE_RANK_T" + std::to_string(static_cast<int>(rarity));
    const bool isNamed = !EnglishText(id).empty();
    SetVisible(this, isNamed);
    if (isNamed) SetText(Text{id});
}

void RarityTag::SetRarity(const std::string& rarityClass) {
    for (const auto& [rarity, name] : RarityClasses) {
        if (name == rarityClass) return SetRarity(rarity);
    }
}

void RarityTag::SetButtonSize(Size size) {
    _size = size;
    SwapInClassList(*this, size, SizeClasses);
}

void RarityTag::SetText(const std::string& text) {
    if (auto* const label = Q<toolkit::Label>()) label->SetText(StringUtils::ToUpper(text));
}

void RarityTag::UpdateElement() {
    SetRarity(_rarity);
    SetButtonSize(_size);
}

void RarityTag::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add<ui::Rarity>("rarity", [](Element& element, ui::Rarity rarity) {
        static_cast<RarityTag&>(element).SetRarity(rarity);
    });
    attributes.Add("button-size", &RarityTag::SetButtonSize);
}

}  // namespace ui
