/*
 * Guards the hand-written stat list against the generated messages, and checks the helpers for
 * stat totals and hero tags.
 */
#include "heroes/schemas/HeroStats.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "heroes/schemas/Characters.h"
#include "platform/assets/Fixed.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"
#include "trov/services/characters/common/v1/characters_codegen.pb.h"

namespace heroes {
namespace {

template <class Message>
std::string FieldName(int number) {
    // A number without a field gives an empty name, so a gap shows up as a failed comparison
    // instead of a null access.
    const auto* field = Message::descriptor()->FindFieldByNumber(number);
    return field ? field->name() : "";
}

TEST(HeroStats, MatchTheFieldsOfAllMessages) {
    ASSERT_EQ(HeroStats().size(), 58);
    int position = 0;
    for (const HeroStat& stat : HeroStats()) {
        ++position;
        // Positions count from 1, and the stats start at field 6 of the profile but at field 5 of
        // the other two messages.
        EXPECT_EQ(FieldName<trov::assets::characters::common::StatProfile2>(position + 5), stat.Id);
        EXPECT_EQ(FieldName<trov::assets::characters::common::StatBuff>(position + 4), stat.Id);
        EXPECT_EQ(FieldName<trov::services::characters::common::v1::Stats>(position + 4), stat.Id);

        std::string key;
        for (size_t i = 0; i < stat.Id.size(); ++i) {
            // Rebuilds the key from the id, independently of `Property`, so a typo in either is
            // noticed: "special_1_damage" must give "special1Damage".
            key += stat.Id[i] == '_' ? static_cast<char>(std::toupper(stat.Id[++i])) : stat.Id[i];
        }
        EXPECT_EQ(stat.Key(), key);
    }
}

TEST(HeroStats, TotalNeedsABaseAndABonus) {
    trov::services::characters::common::v1::Stat stat;
    *stat.mutable_base() = zek::assets::fixedpoint::common::ToFixed(1.5f);
    EXPECT_THROW(Total(stat), base::ArgumentError);
    *stat.mutable_bonus() = zek::assets::fixedpoint::common::ToFixed(-0.25f);
    // 1.5 - 0.25 is exact in binary, so no tolerance is needed.
    EXPECT_EQ(AsFloat(Total(stat)), 1.25f);
}

TEST(Characters, ListsHiddenTagsLast) {
    trov::assets::characters::common::Template hero;
    for (const char* tag : {"A", "B"}) hero.add_tags(tag);
    for (const char* tag : {"B", "C"}) hero.add_hidden_tags(tag);
    EXPECT_EQ(AllTags(hero), (std::vector<std::string>{"A", "B", "B", "C"}));
}

}  // namespace
}  // namespace heroes
