/*
 * Checks one handwritten chunk, first through its tables and then with entries that point outside
 * its data.
 */
#include "platform/data/Chunk.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "zek/assets/data/common/chunker.pb.h"
#include "zek/assets/localization/common/localization.pb.h"

namespace zek::assets::data::common {
namespace {

using localization::common::Language;
using localization::common::Term;

TEST(Chunk, ReturnsTheAssetsOfItsFirstTable) {
    Chunk chunk;
    // The data has 8 bytes. The first entry reads the last 4 and gives "en"; the second has size 0
    // at offset 8, the very end, and gives a message with default values. The second table of the
    // same type must be ignored, so 2 assets come back, not 3.
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(
        // "en" as the first field of a message, twice
        R"(data: "\n\002en\n\002en"
           t_o_c {type_i_d: "zek.assets.localization.common.Language"
                  entries {offset: 4 size: 4} entries {offset: 8}}
           t_o_c {type_i_d: "zek.assets.localization.common.Language" entries {size: 4}})",
        &chunk));
    const auto languages = LoadForType<Language>(chunk);
    ASSERT_TRUE(languages);
    ASSERT_EQ(languages->size(), 2u);
    EXPECT_EQ(languages->at(0).code(), "en");
    EXPECT_EQ(languages->at(1).code(), "");
    EXPECT_EQ(LoadForType<Term>(chunk), std::nullopt);

    Language language;
    // The first pair ends at byte 9, one too far, and the second starts there. As unsigned 32-bit
    // numbers, the -1 values become 4294967295.
    const std::pair<int, int> outside[] = {{4, 5}, {9, 0}, {-1, 0}, {0, -1}};
    for (const auto& [offset, size] : outside) {
        TOCEntry entry;
        entry.set_offset(offset);
        entry.set_size(size);
        EXPECT_THROW(ParseFromTOCEntry(chunk, entry, language), base::FormatError) << offset;
    }
}

}  // namespace
}  // namespace zek::assets::data::common
