#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "localserver/Players.h"
#include "localserver/Stream.h"
#include "localserver/discord.pb.h"

namespace localserver {

class AssetsService;
class Server;

/// What games see of Discord: accounts, how they stand to each other on Discord and in the game,
/// messages and invites. `DiscordService` is the game's side of it. Any thread.
///
/// Tests let other people act through it. What they do may be refused as on Discord: the answer
/// says why.
class DiscordNetwork {
public:
    using Account = discord::Account;
    using Answer = discord::Answer;
    using Operation = discord::Request::OperationCase;
    // These two have Discord's numbers.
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
    /// Stands before the ids of the game's players.
    static constexpr const char* PlayerIdPrefix = "trov:";

    explicit DiscordNetwork(Server& server);
    ~DiscordNetwork();

    /// Keeps the accounts in files of this folder. Without it they end with the server.
    void Open(std::filesystem::path folder) { _people.Open(std::move(folder)); }

    /// A new account of somebody's own, or with a player's id the provisional one of that player.
    uint64_t Add(const std::string& name, const std::string& playerId = "");
    /// Changes anything of an account, and tells those who know it.
    void Edit(uint64_t id, const std::function<void(Account&)>& edit);
    /// An empty one if there is none.
    Account Get(uint64_t id);

    /// How the first one stands to the other; all 0 for strangers.
    static discord::Relationship Between(const Account& owner, const Account& other);
    Answer Befriend(uint64_t from, Change change, uint64_t to);
    /// The answer's message is the new one. With `isDisclosure` Discord itself says it.
    Answer Send(uint64_t from, uint64_t to, const std::string& text, bool isDisclosure = false);
    /// An empty text deletes it.
    void EditMessage(uint64_t author, uint64_t recipient, uint64_t messageId,
                     const std::string& text);
    /// Whether one of his clients shows the chat.
    bool SeesChat(uint64_t id);
    /// To what he plays. The answer's message is the invite.
    Answer Invite(uint64_t from, uint64_t to);

    /// Answers the next operation of that kind with this, and does nothing.
    void RefuseNext(Operation operation, Answer answer);
    /// Breaks the connections of that user.
    void Cut(uint64_t id);
    /// Does the next operation of that kind only when the returned function is called.
    std::function<void()> HoldNext(Operation operation);

    // For the game's side.

    /// Lets a client sign in as that user.
    std::string Token(uint64_t id) { return _people.Admit(std::to_string(id)); }
    /// The clients of that user need a new one.
    void ExpireToken(uint64_t id);
    /// Whose account a code stands for, once; 0 for a wrong one.
    uint64_t Redeem(const std::string& code, const std::string& verifier);
    /// The made-up people know a new player.
    void Welcome(uint64_t id);
    /// The player has another account than before, to which the friends of the game go along.
    void Move(const std::string& playerId, uint64_t from, uint64_t to);

private:
    using ClientStream = Stream<discord::Request, discord::Event>;
    /// One client, of nobody until it has a token.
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

    /// Runs `f` as a step of the accounts.
    template <class F>
    auto Run(F f) {
        return _people.Run("", [&](Player&) { return f(); });
    }

    static Answer Refuse(int code, const std::string& reason, int httpStatus = 400);

    // Within a step.
    Answer Operate(const SessionPtr& session, const discord::Request& request);
    /// The upper bits of an id say when it was made.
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
    void Remember(Account& player, Account& other,
                  const google::protobuf::RepeatedPtrField<discord::PastMessage>& past);

    Server& _server;
    AssetsService& _assets;
    Players _people;  ///< its steps guard what follows
    uint64_t _lastId = 0;
    std::vector<SessionPtr> _sessions;
    std::map<std::string, std::pair<uint64_t, std::string>> _codes;  ///< accounts and digests
    std::map<uint64_t, std::pair<uint64_t, uint64_t>> _invites;      ///< senders and recipients

    std::mutex _lock;  ///< of these two
    std::map<Operation, Answer> _refusals;
    std::map<Operation, std::shared_ptr<Held>> _held;
};

}  // namespace localserver
