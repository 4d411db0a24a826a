#pragma once

#include "ui/widgets/heroes/HeroCard.h"

namespace ui {

/// The card for screens about a single hero. It shows the hero's full pose, and celebrates a heal.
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

/// The card for lists and rows.
class HeroCardMini : public HeroCard {
public:
    HeroCardMini() { SetCardType(CardTypeEnum::SMALL); }

    void SetCardType(CardTypeEnum type);
    void SetShowHalftones(bool show) { EnableClass("show-halftones", show); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

/// A shape to place behind or in front of cards. It looks hand-drawn, and different at each
/// repaint.
class HeroCardMask : public toolkit::Element {
protected:
    void Draw(toolkit::DrawContext& context) override;
};

}  // namespace ui
