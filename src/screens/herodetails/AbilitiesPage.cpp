/*
 * Fills a page that has a list of entries in two sections and a details area. ShowHero rebuilds
 * both sections from the hero's current data and hands each entry to Add, together with a closure
 * that fills and opens its description. Choose, which runs on a tap and at the end of ShowHero,
 * marks the entry and calls that closure. The two description elements are shared by the entries,
 * and the closures show one while hiding the other.
 */
#include "screens/herodetails/AbilitiesPage.h"

#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/InfoButton.h"

namespace ui {

void AbilitiesPage::Bind() {
    const struct {
        const char *Section, *TooltipId;
        Text Header, Explanation;
    } sections[] = {{"special-abilities-list-section", "special_info",
                     HeroStrings::SpecialAbilities, HeroStrings::SpecialAbilitiesTooltip},
                    {"core-abilities-list-section", "core_info", HeroStrings::CoreAbilities,
                     HeroStrings::CoreAbilitiesTooltip}};
    for (const auto& [name, tooltip, header, explanation] : sections) {
        Element& section = MustQ(*this, name);
        WriteText(section, "section-header-label", header);
        MustQ<InfoButton>(section).SetTooltipData(tooltip, "", explanation, UIPosition::Right);
    }
    HeroDetailsPage::Bind();
}

void AbilitiesPage::ShowHero(const heroes::CharacterValues& now) {
    // The entries point to elements inside the two containers that are cleared below, so they must
    // not outlive them.
    _entries.clear();
    Element& special = MustQ(*this, "list-section__special-abilities-list-container");
    special.Clear();
    auto& surge = MustQ<OversurgeAbilityPageContent>(*this);
    auto& core = MustQ<CoreAbilitiesPageContent>(*this);
    const auto open = [&surge, &core](bool isSurge) {
        SetVisible(&surge, isSurge);
        SetVisible(&core, !isSurge);
    };
    const auto oversurge = Hero()->GetOversurgeAbilities();
    const bool hasOversurge = oversurge && !oversurge->Levels.empty();
    SetVisible(Q("special-abilities-list-section"), hasOversurge);
    if (hasOversurge) {
        auto& item = AddInstance<OversurgeAbilityListItem>(special);
        item.SetData(*Hero(), *oversurge);
        Add(item, [this, &surge, open, oversurge] {
            surge.SetData(*Hero(), *oversurge);
            open(true);
        });
    }

    auto* const assets = LattixAssetLoader::Instance();
    const std::string& fighter = now.Template->q_asset().guid();
    // Without a loader or a GUID there is no attack info, and the categories get an empty asset
    // instead.
    const auto attacks =
        assets && !fighter.empty() ? assets->FindBasicAttackInfo(fighter) : std::nullopt;
    Element& list = MustQ(*this, "list-section__list-container");
    list.Clear();
    const auto categories = Hero()->GetAbilitiesByOrder();
    SetVisible(Q("core-abilities-list-section"), !categories.empty());
    for (const auto& category : categories) {
        auto& item = AddInstance<CoreAbilityListItem>(list);
        item.SetData(category);
        Add(item, [&core, open, category, attacks = attacks.value_or(BasicAttackInfoAsset())] {
            core.SetData(category, attacks);
            open(false);
        });
    }
    SetVisible(Q("hero-abilities__details-container"), !_entries.empty());
    // The choice survives a rebuild where it can: with `_chosen` 3 and two entries left, entry 1
    // is shown. The check keeps size() - 1 from wrapping around when there are no entries.
    if (!_entries.empty()) Choose(std::min(_chosen, _entries.size() - 1));
}

void AbilitiesPage::Add(AbilityListItem& item, std::function<void()> show) {
    // The index is read before the push, so it equals the position that the entry is about to get.
    item.OnListItemSelected = [this, index = _entries.size()] { Choose(index); };
    _entries.push_back({&item, std::move(show)});
}

void AbilitiesPage::Choose(size_t index) {
    _chosen = index;
    for (size_t i = 0; i < _entries.size(); ++i) _entries[i].Item->SetIsSelected(i == index);
    _entries[index].Show();
}

}  // namespace ui
