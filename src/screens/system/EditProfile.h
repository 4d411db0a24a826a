#pragma once

#include "economy/inventory/InventoryManager.h"
#include "heroes/roster/ICharacter.h"
#include "ui/core/utils/StagedScreen.h"
#include "ui/widgets/buttons/ButtonOfParts.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// A picture or a frame that the player may choose, unless it is locked. Its parts are a
/// `PlayerAvatar` and, over it, the button "button".
class AvatarSelectItem final : public ButtonOfParts {
public:
    AvatarSelectItem();

    std::string ID;           ///< the item's; empty for what all players have
    std::string DisplayName;  ///< the item's

    /// The keys of the picture and the frame. The explanation may be empty.
    void SetData(const std::string& avatar, const std::string& frame,
                 const std::string& explanation);
    void SetSelected(bool isSelected) { EnableClass("item--selected", isSelected); }
    void SetLocked(bool isLocked);

protected:
    void OnAttach() override { _explanation.Attach(); }

private:
    Explanation _explanation{*this, false};
};

struct EditProfileData : ScreenData {
    EditProfileData();
};

/// Where the player chooses the picture and the frame that all others see.
class EditProfile final : public StagedScreen<EditProfileData> {
protected:
    void OnInit() override;
    void Bind() override;
    Parts PartsIn() override { return {Q("left-panel"), Q("right-panel"), Q("action-button-row")}; }
    float InitialDelay() const override { return 0.15f; }

private:
    using Items = economy::InventoryManager::Items;
    enum Kind { Avatars, Frames, KindCount };

    /// What there is of one kind, by the pictures' keys.
    struct Choice {
        std::string Initial, Current;
        Items All;
    };

    void ShowItems(const Items& items);
    void SelectTab(Kind kind);
    void AddItem(const economy::InventoryManager::ItemPtr& item);
    void ShowChoice();
    std::string HeroOf(const std::string& itemId) const;
    void OnReset();
    void OnSave();

    Choice _choices[KindCount];
    Kind _tab = Avatars;
    std::string _itemsShown;                          ///< what is seen of all
    std::map<std::string, AvatarSelectItem*> _shown;  // by their keys
};

}  // namespace ui
