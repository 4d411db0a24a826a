/*
 * Runs one tick several times through a ledger and compares the notices, written as a short
 * string, with the expected ones. The runs build on each other, because the ledger remembers what
 * it handed out.
 */
#include "simulation/session/EventLedger.h"

#include <gtest/gtest.h>

namespace simulation {
namespace {

struct EventNote : EventBase {
    int32_t Value = 0;
    EVENT_FIELDS(EventNote, EventBase, 1, false, Value)
};

/// Returns the notices that result from running the tick with these events: "+" raised, "!"
/// confirmed, "x" cancelled.
std::string RunTick(EventLedger& ledger, bool isVerified, std::vector<int> values) {
    std::vector<std::unique_ptr<EventBase>> events;
    // Confirmations and cancellations carry only a key, so this map leads from the key back to the
    // value.
    std::map<EventKey, int> valueOf;
    for (int value = 0; value < 10; ++value) {
        EventNote note;
        note.Tick = 5;
        note.Value = value;
        valueOf[note.Key()] = value;
    }
    for (const int value : values) {
        auto event = std::make_unique<EventNote>();
        event->Tick = 5;
        event->Value = value;
        events.push_back(std::move(event));
    }
    std::vector<EventNotice> notices;
    ledger.Take(5, isVerified, std::move(events), notices);
    std::string told;
    for (const EventNotice& notice : notices) {
        told += "+!x"[static_cast<int>(notice.Kind)] + std::to_string(valueOf[notice.Key]);
    }
    return told;
}

TEST(EventLedger, PublishesEachEventOnceAndConfirmsOrCancelsIt) {
    EventLedger ledger;
    EXPECT_EQ(RunTick(ledger, false, {1, 2, 2}), "+1+2+2");
    EXPECT_EQ(RunTick(ledger, false, {2}), "");
    EXPECT_EQ(RunTick(ledger, false, {3, 2, 2, 2}), "+3+2");
    // So far 1, three times 2, and 3 were handed out. This run raises 4, then settles the entries
    // in the order they first appeared.
    EXPECT_EQ(RunTick(ledger, true, {2, 2, 4}), "+4x1!2!2x2x3!4");
    EXPECT_EQ(RunTick(ledger, true, {1}), "+1!1");
}

}  // namespace
}  // namespace simulation
