/*
 * Turns each request into one job on the queue: it draws whether the connection fails, waits for
 * the simulated delay, does its work on the folder and passes the outcome to the callback. Work
 * and callback share their result through a shared_ptr that both capture. Changes to the folder
 * are made under a FolderLock, and Save compares change tags under it, so that a save doesn't
 * overwrite a version its caller hasn't read. Jobs hold their own reference to the Connection,
 * because a hanging one can outlive this object.
 */
#include "platform/services/CloudRecords.h"

#include "platform/services/SavedFile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <random>

namespace Services
{
namespace
{
constexpr size_t TagSize = 32;                     // a record's file starts with its change tag
constexpr std::chrono::milliseconds Patience(200); // with requests in progress, when the program ends

// Four 32-bit numbers with eight hexadecimal digits each give exactly TagSize characters, which
// Load relies on to split a file.
std::string DrawName()
{
    std::random_device random;
    char text[TagSize + 1];
    std::snprintf(text, sizeof text, "%08x%08x%08x%08x", random(), random(), random(), random());
    return text;
}

// Keeps other programs from changing the folder.
class FolderLock
{
public:
    // O_CLOEXEC matters: a child program that inherited the descriptor would keep the lock after
    // it is closed here.
    explicit FolderLock(const std::filesystem::path& folder)
        : file(open((folder / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600))
    {
        // Waits until no other holder is left, and tries again if a signal interrupts the wait.
        while (file >= 0 && flock(file, LOCK_EX) != 0 && errno == EINTR)
            ;
    }
    ~FolderLock()
    {
        if (file >= 0)
            close(file);
    }
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    const int file;
};

using Error = CloudRecords::Error;

// A damaged or huge file is a record without data, which the next save replaces.
Error Load(const std::filesystem::path& path, CloudRecords::Record& record)
{
    std::error_code error;
    const std::optional<std::string> contents = ReadFile(path, error);
    if (error == std::errc::file_too_large)
        return Error::None;
    if (!contents)
        return error == std::errc::no_such_file_or_directory ? Error::UnknownRecord : Error::AccountUnavailable;
    // A file shorter than a tag, say 10 bytes, yields a 10-byte tag and no data. Save reads the
    // same 10 bytes again, so the tags match and the file can be replaced.
    record.changeTag = contents->substr(0, TagSize);
    record.data.resize(contents->size() - record.changeTag.size());
    std::memcpy(record.data.data(), contents->data() + record.changeTag.size(), record.data.size());
    return Error::None;
}

// Record names come from outside, so anything but plain letters and digits is escaped.
std::filesystem::path GetPath(const std::filesystem::path& folder, CloudRecords::Database database,
                              const std::string& name)
{
    // "a/b" becomes "a%2fb". The percent sign is escaped too, as %25, so different names get
    // different file names. Dots are escaped as well, so a name can't lead out of the folder.
    std::string file;
    for (const char letter : name)
    {
        const bool isPlain = (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') ||
                             (letter >= 'A' && letter <= 'Z') || letter == '_' || letter == '-';
        char number[4];
        std::snprintf(number, sizeof number, "%%%02x", uint8_t(letter));
        file += isPlain ? std::string(1, letter) : number;
    }
    return folder / (database == CloudRecords::Database::Private ? "private" : "public") / (file + ".record");
}
}

struct CloudRecords::Connection
{
    void WaitForAnswer() const
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(delay);
        // Sleeps in steps of at most 10 ms, so that isEnding is noticed even during a long delay.
        while (!isEnding && std::chrono::steady_clock::now() < end)
            std::this_thread::sleep_for(std::chrono::milliseconds(std::min(delay.load(), 10)));
    }

    const std::filesystem::path folder;
    std::atomic<int> delay;
    std::atomic<int> failures;
    std::atomic<bool> isEnding = false;
    std::mt19937 random{std::random_device()()}; // only for the queue's thread
};

CloudRecords::CloudRecords(const std::filesystem::path& folder, Conditions conditions)
    : connection(new Connection{folder, conditions.delay, conditions.failures}), queue(Patience)
{
}

// Members are destroyed in reverse order, so the queue's destructor runs next and finds isEnding
// already set: delays end early and callbacks are skipped.
CloudRecords::~CloudRecords() { connection->isEnding = true; }

void CloudRecords::SetConditions(Conditions conditions)
{
    connection->delay = conditions.delay;
    connection->failures = conditions.failures;
}

void CloudRecords::Request(std::function<Error()> work, std::function<void(Error)> answer)
{
    queue.Post(
        [connection = connection, work = std::move(work), answer = std::move(answer)]
        {
            // With failures at 30, the numbers 0 to 29 out of 0 to 99 fail. Half of the failing
            // requests still do their work, so a caller can be told NetworkUnavailable about a
            // record that was saved. Repeating that Save with the old tag then gives
            // RecordChanged.
            const bool fails = int(connection->random() % 100) < connection->failures;
            const bool arrives = !fails || connection->random() % 2 == 0;
            connection->WaitForAnswer();
            if (connection->isEnding && fails)
                return;
            std::error_code error;
            std::filesystem::create_directories(connection->folder, error);
            const Error outcome = !arrives ? Error::NetworkUnavailable : error ? Error::AccountUnavailable : work();
            if (!connection->isEnding)
                answer(fails ? Error::NetworkUnavailable : outcome);
        });
}

void CloudRecords::FetchAccount(const std::string& lastAccount, std::function<void(Error, const std::string&)> answer)
{
    const auto name = std::make_shared<std::string>(lastAccount);
    Request(
        [folder = connection->folder, name]
        {
            // Held from reading to writing, so that two programs that start with a new folder end
            // up with the same account.
            const FolderLock lock(folder);
            std::error_code error;
            const std::optional<std::string> known = ReadFile(folder / "account", error);
            if (known && !known->empty())
            {
                *name = known->substr(0, known->find_first_of("\r\n"));
                return Error::None;
            }
            // An account file that exists but can't be read must not be replaced by a new account.
            if (!known && error != std::errc::no_such_file_or_directory)
                return Error::AccountUnavailable;
            if (name->empty())
                *name = "_" + DrawName();
            return ReplaceFile(folder / "account", *name) ? Error::None : Error::AccountUnavailable;
        },
        [name, answer = std::move(answer)](Error error) { answer(error, error == Error::None ? *name : ""); });
}

void CloudRecords::Fetch(Database database, const std::string& name, std::function<void(Error, const Record&)> answer)
{
    const auto record = std::make_shared<Record>();
    record->name = name;
    // The work may have filled the record even when the answer is NetworkUnavailable, so callbacks
    // must look at the error first.
    Request([path = GetPath(connection->folder, database, name), record] { return Load(path, *record); },
            [record, answer = std::move(answer)](Error error) { answer(error, *record); });
}

void CloudRecords::Save(Database database, Record record, std::function<void(Error, const std::string&)> answer)
{
    const auto newTag = std::make_shared<std::string>(DrawName());
    Request(
        [folder = connection->folder, newTag, path = GetPath(connection->folder, database, record.name),
         record = std::move(record)]
        {
            const FolderLock lock(folder);
            Record stored;
            if (const Error error = Load(path, stored); error != Error::None && error != Error::UnknownRecord)
                return error;
            // For an unknown record the stored tag is empty. So an empty tag creates a record,
            // while a tag from before a deletion gives RecordChanged.
            if (stored.changeTag != record.changeTag)
                return Error::RecordChanged;
            std::string contents = *newTag;
            contents.append(reinterpret_cast<const char*>(record.data.data()), record.data.size());
            return ReplaceFile(path, contents) ? Error::None : Error::AccountUnavailable;
        },
        [newTag, answer = std::move(answer)](Error error) { answer(error, error == Error::None ? *newTag : ""); });
}

void CloudRecords::Delete(Database database, const std::string& name, std::function<void(Error)> answer)
{
    // No change tag is compared, so the record goes whatever its version is. Repeating a deletion
    // whose answer was lost gives UnknownRecord.
    Request(
        [folder = connection->folder, path = GetPath(connection->folder, database, name)]
        {
            const FolderLock lock(folder);
            std::error_code error;
            return std::filesystem::remove(path, error) ? Error::None : Error::UnknownRecord;
        },
        std::move(answer));
}
}
