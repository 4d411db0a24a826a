/*
 * Changes what links accounts: relationships, conversations and invites, including their transfer
 * when a player moves to another account. A relationship has two layers, in the game and on
 * Discord, and each account stores its own side of it. Conversations are stored twice as well,
 * with the same channel and message ids in both accounts. Methods that take ids enter a step and
 * find the accounts; the overloads that take accounts expect to be in a step already. Stored data
 * is changed first, and then clients are told.
 */
#include <algorithm>
#include <set>

#include "base/Text.h"
#include "localserver/AssetsService.h"
#include "localserver/DiscordNetwork.h"
#include "localserver/Server.h"

namespace localserver {

using discord::Answer;
using discord::Conversation;
using discord::Event;
using discord::Message;
using discord::PastMessage;
using discord::Relationship;

namespace {

enum ErrorCode {
    CannotSendMessagesToUser = 50007,
    InvalidActivityAction = 50039,
    NoIncomingFriendRequest = 80005,
    NotFriends = 80006,
    AlreadyFriends = 80007
};

/// In bytes. Accounts are limited because each new message rewrites the whole account.
constexpr size_t LargestAccount = 2 << 20;

// Gives `None` for strangers, whose relationship is all 0.
int Type(const discord::Account& owner, const discord::Account& other, bool isInGame) {
    const Relationship relationship = DiscordNetwork::Between(owner, other);
    return isInGame ? relationship.game_type() : relationship.discord_type();
}

// Changes one side and one layer, and keeps the other layer. An entry whose layers are both `None`
// is erased, so that a key in `relationships` always means a relationship; `TellOf` and
// `RelatedTo` go by the keys alone.
void SetType(discord::Account& owner, const discord::Account& other, bool isInGame, int type) {
    Relationship relationship = DiscordNetwork::Between(owner, other);
    isInGame ? relationship.set_game_type(type) : relationship.set_discord_type(type);
    if (relationship.game_type() || relationship.discord_type()) {
        (*owner.mutable_relationships())[other.user().id()] = relationship;
    } else {
        owner.mutable_relationships()->erase(other.user().id());
    }
}

// Fits only types that look the same from both sides, `Friend` and `None`. A pending request needs
// a separate `SetType` for each side.
void SetBoth(discord::Account& a, discord::Account& b, bool isInGame, int type) {
    SetType(a, b, isInGame, type);
    SetType(b, a, isInGame, type);
}

/// Returns the type of the same relationship as seen by the other user.
int Mirrored(int type) {
    switch (type) {
        case DiscordNetwork::Friend:
            return DiscordNetwork::Friend;
        case DiscordNetwork::PendingIncoming:
            return DiscordNetwork::PendingOutgoing;
        case DiscordNetwork::PendingOutgoing:
            return DiscordNetwork::PendingIncoming;
        // Includes `Blocked`: the blocked user's side shows nothing.
        default:
            return DiscordNetwork::None;
    }
}

// A block in either direction counts. Only the Discord layer is read, which `Block` sets together
// with the in-game layer.
bool IsBlocked(const discord::Account& a, const discord::Account& b) {
    return Type(a, b, false) == DiscordNetwork::Blocked ||
           Type(b, a, false) == DiscordNetwork::Blocked;
}

/// Adds the messages of a conversation to another one, in which `to` takes the place of `from`.
void Append(const Conversation& source, Conversation& target, uint64_t from, uint64_t to) {
    // A new target takes over the channel of the source. Otherwise the messages are rewritten to
    // the channel of the target, so that a conversation never mixes two channels.
    if (!target.channel_id()) target.set_channel_id(source.channel_id());
    for (Message message : source.messages()) {
        message.set_channel_id(target.channel_id());
        if (message.author_id() == from) message.set_author_id(to);
        if (message.recipient_id() == from) message.set_recipient_id(to);
        *target.add_messages() = std::move(message);
    }
    // The two conversations may overlap in time. Sorting by id restores the order of creation.
    std::ranges::sort(*target.mutable_messages(), {}, &Message::id);
}

/// Makes room for new messages by deleting the older half of the longest conversation.
void Trim(discord::Account& account) {
    if (account.ByteSizeLong() <= LargestAccount) return;
    const auto longest = std::ranges::max_element(
        *account.mutable_conversations(), {},
        [](const auto& conversation) { return conversation.second.ByteSizeLong(); });
    auto& messages = *longest->second.mutable_messages();
    // The oldest messages come first. Rounding up deletes 3 of 5, and also a single message, which
    // rounding down would keep. One call deletes once, even if the account is still too large
    // afterwards.
    messages.DeleteSubrange(0, (messages.size() + 1) / 2);
}

// Looking at one side is enough, because `Befriend` sets `Friend` on both sides. Friendship in
// either layer counts.
bool AreFriends(const discord::Account& a, const discord::Account& b) {
    return Type(a, b, false) == DiscordNetwork::Friend ||
           Type(a, b, true) == DiscordNetwork::Friend;
}

}  // namespace

Answer DiscordNetwork::Befriend(uint64_t from, Change change, uint64_t to) {
    return Run([&] { return Befriend(MustFind(from), change, MustFind(to)); });
}

Answer DiscordNetwork::Befriend(Account& from, Change change, Account& to) {
    // Relies on the order of `Change`, where the three in-game operations come first. `Remove`,
    // `Block` and `Unblock` count as Discord operations here, although they act on both layers
    // below.
    const bool isInGame = change <= RejectInGame;
    // The type before the change, which the greeting at the end needs for comparison.
    const int type = Type(from, to, isInGame);
    switch (change) {
        case RequestInGame:
        case Request:
            if (IsBlocked(from, to))
                return Refuse(0, "one of the users has blocked the other", 403);
            if (type == Friend) return Refuse(AlreadyFriends, "already friends");
            // A request that meets one from the other side makes the two friends at once. Users
            // with automatic answers accept immediately, too.
            if (type == PendingIncoming || !to.answers().empty()) {
                SetBoth(from, to, isInGame, Friend);
            } else {
                SetType(from, to, isInGame, PendingOutgoing);
                SetType(to, from, isInGame, PendingIncoming);
            }
            break;
        case AcceptInGame:
        case Accept:
        case RejectInGame:
        case Reject: {
            const bool accepts = change == AcceptInGame || change == Accept;
            if (accepts && type == Friend) return Refuse(AlreadyFriends, "already friends");
            // Only a request in the same layer can be answered: an in-game request can't be
            // accepted with `Accept`.
            if (type != PendingIncoming) return Refuse(NoIncomingFriendRequest, "no request");
            SetBoth(from, to, isInGame, accepts ? Friend : None);
            break;
        }
        case Remove:
            if (!AreFriends(from, to)) return Refuse(NotFriends, "not friends");
            // Friendship ends in both layers, but a pending request in one of them stays.
            for (const bool layer : {false, true}) {
                if (Type(from, to, layer) == Friend) SetBoth(from, to, layer, None);
            }
            break;
        case Block:
        case Unblock:
            for (const bool layer : {false, true}) {
                SetType(from, to, layer, change == Block ? Blocked : None);
                // The other side is cleared unless that user has blocked this one as well. If A
                // blocks their friend B, A has `Blocked` in both layers and B has no entry for A
                // any more.
                if (Type(to, from, layer) != Blocked) SetType(to, from, layer, None);
            }
            break;
        default:
            return Refuse(0, "unknown operation");
    }
    TellEachOther(from, to);
    // True only if this very change made them friends in this layer, so the greeting isn't
    // repeated by operations that leave a friendship as it is.
    if (type != Friend && !to.greeting().empty() && Type(from, to, isInGame) == Friend) {
        Send(to, from, to.greeting(), false);
    }
    return {};
}

Answer DiscordNetwork::Send(uint64_t from, uint64_t to, const std::string& text,
                            bool isDisclosure) {
    return Run([&] { return Send(MustFind(from), MustFind(to), text, isDisclosure); });
}

Answer DiscordNetwork::Send(Account& from, Account& to, const std::string& text,
                            bool isDisclosure) {
    if (IsBlocked(from, to) || !AreFriends(from, to)) {
        return Refuse(CannotSendMessagesToUser, "cannot send messages to this user", 403);
    }
    const uint64_t fromId = from.user().id(), toId = to.user().id();
    Conversation& sent = (*from.mutable_conversations())[toId];
    Conversation& received = (*to.mutable_conversations())[fromId];
    // Both copies get the same channel id. It is created with the first message, unless `Remember`
    // has already set it.
    if (!sent.channel_id()) {
        sent.set_channel_id(NewId());
        received.set_channel_id(sent.channel_id());
    }
    Message message;
    // The copies share this id, by which `EditMessage` finds them both.
    message.set_id(NewId());
    message.set_channel_id(sent.channel_id());
    message.set_author_id(fromId);
    message.set_text(text);
    message.set_is_disclosure(isDisclosure);

    Event event;
    const auto deliver = [&](Account& owner, Conversation& conversation, uint64_t other) {
        // In each copy, the recipient is the other person from the owner's point of view, even for
        // messages the owner received. If 1 writes to 2, the copy of 1 names 2 as recipient, and
        // the copy of 2 names 1.
        message.set_recipient_id(other);
        *conversation.add_messages() = *event.mutable_message_created() = message;
        // Fictional users don't keep messages. All players write to them, so their accounts would
        // become too large.
        const uint64_t ownerId = owner.user().id();
        if (_assets.Find<Account>(std::to_string(ownerId))) conversation.clear_messages();
        Trim(owner);
        Tell(ownerId, event);
    };
    // The sender's copy must come last: `message` is reused, and the answer below has to contain
    // it with the real recipient.
    deliver(to, received, fromId);
    deliver(from, sent, toId);
    Answer answer;
    *answer.add_messages() = message;
    if (const int answers = to.answers_size()) {
        // The sender's conversation holds both messages and answers, so halving its size counts
        // the exchanges. With three answers, sizes of 1, 3, 5 and 7 choose the answers 0, 1, 2 and
        // 0. The nested call ends the exchange if the original sender has no automatic answers.
        Send(to, from, to.answers(sent.messages_size() / 2 % answers), false);
    }
    return answer;
}

void DiscordNetwork::EditMessage(uint64_t author, uint64_t recipient, uint64_t messageId,
                                 const std::string& text) {
    Run([&] {
        for (const auto [owner, other] :
             {std::pair(author, recipient), std::pair(recipient, author)}) {
            auto& messages = *(*MustFind(owner).mutable_conversations())[other].mutable_messages();
            const auto message = std::ranges::find(messages, messageId, &Message::id);
            // A copy may be gone, because `Trim` deleted it or because fictional users don't keep
            // messages. The other copy is still edited.
            if (message == messages.end()) continue;
            message->set_edited_at(_server.Now().UnixMilliseconds());
            message->set_text(text);
            Event event;
            (text.empty() ? *event.mutable_message_deleted() : *event.mutable_message_updated()) =
                *message;
            // The event has its own copy of the message by now, so erasing it is possible.
            if (text.empty()) messages.erase(message);
            Tell(owner, event);
        }
    });
}

// Only connected clients count, since others aren't in `_sessions`.
bool DiscordNetwork::SeesChat(uint64_t id) {
    return Run([&] {
        return std::ranges::any_of(_sessions, [id](const SessionPtr& session) {
            return session->UserId == id && session->SeesChat;
        });
    });
}

Answer DiscordNetwork::Invite(uint64_t from, uint64_t to) {
    return Run([&] {
        const auto sender = SessionOf(from);
        const Account* const recipient = Find(to);
        // `AcceptInvite` later reads the secret from the sender's session, so both must exist when
        // the invite is created.
        if (!sender || sender->Playing.join_secret().empty()) {
            return Refuse(InvalidActivityAction, "the activity can't be joined");
        }
        // Fictional users, who are the ones with automatic answers, don't play.
        if (!recipient || !AreFriends(MustFind(from), *recipient) ||
            !recipient->answers().empty()) {
            return Refuse(CannotSendMessagesToUser, "cannot send messages to this user", 403);
        }
        const uint64_t id = NewId();
        // Stored even if the recipient is offline; `TellAll` delivers it when they connect.
        _invites[id] = {from, to};
        Event event;
        event.mutable_invite()->set_message_id(id);
        event.mutable_invite()->set_sender_id(from);
        event.mutable_invite()->set_is_valid(true);
        Tell(to, event);
        Answer answer;
        answer.add_messages()->set_id(id);
        return answer;
    });
}

void DiscordNetwork::EndInvites(uint64_t sender) {
    for (auto invite = _invites.begin(); invite != _invites.end();) {
        if (invite->second.first != sender) {
            ++invite;
            continue;
        }
        // `is_valid` isn't set here, and this is how clients learn that the invite has ended.
        Event event;
        event.mutable_invite()->set_message_id(invite->first);
        event.mutable_invite()->set_sender_id(sender);
        Tell(invite->second.second, event);
        invite = _invites.erase(invite);
    }
}

// Call this once per player: a second call would add the past messages again under a new channel.
// It sends no events, so clients see the result when they connect.
void DiscordNetwork::Welcome(uint64_t id) {
    Run([&] {
        Account& player = MustFind(id);
        for (const auto& [key, madeUp] : _assets.All<Account>()) {
            Account& other = MustFind(madeUp->user().id());
            const Relationship& relationship = madeUp->of_new_players();
            for (const bool isInGame : {false, true}) {
                const int type = isInGame ? relationship.game_type() : relationship.discord_type();
                SetType(player, other, isInGame, type);
                // The config data describes the player's side. If the player has
                // `PendingIncoming`, the fictional user gets `PendingOutgoing`.
                SetType(other, player, isInGame, Mirrored(type));
            }
            if (!madeUp->past().empty()) Remember(player, other, madeUp->past());
        }
    });
}

// Writes the messages to the player's account only. The other account just gets the channel id, so
// that later messages from either side continue this conversation.
void DiscordNetwork::Remember(Account& player, Account& other,
                              const google::protobuf::RepeatedPtrField<PastMessage>& past) {
    Conversation& conversation = (*player.mutable_conversations())[other.user().id()];
    conversation.set_channel_id(NewId());
    (*other.mutable_conversations())[player.user().id()].set_channel_id(conversation.channel_id());
    for (const PastMessage& said : past) {
        const auto sentAt = _server.Now() - std::chrono::minutes(said.minutes_ago());
        Message& message = *conversation.add_messages();
        // The id matches the time of the message, so the past sorts before new messages. The size,
        // which already includes this message, tells apart those with the same time: two messages
        // from 5 minutes ago get 1 and 2 added.
        message.set_id(IdAt(sentAt) + conversation.messages_size());
        message.set_channel_id(conversation.channel_id());
        message.set_author_id((said.is_from_player() ? player : other).user().id());
        message.set_recipient_id(other.user().id());
        message.set_text(said.text());
        if (said.is_edited()) message.set_edited_at(sentAt.UnixMilliseconds());
        if (said.has_content()) *message.mutable_content() = said.content();
    }
}

void DiscordNetwork::MoveConversations(Account& from, Account& to) {
    const uint64_t fromId = from.user().id(), toId = to.user().id();
    // Empties the old account and walks a separate map, so changes to the accounts can't disturb
    // the loop.
    for (const auto& [id, conversation] : std::exchange(*from.mutable_conversations(), {})) {
        // A conversation between the two accounts would become one with oneself, so it isn't
        // carried over.
        if (id == toId) continue;
        auto& others = *MustFind(id).mutable_conversations();
        Append(conversation, (*to.mutable_conversations())[id], fromId, toId);
        // Updates the other person's copy in the same way, so that both sides again agree on
        // channel and participants. The entry for the old account is then erased.
        Append(Conversation(others[fromId]), others[toId], fromId, toId);
        others.erase(fromId);
    }
}

// The result is a separate set, so callers can change relationships while they loop over it. It
// looks at all stored accounts and takes longer the more there are.
std::set<uint64_t> DiscordNetwork::RelatedTo(const Account& account) {
    std::set<uint64_t> others;
    for (const auto& [id, relationship] : account.relationships()) others.insert(id);
    // The user has no relationship to those who have blocked them, so look for these, too.
    for (const std::string& key : _people.Ids()) {
        // A key that isn't a number becomes 0, for which `Find` returns null.
        const Account* const other = Find(base::ParseNumber<uint64_t>(key).value_or(0));
        if (other && other->relationships().contains(account.user().id())) {
            others.insert(other->user().id());
        }
    }
    return others;
}

void DiscordNetwork::Move(const std::string& playerId, uint64_t from, uint64_t to) {
    Run([&] {
        // Both accounts are looked up before the first change, so an unknown id throws and leaves
        // everything as it was.
        Account &old = MustFind(from), &next = MustFind(to);
        old.clear_player_id();
        old.mutable_user()->clear_provider_issued_user_ids();
        next.set_player_id(playerId);
        // Removes any earlier player link, so that the account belongs to one player only.
        next.mutable_user()->clear_provider_issued_user_ids();
        next.mutable_user()->add_provider_issued_user_ids(PlayerIdPrefix + playerId);
        if (old.user().is_provisional()) MoveConversations(old, next);
        for (const uint64_t id : RelatedTo(old)) {
            Account& other = MustFind(id);
            for (const bool isInGame : {false, true}) {
                // A provisional account also passes on its Discord relationships, because it is
                // useless without its player.
                if (!isInGame && !old.user().is_provisional()) continue;
                // Both sides must be read before the next line clears them.
                const int mine = Type(old, other, isInGame), theirs = Type(other, old, isInGame);
                SetBoth(old, other, isInGame, None);
                // Existing relationships of the new account take precedence. If the old account is
                // friends with somebody to whom the new one has a pending request, the request
                // stays. An entry for `to` itself would relate the account to itself.
                if (id == to || Type(next, other, isInGame) || Type(other, next, isInGame))
                    continue;
                SetType(next, other, isInGame, mine);
                SetType(other, next, isInGame, theirs);
            }
            // The player's own clients are about to sign in to the new account, and keep the
            // previous relationships until then. Otherwise they would take those that remain for
            // new ones.
            Event event;
            *event.mutable_other() = Show(other, old);
            Tell(id, event);
            if (id != to) TellEachOther(next, other);
        }
        TellOf(old);
        TellOf(next);
    });
}

void DiscordNetwork::RemovePlayer(uint64_t id) {
    Run([&] {
        Account& account = MustFind(id);
        account.clear_player_id();
        account.mutable_user()->clear_provider_issued_user_ids();
        for (const uint64_t otherId : RelatedTo(account)) {
            Account& other = MustFind(otherId);
            // A full account keeps its Discord relationships. Conversations stay stored in either
            // case.
            SetBoth(account, other, true, None);
            if (account.user().is_provisional()) SetBoth(account, other, false, None);
            TellEachOther(account, other);
        }
    });
}

}  // namespace localserver
