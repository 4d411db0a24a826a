/*
 * Connects the elements that describe a special move or a gear's effect to their data. The two
 * bound views register a callback per property in `Bind` and then react to changes of that
 * property alone. `EquippedBy` and `SpecialEffectComponent` have no data source: each call of
 * `SetData` or `SetEffectData` writes their parts once, so callers call again when the hero or
 * gear changes.
 */
#include "ui/widgets/specialmoves/SpecialMoveDetails.h"

#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/items/Tag.h"
#include "ui/widgets/specialmoves/SpecialMoveWidget.h"
#include "ui/widgets/stats/StatDelta.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {

namespace {

std::string NameOf(const heroes::ICharacter& hero) { return Name(*hero.Template()); }

}  // namespace

// The names given to the callbacks have to match the properties of `SpecialMoveDetailsData`. The
// elements are looked up once and captured by reference, so they have to exist for as long as the
// callbacks can run.
void SpecialMoveDetails::Bind() {
    RegisterPropertyChangeCallback("ShowLevelLock", [this](SpecialMoveDetailsData& data) {
        // The label and the lock share one flag with opposite signs, so one of them is visible at
        // a time.
        SetVisible(Q("special-move-details__level-label"), !data.ShowLevelLock());
        SetVisible(Q("special-move-details__locked-icon"), data.ShowLevelLock());
    });
    auto& description = MustQ<RichTextElement>(*this, "special-move-details__description");
    RegisterPropertyChangeCallback("Description", [&description](SpecialMoveDetailsData& data) {
        description.SetRichText(data.Description());
    });
    auto& damage = MustQ<RichTextElement>(*this, "special-move-details__level-scaling-damage");
    RegisterPropertyChangeCallback(
        "LevelScalingDamageText", [&damage](SpecialMoveDetailsData& data) {
            damage.SetRichText(data.LevelScalingDamageText());
            // Hides the parent and not just the text, so that whatever surrounds the text goes
            // with it when there is nothing to say.
            SetVisible(damage.Parent(), !data.LevelScalingDamageText().empty());
        });
    auto& tags = MustQ<TagList>(*this, "special-move-details__tag-list");
    RegisterPropertyChangeCallback(
        "Tags", [&tags](SpecialMoveDetailsData& data) { tags.InitializeTagIds(data.Tags()); });
}

void SpecialMoveLevelListItem::Bind() {
    Element& row = MustQ(*this, "special-move-level-list-item__container");
    Element& icon = MustQ(*this, "special-move-level-list-item__unlocked-icon");
    // `icon` and `row` are references, so the captures refer to the elements themselves and
    // outlast this method.
    RegisterPropertyChangeCallback("Unlocked", [&](LevelRowData& data) {
        // Both classes are set on each change, because a row that unlocks has to lose its lock as
        // well as gain the check mark.
        icon.EnableClass("icon-check", data.Unlocked());
        icon.EnableClass("icon-lock", !data.Unlocked());
        row.EnableClass("row-lock", !data.Unlocked());
    });
    auto& text = MustQ<RichTextElement>(*this, "special-move-level-list-item__description");
    RegisterPropertyChangeCallback(
        "Description", [&text](LevelRowData& data) { text.SetRichText(data.Description()); });
}

void EquippedBy::SetData(const heroes::ICharacter& hero) {
    SetData(hero, InventoryStrings::EquippedBy);
}

void EquippedBy::SetData(const heroes::ICharacter& hero, const std::string& title) {
    const auto config = hero.Template();
    WriteText(*this, "equippedTitle", StringUtils::ToUpper(title));
    WriteText(*this, "heroLabel", StringUtils::ToUpper(NameOf(hero)));
    // A hero whose presentables give no rarity is shown with `Unspecified`.
    SpecialMoveParts::SetBind(*this, config->presentable().icon(),
                              RarityOf(config->presentables()).value_or(Rarity::Unspecified));
}

void SpecialEffectComponent::SetEffectData(const heroes::GearWithState& gear,
                                           const std::vector<float>& upgraded,
                                           heroes::ICharacterPtr hero) {
    // The wearer and the buffs are read from this one snapshot, so they belong to the same state
    // of the gear.
    const auto now = gear.Now();
    // A hero passed by the caller takes precedence over the wearer. If neither exists, or there is
    // no manager to ask, `hero` stays null and the general title is used.
    if (const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
        heroes && !hero) {
        hero = heroes->TryGetCharacter(now->Equip.EquipId);
    }
    std::string title = InventoryStrings::Effects, description;
    if (hero) {
        const auto config = hero->Template();
        title = StringUtils::Format(InventoryStrings::EffectsWithCharacter, NameOf(*hero));
        if (const auto* const gears = GameUIManager::ManagerOfType<heroes::GearsManager>()) {
            // The buffs depend on the hero's template too, so there is no description without a
            // hero. Two buffs "A" and "B" become two lines, without a line break at the end.
            for (const auto& buff : gears->GetBuffPresentablesByTemplate(now->Template, *config)) {
                description += (description.empty() ? "" : "\n") + buff->Description();
            }
        }
    }
    WriteText(*this, "effectsTitle", title);
    // The description is written even when it is empty, so that the text of an earlier gear
    // disappears.
    if (auto* const text = TryQFromInstance<RichTextElement>(*this, "effectsDescription")) {
        text->SetRichText(description);
    }
    ShowStats(Q("stats__container"),
              StatDeltaData::CreateStatDeltaDataListFromGear(gear, upgraded));
}

}  // namespace ui
