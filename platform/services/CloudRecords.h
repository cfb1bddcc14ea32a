#pragma once

#include "platform/services/BackgroundQueue.h"

#include <cstddef>
#include <filesystem>
#include <string>
#include <vector>

namespace Services
{
// Simulates cloud storage with a folder that several programs can use at the same time. It has an account, and can be
// made slow and unreliable. Callbacks run on its own thread.
class CloudRecords
{
public:
    enum class Error
    {
        None,
        NetworkUnavailable = 3,
        UnknownRecord = 11,
        RecordChanged = 14, // by another device, since it was fetched
        AccountUnavailable = 36
    };
    enum class Database
    {
        Private, // for this account only
        Public
    };
    struct Record
    {
        std::string name;
        std::vector<std::byte> data;
        std::string changeTag; // changes with every save; empty: the record doesn't exist yet
    };
    struct Conditions // simulated problems of the connection
    {
        int delay = 0;    // delay of each answer, in milliseconds
        int failures = 0; // percent of requests; in half of them only the answer is lost
    };

    CloudRecords(const std::filesystem::path& folder, Conditions conditions);
    // Finishes the requests in progress, without running their callbacks. A folder that doesn't answer is given up
    // soon.
    ~CloudRecords();

    void SetConditions(Conditions conditions);

    // A new folder gets this device's last account, so that a lost folder doesn't cost the player his game. If there is
    // none, a new account is made.
    void FetchAccount(const std::string& lastAccount, std::function<void(Error, const std::string& name)> answer);
    void Fetch(Database database, const std::string& name, std::function<void(Error, const Record&)> answer);
    // Fails with RecordChanged if the record has changed since its tag was read. The callback gets the new tag.
    void Save(Database database, Record record, std::function<void(Error, const std::string& changeTag)> answer);
    void Delete(Database database, const std::string& name, std::function<void(Error)> answer);

private:
    struct Connection;

    // Runs the work on the queue, unless the simulated connection fails, then calls back.
    void Request(std::function<Error()> work, std::function<void(Error)> answer);

    const std::shared_ptr<Connection> connection; // also used by the queue's thread
    BackgroundQueue queue;
};
}
