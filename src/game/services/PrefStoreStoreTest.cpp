/*
 * Checks that a stored empty string or `false` is told apart from a missing key, that
 * `GetOrCreate` keeps what it creates, and that stores with different prefixes don't see each
 * other's keys.
 */
#include "game/services/PrefStoreStore.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(PrefStoreStore, DistinguishesDefaultValuesFromMissingOnes) {
    PrefStoreStore store("a");
    store.Set("text", std::string());
    store.Set("truth", false);
    EXPECT_EQ(store.TryGet<std::string>("text"), "");
    EXPECT_EQ(store.TryGet<bool>("truth"), false);
    EXPECT_EQ(store.TryGet<bool>("lie"), std::nullopt);
    EXPECT_EQ(store.Get("count", 7), 7);
    EXPECT_EQ(store.GetOrCreate("count", [] { return 8; }), 8);
    EXPECT_EQ(store.Get("count", 7), 8);
    EXPECT_EQ(PrefStoreStore("b").TryGet<int32_t>("count"), std::nullopt);
    // Prefix and key are joined with an underscore: "a" and "count" give "a_count".
    EXPECT_EQ(engine::Preferences::GetInt("a_count"), 8);
    store.Delete("count");
    EXPECT_EQ(store.TryGet<int32_t>("count"), std::nullopt);
}

}  // namespace
}  // namespace game
