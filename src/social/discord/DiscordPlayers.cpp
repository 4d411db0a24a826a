/*
 * Keeps two maps in step, from player id to Discord id and back, and creates the session's member
 * objects from them. ResolveMember reads the player id that an account states, records it through
 * UpdateDiscordIdByPlayerId and then returns the member. An update also corrects members already
 * in the session and publishes identity changes. The maps outlive a session, while the members
 * belong to it; the local user's player id comes from the session instead of the maps.
 */
#include "social/discord/DiscordPlayers.h"

#include "base/Text.h"
#include "platform/core/Root.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "social/discord/DiscordManager.h"
#include "zek/assets/profile/common/playerprofile.pb.h"

namespace social {

void DiscordPlayerProfile::FromPlayerProfile(
    const zek::assets::profile::common::PlayerProfile& profile) {
    PlayerId = profile.entity_i_d();
    const auto found = profile.details().fields().find("discord_id");
    // A missing, non-text or unreadable value gives 0, which stands for no account.
    DiscordId = found == profile.details().fields().end()
                    ? 0
                    : base::ParseNumber<uint64_t>(found->second.string_value()).value_or(0);
}

std::string DiscordPlayers::GetPlayerIDFromDiscordUser(const DiscordUser* user) const {
    if (!user || user->ProviderIssuedUserIds.empty()) return "";
    const std::string& id = user->ProviderIssuedUserIds.front();
    // Without a known prefix, the text after the last colon counts: "a:b:42" gives "42". With no
    // colon, rfind returns npos, npos + 1 is 0, and the whole id is kept.
    if (_playerIDPrefix.empty()) return id.substr(id.rfind(':') + 1);
    // With the prefix "a:", "a:42" gives "42" and "b:42" gives an empty string.
    return id.starts_with(_playerIDPrefix) ? id.substr(_playerIDPrefix.size()) : "";
}

std::string DiscordPlayers::PlayerIdByDiscordId(uint64_t discordId) const {
    const auto session = _manager.Session();
    // Zero means unknown and mustn't match the local user.
    if (session && discordId && discordId == _manager.LocalUserDiscordId()) {
        return session->PlayerId;
    }
    const auto found = _playerIds.find(discordId);
    return found == _playerIds.end() ? "" : found->second;
}

uint64_t DiscordPlayers::DiscordIdByPlayerId(const std::string& playerId) const {
    const auto found = _discordIds.find(playerId);
    return found == _discordIds.end() ? 0 : found->second.Value();
}

base::BehaviorSubject<uint64_t>& DiscordPlayers::SubjectOf(const std::string& playerId) {
    return _discordIds.try_emplace(playerId).first->second;
}

base::Observable<uint64_t> DiscordPlayers::ObserveDiscordId(const std::string& playerId) {
    return SubjectOf(playerId);
}

base::Task<uint64_t> DiscordPlayers::FetchDiscordId(std::string playerId) {
    const auto hold = _manager.Hold();
    _manager.RequireSession();
    auto& profiles = _manager.Root().MustGetManagerOfType<platform::PlayerProfileManager>();
    const auto idIn = [](const ProfilePtr& profile) {
        DiscordPlayerProfile read;
        if (profile) read.FromPlayerProfile(*profile);
        return read.DiscordId;
    };
    const uint64_t id = idIn(co_await profiles.GetPlayerAsync(playerId));
    if (id) co_return id;
    // The known profile may be older than the player's account.
    co_return idIn(co_await profiles.GetPlayerAsync(playerId, true));
}

// Example: player A has 5, player B has 7, and B now gets 5. First 5 is taken from A, whose id
// becomes 0; then 7 is dropped, and 5 and B are mapped to each other. Observers hear of A losing 5
// and of B changing from 7 to 5.
void DiscordPlayers::UpdateDiscordIdByPlayerId(const std::string& playerId, uint64_t discordId,
                                               bool isProvisional) {
    const auto subject = SubjectOf(playerId);
    const uint64_t before = subject.Value();
    if (before == discordId) return;
    RemovePlayerIdByDiscordId(discordId);  // it may have belonged to another player
    if (before) {
        _playerIds.erase(before);
        SetMemberPlayerId(before, "");
    }
    _playerIds[discordId] = playerId;
    SetMemberPlayerId(discordId, playerId);
    subject.OnNext(discordId);
    // A first Discord id isn't a change of identity.
    if (!before) return;
    using enum MemberIdentityChangeKind;
    _identityChanges.OnNext({playerId, std::to_string(before), std::to_string(discordId),
                             isProvisional ? Unlinked : Merged});
    if (!isProvisional) _manager.Chats().Move(before, discordId);
}

void DiscordPlayers::RemovePlayerIdByDiscordId(uint64_t discordId) {
    const auto removed = _playerIds.extract(discordId);
    if (!removed) return;
    const std::string& playerId = removed.mapped();
    SetMemberPlayerId(discordId, "");
    const auto subject = SubjectOf(playerId);
    // A player who has another Discord id by now keeps it.
    if (subject.Value() != discordId) return;
    subject.OnNext(0);
    _identityChanges.OnNext(
        {playerId, std::to_string(discordId), "", MemberIdentityChangeKind::Unlinked});
}

void DiscordPlayers::SetMemberPlayerId(uint64_t discordId, const std::string& playerId) const {
    const auto session = _manager.Session();
    if (!session) return;
    const auto member = session->Members.find(discordId);
    // The copied pointer keeps the member alive if an observer removes it from the session.
    if (member != session->Members.end()) DiscordMemberPtr(member->second)->SetPlayerId(playerId);
}

DiscordMemberPtr DiscordPlayers::GetMember(DiscordSession& session, uint64_t discordId) {
    DiscordMemberPtr& member = session.Members[discordId];
    if (!member) {
        auto& profiles = _manager.Root().MustGetManagerOfType<platform::PlayerProfileManager>();
        member = std::make_shared<DiscordMember>(
            discordId, PlayerIdByDiscordId(discordId),
            [&profiles](const std::string& id) { return profiles.ObservePlayer(id); });
    }
    const DiscordMemberPtr found = member;  // an observer of the account may end the session
    if (const auto user = session.GetUser(discordId)) found->SetAccount(user);
    return found;
}

DiscordMemberPtr DiscordPlayers::ResolveMember(DiscordSession& session, uint64_t discordId) {
    const DiscordUserPtr user = session.GetUser(discordId);
    const std::string playerId = GetPlayerIDFromDiscordUser(user.get());
    // The local user is left out, as PlayerIdByDiscordId takes that id from the session. A player
    // id that isn't empty implies that user isn't null.
    if (!playerId.empty() && discordId != _manager.LocalUserDiscordId()) {
        UpdateDiscordIdByPlayerId(playerId, discordId, user->IsProvisional);
    }
    return GetMember(session, discordId);
}

}  // namespace social
