/*
 * Sums named amounts into one row a frame and ends as a CSV table. Timers and other callers go
 * through Add, EndFrame puts the finished row into a scratch file beside the target and zeroes it,
 * and Write turns that file into the table and deletes it. Until Record has set the file name,
 * timers, EndFrame and Write return at once.
 */
#include "engine/time/Profile.h"

#include <unistd.h>

#include <algorithm>
#include <ctime>
#include <fstream>
#include <iomanip>
#include <utility>
#include <vector>

#include "engine/object/Log.h"

namespace Engine {

namespace {

std::string file, place;
std::vector<std::string> names;
std::vector<double> row;
// On the disk, as they would count as the game's memory: the place of a frame, and its times below that.
std::fstream rows;
double processorBefore = 0, mainBefore = 0;

double Read(clockid_t clock) {
    timespec now;
    clock_gettime(clock, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) * 1e-6;
}

}  // namespace

Profile::Timer::Timer(const char* name) : name(name) {
    if (file.empty()) return;
    start = Read(CLOCK_MONOTONIC);
    workBefore = Read(CLOCK_THREAD_CPUTIME_ID);
}

Profile::Timer::~Timer() {
    if (file.empty()) return;
    Add(name, Read(CLOCK_MONOTONIC) - start);
    Add(name + std::string(" work"), Read(CLOCK_THREAD_CPUTIME_ID) - workBefore);
}

void Profile::Record(const std::string& target) {
    file = target;
    rows.open(file + ".rows", std::ios::in | std::ios::out | std::ios::trunc);
    // The default six digits would turn a clock of 123456789.123 ms into 1.23457e+08.
    rows << std::setprecision(12);
    processorBefore = Read(CLOCK_PROCESS_CPUTIME_ID);
    mainBefore = Read(CLOCK_THREAD_CPUTIME_ID);
}

void Profile::Add(const std::string& name, double amount) {
    // An unknown name gives an index one past the end, which is the column it then takes. Columns
    // are never reordered, so rows already on the disk stay valid.
    size_t column = size_t(std::find(names.begin(), names.end(), name) - names.begin());
    if (column == names.size()) names.push_back(name);
    if (column >= row.size()) row.resize(column + 1);
    row[column] += amount;
}

void Profile::At(const std::string& where) {
    place = where;
}

// What the process holds of the machine's memory, in MB.
static double Memory() {
    // statm counts in pages: 25600 resident pages of 4096 bytes make 100 MB.
    size_t whole = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> whole >> resident;
    return double(resident) * double(sysconf(_SC_PAGE_SIZE)) / (1 << 20);
}

void Profile::EndFrame() {
    if (file.empty()) return;
    double processor = Read(CLOCK_PROCESS_CPUTIME_ID), main = Read(CLOCK_THREAD_CPUTIME_ID);
    Add("processor", processor - std::exchange(processorBefore, processor));
    Add("main thread", main - std::exchange(mainBefore, main));
    Add("memory", Memory());
    Add("clock", Read(CLOCK_MONOTONIC));
    rows << place << '\n';
    for (double amount : row) rows << ',' << amount;
    rows << '\n';
    std::fill(row.begin(), row.end(), 0.0);
}

void Profile::Write() {
    if (file.empty()) return;
    std::ofstream out(file);
    out << "frame";
    for (auto& name : names) out << ',' << name;
    out << ",place\n";
    // A file stream needs a seek between writing and reading.
    rows.seekg(0);
    std::string where, times;
    for (int frame = 1; std::getline(rows, where) && std::getline(rows, times); frame++) {
        out << frame << times;
        // A name first added in a later frame has no value in earlier rows: with four names,
        // ",3,4" gets two more zeros, which keeps the place in the last column.
        for (auto known = std::ranges::count(times, ','); known < std::ssize(names); known++) out << ",0";
        out << ',' << where << '\n';
    }
    rows.close();
    std::remove((file + ".rows").c_str());
    if (!out) Log::Error("the profile could not be written to ", file);
}

}  // namespace Engine
