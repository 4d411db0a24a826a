// Runs a room's tests, in US English. After each test the workers finish and the main thread's queue
// is emptied, so that nothing that a test has left behind runs in the next one.

#include <gtest/gtest.h>

#include <cstdlib>

#include "base/MainThread.h"
#include "base/WorkerPool.h"

namespace {

class Cleaner : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        do {
            base::WorkerPool::WaitIdle();
        } while (base::MainThread::Clear());
    }
};

}  // namespace

int main(int argc, char** argv) {
    setenv("LC_ALL", "C", 1);
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new Cleaner);
    return RUN_ALL_TESTS();
}
