#pragma once

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

// An empty folder for one test, gone with it. No other test has it, nor the same one that runs beside it.
class TestFolder : public std::filesystem::path {
public:
    TestFolder() : path(Next()) { std::filesystem::create_directories(*this); }
    ~TestFolder() {
        std::error_code whatever;
        std::filesystem::remove_all(*this, whatever);
    }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    void Write(const std::string& name, const std::string& content) const {
        std::filesystem::create_directories((*this / name).parent_path());
        std::ofstream(*this / name, std::ios::binary) << content;
    }

private:
    static path Next() {
        static int made = 0;
        std::string name = "lamplit-" + std::to_string(getpid()) + "-" + std::to_string(made++);
        return std::filesystem::temp_directory_path() / name;
    }
};
