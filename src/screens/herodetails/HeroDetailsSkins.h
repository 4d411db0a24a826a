#pragma once

#include <map>

#include "heroes/roster/CharactersManager.h"
#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

class CostumeCardButton;

/// All skins that there are for the hero. The one that is chosen is tried on at once, and can be
/// put on by whoever owns both. In a preview the page says whether it is owned.
class HeroDetailsSkins : public HeroDetailsPage {
protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override { ShowChosen(); }

private:
    /// In which the skins stand behind the hero's own look.
    struct Order {
        bool IsByOwned = false, IsAscending = true;
        bool operator==(const Order&) const = default;
    };

    void ShowSkins();
    void ShowChosen();
    void TryOn(const std::string& cosmeticItemId);
    void OpenFiltersDrawer();

    heroes::CharactersManager::CosmeticItemList _skins;
    std::map<std::string, CostumeCardButton*> _cards;
    std::string _chosen;
    const base::BehaviorSubject<Order> _order;
    Animation _nameComes{*this};
};

}  // namespace ui
