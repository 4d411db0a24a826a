#pragma once

#include <string>

#include "platform/testing/TestClient.h"

namespace ui {

/// For tests: while it lives, rich texts know the keywords "burn" and "stun".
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
