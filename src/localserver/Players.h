#pragma once

#include <google/protobuf/message.h>

#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/Subscription.h"
#include "base/UtcTime.h"

namespace localserver {

class Players;

/// A player and everything that the features store for them. Use it only within the step of
/// `Players` that provided it.
class Player {
public:
    Player(Players& players, std::string id) : _players(players), _id(std::move(id)) {}

    const std::string& Id() const { return _id; }

    /// Returns the state that a feature stores: one message of each type, empty at first. It can be
    /// changed freely, and is stored once the step has succeeded.
    template <class Message>
    Message& State() {
        return static_cast<Message&>(StateOf(Message::default_instance()));
    }

    /// Deletes everything that is stored for the player, who is like a new one afterwards.
    void Reset();

    /// Sends the message to the player's clients, once the step has succeeded.
    void Push(const google::protobuf::Message& payload);

    /// Sets the step's answer to the call with this nonce. If the step changes anything, the answer
    /// is stored with the changes, so that a repeated call isn't executed again, even by a later
    /// server.
    void Answer(std::string nonce, std::string bytes) {
        _answer = {std::move(nonce), std::move(bytes)};
    }
    /// Returns the answer of an earlier step to the call with this nonce, or none if there is none
    /// or it was long ago.
    std::optional<std::string> AnswerTo(const std::string& nonce) const;

private:
    friend class Players;
    using MessagePtr = std::unique_ptr<google::protobuf::Message>;

    google::protobuf::Message& StateOf(const google::protobuf::Message& type);

    Players& _players;
    const std::string _id;
    std::map<std::string, std::string> _states;  ///< serialized, by type name
    std::map<std::string, MessagePtr> _open;     ///< used by the current step
    bool _isReset = false;                       ///< the current step ignores `_states`
    using NonceAndBytes = std::pair<std::string, std::string>;
    std::deque<NonceAndBytes> _answers;    ///< stored with the states, newest last
    std::optional<NonceAndBytes> _answer;  ///< of the current step
    std::string _file;                     ///< contents when last read or written
};

/// The players of a server. Also issues and checks the tokens that identify callers. Thread-safe.
///
/// The players' state changes in steps, which work like transactions: one runs at a time, and it
/// takes effect completely or not at all. If a step throws, all state is as before and nothing is
/// pushed. Data that only steps use therefore needs no lock.
class Players {
public:
    Players();

    /// Stores the players in this folder, one file each. Several servers may share the folder.
    /// Without it, the players are lost when the server ends. A damaged file is set aside, and the
    /// unreadable part of that player's state is reset.
    void Open(std::filesystem::path folder);

    /// Runs `step(Player&)` for this player, who is created if necessary, and returns its result. A
    /// step within a step is part of it.
    template <class F>
    auto Run(const std::string& id, F step) {
        using Result = std::invoke_result_t<F&, Player&>;
        if constexpr (std::is_void_v<Result>) {
            RunStep([&] { step(Get(id)); });
        } else {
            std::optional<Result> result;
            RunStep([&] { result.emplace(step(Get(id))); });
            return *std::move(result);
        }
    }

    /// Returns another player, or null if there is none with this id. Call within a step.
    Player* Find(const std::string& id);
    /// Runs `f` once the current step has succeeded, in the order of the calls, for example to send
    /// something. Call within a step.
    void Then(std::function<void()> f);
    /// Runs a step for this player after `span`, unless the server ends first. It can't be
    /// canceled, because it may already be waiting for its turn; it should check whether it is
    /// still needed.
    void After(base::Ticks span, const std::string& id, std::function<void(Player&)> step);
    /// Cancels all steps that `After` has scheduled, and ignores later calls of `After`.
    void EndTimers();
    /// Returns the sorted ids of all players.
    std::vector<std::string> Ids();

    /// Returns an access token for this player. Calls that send it in the header "authorization",
    /// after "Bearer ", are attributed to the player, also by later servers with the same folder.
    std::string Admit(const std::string& id, const std::string& sessionId = "") {
        return Seal("access", {id, sessionId});
    }
    /// Returns the id of the player whose access token is in the headers, or an empty string if
    /// there is no valid one.
    std::string WhoSent(const std::multimap<std::string, std::string>& headers) const;
    /// Returns the id of the session to which the access token in the headers belongs, or an empty
    /// string if there is none.
    std::string SessionOf(const std::multimap<std::string, std::string>& headers) const;

    /// Returns a new signed token that contains these words. It can't be forged, and it is only
    /// valid for this purpose.
    std::string Seal(const std::string& purpose, const std::vector<std::string>& words) const;
    /// Returns the words in the token, or none if it isn't valid for this purpose.
    std::optional<std::vector<std::string>> Unseal(const std::string& purpose,
                                                   const std::string& token) const;

    /// Sets the function that sends what steps push: `send(playerId, payload)`.
    void SetPushes(std::function<void(const std::string&, const google::protobuf::Message&)> send);

private:
    friend class Player;
    /// Returns the words in the access token, or none if there is no valid one.
    std::vector<std::string> ReadAccess(
        const std::multimap<std::string, std::string>& headers) const;
    void RunStep(const std::function<void()>& step);
    Player& Get(const std::string& id);
    std::filesystem::path FileOf(const std::string& id) const;
    /// Reads the player's file again if another server has changed it.
    void Load(Player& player);
    /// Keeps a copy of the player's damaged file.
    void SetAside(const Player& player) const;
    /// Stores the state that the step has changed.
    void Store();

    mutable std::recursive_mutex _lock;
    std::map<std::string, Player> _players;
    bool _isRunning = false;
    std::vector<Player*> _inStep;
    std::vector<std::function<void()>> _afterStep;
    std::deque<std::function<void()>> _toDo;
    bool _isDoing = false;
    std::string _key;  ///< signs the tokens
    std::filesystem::path _folder;
    std::function<void(const std::string&, const google::protobuf::Message&)> _send;

    std::mutex _timersLock;
    bool _timersHaveEnded = false;
    uint64_t _lastTimer = 0;
    std::map<uint64_t, base::Subscription> _timers;
};

}  // namespace localserver
