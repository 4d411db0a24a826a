#pragma once

#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class RarityTagSize : int32_t { Small, Medium };
ENUM_NAMES(RarityTagSize, Small, Medium)

/// The name of a rarity, in its color. Rarities without a name aren't shown.
class RarityTag : public TrovVisualElement {
public:
    using Size = RarityTagSize;

    ui::Rarity Rarity() const { return _rarity; }
    void SetRarity(ui::Rarity rarity);
    /// Takes the rarity's class: "common", "uncommon", "rare", "epic" or "legendary". Other values
    /// are ignored.
    void SetRarity(const std::string& rarityClass);
    void SetButtonSize(Size size);
    /// Shows the text in capitals.
    void SetText(const std::string& text);

    /// Returns an empty text for rarities without a class.
    static std::string MapRarityToClass(ui::Rarity rarity);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    ui::Rarity _rarity = ui::Rarity::Unspecified;
    Size _size = Size::Medium;
};

}  // namespace ui
