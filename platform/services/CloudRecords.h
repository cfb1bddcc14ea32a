#pragma once

#include "platform/services/BackgroundQueue.h"

#include <atomic>
#include <cstddef>
#include <filesystem>
#include <random>
#include <string>
#include <vector>

namespace Services
{
// A cloud of records in a folder of this machine, which several programs may use at the same time. It has an account,
// takes its time and fails like a real one. Answers come on a thread of its own.
class CloudRecords
{
public:
    enum class Error
    {
        None,
        NetworkUnavailable = 3,
        UnknownRecord = 11,
        RecordChanged = 14, // since it was fetched: somebody else was faster
        AccountUnavailable = 36
    };
    enum class Database
    {
        Private, // the account's own
        Public
    };
    struct Record
    {
        std::string name;
        std::vector<std::byte> data;
        std::string changeTag; // another one with each save; empty for a record that is to be new
    };
    // How good the connection is.
    struct Conditions
    {
        int delay = 0;    // of each answer, in milliseconds
        int failures = 0; // of a hundred requests; half of those that fail have still arrived there
    };

    CloudRecords(std::filesystem::path folder, Conditions conditions);
    ~CloudRecords(); // who still waits for an answer gets none

    void SetConditions(Conditions conditions);

    void FetchAccount(std::function<void(Error, const std::string& name)> answer);
    void Fetch(Database database, const std::string& name, std::function<void(Error, const Record&)> answer);
    // Refused when the record has changed since it got its tag; the answer brings the new one.
    void Save(Database database, Record record, std::function<void(Error, const std::string& changeTag)> answer);
    void Delete(Database database, const std::string& name, std::function<void(Error)> answer);

private:
    // Does the work unless the connection fails, and then tells the outcome.
    void Request(std::function<Error()> work, std::function<void(Error)> answer);
    void WaitForAnswer();
    std::filesystem::path GetPath(Database database, const std::string& name) const;

    const std::filesystem::path folder;
    std::atomic<int> delay;
    std::atomic<int> failures;
    std::atomic<bool> isEnding = false;
    std::mt19937 random;   // the thread's own
    BackgroundQueue queue; // the last member: it ends first
};
}
