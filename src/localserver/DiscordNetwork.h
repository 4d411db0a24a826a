#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "localserver/Players.h"
#include "localserver/Stream.h"
#include "localserver/discord.pb.h"

namespace localserver {

class AssetsService;
class Server;

/// Simulates Discord as games see it: accounts, their relationships on Discord and in the game,
/// messages and invites. `DiscordService` is the game's backend for it. Thread-safe.
///
/// Tests use it to act as other people. Their actions may be refused as on Discord; the answer then
/// contains the reason.
class DiscordNetwork {
public:
    using Account = discord::Account;
    using Answer = discord::Answer;
    using Operation = discord::Request::OperationCase;
    // The values of these two are defined by Discord.
    enum RelationshipType { None, Friend, Blocked, PendingIncoming, PendingOutgoing };
    enum Change {
        RequestInGame,
        AcceptInGame,
        RejectInGame,
        Remove,
        Block,
        Unblock,
        Request,
        Accept,
        Reject
    };
    /// Prefix of the ids of the game's players on Discord.
    static constexpr const char* PlayerIdPrefix = "trov:";

    explicit DiscordNetwork(Server& server);
    ~DiscordNetwork();

    /// Stores the accounts in files in this folder. Without it, they are lost when the server ends.
    void Open(std::filesystem::path folder) { _people.Open(std::move(folder)); }

    /// Creates an account and returns its id. If `playerId` is given, it is that player's
    /// provisional account; otherwise it is a full account.
    uint64_t Add(const std::string& name, const std::string& playerId = "");
    /// Applies `edit` to the account, and notifies its owner and everybody with a relationship to
    /// it.
    void Edit(uint64_t id, const std::function<void(Account&)>& edit);
    /// Returns an empty account if there is none with this id.
    Account Get(uint64_t id);

    /// Returns the relationship of `owner` to `other`; all fields are 0 for strangers.
    static discord::Relationship Between(const Account& owner, const Account& other);
    Answer Befriend(uint64_t from, Change change, uint64_t to);
    /// Sends a message, which the answer contains. `isDisclosure` marks it as written by Discord
    /// itself.
    Answer Send(uint64_t from, uint64_t to, const std::string& text, bool isDisclosure = false);
    /// Replaces the text of a message. An empty text deletes the message.
    void EditMessage(uint64_t author, uint64_t recipient, uint64_t messageId,
                     const std::string& text);
    /// True if one of the user's clients is showing the chat.
    bool SeesChat(uint64_t id);
    /// Invites a user to the sender's current activity. The answer contains the invite as a
    /// message.
    Answer Invite(uint64_t from, uint64_t to);

    /// Answers the next operation of this kind with `answer` instead of performing it.
    void RefuseNext(Operation operation, Answer answer);
    /// Closes the connections of this user.
    void Cut(uint64_t id);
    /// Delays the next operation of this kind until the returned function is called.
    std::function<void()> HoldNext(Operation operation);

    // For `DiscordService`.

    /// Returns a token with which clients can sign in as this user.
    std::string Token(uint64_t id) { return _people.Admit(std::to_string(id)); }
    /// Tells the user's clients that their token has expired.
    void ExpireToken(uint64_t id);
    /// Returns the account id that an authorization code stands for, or 0 if the code or the
    /// verifier is wrong. Each code works only once.
    uint64_t Redeem(const std::string& code, const std::string& verifier);
    /// Creates the relationships and conversations of a new player with the fictional users in the
    /// config data.
    void Welcome(uint64_t id);
    /// Links the player to another account, and transfers the in-game relationships to it. A
    /// provisional account also passes on its conversations.
    void Move(const std::string& playerId, uint64_t from, uint64_t to);
    /// Unlinks the account from its player and ends its relationships in the game. A provisional
    /// account loses all of its relationships.
    void RemovePlayer(uint64_t id);

private:
    using ClientStream = Stream<discord::Request, discord::Event>;
    /// A connected client. `UserId` is 0 until the client has signed in.
    struct Session {
        std::shared_ptr<ClientStream> Stream;
        uint64_t UserId = 0;
        bool IsOnline = false;
        bool SeesChat = false;
        discord::Activity Playing;
    };
    struct Held;
    using SessionPtr = std::shared_ptr<Session>;

    void OnRequest(const SessionPtr& session, const discord::Request& request);
    void Do(const SessionPtr& session, const discord::Request& request);
    void SignIn(const SessionPtr& session, const std::string& token, Answer& answer);
    void Leave(const SessionPtr& session);

    /// Runs `f` as a step of `_people`.
    template <class F>
    auto Run(F f) {
        return _people.Run("", [&](Player&) { return f(); });
    }

    static Answer Refuse(int code, const std::string& reason, int httpStatus = 400);

    // Call the following only within a step.
    Answer Operate(const SessionPtr& session, const discord::Request& request);
    /// Returns the first id for this time: the upper bits of an id are its creation time.
    static uint64_t IdAt(base::UtcTime time);
    uint64_t NewId();
    Account* Find(uint64_t id);
    Account& MustFind(uint64_t id);
    SessionPtr SessionOf(uint64_t id) const;
    discord::User Show(const Account& viewer, const Account& other) const;
    void Tell(const SessionPtr& session, discord::Event event);
    /// Sends an event to all clients of that user.
    void Tell(uint64_t userId, const discord::Event& event);
    void TellOf(const Account& account);
    void TellEachOther(const Account& a, const Account& b);
    void TellAll(const SessionPtr& session, const Account& me);
    Answer Befriend(Account& from, Change change, Account& to);
    Answer Send(Account& from, Account& to, const std::string& text, bool isDisclosure);
    void EndInvites(uint64_t sender);
    /// Returns the ids of all users who have a relationship to this one, in either direction.
    std::set<uint64_t> RelatedTo(const Account& account);
    void MoveConversations(Account& from, Account& to);
    void Remember(Account& player, Account& other,
                  const google::protobuf::RepeatedPtrField<discord::PastMessage>& past);

    Server& _server;
    AssetsService& _assets;
    Players _people;  ///< its steps guard the members below
    uint64_t _lastId = 0;
    std::vector<SessionPtr> _sessions;
    /// Account id and verifier digest of each authorization code.
    std::map<std::string, std::pair<uint64_t, std::string>> _codes;
    std::map<uint64_t, std::pair<uint64_t, uint64_t>> _invites;  ///< senders and recipients

    std::mutex _lock;  ///< guards the two members below
    std::map<Operation, Answer> _refusals;
    std::map<Operation, std::shared_ptr<Held>> _held;
};

}  // namespace localserver
