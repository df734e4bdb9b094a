#include "framework/data/SaveThread.h"

#include <openssl/crypto.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/object/Log.h"

namespace Module {

namespace {
struct Worker {
    std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::function<void()>> jobs;  // the first one is under way
    std::vector<std::string> failures;
    bool ending = false;
    std::thread thread{[this] { Work(); }};

    // Begun on a thread that ends, the cipher library would never give back what it made for it.
    Worker() { OPENSSL_init_crypto(OPENSSL_INIT_LOAD_CONFIG, nullptr); }
    ~Worker() {
        {
            std::lock_guard lock(mutex);
            ending = true;
        }
        changed.notify_all();
        thread.join();
    }

    void Work() {
        std::unique_lock lock(mutex);
        while (true) {
            changed.wait(lock, [this] { return ending || !jobs.empty(); });
            if (jobs.empty()) return;
            auto& job = jobs.front();
            lock.unlock();
            std::string failure;
            try {
                job();
            } catch (const std::exception& fault) {
                failure = fault.what();
            }
            lock.lock();
            if (!failure.empty()) failures.push_back(failure);
            jobs.pop_front();
            changed.notify_all();
        }
    }

    void Report(std::unique_lock<std::mutex> lock) {
        auto list = std::exchange(failures, {});
        lock.unlock();
        for (auto& failure : list)
            Engine::Log::Error("saving failed, the files stay as they were: ", failure);
    }
};
}  // namespace

static Worker& TheWorker() {
    static Worker worker;
    return worker;
}

void SaveThread::Run(std::function<void()> job) {
    auto& worker = TheWorker();
    std::unique_lock lock(worker.mutex);
    worker.jobs.push_back(std::move(job));
    worker.changed.notify_all();
    worker.Report(std::move(lock));
}

bool SaveThread::isIdle() {
    auto& worker = TheWorker();
    std::unique_lock lock(worker.mutex);
    bool idle = worker.jobs.empty();
    worker.Report(std::move(lock));
    return idle;
}

void SaveThread::Finish() {
    auto& worker = TheWorker();
    std::unique_lock lock(worker.mutex);
    worker.changed.wait(lock, [&] { return worker.jobs.empty(); });
    worker.Report(std::move(lock));
}

}  // namespace Module
