/*
 * Checks which texts are accepted as keys and patterns, how keys are taken apart, when patterns
 * match, and how store keys are composed and parsed. The larger tests run through tables, and
 * their failure messages name the texts of the case.
 */
#include "engagement/reddots/RedDotKey.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "engagement/reddots/RedDotStorePrefStore.h"

namespace engagement {
namespace {

TEST(RedDotKey, RejectsInvalidKeys) {
    struct Case {
        // The errors are parts of the expected message. An empty one means that the text must be
        // accepted.
        const char *Text, *KeyError, *PatternError;
    };
    // Starts with the quote that closes the key in the message. The message for patterns continues
    // after this text, so cases that expect " or be \"*\"" check that ending instead.
    constexpr const char* NoSegment = "\" has an invalid segment: segments must match [a-z0-9_-]+";
    const Case cases[] = {
        {"inbox.bulletins_2.to-claim", "", ""},
        {"", "red dot key may not be empty", "red dot key may not be empty"},
        {"inbox..claim", "\" has an empty segment", "\" has an empty segment"},
        {".inbox", "\" has an empty segment", "\" has an empty segment"},
        {"inbox.", "\" has an empty segment", "\" has an empty segment"},
        {"a.B..c", NoSegment, NoSegment},
        {"in box", NoSegment, " or be \"*\""},
        {"pursuits.*", "\" may not contain wildcards", ""},
        {"pursuits.obj*", NoSegment, " or be \"*\""},
    };
    const auto errorOf = [](auto make) -> std::string {
        try {
            make();
            return "";
        } catch (const base::ArgumentError& error) {
            return error.what();
        }
    };
    for (const auto& [text, keyError, patternError] : cases) {
        const auto check = [&](const std::string& error, const std::string& expected) {
            // Every string contains the empty string, so the search below would accept any error
            // for a valid text. Comparing emptiness rules that out.
            EXPECT_EQ(error.empty(), expected.empty()) << text;
            EXPECT_NE(error.find(expected), std::string::npos) << text << ": " << error;
        };
        // The braces matter: `RedDotKey(text);` would declare a variable called `text` instead of
        // constructing a key from the text.
        check(errorOf([&] { RedDotKey{text}; }), keyError);
        check(errorOf([&] { RedDotKeyPattern{text}; }), patternError);
    }
    // A child takes a single segment, so a period in it is an error. Index 3 below is just past
    // the last of three segments.
    EXPECT_THROW(RedDotKey("a").Child("b.c"), base::ArgumentError);
    EXPECT_THROW(RedDotKey("a.b.c").Segment(3), base::ArgumentError);
}

TEST(RedDotKey, HasSegmentsAndAParent) {
    const RedDotKey key("inbox.bulletins.claim");
    EXPECT_EQ(key.SegmentCount(), 3);
    EXPECT_EQ(key.Segment(1), "bulletins");
    EXPECT_EQ(key.LastSegment(), "claim");
    EXPECT_EQ(key.Parent(), RedDotKey("inbox").Child("bulletins"));
    EXPECT_TRUE(RedDotKey("inbox").Parent().IsEmpty());
    EXPECT_TRUE(key.IsDescendantOf("inbox"));
    EXPECT_FALSE(key.IsDescendantOf(key));
    // A common prefix isn't enough; a period has to follow it.
    EXPECT_FALSE(RedDotKey("inboxes").IsDescendantOf("inbox"));
}

TEST(RedDotKeyPattern, AWildcardMatchesExactlyOneSegment) {
    struct Case {
        const char *Pattern, *Other;
        bool Overlap;
    };
    const Case cases[] = {{"*", "a", true},         {"*", "a.b", false},   {"a.*", "a.b", true},
                          {"a.*", "a", false},      {"a.*", "*.b", true},  {"a.*", "a.*.c", false},
                          {"a.*.c", "a.b.c", true}, {"a.b", "a.c", false}, {"a.b", "a.bc", false}};
    for (const auto& [pattern, other, overlap] : cases) {
        EXPECT_EQ(RedDotKeyPattern(pattern).Overlaps(other), overlap) << pattern << " " << other;
        // Overlapping must not depend on which pattern is asked, so each pair is tried both ways
        // round.
        EXPECT_EQ(RedDotKeyPattern(other).Overlaps(pattern), overlap) << pattern << " " << other;
        // `TryMatch` takes a key, and building one from a text with a wildcard would throw.
        if (RedDotKeyPattern(other).HasWildcards()) continue;
        EXPECT_EQ(RedDotKeyPattern(pattern).TryMatch(other), overlap) << pattern << " " << other;
    }
    // `{}` is the empty key, which has no segment for the wildcard to match.
    EXPECT_FALSE(RedDotKeyPattern("*").TryMatch({}));
}

TEST(RedDotStoreKeys, ContainThePlayerAndTheDot) {
    EXPECT_EQ(RedDotStoreKeys::Compose("p1", "inbox.claim"), "zek.reddot.1.p1.inbox.claim");
    // The period separates the parts of a store key, so a player ID that contains one is expected
    // to be replaced by "anon".
    EXPECT_EQ(RedDotStoreKeys::Compose("p.1", "~mutes"), "zek.reddot.1.anon.~mutes");
    const auto parsed = RedDotStoreKeys::TryParse("zek.reddot.1.p1.inbox.claim");
    ASSERT_TRUE(parsed);
    EXPECT_EQ(parsed->PlayerID + "|" + parsed->Record, "p1|inbox.claim");
    // The first two differ in the part after "reddot"; the others have an empty player and an
    // empty record.
    for (const char* const key :
         {"zek.reddot.index", "zek.reddot.2.p1.a", "zek.reddot.1..a", "zek.reddot.1.p1."}) {
        EXPECT_FALSE(RedDotStoreKeys::TryParse(key)) << key;
    }
}

}  // namespace
}  // namespace engagement
