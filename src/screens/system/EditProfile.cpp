/*
 * Keeps two independent choices, picture and frame, as image keys, and shows one kind at a time in
 * a list of cards. OnInit must set the choices before Bind draws the first tab. Inventory updates
 * pass through ShowItems, which collects the items of both kinds and redraws the tab only if
 * something visible differs. A tap on a card changes only the current choice and the preview.
 * Reset goes back to the values read at the start, and save sends both choices in one message.
 */
#include "screens/system/EditProfile.h"

#include <algorithm>

#include "base/Operators.h"
#include "economy/inventory/InventoryState.h"
#include "heroes/schemas/Characters.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/SortByText.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/menus/TabMenu.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

namespace Strings = PlayerProfileStrings;

namespace {

constexpr PressLook Look{.DisabledSound = AudioEvents::NonActive,
                         .ClickSound = AudioEvents::ToggleOn};

// Indexed by Kind, so the entries must stay in the order of that enum.
constexpr struct {
    const char* Prefix;  // of the item IDs
    Text Tab, Collected;
} Menus[] = {{"avatar/", Strings::Avatars, Strings::AvatarsCollected},
             {"avatarframe/", Strings::Frames, Strings::FramesCollected}};

/// Format of a picture's title, with the names of the hero and the picture.
constexpr Text AvatarTitle{"ID_SCREENS_PLAYERPROFILE_BASE_AVATAR_TITLE"};

/// Returns why the item is locked or, if the player owns it, its tooltip.
std::string ExplanationOf(const economy::InventoryItemState& item) {
    using namespace zek::assets::presentables::common::presentables;
    // An unowned item explains how it is locked, an owned one what it is. Without the matching
    // presentable the result is empty, and SetData then sets no explanation.
    if (item.Quantity() < 1) {
        const auto text = item.TryGetPresentable<LockTextPresentable>();
        return text ? LockText(*text) : "";
    }
    const auto text = item.TryGetPresentable<ToolTipPresentable>();
    return text ? ToolTip(*text) : "";
}

std::string NameOf(const heroes::ICharacter& hero) { return Name(*hero.Template()); }

}  // namespace

AvatarSelectItem::AvatarSelectItem() : ButtonOfParts("button", Look) {}

void AvatarSelectItem::SetData(const std::string& avatar, const std::string& frame,
                               const std::string& explanation) {
    const auto data = std::make_shared<AvatarData>();
    data->SetAsset(avatar);
    data->SetFrame(frame);
    MustQ<PlayerAvatar>(*this).SetDataSource(data);
    if (!explanation.empty()) _explanation.Set("avatar_" + ID, "", explanation, UIPosition::Left);
}

void AvatarSelectItem::SetLocked(bool isLocked) {
    // Disabling the press is what prevents the selection of a locked item. The lock picture only
    // shows it.
    Press.IsEnabled = !isLocked;
    SetVisible(Q("lock"), isLocked);
}

EditProfileData::EditProfileData() {
    BgType = TrovBackgroundType::ABSTRACT;
    HeaderState = TrovHeaderState::SHOW_BACK;
    HeaderTitle = Strings::EditProfileTitle;
}

void EditProfile::OnInit() {
    const PlayerData player = GameUIManager::Instance().Store.State()->LocalPlayerData;
    // Both values start out equal. Initial then stays as it is, for OnReset and for the lock check
    // in AddItem.
    _choices[Avatars].Initial = _choices[Avatars].Current = player.AvatarOrDefault();
    _choices[Frames].Initial = _choices[Frames].Current = player.FrameOrDefault();
    MustQ<toolkit::Label>(*this, "player-name").SetText(player.Name);
}

void EditProfile::Bind() {
    auto& buttons = MustQ<StandardButtonRow>(*this, "action-button-row");
    // Buttons are appended, so without this call a second Bind would show them twice.
    buttons.ClearButtons();
    buttons.AddButton(StandardButtonStyle::Secondary, Strings::Reset, [this] { OnReset(); });
    buttons.AddButton(StandardButtonStyle::Primary, Strings::Save, [this] { OnSave(); });

    std::vector<TabMenuItemData> tabs;
    for (const Kind kind : {Avatars, Frames}) {
        tabs.push_back({.Label = Menus[kind].Tab, .Callback = [this, kind] { SelectTab(kind); }});
    }
    auto& menu = MustQ<TabMenu>(*this);
    menu.SetData(tabs);
    // The tabs were added in the order of Kind, so the kind also serves as the tab's index.
    menu.SetInitialHighlightIndex(_tab);
    // Fills the list at once. Until items arrive, it holds just the default entry.
    SelectTab(_tab);

    const auto* const inventory = GameUIManager::ManagerOfType<economy::InventoryManager>();
    if (!inventory) return;
    // The notification serves only as a signal. The items themselves are read from the manager
    // each time.
    Subs.Add(inventory->ObserveItemsAll().ObserveOnMainThread().Subscribe(
        [this, inventory] { ShowItems(inventory->AllItems()); }));
}

/// Updates the choices. Items that the player doesn't own are included.
void EditProfile::ShowItems(const Items& items) {
    // Collects the text of everything a card can show, to be compared with the previous round.
    std::string shown;
    for (const Kind kind : {Avatars, Frames}) {
        _choices[kind].All.clear();
        for (const auto& item : items) {
            // The slash in the prefix keeps the kinds apart: "avatarframe/gold" doesn't start with
            // "avatar/". Items without an asset are left out.
            const bool isOne = item->Asset() && item->ID().starts_with(Menus[kind].Prefix);
            if (!isOne) continue;
            _choices[kind].All.push_back(item);
            // Only whether the item is owned is recorded, not how many, so a quantity that rises
            // from 1 to 2 causes no rebuild.
            shown += item->ID() + "\n" + item->Name() + "\n" + item->Icon() + "\n" +
                     ExplanationOf(*item) + "\n" + (item->Quantity() > 0 ? "owned\n" : "\n");
        }
    }
    // The inventory changes often, even while the player scrolls through the list. Rebuild the list
    // only if a visible change has occurred.
    if (std::exchange(_itemsShown, shown) != shown) SelectTab(_tab);
}

/// Shows the items that the player owns, followed by the others. Both groups are sorted by name.
void EditProfile::SelectTab(Kind kind) {
    _tab = kind;
    // The map points to the cards in the list, so it has to be emptied along with it.
    _shown.clear();
    MustQ(*this, "edit-profile-list").Clear();
    // Added before sorting, so that the default entry stays on top.
    AddItem(nullptr);
    // Sorting works on a copy and leaves the stored choices in inventory order.
    Items items = _choices[kind].All;
    SortByText(items, [](const auto& item) { return item->Name(); });
    // Must follow the sort and be stable to keep the names in order. With Zed and Bo owned and Ana
    // not, the sorted Ana, Bo, Zed becomes Bo, Zed, Ana.
    std::ranges::stable_partition(items, [](const auto& item) { return item->Quantity() > 0; });
    for (const auto& item : items) AddItem(item);
    // Counts only real items. The default entry is in neither the count nor the total.
    const auto collected =
        std::ranges::count_if(items, [](const auto& item) { return item->Quantity() > 0; });
    MustQ<toolkit::Label>(*this, "collected-count")
        .SetText(StringUtils::Format(Menus[kind].Collected, static_cast<int32_t>(collected),
                                     static_cast<int32_t>(items.size())));
    ShowChoice();
}

/// Null stands for the default picture or frame.
void EditProfile::AddItem(const economy::InventoryManager::ItemPtr& item) {
    auto& shown =
        AddInstance<AvatarSelectItem>(MustQ(*this, "edit-profile-list"), "avatarSelectItem");
    // A default-constructed player supplies the image keys of the default picture and frame.
    const PlayerData beginner;
    const std::string key = item              ? item->Icon()
                            : _tab == Avatars ? beginner.AvatarOrDefault()
                                              : beginner.FrameOrDefault();
    shown.ID = item ? item->ID() : "";
    shown.SetName(shown.ID);
    shown.DisplayName = item ? item->Name() : std::string(CommonStrings::None);
    shown.SetLocked(false);
    // Pictures are shown without a frame, and frames around the default picture, so the cards of a
    // tab differ only in what is being chosen.
    shown.SetData(_tab == Avatars ? key : beginner.AvatarOrDefault(), _tab == Frames ? key : "",
                  item ? ExplanationOf(*item) : "");
    if (item) {
        using zek::assets::presentables::common::presentables::RarityPresentable;
        const auto rarity = item->TryGetPresentable<RarityPresentable>();
        // An item without a rarity presentable is treated as rarity 0.
        SetRarityClass(shown, "card--", static_cast<Rarity>(rarity ? rarity->rarity() : 0),
                       &RarityLook::KeyEnding);
        // The item that was in use when the screen opened stays selectable even if its quantity is
        // 0, so the player can return to it after trying another.
        shown.SetLocked(item->Quantity() < 1 && key != _choices[_tab].Initial);
    }
    // Only the local choice changes here. The key is captured by value, because the item may be
    // gone from the inventory's list by the time of the tap.
    shown.ButtonCallback = [this, key] {
        _choices[_tab].Current = key;
        ShowChoice();
    };
    _shown[key] = &shown;
}

void EditProfile::ShowChoice() {
    const std::string& chosen = _choices[_tab].Current;
    for (const auto& [key, item] : _shown) item->SetSelected(key == chosen);
    // The preview combines the choices of both tabs, whichever is open.
    MustQFromInstance<PlayerAvatar>(*this, "selected-hero-portrait")
        .SetDataSource(AvatarData::FromPlayer(
            {.Avatar = _choices[Avatars].Current, .Frame = _choices[Frames].Current}));
    // The chosen key may have no card, for example before the items have arrived. The title then
    // keeps its previous text, as it does on the frames tab.
    const auto item = _shown.find(chosen);
    if (_tab != Avatars || item == _shown.end()) return;
    // The default picture has an empty ID and thus no hero, so its title is just the display name.
    const std::string hero = HeroOf(item->second->ID);
    MustQ<toolkit::Label>(*this, "selected-avatar")
        .SetText(hero.empty() ? item->second->DisplayName
                              : StringUtils::Format(AvatarTitle, hero, item->second->DisplayName));
}

/// Returns the name of the hero on the picture: "avatar/aska" belongs to the hero whose template ID
/// contains "aska".
std::string EditProfile::HeroOf(const std::string& itemId) const {
    const size_t slash = itemId.find('/');
    if (slash == itemId.npos) return {};
    // Takes the part between the first and second slash: in "avatar/aska/gold" the slashes are at
    // 6 and 11, which gives 4 characters, "aska". Without a second slash the length is huge, and
    // substr stops at the end of the string.
    const std::string key = itemId.substr(slash + 1, itemId.find('/', slash + 1) - slash - 1);
    for (const auto& hero : GameUIManager::Instance().Store.State()->Characters.Entities()) {
        // The first hero that matches wins, in the order of the store.
        if (hero->TemplateID().find(key) != std::string::npos) return NameOf(*hero);
    }
    return {};
}

void EditProfile::OnReset() {
    // Resets both kinds, including the one whose tab is hidden. Nothing is sent until the player
    // saves.
    for (Choice& choice : _choices) choice.Current = choice.Initial;
    ShowChoice();
}

void EditProfile::OnSave() {
    std::string frame = _choices[Frames].Current;
    // The default frame is saved as none.
    if (frame == PlayerData().FrameOrDefault()) frame.clear();
    // The screen doesn't close right away, but when the message's callback runs.
    GameUIManager::SendUIMessage(TrovAvatarMessage(_choices[Avatars].Current, frame,
                                                   WhileShown(*this, [this] { OnClose(); })));
}

}  // namespace ui
