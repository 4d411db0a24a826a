/*
 * Describes what the player or a screen wants done with a hero, its special moves and its gear, as
 * plain messages for whichever code handles each type. Constructors take their strings, item lists
 * and callbacks by value and move them into public fields, so a message keeps its own data after
 * the sender has gone on. Nothing is checked here: an empty id or an empty item list is passed on
 * as it is. Callbacks can be empty, and calling an empty `std::function` throws
 * `std::bad_function_call`, so a handler has to test them first.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "economy/trovinventory/XPItems.h"
#include "ui/foundation/screens/IUIMessage.h"

namespace ui {

/// Levels up a hero by consuming items. The expected values are those that the player has been
/// shown.
struct TrovHeroLevelUpMessage : IUIMessage {
    // The level comes before the XP. Both are `int32_t`, so swapped arguments compile without an
    // error.
    TrovHeroLevelUpMessage(std::string heroId, std::vector<economy::TrovInventory::UseXPItem> items,
                           int32_t expectedLevel, int32_t expectedXP)
        : HeroId(std::move(heroId)),
          ConsumedItems(std::move(items)),
          ExpectedLevel(expectedLevel),
          ExpectedXP(expectedXP) {}
    std::string HeroId;
    std::vector<economy::TrovInventory::UseXPItem> ConsumedItems;
    int32_t ExpectedLevel;
    int32_t ExpectedXP;
};

struct TrovHeroRankUpMessage : IUIMessage {
    explicit TrovHeroRankUpMessage(std::string heroId) : HeroId(std::move(heroId)) {}
    std::string HeroId;
};

struct TrovHeroCosmeticMessage : IUIMessage {
    // Unlike in the gear messages, the callback has no default here. Pass `{}` if nothing has to
    // run afterwards.
    TrovHeroCosmeticMessage(std::string heroId, std::string cosmeticItemId,
                            std::function<void()> callback)
        : HeroId(std::move(heroId)),
          CosmeticItemId(std::move(cosmeticItemId)),
          Callback(std::move(callback)) {}
    std::string HeroId;
    std::string CosmeticItemId;
    std::function<void()> Callback;
};

/// Tells the stage behind the hero screens what to show.
struct TrovHeroDetailsMessage : IUIMessage {
    // The values count up from 0 in this order, up to 15 for `OnAbilitiesPageSet`. A value
    // inserted in the middle renumbers those after it, which matters wherever the number itself is
    // kept.
    enum class HeroDetailsType : int32_t {
        OnHeroSet,
        OnSkinSet,
        OnOverviewSet,
        OnHome,
        OnOverview,
        OnGear,
        OnSkins,
        OnBio,
        OnFullBodyInspect,
        OnEnterUpgradeScreen,
        OnUpgrade,
        OnUpgradeAndLevelUp,
        OnGachaReveal,
        OnGachaRevealLegendary,
        OnHide,
        OnAbilitiesPageSet
    };
    // Sets only the type. The sender assigns the other fields before sending; those left alone are
    // empty strings, empty callbacks and a false `SkipToEnd`.
    explicit TrovHeroDetailsMessage(HeroDetailsType type) : Type(type) {}
    HeroDetailsType Type;
    std::string HeroId, TemplateID, CosmeticId;
    std::function<void()> OnHeroModelReady, OnHeroPoseReady;
    std::function<void(int32_t loadId)> OnHeroModelLoadId;
    bool SkipToEnd = false;
};

struct TrovHeroPreviewMessage : IUIMessage {
    enum class HeroPreviewType : int32_t {
        OnHeroPreviewSet,
        OnHeroPreviewHide,
        OnOverviewPageSet,
        OnSpecialsPageSet,
        OnCostumesPageSet
    };
    // Both ids may be left out, so `OnHeroPreviewHide` can be sent with the type alone. To give a
    // cosmetic, the template has to be given too, since it comes first.
    explicit TrovHeroPreviewMessage(HeroPreviewType type, std::string templateId = {},
                                    std::string cosmeticId = {})
        : Type(type), TemplateID(std::move(templateId)), CosmeticId(std::move(cosmeticId)) {}
    HeroPreviewType Type;
    std::string TemplateID, CosmeticId;
};

struct TrovBuySpecialMoveLevelMessage : IUIMessage {
    TrovBuySpecialMoveLevelMessage(std::string characterId, std::string specialMoveId)
        : CharacterID(std::move(characterId)), SpecialMoveId(std::move(specialMoveId)) {}
    std::string CharacterID;
    std::string SpecialMoveId;
};

/// Equips the special moves in both slots at once.
struct TrovEquipSpecialMoveMessage : IUIMessage {
    // No value marks a slot as unchanged. To replace only the move in the second slot, pass the
    // current move of the first slot along with the new one.
    TrovEquipSpecialMoveMessage(std::string characterId, std::string specialMove1,
                                std::string specialMove2)
        : CharacterID(std::move(characterId)),
          SpecialMove1(std::move(specialMove1)),
          SpecialMove2(std::move(specialMove2)) {}
    std::string CharacterID;
    std::string SpecialMove1;
    std::string SpecialMove2;
};

struct TrovGearEquipMessage : IUIMessage {
    // The cost is paid only if the sender asks for it, as `payBindCost` is false by default. It
    // precedes the callback, so a sender with a callback must write it out as well.
    TrovGearEquipMessage(std::string gearId, std::string characterId, std::string socketId,
                         bool payBindCost = false, std::function<void()> callback = {})
        : GearId(std::move(gearId)),
          CharacterId(std::move(characterId)),
          SocketId(std::move(socketId)),
          PayBindCost(payBindCost),
          Callback(std::move(callback)) {}
    std::string GearId;
    std::string CharacterId;
    std::string SocketId;
    bool PayBindCost;
    std::function<void()> Callback;
};

// Works like `TrovHeroLevelUpMessage`, but for gear and with a third expected number. The order is
// level, XP, level XP, and the compiler can't notice a mix-up.
struct TrovGearUpgradeMessage : IUIMessage {
    TrovGearUpgradeMessage(std::string gearId, std::vector<economy::TrovInventory::UseXPItem> items,
                           int32_t expectedLevel, int32_t expectedXP, int32_t expectedLevelXP)
        : GearID(std::move(gearId)),
          ConsumedItems(std::move(items)),
          ExpectedLevel(expectedLevel),
          ExpectedXP(expectedXP),
          ExpectedLevelXP(expectedLevelXP) {}
    std::string GearID;
    std::vector<economy::TrovInventory::UseXPItem> ConsumedItems;
    int32_t ExpectedLevel;
    int32_t ExpectedXP;
    int32_t ExpectedLevelXP;
};

struct TrovGearUnequipMessage : IUIMessage {
    // Takes no socket, unlike `TrovGearEquipMessage`: the gear and the character are all that a
    // handler gets to find what to remove.
    TrovGearUnequipMessage(std::string gearId, std::string characterId,
                           std::function<void()> callback = {})
        : GearId(std::move(gearId)),
          CharacterId(std::move(characterId)),
          Callback(std::move(callback)) {}
    std::string GearId;
    std::string CharacterId;
    std::function<void()> Callback;
};

}  // namespace ui
