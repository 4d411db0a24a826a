#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Text.h"
#include "base/UtcTime.h"
#include "economy/brokerage/BrokerageChoices.h"
#include "missions/assets/backgrounds/common/backgrounds.fwd.h"
#include "missions/services/missions/game/v1/mission.fwd.h"
#include "platform/data/ClientConfigsManager.h"
#include "platform/statestore/EntityAdapter.h"
#include "trov/assets/ai_profiles/client/ai_profiles.fwd.h"
#include "trov/assets/gears/client/gears.fwd.h"
#include "ui/core/store/FightRecords.h"
#include "zek/services/login/game/v1/login.fwd.h"

namespace platform {
class Environment;
class Root;
class TagWithState;
}  // namespace platform

namespace engagement {
class BulletinWithState;
class IPanel;
class MotdMessage;
class SideNav;
struct Layout;
}  // namespace engagement

namespace economy {
class DropboxWithState;
struct InventoryItemKind;
struct InventoryResourceKind;
template <class Kind>
class InventoryState;
namespace objectives {
class Category;
class GroupWithState;
class ObjectiveWithState;
}  // namespace objectives
}  // namespace economy

namespace heroes {
class GearWithState;
class ICharacter;
}  // namespace heroes

namespace missions {
class MissionWithState;
namespace campaigns {
class BookWithState;
class CampaignWithState;
}  // namespace campaigns
}  // namespace missions

namespace modes {
class IDuoLobby;
class IInvite;
}  // namespace modes

namespace pursuits {
class BattlepassWithState;
class EntitlementWithState;
struct MilestoneReached;
}  // namespace pursuits

namespace ui {

enum class PlayerPosition : int32_t { Left, Right };
struct MissionMapNodeInfo;

/// The data for a fighter's label in the arena.
struct EntityData {
    std::string EntityName;
    std::string EntityColour;
    uint32_t EntityID = 0;
    uint32_t TeamID = 0;
    float EntityHealth = 0;
    std::string EntityHealthText;
    float EntityArmor = 0;
    float EntityEnergy = 0;
    float MaxHealth = 0;
    float MaxArmor = 0;
    float MaxEnergy = 0;
    bool Dead = false;
};

using EntityDataState = platform::EntityState<uint32_t, EntityData>;

namespace PlayerEntities {
const platform::EntityAdapter<uint32_t, EntityData>& InWorldAdapter();
}

/// The local player's data for the header and the profile.
struct PlayerData {
    std::string Avatar;
    int32_t Level = 0;
    std::string Name;
    std::string Username;
    std::string Title;
    std::string Frame;
    int32_t XP = 0;
    int32_t MaxXP = 1;

    std::string AvatarOrDefault() const {
        return Avatar.empty() ? "default_base_portrait" : Avatar;
    }
    std::string FrameOrDefault() const { return Frame.empty() ? "frame_starter" : Frame; }
    /// Returns the progress toward the next level, from 0 to 1.
    float LevelProgress() const { return MaxXP < 1 ? 0 : static_cast<float>(XP) / MaxXP; }

    bool operator==(const PlayerData&) const = default;
};

/// The loading status of a hero's model on the stage of the menus.
enum class HeroModelStatus : int32_t { Unknown, Loading, Loaded, Staged, Cancelled };
struct HeroModelStatusUpdate {
    std::string CharacterAddressable;
    HeroModelStatus Status = HeroModelStatus::Unknown;
    int32_t RequestId = 0;  ///< the request that this is about

    bool operator==(const HeroModelStatusUpdate&) const = default;
};

struct IgnoreCase {
    bool operator()(const std::string& a, const std::string& b) const {
        return base::ToLowerAscii(a) < base::ToLowerAscii(b);
    }
};

/// The heroes that the player last selected for each category of missions.
using IdsByCategory = std::map<std::string, std::vector<std::string>, IgnoreCase>;

/// The state that the interface shows, apart from what it requests from managers directly. Changed
/// only by the store's actions, see `Actions.h`.
struct RootState {
    bool HudVisibility = true;
    std::vector<std::string> HiddenHudElements;
    /// If this isn't empty, only these of the elements that tutorials can disable are visible.
    std::vector<std::string> VisibleHudElements;
    bool InWorldUIVisibility = false;
    bool AIToggleVisibility = false;
    bool InWorldDebugView = false;
    std::string InWorldTestText = "Hit!!";
    std::vector<std::string> HelpScreens;
    ui::PlayerPosition PlayerPosition = ui::PlayerPosition::Left;
    std::optional<bool> IsNetworkGame;
    bool PausingDisabled = false;
    std::vector<Objective> ObjectivesList;
    EntityDataState InWorld;
    std::string PlaytestIdentifier;
    std::string GameState;
    PlayerData LocalPlayerData;
    /// The platform's client. To access its managers, use `GameUIManager::ManagerOfType`.
    std::weak_ptr<platform::Root> ZEKRoot;
    platform::EntityState<std::string, platform::ClientConfig> ClientConfigs;
    platform::EntityState<std::string, zek::services::brokerage::game::BrokerageChoice>
        BrokerageChoices;
    platform::EntityState<std::string, economy::InventoryState<economy::InventoryItemKind>>
        InventoryItems;
    platform::EntityState<std::string, economy::InventoryState<economy::InventoryResourceKind>>
        InventoryResources;
    platform::EntityState<std::string, economy::DropboxWithState> Dropboxes;
    platform::EntityState<std::string, heroes::ICharacter> Characters;
    platform::EntityState<std::string, heroes::GearWithState> Gear;
    platform::EntityState<std::string, trov::assets::gears::client::Template> GearTemplates;
    platform::EntityState<std::string, missions::MissionWithState> Missions;
    std::shared_ptr<const missions::MissionWithState> ActiveMission;
    /// The target of a move on a mission's map that has been redirected.
    std::shared_ptr<const missions::services::missions::game::v1::MoveRedirected>
        MissionMoveRedirected;
    /// The node selected last on a mission's map; null for none.
    std::shared_ptr<const MissionMapNodeInfo> SelectedMapNode;
    platform::EntityState<std::string, missions::assets::backgrounds::common::Background>
        Backgrounds;
    platform::EntityState<std::string, missions::campaigns::CampaignWithState> Campaigns;
    platform::EntityState<std::string, missions::campaigns::BookWithState> Books;
    platform::EntityState<std::string, platform::TagWithState> Tags;
    platform::EntityState<std::string, platform::Environment> Environments;
    platform::EntityState<std::string, trov::assets::ai_profiles::client::AIProfile> AIProfiles;
    platform::EntityState<std::string, pursuits::EntitlementWithState> Entitlements;
    /// The objectives that the player can see.
    platform::EntityState<std::string, economy::objectives::ObjectiveWithState> Objectives;
    platform::EntityState<std::string, economy::objectives::GroupWithState> ObjectiveGroups;
    platform::EntityState<std::string, economy::objectives::Category> ObjectiveCategories;
    /// Null for none.
    std::shared_ptr<const pursuits::BattlepassWithState> ActiveBattlepass;
    /// Invites to duels, from other players.
    platform::EntityState<std::string, modes::IInvite> ReceivedInvites;
    /// The lobby in which the player waits for a duel; null for none. The object is updated in
    /// place.
    std::shared_ptr<const modes::IDuoLobby> CurrentDuoLobby;
    /// The messages in the inbox.
    platform::EntityState<std::string, engagement::BulletinWithState> Bulletins;
    platform::EntityState<std::string, engagement::IPanel> HomeScreenPanels;
    platform::EntityState<std::string, engagement::SideNav> HomeScreenSideNavs;
    /// Null until there is one.
    std::shared_ptr<const engagement::Layout> HomeScreenLayout;
    platform::EntityState<std::string, engagement::MotdMessage> MotdMessages;
    IdsByCategory SelectedCharacterIdsByCategory;
    std::vector<std::string> PendingRequests;
    std::optional<int32_t> LastSeenLevel;
    std::shared_ptr<const PresentableFightData> FightPresentableData;
    std::vector<GameStat> GameStats;  ///< of the last fight
    std::string AppVersion;
    std::shared_ptr<const zek::services::login::game::v1::ServerInfo> ServerInfo;
    bool AgeGatePassed = true;
    std::string Country;
    /// The elements of the home screen that stay enabled while the others are disabled.
    std::optional<std::vector<std::string>> DisabledHomeExceptions;
    std::optional<base::UtcTime> LoginTime;
    /// The milestones whose rewards the player hasn't seen yet.
    std::vector<std::shared_ptr<const pursuits::MilestoneReached>> PendingMilestoneRewards;
    std::vector<PendingFightTransactionPtr> PendingFightTransactions;
    std::optional<ui::HeroModelStatusUpdate> HeroModelStatus;

    static std::shared_ptr<const RootState> InitialState();
};

}  // namespace ui
