/*
 * Checks that a step run on a player either takes effect as a whole or not at all, and that
 * players survive in a folder of files. The helpers read and write one number through `Run`, so
 * each test can compare the state before and after a step. Several tests open a second `Players`
 * on the same folder, which stands for a restart or for another server.
 */
#include "localserver/Players.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Exception.h"
#include "base/Files.h"
#include "base/TestFolder.h"
#include "localserver/players.pb.h"

namespace localserver {
namespace {

void SetAge(Players& players, const std::string& id, int age) {
    players.Run(id, [&](Player& player) { player.State<Account>().set_age(age); });
}

// Returns 0 for a player who has no state yet, because `Run` creates the player and protobuf
// numbers start at 0.
int AgeOf(Players& players, const std::string& id) {
    return players.Run(id, [](Player& player) { return player.State<Account>().age(); });
}

TEST(Players, AreChangedAtomically) {
    Players players;
    std::string pushed;
    players.SetPushes([&](const std::string& id, const google::protobuf::Message& payload) {
        pushed += id + std::to_string(static_cast<const Account&>(payload).age()) + " ";
    });
    const auto step = [&](int age, bool fails) {
        players.Run("a", [&](Player& a) {
            a.State<Account>().set_age(age);
            // A player found within a step belongs to that step, so b's changes are undone
            // together with a's.
            Player& b = *players.Find("b");
            b.State<Account>().set_age(age);
            b.Push(b.State<Account>());
            a.Push(a.State<Account>());
            // Pushes wait for the end of the step; otherwise a failing step would already have
            // told clients about undone changes.
            EXPECT_EQ(pushed, "");
            EXPECT_FALSE(players.Find("c"));
            if (fails) throw base::Exception("no");
        });
    };
    SetAge(players, "b", 1);
    EXPECT_THROW(step(2, true), base::Exception);
    EXPECT_EQ(pushed, "");
    // Puts both ages into one number: a is back at 0 and b at 1, so 0 * 10 + 1 = 1.
    EXPECT_EQ(AgeOf(players, "a") * 10 + AgeOf(players, "b"), 1);
    step(3, false);
    // Pushes go out in the order of the `Push` calls, not with the step's own player first.
    EXPECT_EQ(pushed, "b3 a3 ");
    EXPECT_EQ(AgeOf(players, "a") * 10 + AgeOf(players, "b"), 33);
}

TEST(Players, AreStoredInFilesThatSeveralServersCanShare) {
    const base::TestFolder folder;
    const std::string id = "../no way/out";
    Players first, second;
    first.Open(folder / "players");
    second.Open(folder / "players");
    SetAge(first, id, 1);
    // `second` was opened before this change, so it has to notice what another server wrote later.
    EXPECT_EQ(AgeOf(second, id), 1);
    second.Run(id, [](Player& player) {
        player.State<Purse>().mutable_balances()->insert({"x", 2});
    });
    // `first` has to keep the purse that `second` has added in the meantime, rather than write
    // back its older copy.
    SetAge(first, id, 3);

    Players next;
    next.Open(folder / "players");
    EXPECT_EQ(next.Ids(), std::vector{id});
    next.Run(id, [](Player& player) {
        EXPECT_EQ(player.State<Account>().age(), 3);
        EXPECT_EQ(player.State<Purse>().balances().at("x"), 2);
    });
    // Nothing may land directly beside the players' folder, although the id begins with "../".
    EXPECT_EQ(base::ListFiles(folder.Path()).size(), 0);
}

TEST(Players, CannotFillTheDisk) {
    const base::TestFolder folder;
    Players players;
    players.Open(folder / "players");
    SetAge(players, "a", 1);
    const auto fill = [&players](size_t bytes) {
        players.Run("a", [bytes](Player& player) {
            player.State<Account>().set_language(std::string(bytes, 'x'));
        });
    };
    EXPECT_THROW(fill(9 << 20), base::Exception);
    // The refused step leaves the earlier state intact.
    EXPECT_EQ(AgeOf(players, "a"), 1);

    // That is 8,388,508 bytes. The answer's 1000 bytes then bring the total above 8 MiB, yet the
    // next step has to succeed.
    fill((8 << 20) - 100);
    players.Run("a", [](Player& player) {  // doesn't need more space, except for the answer
        player.State<Account>().set_age(2);
        player.Answer("nonce", std::string(1000, 'x'));
    });
    EXPECT_EQ(AgeOf(players, "a"), 2);
}

TEST(Players, TokensStayValidAfterARestart) {
    const base::TestFolder folder;
    const auto who = [](const Players& players, const std::string& token) {
        return players.WhoSent({{"authorization", "Bearer " + token}});
    };
    std::string token, login;
    {
        Players players;
        players.Open(folder / "players");
        token = players.Admit("me.and/you");
        login = players.Seal("login", {"eve"});
    }
    Players next;
    EXPECT_EQ(who(next, token), "");  // from another server
    next.Open(folder / "players");
    EXPECT_EQ(who(next, token), "me.and/you");
    std::string forged = token;
    // Picks a digit that differs from the first character, so the token really changes.
    forged.front() = forged.front() == '0' ? '1' : '0';
    // `login` is sealed by the same server but for another purpose, so it must not work as a
    // bearer token.
    for (const std::string& wrong : {login, forged, std::string("x"), std::string()}) {
        EXPECT_EQ(who(next, wrong), "") << wrong;
    }
}

TEST(Players, StartFromScratchIfTheirFileIsDamaged) {
    const base::TestFolder folder;
    const auto file = folder / "players" / "a.player";
    SavedPlayer part;  // the file can be parsed, but not the state in it
    (*part.mutable_states())[Account().GetTypeName()] = "?";
    for (const std::string& damaged : {std::string("?"), part.SerializeAsString()}) {
        // In the second round this replaces the good file of the first, and a ".damaged" file
        // already exists and has to be replaced, too.
        base::WriteFile(file, damaged);
        Players players;
        players.Open(folder / "players");
        EXPECT_EQ(AgeOf(players, "a"), 0);
        EXPECT_EQ(base::ReadFile(folder / "players" / "a.player.damaged"), damaged);
        SetAge(players, "a", 7);
        Players next;
        next.Open(folder / "players");
        EXPECT_EQ(AgeOf(next, "a"), 7);
        // The damaged copy in the same folder must not count as a player.
        EXPECT_EQ(next.Ids(), std::vector<std::string>{"a"});
    }
}

TEST(Players, CannotStartTimersAfterEndTimers) {
    base::TestClock clock;
    Players players;
    int steps = 0;
    players.After(base::Ticks(1), "a", [&](Player&) {
        ++steps;
        players.EndTimers();
        players.After(base::Ticks(1), "a", [&](Player&) { ++steps; });
    });
    // Covers both delays: the first timer is due after 1 tick, and the one requested within it
    // would be due after 2.
    clock.Advance(base::Ticks(5));
    EXPECT_EQ(steps, 1);
}

}  // namespace
}  // namespace localserver
