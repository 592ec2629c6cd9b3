// What debug builds report about the use of threads.

#include "tests/platform/com_fixture.h"

// Collects the debug output during a test. Reports can come from other threads, so the mutex
// guards the log.
class ThreadChecks : public testing::Test {
protected:
    ThreadChecks() {
        CoInitialize(nullptr);
        m_before = SetDebugOutput([this](std::string_view text) {
            std::lock_guard lock(m_mutex);
            m_log.append(text).append("\n");
        });
    }
    ~ThreadChecks() override {
        // The installed function uses this object, so it has to go before the members do.
        SetDebugOutput(m_before);
        CoUninitialize();
    }
    void SetUp() override {
        if (!kThreadChecks) GTEST_SKIP() << "only debug builds check";
    }
    // Empties the log as well, so a later call returns only newer reports.
    std::string TakeLog() {
        std::lock_guard lock(m_mutex);
        return std::exchange(m_log, {});
    }

private:
    DebugOutput m_before;
    std::mutex m_mutex;
    std::string m_log;
};

TEST_F(ThreadChecks, ReportAPlainPointerOnAnotherThread) {
    const auto actor = CActor::Create();
    // Uses the pointer directly, without a passage into the other apartment.
    ApartmentThread other([&] { actor->AddRef(); });
    other.Join();
    EXPECT_NE(TakeLog().find("outside its apartment"), std::string::npos);
    actor->Release();
}

TEST_F(ThreadChecks, ReportAnApartmentThatBlocksItsCallers) {
    const auto actor = CActor::Create();
    Passage passage(actor);
    TestEvent done;
    ApartmentThread other([&] {
        passage.Get()->Act(0, nullptr);
        SetEvent(done);
    });
    // This wait serves no calls, so Act cannot run in this apartment and the event stays unset for
    // the whole 1500 ms.
    EXPECT_EQ(WaitForSingleObject(done, 1500), WAIT_TIMEOUT);
    EXPECT_NE(TakeLog().find("blocks without serving"), std::string::npos);
}
