/*
 * Publishes a Discord user's account, player id, presence, profile and display name as
 * observables. Profile and name are derived: a new player id switches them to another source, and
 * without a player id they depend on the account alone. The setters feed the underlying subjects,
 * so observers follow without further calls.
 */
#include "social/discord/DiscordMember.h"

#include "base/Operators.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/discord/MemberActions.h"
#include "social/lists/SocialUnifiedList.h"
#include "zek/assets/profile/common/playerprofile.pb.h"

namespace social {

using assets::presence::common::PlayerPresence;
using zek::assets::profile::common::PlayerProfile;

namespace {

PresencePtr NoPresence(const std::string& playerId) {
    const auto presence = std::make_shared<PlayerPresence>();
    presence->set_player_id(playerId);
    return presence;
}

// Without an account, the profile is empty but not null.
ProfilePtr ProfileOf(const DiscordUserPtr& account) {
    return std::make_shared<const PlayerProfile>(account ? DiscordUtils::FromUserHandle(*account)
                                                         : PlayerProfile());
}

std::string NameOf(const DiscordUserPtr& account) { return account ? account->DisplayName() : ""; }

}  // namespace

DiscordMember::DiscordMember(uint64_t discordId, const std::string& playerId,
                             ProfileSource profiles)
    : _discordId(discordId),
      _playerId(playerId),
      _presence(NoPresence(playerId)),
      _profile(_playerId.SelectSwitch([profiles, account = _account](const std::string& id) {
          return id.empty() ? account.Select(ProfileOf) : profiles(id);
      })),
      _displayName(_playerId.SelectSwitch([profiles, account = _account](const std::string& id) {
          // Account updates that leave the name unchanged, such as a new status, aren't passed on.
          const auto external = account.Select(NameOf).DistinctUntilChanged();
          return SocialListsUtil::ResolveDisplayName(
              id.empty() ? base::Return(ProfilePtr()) : profiles(id), external);
      })) {}

bool DiscordMember::IsProvisional() const {
    const auto account = ExternalAccount();
    return account && account->IsProvisional;
}

// Not the opposite of IsProvisional: without an account both return false.
bool DiscordMember::CanSendInviteOffline() const {
    const auto account = ExternalAccount();
    return account && !account->IsProvisional;
}

void DiscordMember::SetAccount(const DiscordUserPtr& account) {
    const auto present = ExternalAccount();
    // Compares the contents too, because a fresh object may describe the same account. Two null
    // pointers count as equal.
    if (present == account || (present && account && *present == *account)) return;
    _account.OnNext(account);
}

void DiscordMember::SetPresence(PlayerPresence presence) {
    _presence.SetValue(std::make_shared<const PlayerPresence>(std::move(presence)));
}

}  // namespace social
