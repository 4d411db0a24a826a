// Runs a module's tests, in US English. After each test, the workers finish and the main thread's
// queue is emptied, so that no leftovers of a test run during the next one.
//
// If the main thread waits for something that doesn't happen, the test fails, and the failure names
// the line that waits. If a test hangs in any other way, the program prints a stack trace and
// aborts.

#include <execinfo.h>
#include <gtest/gtest.h>
#include <openssl/crypto.h>
#include <sanitizer/common_interface_defs.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>

#include "base/MainThread.h"
#include "base/WorkerPool.h"

// Memory that system libraries don't free until the process ends.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libEGL\nleak:libGL\nleak:_dri.so\nleak:libLLVM\n";
}
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
extern "C" const char* __asan_default_options() {
    return "external_symbolizer_path=/usr/bin/llvm-symbolizer-19";
}

namespace {

constexpr std::chrono::seconds kLongestWait(20);
constexpr int kLongestTest = 600;  // seconds

/// Returns the innermost line of a test file on the call stack, such as "src/base/TaskTest.cpp:12".
std::string LineOfTest() {
    void* frames[256];
    const int count = backtrace(frames, 256);
    for (int i = 1; i < count; ++i) {
        char line[512];
        // The frame's address is that of the instruction after the call.
        __sanitizer_symbolize_pc(static_cast<char*>(frames[i]) - 1, "%s:%l", line, sizeof(line));
        if (std::string(line).find("Test.cpp:") != std::string::npos) return line;
    }
    return "";
}

void WatchWait(std::chrono::steady_clock::duration waited) {
    if (waited < kLongestWait) return;
    const std::string line = LineOfTest();
    const size_t colon = line.rfind(':');
    const testing::TestPartResult failure(
        testing::TestPartResult::kFatalFailure, line.substr(0, colon).c_str(),
        colon == std::string::npos ? -1 : std::atoi(line.c_str() + colon + 1),
        "What this line waits for doesn't come.");
    ADD_FAILURE_AT(failure.file_name(), failure.line_number()) << failure.message();
    throw testing::AssertionException(failure);
}

void TellWhereItHangs(int) {
    __sanitizer_print_stack_trace();
    std::signal(SIGALRM, SIG_DFL);
    std::raise(SIGALRM);
}

class Cleaner : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { alarm(kLongestTest); }
    void OnTestEnd(const testing::TestInfo&) override {
        do {
            base::WorkerPool::WaitIdle();
        } while (base::MainThread::Clear());
        alarm(0);
    }
};

}  // namespace

int main(int argc, char** argv) {
    setenv("LC_ALL", "C", 1);
    // Don't let OpenSSL clean up at exit: gRPC's threads may end after `main`, and need it to free
    // their memory.
    OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);
    std::signal(SIGALRM, TellWhereItHangs);
    base::MainThread::WatchWaits(WatchWait);
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new Cleaner);
    return RUN_ALL_TESTS();
}
