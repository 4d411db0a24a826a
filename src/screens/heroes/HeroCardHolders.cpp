/*
 * Keeps style classes, health meters and pictures on hero cards in step with their data. Each Bind
 * looks up the elements it needs once and registers callbacks under property names; a change of
 * such a property then reruns its callback with the whole data object. The callbacks hold pointers
 * or references to the elements found in Bind, so they rely on these staying in the document.
 */
#include "screens/heroes/HeroCardHolders.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/RarityLook.h"

namespace ui {

// Takes a share of the full width, not hit points: 0.45 gives 45 percent, while 1.3 is held at 100
// and -0.2 at 0, so a bar never leaves its meter.
static void Fill(toolkit::Element& meter, float share) {
    meter.InlineStyle().SetWidth(toolkit::Length::Percent(std::clamp(share, 0.f, 1.f) * 100));
}

void MissionHeroCard::Bind() {
    Element& health = MustQ(*this, "mission-hero-card__health-meter-fill");
    Element& next = MustQ(*this, "mission-hero-card__health-meter-fill-next");
    auto* const label = Q<toolkit::Label>("mission-hero-card__health-label");
    // The label's text and the dead state are derived values, so a change of either property
    // refreshes all three outputs together.
    for (const char* const property : {"Health", "MaxHealth"}) {
        RegisterPropertyChangeCallback(property, [this, &health, label](HeroCardData& data) {
            EnableClass("mission-hero-card--dead", data.IsDead());
            Fill(health, data.Health());
            if (label) label->SetText(data.CurrentDisplayHealthText());
        });
    }
    RegisterPropertyChangeCallback("HealthNext",
                                   [&next](HeroCardData& data) { Fill(next, data.HealthNext()); });
    RegisterPropertyChangeCallback("Character", [this](HeroCardData& data) {
        EnableClass("hero-card--empty", !data.Character());
    });
}

void FighterSelectMissionHeroCard::Bind() {
    Element* const slot = Q("hero-card__slot-container");
    RegisterPropertyChangeCallback("ItemSelectedIndex", [slot](HeroCardData& data) {
        // Index 0 is a valid selection; just negative values hide the slot.
        if (slot) slot->EnableClass("hidden", data.ItemSelectedIndex() < 0);
    });
}

void OpponentFightNodeHeroCard::Bind() {
    RegisterPropertyChangeCallback("Rarity", [this](FightNodeHeroCardData& data) {
        SetRarityClass(*this, "hero-card-frame--", data.Rarity());
    });
    if (auto* const image = Q<AsyncImage>("hero-card-image")) {
        // The flag is copied because it also picks the property to listen to. A later SetIsBoss
        // therefore changes nothing until Bind runs again.
        const bool isBoss = _isBoss;
        RegisterPropertyChangeCallback(
            isBoss ? "CardPose" : "Portrait", [image, isBoss](FightNodeHeroCardData& data) {
                image->SetImageKey(isBoss ? data.CardPose() : data.Portrait());
            });
    }
    // IsDead is read when Health changes; it has no callback of its own.
    RegisterPropertyChangeCallback("Health", [this](FightNodeHeroCardData& data) {
        EnableClass("hero-card--dead", data.IsDead());
    });
    RegisterPropertyChangeCallback("IsCompleted", [this](FightNodeHeroCardData& data) {
        EnableClass("hero-card--completed", data.IsCompleted());
    });
    RegisterPropertyChangeCallback("IsUnreachable", [this](FightNodeHeroCardData& data) {
        EnableClass("hero-card--unreachable", data.IsUnreachable());
    });
}

void OpponentFightNodeHeroCard::DeclareAttributes(toolkit::Attributes& attributes) const {
    // The base class adds its own attributes first; without this call they would be lost for this
    // element.
    VisualElementWithEditorConfigSwitch::DeclareAttributes(attributes);
    attributes.Add("is-boss", &OpponentFightNodeHeroCard::SetIsBoss);
}

}  // namespace ui
