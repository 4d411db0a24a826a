/*
 * Tests link routing with handlers that write down what they receive. `Tell` creates such a
 * handler, and the log action appends to the same string `told`, so one comparison covers both
 * calls and log lines. The cases check the return value as well, since a handler can be called and
 * still refuse the link.
 */
#include "engagement/links/LinkRoutingManager.h"

#include <gtest/gtest.h>

namespace engagement {
namespace {

class LinkRoutingManagerTest : public testing::Test {
protected:
    // `takes` is the handler's answer. With false it records the call but doesn't accept the link.
    LinkRoutingManager::Handler Tell(const std::string& name, bool takes = true) {
        return [this, name, takes](const std::string&, const base::Url& url) {
            told += name + url.PathAndQuery() + ";";
            return takes;
        };
    }

    // Declared before `links`, whose log action writes to it, so it is destroyed later.
    std::string told;
    LinkRoutingManager links{
        "com.example.app", [this](const std::string& line) { told += line; }, {"game"}};
};

TEST_F(LinkRoutingManagerTest, PassesGameLinksAndWebLinksToTheirHandlers) {
    const auto inventory = links.AddLinkHandler("inventory", Tell("inventory"));
    const auto store = links.AddLinkHandler("store", Tell("store", false));
    const auto shy = links.AddHttpHandler(Tell("first", false));
    const auto browser = links.AddHttpHandler(Tell("browser"));
    // The slash in "inventory/;" comes from `PathAndQuery`, which gives "/" for a link without a
    // path. The store handler refuses, and no other handler is tried. For example.com, "first"
    // refuses and "browser" accepts, so both appear in the order of registration. The mailto link
    // has a foreign scheme and fails without a log line, unlike "inventory", which can't be
    // parsed.
    const struct {
        const char* link;
        bool taken;
        const char* told;
    } cases[] = {
        {"", false, ""},
        {"game://inventory", true, "inventory/;"},
        {"com.example.app://inventory/a%20b?x=1&y", true, "inventory/a%20b?x=1&y;"},
        {"game://store?storeTabId=gold", false, "store/?storeTabId=gold;"},
        {"https://game/inventory?x=1", true, "inventory/?x=1;"},
        {"https://example.com/inventory", true, "first/inventory;browser/inventory;"},
        {"inventory", false, "Unknown scheme/protocol \"inventory\""},
        {"mailto:someone@example.com", false, ""},
        {"other://inventory", false, ""},
        {"game://nowhere", false, "No handler registered for \"nowhere\" from \"game://nowhere\""},
    };
    for (const auto& [link, taken, expected] : cases) {
        told.clear();
        EXPECT_EQ(links.ProcessURL(link), taken) << link;
        EXPECT_EQ(told, expected) << link;
        EXPECT_EQ(links.IsExternal(link), link == std::string("https://example.com/inventory"));
    }
    told.clear();
    EXPECT_TRUE(links.ProcessForBundle("inventory?x=1"));
    EXPECT_EQ(told, "inventory/?x=1;");
}

TEST_F(LinkRoutingManagerTest, EndingARegistrationKeepsOtherHandlersOfTheSameLink) {
    auto first = links.AddLinkHandler("inbox", Tell("first"));
    auto second = links.AddLinkHandler("inbox", Tell("second"));
    // The second handler has already replaced the first, so ending the first must not remove the
    // entry for "inbox". Ending the second does.
    first.End();
    EXPECT_TRUE(links.ProcessURL("game://inbox"));
    EXPECT_EQ(told, "second/;");
    second.End();
    EXPECT_FALSE(links.ProcessURL("game://inbox"));
}

}  // namespace
}  // namespace engagement
