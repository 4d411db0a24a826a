#pragma once

#include "screens/herodetails/Abilities.h"
#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

/// What the hero can do: on the left the Oversurge and all other abilities, on the right the facts
/// of the chosen one.
class AbilitiesPage : public HeroDetailsPage {
protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override;

private:
    /// An entry of the list, and how its facts are shown.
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
