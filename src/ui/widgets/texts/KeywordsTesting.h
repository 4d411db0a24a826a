#pragma once

#include <string>

#include "platform/testing/TestClient.h"

namespace ui {

/// For tests: defines the keywords "burn" and "stun" for rich texts, as long as it exists.
class TestKeywords {
public:
    TestKeywords();
    ~TestKeywords();

private:
    void Add(const std::string& id, const char* color, const char* name, const char* description,
             const char* icon);

    platform::TestClient _client;
};

}  // namespace ui
