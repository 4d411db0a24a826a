#pragma once

#include <map>

#include "heroes/roster/CharactersManager.h"
#include "screens/herodetails/HeroDetailsPage.h"

namespace ui {

class CostumeCardButton;

/// Shows all skins for the hero. The selected skin is previewed on the stage, and can be equipped
/// if the player owns both the hero and the skin. In a preview, the page says whether the skin is
/// owned.
class HeroDetailsSkins : public HeroDetailsPage {
protected:
    void Bind() override;
    void ShowHero(const heroes::CharacterValues& now) override { ShowChosen(); }

private:
    /// The order of the skins that follow the hero's default skin.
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
