#include "engine/core/background.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <pthread.h>
#include <thread>

namespace engine::detail {

namespace {
class Workers {
public:
    ~Workers() {
        { std::lock_guard hold(lock_); over_ = true; }
        wanted_.notify_all();
        for (auto& thread : threads_) thread.join();
    }
    void Add(std::function<void()> job) {
        {
            std::lock_guard hold(lock_);
            jobs_.push_back(std::move(job));
            if (threads_.empty())                      // most tests and tools need none
                for (unsigned i = std::clamp(std::thread::hardware_concurrency(), 2u, 5u); --i;) threads_.emplace_back([this] { Work(); });
        }
        wanted_.notify_one();
    }
    void Wait() {
        std::unique_lock hold(lock_);
        done_.wait(hold, [this] { return !busy_ && jobs_.empty(); });
    }
    void Finish() {
        std::deque<std::function<void()>> dropped;     // dies after the lock is open: dropping a job may start something else
        std::unique_lock hold(lock_);
        dropped.swap(jobs_);
        done_.wait(hold, [this] { return !busy_; });
    }

private:
    void Work() {
        const sched_param usual{};
        pthread_setschedparam(pthread_self(), SCHED_BATCH, &usual);      // who gets work never interrupts the frame that gave it to him
        std::unique_lock hold(lock_);
        for (;;) {
            wanted_.wait(hold, [this] { return over_ || !jobs_.empty(); });
            if (over_) return;
            auto job = std::move(jobs_.front());
            jobs_.pop_front();
            ++busy_;
            hold.unlock();
            job();
            job = {};
            hold.lock();
            if (!--busy_) done_.notify_all();
        }
    }
    std::mutex lock_;
    std::condition_variable wanted_, done_;
    std::deque<std::function<void()>> jobs_;
    std::vector<std::thread> threads_;
    int busy_ = 0;
    bool over_ = false;
};
Workers& All() { static Workers workers; return workers; }
}  // namespace

void RunInBackground(std::function<void()> job) { All().Add(std::move(job)); }
void FinishBackground() { All().Finish(); }

void WaitForBackground() { All().Wait(); }

}  // namespace engine::detail
