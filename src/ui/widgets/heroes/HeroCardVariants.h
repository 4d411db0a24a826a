#pragma once

#include "ui/widgets/heroes/HeroCard.h"

namespace ui {

/// The card of screens about one hero: the whole pose, and a heal that is celebrated.
class HeroCardLarge : public HeroCard {
protected:
    void Bind() override;
    std::string PictureOf(const heroes::CharacterValues& hero) const override;
    void DoHealAnimation() override;

private:
    void ShowParticles(bool show);
    void StopParticles();

    Animation _healAnim{*this};
};

enum class CardTypeEnum : int32_t { SMALL, XSMALL, LARGE };
ENUM_NAMES(CardTypeEnum, SMALL, XSMALL, LARGE)

/// The card of lists and rows.
class HeroCardMini : public HeroCard {
public:
    HeroCardMini() { SetCardType(CardTypeEnum::SMALL); }

    void SetCardType(CardTypeEnum type);
    void SetShowHalftones(bool show) { EnableClass("show-halftones", show); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// A shape to lie behind or over cards; it is drawn by hand, each time.
class HeroCardMask : public toolkit::Element {
protected:
    void Draw(toolkit::DrawContext& context) override;
};

}  // namespace ui
