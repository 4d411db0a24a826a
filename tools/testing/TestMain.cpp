// Runs a room's tests, in US English. After each test the workers finish and the main thread's
// queue is emptied, so that nothing that a test has left behind runs in the next one. A test that
// waits for what never comes ends the program by SIGALRM.

#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>

#include "base/MainThread.h"
#include "base/WorkerPool.h"

namespace {

class Cleaner : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { alarm(600); }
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
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new Cleaner);
    return RUN_ALL_TESTS();
}
