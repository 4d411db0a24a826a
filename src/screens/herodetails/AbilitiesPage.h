#pragma once

#include "screens/herodetails/Abilities.h"
#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// Lists the hero's Oversurge and all other abilities on the left, and describes the selected one
/// on the right.
class AbilitiesPage : public HeroDetailsPage {
protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override;

private:
    /// Adds an entry to the list. `show` displays its description.
    void Add(AbilityListItem& item, std::function<void()> show);
    void Choose(size_t index);

    struct Entry {
        AbilityListItem* Item;
        std::function<void()> Show;
    };
    std::vector<Entry> _entries;
    size_t _chosen = 0;
};

}  // namespace ui
