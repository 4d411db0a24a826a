/*
 * Keeps the players' states and runs the steps that change them. RunStep takes the locks, Get
 * loads each player that the step touches, and StateOf hands out parsed working copies. When the
 * step returns, Store compares these with the serialized states and writes what differs; then the
 * queued functions run, such as pushes. If something throws before that, the working copies are
 * dropped and the stored states stay. The same class signs tokens with a key that is kept in the
 * folder, so servers sharing it accept each other's tokens.
 */
#include "localserver/Players.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>

#include <algorithm>
#include <iostream>
#include <set>

#include "base/Clock.h"
#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Exception.h"
#include "base/Files.h"
#include "base/Guid.h"
#include "base/ScopeGuard.h"
#include "base/Text.h"
#include "localserver/players.pb.h"

namespace localserver {

namespace {

constexpr const char* extension = ".player";
// Open replaces a key file of any other length.
constexpr size_t keySize = 32;
constexpr size_t keptAnswers = 16;
/// In bytes, for a player's states and for the answers kept with them. Even the data of players who
/// have been playing for years is far smaller.
constexpr size_t mostStored = 8 << 20;

size_t SizeOf(const auto& namedBytes) {
    size_t size = 0;
    for (const auto& [name, bytes] : namedBytes) size += bytes.size();
    return size;
}

/// Returns the same bytes for the same message, regardless of the order of its maps.
std::string Serialize(const google::protobuf::Message& message) {
    std::string bytes;
    google::protobuf::io::StringOutputStream stream(&bytes);
    google::protobuf::io::CodedOutputStream output(&stream);
    // Store detects changes by comparing bytes. If maps were written in varying order, unchanged
    // states would look changed and be stored again.
    output.SetSerializationDeterministic(true);
    message.SerializeToCodedStream(&output);
    // The stream enlarges the string in advance. This cuts off the unused rest before the string
    // is returned.
    output.Trim();
    return bytes;
}

}  // namespace

google::protobuf::Message& Player::StateOf(const google::protobuf::Message& type) {
    // The parsed message stays in `_open` until the step ends, so repeated calls return the same
    // object and see earlier changes.
    MessagePtr& state = _open[type.GetTypeName()];
    if (!state) {
        state.reset(type.New());
        const auto kept = _states.find(type.GetTypeName());
        if (!_isReset && kept != _states.end() && !state->ParseFromString(kept->second)) {
            _players.SetAside(*this);
            // A failed parse may leave some fields filled in. The cleared state serializes to
            // nothing, so Store removes the damaged entry if the step succeeds.
            state->Clear();
        }
    }
    return *state;
}

void Player::Reset() {
    _isReset = true;
    // The messages are cleared rather than destroyed, because the step may still hold references
    // to them. `_states` isn't touched, so the old data survives if the step throws.
    for (const auto& [type, state] : _open) state->Clear();
}

void Player::Push(const google::protobuf::Message& payload) {
    // The payload may be changed or gone by the time it is sent. The copy is shared because
    // std::function requires a copyable lambda.
    const std::shared_ptr<google::protobuf::Message> copy(payload.New());
    copy->CopyFrom(payload);
    _players.Then([&players = _players, id = _id, copy] {
        // `_send` is looked up when sending. Without one, the message is dropped.
        if (players._send) players._send(id, *copy);
    });
}

std::optional<std::string> Player::AnswerTo(const std::string& nonce) const {
    const auto known = std::ranges::find(_answers, nonce, &NonceAndBytes::first);
    return known == _answers.end() ? std::nullopt : std::optional(known->second);
}

Players::Players() : _key(base::RandomBytes(keySize)) {}

void Players::Open(std::filesystem::path folder) {
    const std::lock_guard lock(_lock);
    _folder = std::move(folder);
    // The lock file lets servers that start together settle on one key: the first writes its own,
    // and the next one reads it.
    const base::FileLock alone(_folder / "lock");
    const auto key = base::ReadFileIfThere(_folder / "key");
    if (key && key->size() == keySize) {
        // Tokens that were signed with the random key from the constructor are invalid from here
        // on, so Open belongs before the first Seal.
        _key = *key;
    } else {
        base::WriteFile(_folder / "key", _key, 0600);
    }
}

void Players::RunStep(const std::function<void()>& step) {
    const std::lock_guard lock(_lock);
    // The mutex is recursive, so only the thread that is running a step can get here with
    // `_isRunning` set. A nested step shares the outer one's working copies and is stored with
    // them. If the outer step catches its exception, the nested changes made so far are kept.
    if (_isRunning) return step();

    {
        std::optional<base::FileLock> folder;
        // Held from the first Load to the end of Store, so that no other server can change a file
        // in between. The enclosing block releases it before anything is sent.
        if (!_folder.empty()) folder.emplace(_folder / "lock");
        _isRunning = true;
        // Runs after success and failure alike. After a failure, dropping the working copies and
        // the queued functions is what undoes the step.
        const base::ScopeGuard end([this] {
            for (Player* player : _inStep) {
                player->_open.clear();
                player->_isReset = false;
                player->_answer.reset();
            }
            _inStep.clear();
            _afterStep.clear();
            _isRunning = false;
        });
        step();
        Store();
        // Only reached once Store has succeeded, so a step that fails queues nothing.
        std::ranges::move(_afterStep, std::back_inserter(_toDo));
    }
    // Sending may run another handler on this thread, whose step gets here, too. The loop below
    // then runs what that step has queued.
    if (_isDoing) return;
    _isDoing = true;
    const base::ScopeGuard end([this] { _isDoing = false; });
    while (!_toDo.empty()) {
        // The function is taken out of the queue before it runs, since it may add more. If it
        // throws, those behind it stay queued and run after the next step.
        const auto next = std::move(_toDo.front());
        _toDo.pop_front();
        next();
    }
}

void Players::Then(std::function<void()> f) { _afterStep.push_back(std::move(f)); }

Player& Players::Get(const std::string& id) {
    // Elements of a std::map don't move when others are inserted, so `_inStep` and the callers can
    // keep pointers to them.
    Player& player = _players.try_emplace(id, *this, id).first->second;
    // A player is loaded once per step. Loading again could replace the states beneath the step's
    // working copies.
    if (std::ranges::find(_inStep, &player) == _inStep.end()) {
        Load(player);
        _inStep.push_back(&player);
    }
    return player;
}

Player* Players::Find(const std::string& id) {
    // A player whom another server has created may exist only as a file.
    const bool isKnown =
        _players.contains(id) || (!_folder.empty() && std::filesystem::exists(FileOf(id)));
    return isKnown ? &Get(id) : nullptr;
}

void Players::After(base::Ticks span, const std::string& id, std::function<void(Player&)> step) {
    const std::lock_guard lock(_timersLock);
    if (_timersHaveEnded) return;
    const uint64_t number = ++_lastTimer;
    // `_timersLock` is held until the subscription is stored. A timer that fires on another thread
    // right away has to wait for it before it can erase its entry.
    _timers[number] = base::Clock::After(span, [this, number, id, step = std::move(step)] {
        const base::ScopeGuard done([&] {
            const std::lock_guard guard(_timersLock);
            _timers.erase(number);
        });
        Run(id, step);
    });
}

void Players::EndTimers() {
    std::map<uint64_t, base::Subscription> timers;
    {
        const std::lock_guard lock(_timersLock);
        _timersHaveEnded = true;
        // The subscriptions are destroyed after the lock is released, so a timer that is just
        // finishing can still take it to erase its own entry.
        timers.swap(_timers);
    }
}

std::vector<std::string> Players::Ids() {
    const std::lock_guard lock(_lock);
    std::set<std::string> ids;
    for (const auto& [id, player] : _players) ids.insert(id);
    if (!_folder.empty()) {
        for (const auto& file : base::ListFiles(_folder)) {
            // This passes over the files "lock" and "key", and the copies that end in
            // ".player.damaged".
            if (file.Path.extension() == extension) {
                ids.insert(base::UnescapeQuery(file.Path.stem().string()));
            }
        }
    }
    return {ids.begin(), ids.end()};
}

/// The id may come from a client. Escaping keeps the path inside the folder.
std::filesystem::path Players::FileOf(const std::string& id) const {
    return _folder / (base::EscapeQuery(id) + extension);
}

void Players::Load(Player& player) {
    if (_folder.empty()) return;
    const auto file = base::ReadFileIfThere(FileOf(player.Id()));
    // Comparing the contents shows whether another server has written the file, and saves parsing
    // it again if not.
    if (!file || *file == player._file) return;
    // Must be set before parsing: SetAside copies these bytes, and the next step recognizes the
    // same damaged file and doesn't report it again.
    player._file = *file;
    SavedPlayer saved;
    if (!saved.ParseFromString(*file)) return SetAside(player);
    player._states = {saved.states().begin(), saved.states().end()};
    player._answers.clear();
    for (const SavedAnswer& answer : saved.answers()) {
        player._answers.emplace_back(answer.nonce(), answer.bytes());
    }
}

void Players::SetAside(const Player& player) const {
    const std::filesystem::path copy = FileOf(player.Id()).concat(".damaged");
    base::WriteFile(copy, player._file, 0600);
    std::cerr << "A player's file is damaged. A copy was saved as " << copy.string() << "\n";
}

void Players::Store() {
    struct Change {
        Player& Owner;
        std::map<std::string, std::string> States;
        std::deque<Player::NonceAndBytes> Answers;
        std::string Bytes;
        std::unique_ptr<base::NewFile> File;
    };
    std::vector<Change> changes;
    for (Player* player : _inStep) {
        // After a reset, the stored states are left out, so only what the step has put into its
        // working copies since then remains.
        auto states = player->_isReset ? std::map<std::string, std::string>() : player->_states;
        for (const auto& [type, state] : player->_open) {
            std::string bytes = Serialize(*state);
            // A message with only default values has no bytes and isn't kept. Merely looking at
            // the state of a new player therefore stores nothing.
            if (bytes.empty()) {
                states.erase(type);
            } else {
                states[type] = std::move(bytes);
            }
        }
        // The step's answer is dropped here as well, so a repeated call that changed nothing is
        // executed again.
        if (states == player->_states) continue;
        // Count only the states, not the kept answers, so that players who have reached the limit
        // can still log in and delete things.
        if (SizeOf(states) > mostStored) {
            throw base::Exception("there is too much data of the player " + player->Id());
        }
        auto answers = player->_answers;
        // The newest answer goes to the end and the oldest are dropped from the front: a 17th
        // pushes out the first. An answer that exceeds the limit by itself is dropped, too, which
        // leaves the list empty.
        if (player->_answer) answers.push_back(*player->_answer);
        while (answers.size() > keptAnswers || SizeOf(answers) > mostStored) answers.pop_front();
        changes.push_back({*player, std::move(states), std::move(answers)});
    }
    // Write all new files before replacing any file, so that a full disk leaves all players
    // unchanged.
    for (Change& change : changes) {
        if (_folder.empty()) continue;
        SavedPlayer saved;
        saved.mutable_states()->insert(change.States.begin(), change.States.end());
        for (const auto& [nonce, bytes] : change.Answers) {
            SavedAnswer& answer = *saved.add_answers();
            answer.set_nonce(nonce);
            answer.set_bytes(bytes);
        }
        change.Bytes = saved.SerializeAsString();
        change.File = std::make_unique<base::NewFile>(FileOf(change.Owner.Id()), 0600);
        change.File->Write(change.Bytes);
    }
    for (Change& change : changes) {
        if (change.File) change.File->Finish();
        // Remembering the written bytes lets the next Load see that the file is unchanged.
        change.Owner._file = std::move(change.Bytes);
        change.Owner._states = std::move(change.States);
        change.Owner._answers = std::move(change.Answers);
    }
}

std::string Players::Seal(const std::string& purpose, const std::vector<std::string>& words) const {
    std::string token = base::NewGuid();
    // A token reads "guid.word.word.signature". The base64url alphabet has no dot, so words with
    // dots don't disturb the separation. The words are encoded but not encrypted, so whoever holds
    // the token can read them.
    for (const std::string& word : words) token += "." + base::ToBase64Url(word);
    const std::lock_guard lock(_lock);
    // The purpose is signed but isn't part of the token, so Unseal must be given the same one.
    return token + "." + base::ToBase64Url(base::HmacSha256(purpose + "." + token, _key));
}

std::optional<std::vector<std::string>> Players::Unseal(const std::string& purpose,
                                                        const std::string& token) const {
    const size_t seal = token.rfind('.');
    if (seal == std::string::npos) return std::nullopt;
    const std::string sealed = token.substr(0, seal);
    {
        const std::lock_guard lock(_lock);
        const std::string right = base::HmacSha256(purpose + "." + sealed, _key);
        // The signature is checked before any word is decoded, so malformed input is turned away
        // here.
        if (token.substr(seal + 1) != base::ToBase64Url(right)) return std::nullopt;
    }
    std::vector<std::string> words;
    for (const std::string_view word : base::Split(sealed, '.')) {
        words.push_back(base::FromBase64Url(word));
    }
    // A matching signature means that Seal has built the token, so at least the GUID is there to
    // remove.
    words.erase(words.begin());  // only makes the token unique
    return words;
}

std::vector<std::string> Players::ReadAccess(
    const std::multimap<std::string, std::string>& headers) const {
    constexpr std::string_view bearer = "Bearer ";
    const auto header = headers.find("authorization");
    // A missing header, another scheme and an invalid token all give an empty list. The name and
    // "Bearer " are compared case-sensitively.
    if (header == headers.end() || !header->second.starts_with(bearer)) return {};
    return Unseal("access", header->second.substr(bearer.size()))
        .value_or(std::vector<std::string>());
}

std::string Players::WhoSent(const std::multimap<std::string, std::string>& headers) const {
    const auto words = ReadAccess(headers);
    // Admit puts the player's id first and the session's id second.
    return words.empty() ? "" : words.front();
}

std::string Players::SessionOf(const std::multimap<std::string, std::string>& headers) const {
    const auto words = ReadAccess(headers);
    return words.size() < 2 ? "" : words[1];  // older servers issued tokens without a session
}

void Players::SetPushes(
    std::function<void(const std::string&, const google::protobuf::Message&)> send) {
    // Pushes are sent while RunStep holds this lock, so the function can't be replaced by another
    // thread in the middle of sending.
    const std::lock_guard lock(_lock);
    _send = std::move(send);
}

}  // namespace localserver
