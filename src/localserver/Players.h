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

/// One player and all that features keep of them. Belongs to the step of `Players` that gave it.
class Player {
public:
    Player(Players& players, std::string id) : _players(players), _id(std::move(id)) {}

    const std::string& Id() const { return _id; }

    /// What a feature keeps: one message of each type, empty at first. Change it as you like; it is
    /// stored once the step has succeeded.
    template <class Message>
    Message& State() {
        return static_cast<Message&>(StateOf(Message::default_instance()));
    }

    /// Sends the message to the player's clients, once the step has succeeded.
    void Push(const google::protobuf::Message& payload);

    /// What the step answers to the call of that nonce. It is stored with what the step changes, if
    /// it changes anything, so that the call isn't done once more by the next server either.
    void Answer(std::string nonce, std::string bytes) {
        _answer = {std::move(nonce), std::move(bytes)};
    }
    /// Such an answer of an earlier step; none if there is none, or if it was long ago.
    std::optional<std::string> AnswerTo(const std::string& nonce) const;

private:
    friend class Players;
    using MessagePtr = std::unique_ptr<google::protobuf::Message>;

    google::protobuf::Message& StateOf(const google::protobuf::Message& type);

    Players& _players;
    const std::string _id;
    std::map<std::string, std::string> _states;  ///< serialised, by the names of their types
    std::map<std::string, MessagePtr> _open;     ///< those that the present step uses
    using NonceAndBytes = std::pair<std::string, std::string>;
    std::deque<NonceAndBytes> _answers;    ///< stored with the states, the newest last
    std::optional<NonceAndBytes> _answer;  ///< of the present step
    std::string _file;                     ///< as it was last read or written
};

/// The players of a server, and who of them calls. Any thread.
///
/// Their states change in steps: one at a time, whole or not at all. If a step throws, all states
/// are as before, and nothing is pushed. So features need no locks for what only steps use.
class Players {
public:
    Players();

    /// Keeps them in files of this folder, one a player, which several servers may share. Without
    /// it they end with the server. A file that is damaged is set aside, and what can't be read of
    /// its player begins anew.
    void Open(std::filesystem::path folder);

    /// Runs `step(Player&)` for that player, a new one if there is none, and returns its result. A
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

    /// Within a step: another player, or none if there is no such.
    Player* Find(const std::string& id);
    /// Within a step: what to do once it has succeeded, such as sending. In the order of the calls.
    void Then(std::function<void()> f);
    /// A step of that player's after `span`, unless the server ends first. It can't be called off,
    /// since it may just be waiting for its turn: let it look whether it still makes sense.
    void After(base::Ticks span, const std::string& id, std::function<void(Player&)> step);
    /// No such step follows any more, whoever still asks for one.
    void EndTimers();
    /// The ids of all players, in their order.
    std::vector<std::string> Ids();

    /// Lets the player in. Who sends the token in the header "authorization", after "Bearer ", is
    /// taken for this player, by the next server with the same folder too.
    std::string Admit(const std::string& id) { return Seal("access", {id}); }
    /// The player whose token is among the headers; empty when nobody's is.
    std::string WhoSent(const std::multimap<std::string, std::string>& headers) const;

    /// A new token that stands for these words. Nobody else can make one, nor use it for anything
    /// but its purpose.
    std::string Seal(const std::string& purpose, const std::vector<std::string>& words) const;
    /// Its words; none where this isn't such a token.
    std::optional<std::vector<std::string>> Unseal(const std::string& purpose,
                                                   const std::string& token) const;

    /// Who sends what steps push: `send(id, payload)`.
    void SetPushes(std::function<void(const std::string&, const google::protobuf::Message&)> send);

private:
    friend class Player;
    void RunStep(const std::function<void()>& step);
    Player& Get(const std::string& id);
    std::filesystem::path FileOf(const std::string& id) const;
    /// Takes over what another server has written.
    void Load(Player& player);
    /// Keeps a copy of the player's file as it is.
    void SetAside(const Player& player) const;
    /// Keeps the states that the step has changed.
    void Store();

    mutable std::recursive_mutex _lock;
    std::map<std::string, Player> _players;
    bool _isRunning = false;
    std::vector<Player*> _inStep;
    std::vector<std::function<void()>> _afterStep;
    std::deque<std::function<void()>> _toDo;
    bool _isDoing = false;
    std::string _key;  ///< seals the tokens
    std::filesystem::path _folder;
    std::function<void(const std::string&, const google::protobuf::Message&)> _send;

    std::mutex _timersLock;
    bool _timersHaveEnded = false;
    uint64_t _lastTimer = 0;
    std::map<uint64_t, base::Subscription> _timers;
};

}  // namespace localserver
