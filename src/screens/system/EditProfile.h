#pragma once

#include "economy/inventory/InventoryManager.h"
#include "heroes/roster/ICharacter.h"
#include "ui/core/utils/StagedScreen.h"
#include "ui/widgets/buttons/ButtonOfParts.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// A picture or frame that the player can select unless it is locked. Contains a `PlayerAvatar`
/// with the button "button" on top of it.
class AvatarSelectItem final : public ButtonOfParts {
public:
    AvatarSelectItem();

    std::string ID;           ///< the item's ID; empty for the default picture or frame
    std::string DisplayName;  ///< the item's name

    /// `avatar` and `frame` are image keys. `explanation` may be empty.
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

/// The screen on which the player selects the picture and the frame of the public profile.
class EditProfile final : public StagedScreen<EditProfileData> {
protected:
    void OnInit() override;
    void Bind() override;
    Parts PartsIn() override { return {Q("left-panel"), Q("right-panel"), Q("action-button-row")}; }
    float InitialDelay() const override { return 0.15f; }

private:
    using Items = economy::InventoryManager::Items;
    enum Kind { Avatars, Frames, KindCount };

    /// The items of one kind. `Initial` and `Current` are image keys.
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
    std::string _itemsShown;  ///< the visible properties of all items, to detect changes
    std::map<std::string, AvatarSelectItem*> _shown;  // by image key
};

}  // namespace ui
