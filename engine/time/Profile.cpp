#include "engine/time/Profile.h"

#include <unistd.h>

#include <ctime>
#include <fstream>
#include <map>
#include <utility>
#include <vector>

#include "engine/object/Log.h"

namespace Engine {

static std::string file;
static std::vector<std::string> names;
static std::vector<double> row;
static std::vector<std::vector<double>> rows;

Profile::Timer::~Timer() {
    if (!file.empty())
        Add(name,
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
}

void Profile::Record(const std::string& target) {
    file = target;
}

void Profile::Add(const char* name, double amount) {
    size_t column = 0;
    while (column < names.size() && names[column] != name) column++;
    if (column == names.size()) names.push_back(name);
    if (column >= row.size()) row.resize(column + 1);
    row[column] += amount;
}

// What a clock of the system counted since the last frame.
static void AddWork(const char* name, clockid_t clock) {
    static std::map<clockid_t, double> before;
    timespec now;
    clock_gettime(clock, &now);
    double milliseconds = double(now.tv_sec) * 1e3 + double(now.tv_nsec) * 1e-6;
    Profile::Add(name, milliseconds - std::exchange(before[clock], milliseconds));
}

// What the process holds of the machine's memory, in MB.
static double Memory() {
    size_t whole = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> whole >> resident;
    return double(resident) * double(sysconf(_SC_PAGE_SIZE)) / (1 << 20);
}

void Profile::EndFrame() {
    if (file.empty()) return;
    AddWork("processor", CLOCK_PROCESS_CPUTIME_ID);
    AddWork("main thread", CLOCK_THREAD_CPUTIME_ID);
    Add("memory", Memory());
    rows.push_back(row);
    std::fill(row.begin(), row.end(), 0.0);
}

void Profile::Write() {
    if (file.empty()) return;
    std::ofstream out(file);
    out << "frame";
    for (auto& name : names) out << ',' << name;
    for (size_t i = 0; i < rows.size(); i++) {
        out << '\n' << i + 1;
        for (size_t column = 0; column < names.size(); column++)
            out << ',' << (column < rows[i].size() ? rows[i][column] : 0);
    }
    out << '\n';
    if (!out) Log::Error("the profile could not be written to ", file);
    rows.clear();
}

}  // namespace Engine
