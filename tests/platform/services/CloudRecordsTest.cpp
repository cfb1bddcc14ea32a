/*
 * Saves, fetches and deletes records in a temporary folder that takes the place of the cloud.
 * Several CloudRecords on one folder act as several devices. Requests answer through callbacks,
 * which Fetch and Save below turn into plain calls by waiting on a promise. Further tests cover
 * bad connections, a folder that is locked by someone else, and entries that can't be read as
 * records.
 */
#include "platform/services/CloudRecords.h"

#include "tests/support/TestFolder.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstring>
#include <future>

using Services::CloudRecords;
using Error = CloudRecords::Error;
using Record = CloudRecords::Record;

namespace
{
constexpr auto Private = CloudRecords::Database::Private;

std::vector<std::byte> ToBytes(const std::string& text)
{
    std::vector<std::byte> bytes(text.size());
    std::memcpy(bytes.data(), text.data(), text.size());
    return bytes;
}

// The callback refers to local variables, which is possible only because get waits for the answer
// before they go. The record arrives by reference and is copied into the pair to outlive the
// callback.
std::pair<Error, Record> Fetch(CloudRecords& cloud, const std::string& name)
{
    std::promise<std::pair<Error, Record>> answer;
    cloud.Fetch(Private, name, [&](Error error, const Record& record) { answer.set_value({error, record}); });
    return answer.get_future().get();
}

// Drops the string that comes with the answer, so the caller's record stays as it was before the
// save.
Error Save(CloudRecords& cloud, const Record& record)
{
    std::promise<Error> answer;
    cloud.Save(Private, record, [&](Error error, const std::string&) { answer.set_value(error); });
    return answer.get_future().get();
}
}

TEST(CloudRecords, NeverOverwriteAnotherDevicesRecord)
{
    const TestFolder folder;
    CloudRecords one(folder / "cloud", {}), other(folder / "cloud", {});
    EXPECT_EQ(Fetch(one, "slot_1").first, Error::UnknownRecord);
    EXPECT_EQ(Save(one, {"slot_1", ToBytes("a"), ""}), Error::None);
    // The same kind of save that worked for the first device is refused here, because the record
    // exists by now and this device hasn't fetched it.
    EXPECT_EQ(Save(other, {"slot_1", ToBytes("b"), ""}), Error::RecordChanged);

    Record record = Fetch(other, "slot_1").second;
    EXPECT_EQ(record.data, ToBytes("a"));
    record.data = ToBytes("ab");
    EXPECT_EQ(Save(other, record), Error::None);
    // The record still describes the state before the save above, so it is out of date although
    // the same device made the change. Another fetch is needed before each further save.
    EXPECT_EQ(Save(other, record), Error::RecordChanged); // changed by itself
    EXPECT_EQ(Fetch(one, "slot_1").second.data, ToBytes("ab"));

    std::promise<Error> deleted;
    one.Delete(Private, "slot_1", [&](Error error) { deleted.set_value(error); });
    EXPECT_EQ(deleted.get_future().get(), Error::None);
    EXPECT_EQ(Fetch(one, "slot_1").first, Error::UnknownRecord);
}

TEST(CloudRecords, BelongToOneAccount)
{
    const TestFolder folder;
    std::string names[2];
    for (std::string& name : names)
    {
        // Only the first round passes "ana". The second passes "ben" and must still be told "ana",
        // the account that the folder has belonged to since the first.
        const std::string lastAccount = &name == names ? "ana" : "ben";
        CloudRecords cloud(folder / "cloud", {});
        std::promise<void> answered;
        cloud.FetchAccount(lastAccount,
                           [&](Error, const std::string& found)
                           {
                               // The name has to be written before set_value, which wakes the
                               // waiting thread.
                               name = found;
                               answered.set_value();
                           });
        answered.get_future().wait();
    }
    EXPECT_EQ(names[0], "ana");
    EXPECT_EQ(names[1], "ana");
}

TEST(CloudRecords, RefuseNamesThatLeaveTheirFolder)
{
    const TestFolder folder;
    CloudRecords cloud(folder / "cloud", {});
    for (const char* name : {"../../outside", "/etc/outside", "a/b", "..", "", "%2e", "ü\n"})
    {
        // Each name is saved as a new record, so if two of them ended up in one file, the second
        // save would fail with RecordChanged.
        EXPECT_EQ(Save(cloud, {name, ToBytes(name), ""}), Error::None) << name;
        EXPECT_EQ(Fetch(cloud, name).second.data, ToBytes(name)) << name;
    }
    // From cloud/private, "../../outside" would lead to the temporary folder itself, so the search
    // starts there and not in the cloud's folder.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / ""))
        if (entry.path().extension() == ".record")
            EXPECT_EQ(entry.path().parent_path(), folder / "cloud/private");
}

TEST(CloudRecords, FailWithTheirConnection)
{
    const TestFolder folder;
    CloudRecords cloud(folder / "cloud", {0, 100});
    int arrived = 0;
    // A failed save may have been lost on its way there or only on its way back. Over 40 separate
    // records both must happen, so the count has to lie strictly between 0 and 40.
    for (int i = 0; i < 40; ++i)
    {
        const std::string name = std::to_string(i);
        EXPECT_EQ(Save(cloud, {name, ToBytes("x"), ""}), Error::NetworkUnavailable);
        // The fetch needs a working connection to tell whether the record arrived.
        cloud.SetConditions({});
        arrived += Fetch(cloud, name).first == Error::None;
        cloud.SetConditions({0, 100});
    }
    EXPECT_GT(arrived, 0); // although the answer was lost
    EXPECT_LT(arrived, 40);
}

// The folder may be on a server that doesn't answer any more.
TEST(CloudRecords, AreGivenUpWhenTheProgramEnds)
{
    const TestFolder folder;
    std::filesystem::create_directories(folder / "cloud/private");
    const int lock = open((folder / "cloud/lock").c_str(), O_RDWR | O_CREAT, 0600);
    // The lock belongs to this opening of the file, so it also holds up others in the same process
    // that open the file themselves.
    flock(lock, LOCK_EX);
    const auto start = std::chrono::steady_clock::now();
    {
        CloudRecords cloud(folder / "cloud", {});
        // None of these saves can get the lock, so none may be answered, and the destructor at the
        // end of the block must not wait for them.
        for (int i = 0; i < 3; ++i)
            cloud.Save(Private, {"slot_1", ToBytes("a"), ""}, [](Error, const std::string&) { FAIL(); });
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));
    // Closing gives the lock free, so it has to come after the time is taken.
    close(lock);
}

TEST(CloudRecords, NeverReplaceWhatTheyCannotRead)
{
    const TestFolder folder;
    const std::filesystem::path records = folder / "cloud/private";
    std::filesystem::create_directories(records / "folder.record");
    // Opening a pipe for reading normally waits for a writer, so a plain open would hang here.
    mkfifo((records / "pipe.record").c_str(), 0600);
    CloudRecords cloud(folder / "cloud", {});
    for (const char* name : {"folder", "pipe"})
    {
        // UnknownRecord would tell the caller that the name is free to be saved to.
        EXPECT_EQ(Fetch(cloud, name).first, Error::AccountUnavailable) << name;
        EXPECT_EQ(Save(cloud, {name, ToBytes("a"), ""}), Error::AccountUnavailable) << name;
    }
}
