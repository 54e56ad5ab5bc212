#include "engine/store/store.h"

#include "base/core/error.h"
#include "base/core/log.h"
#include "base/files/files.h"

#include <sqlite3.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <fstream>
#include <limits>
#include <mutex>
#include <thread>
#include <utility>

namespace {

const Logger logger{"Store"};

constexpr std::chrono::seconds RetryPause{2};  // after a failed write

constexpr std::size_t MaxSpareNodes = 32;
constexpr std::size_t SpareKeyCapacity = 64;  // enough for the keys that change while the game rests

using ValueChanges = std::map<std::string, std::optional<StoreValue>, std::less<>>;
using FileChanges = std::map<std::string, std::optional<std::string>, std::less<>>;

struct Changes {
    ValueChanges Values;
    FileChanges Files;

    bool Empty() const { return Values.empty() && Files.empty(); }
    // Merges in older changes. For a key in both, the newer change wins.
    void AddOlder(Changes& older) {
        Values.merge(older.Values);
        Files.merge(older.Files);
    }
};

// What SQLite answered, with its extended result code.
struct Outcome {
    int Code = SQLITE_OK;
    std::string Message;

    bool IsCorruption() const { return Is(SQLITE_CORRUPT) || Is(SQLITE_NOTADB); }
    // Opening it again may help when the file was moved or deleted, or could not be written when it was opened.
    bool IsRepairable() const { return IsCorruption() || Is(SQLITE_READONLY) || Is(SQLITE_CANTOPEN); }

private:
    bool Is(int kind) const { return (Code & 0xFF) == kind; }
};

class Statement {
public:
    Statement(sqlite3* database, const char* sql) {
        prepared = sqlite3_prepare_v2(database, sql, -1, &statement, nullptr);
    }
    ~Statement() { sqlite3_finalize(statement); }
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    void Bind(int place, const std::string& text) {
        sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
    }
    void Bind(int place, std::int32_t number) { sqlite3_bind_int(statement, place, number); }
    void Bind(int place, float number) { sqlite3_bind_double(statement, place, number); }

    // SQLITE_ROW, SQLITE_DONE or an error.
    int Step() { return prepared == SQLITE_OK ? sqlite3_step(statement) : prepared; }
    bool Run() {
        const bool done = Step() == SQLITE_DONE;
        sqlite3_reset(statement);
        return done;
    }
    std::int64_t Integer(int column) const { return sqlite3_column_int64(statement, column); }
    std::string Text(int column) const {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
        return {text, static_cast<std::size_t>(sqlite3_column_bytes(statement, column))};
    }
    // Anything but a float or a 32-bit integer is read as text, so that nothing is lost.
    StoreValue Value(int column) const {
        const int type = sqlite3_column_type(statement, column);
        if (type == SQLITE_FLOAT) return static_cast<float>(sqlite3_column_double(statement, column));
        if (type == SQLITE_INTEGER) {
            const std::int64_t number = Integer(column);
            if (number == static_cast<std::int32_t>(number)) return static_cast<std::int32_t>(number);
        }
        return Text(column);
    }

private:
    sqlite3_stmt* statement = nullptr;
    int prepared;
};

class Database {
public:
    explicit Database(const std::string& path) {
        opened = sqlite3_open(path.c_str(), &database);
        sqlite3_busy_timeout(database, 5000);
        sqlite3_extended_result_codes(database, 1);
    }
    ~Database() { sqlite3_close(database); }
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    operator sqlite3*() const { return database; }
    bool Run(const char* sql) { return sqlite3_exec(database, sql, nullptr, nullptr, nullptr) == SQLITE_OK; }
    Outcome LastOutcome() const { return {sqlite3_extended_errcode(database), sqlite3_errmsg(database)}; }

    // Reads as many values as it can, then checks the file: a query can reach its end on a damaged file too.
    Outcome Read(StoreValues& values) const {
        if (opened != SQLITE_OK) return LastOutcome();
        Statement rows(database, "SELECT key, value FROM entries");
        int result = rows.Step();
        for (; result == SQLITE_ROW; result = rows.Step()) values.insert_or_assign(rows.Text(0), rows.Value(1));
        return result == SQLITE_DONE ? Check() : LastOutcome();
    }

    // Changes when another program writes to the file, and sometimes after a failure of our own.
    std::int64_t Version() const {
        Statement version(database, "PRAGMA data_version");
        return version.Step() == SQLITE_ROW ? version.Integer(0) : 0;
    }

private:
    Outcome Check() const {
        Statement check(database, "PRAGMA quick_check(1)");
        if (check.Step() != SQLITE_ROW) return LastOutcome();
        if (check.Text(0) != "ok") return {SQLITE_CORRUPT, "its pages are inconsistent"};

        // SQLite reads the missing end of a page as zeros. Within a value, they pass the check above.
        Statement size(database, "SELECT page_count * page_size FROM pragma_page_count, pragma_page_size");
        if (size.Step() != SQLITE_ROW) return LastOutcome();
        std::error_code error;
        const char* const path = sqlite3_db_filename(database, "main");
        const std::uintmax_t bytes = std::filesystem::file_size(path, error);
        if (!error && std::cmp_less(bytes, size.Integer(0))) return {SQLITE_CORRUPT, "its end is missing"};

        // SQLite opens a file with an unknown write version only for reading.
        constexpr int WriteVersionAt = 18, LastWriteVersion = 2;
        std::ifstream header(path, std::ios::binary);
        if (header.seekg(WriteVersionAt).get() > LastWriteVersion) {
            return {SQLITE_CORRUPT, "its write version is unknown"};
        }
        return {};
    }

    sqlite3* database = nullptr;
    int opened;
};

// Zeros that stand for lost bytes show in keys and texts.
void DropZeroedEntries(StoreValues& values) {
    std::erase_if(values, [](const auto& entry) {
        const auto& [key, value] = entry;
        const std::string* text = std::get_if<std::string>(&value);
        return key.empty() || key.find('\0') != key.npos || (text && text->find('\0') != text->npos);
    });
}

}  // namespace

// Owns the files. A writer holds `writing`. `lock` guards only the pending changes and the spare nodes, so the game
// never waits for the disk.
class Store::Disk {
public:
    Disk(const std::string& folder, StoreValues& values) : folder(folder) {
        spareNodes.reserve(MaxSpareNodes);
        Load();
        values = stored;
        Write();  // fills the new file if the old one was damaged
        thread = std::thread([this] { Run(); });
    }

    ~Disk() {
        {
            const std::lock_guard hold(lock);
            ending = true;
        }
        wake.notify_one();
        thread.join();
    }

    void Add(Changes changes) {
        {
            const std::lock_guard hold(lock);
            changes.AddOlder(waiting);
            Recycle(waiting.Values);  // those that newer changes have replaced
            waiting = std::move(changes);
            ++addedCount;
        }
        wake.notify_one();
    }

    // The node of a change that is no longer needed, or an empty handle. Reusing nodes lets the play times be saved
    // every second without allocating.
    ValueChanges::node_type TakeSpareNode() {
        const std::lock_guard hold(lock);
        if (spareNodes.empty()) return {};
        ValueChanges::node_type node = std::move(spareNodes.back());
        spareNodes.pop_back();
        return node;
    }

    // How many sets of changes were added, and how many of those have their values on the disk.
    std::uint64_t AddedCount() const { return addedCount; }
    std::uint64_t WrittenCount() const { return writtenCount; }
    bool IsRefused() const { return refused; }

    // Writes all pending changes.
    bool Write() {
        const std::lock_guard alone(writing);
        Changes taken;
        std::uint64_t takenCount = 0;
        {
            const std::lock_guard hold(lock);
            std::swap(taken, waiting);
            takenCount = addedCount;
            filesInWriting = taken.Files;
        }
        WriteValues(taken);
        if (taken.Values.empty()) writtenCount = takenCount;
        WriteFiles(taken);
        const bool saved = taken.Empty();
        {
            const std::lock_guard hold(lock);
            if (!saved) waiting.AddOlder(taken);
            filesInWriting.clear();
        }
        if (saved && refused) logger.Info("the disk takes what is saved again");
        refused = !saved;
        return saved;
    }

    // Does not wait for the disk when the file has yet to be written.
    std::optional<std::string> ReadFile(const std::string& name) {
        {
            const std::lock_guard hold(lock);
            for (const FileChanges* files : {&waiting.Files, &filesInWriting}) {
                if (const auto found = files->find(name); found != files->end()) return found->second;
            }
        }
        return ::ReadFile(PathOf(name));
    }

    std::string PathOf(std::string_view name) const {
        const std::filesystem::path path = std::filesystem::path(name).lexically_normal();
        if (!path.has_filename() || path.is_absolute() || *path.begin() == "..") {
            Fail<ArgumentError>("'{}' is no name for a file", name);
        }
        return folder / "files" / path;
    }

private:
    std::string Path() const { return folder / "player.db"; }
    std::string CopyPath() const { return folder / "player.copy.db"; }

    // Keeps nodes of `obsolete` for TakeSpareNode. The caller holds `lock`.
    void Recycle(ValueChanges& obsolete) {
        while (!obsolete.empty() && spareNodes.size() < MaxSpareNodes) {
            spareNodes.push_back(obsolete.extract(obsolete.begin()));
            spareNodes.back().key().reserve(SpareKeyCapacity);
            spareNodes.back().mapped().reset();
        }
    }

    void Open() {
        std::error_code ignored;  // a missing folder shows when the file is used
        std::filesystem::create_directories(folder, ignored);
        database.emplace(Path());
        ownVersion.reset();
    }

    void Load() {
        Open();
        const Outcome read = database->Read(stored);
        std::error_code ignored;
        const bool hasCopy = std::filesystem::exists(CopyPath(), ignored);
        const bool isNew = read.Code == SQLITE_ERROR && !hasCopy;  // there is no table yet
        replacesCopy = read.Code == SQLITE_OK;
        if (replacesCopy) ownVersion = database->Version();
        if (replacesCopy || isNew) return;

        // Any other failure may pass: a file that is only out of reach keeps its values for the next start.
        const bool isDamaged = read.IsCorruption() || read.Code == SQLITE_ERROR || read.Code == SQLITE_IOERR_READ ||
                               read.Code == SQLITE_IOERR_SHORT_READ;
        if (!isDamaged) return GiveUp(read);
        if (hasCopy) RestoreFromCopy();
        DropZeroedEntries(stored);
        waiting.Values.insert(stored.begin(), stored.end());
        StartFreshFile(read);
    }

    // A number from a damaged file can be wrong without any sign, so a sound copy wins although it is one session
    // older.
    void RestoreFromCopy() {
        StoreValues copied;
        if (Database(CopyPath()).Read(copied).Code == SQLITE_OK) std::swap(stored, copied);
        stored.merge(copied);
    }

    // Moves the damaged file aside. The next commit fills the new one.
    void StartFreshFile(const Outcome& damage) {
        database.reset();
        if (!KeepAside()) return GiveUp(damage);
        logger.Error("{} is damaged and was kept aside: {}", Path(), damage.Message);
        Open();
    }

    void GiveUp(const Outcome& failure) {
        database.reset();
        logger.Error("{} cannot be used, nothing is saved: {}", Path(), failure.Message);
    }

    // Renames the damaged database and its journal to player.damaged-N.db.
    bool KeepAside() const {
        for (int number = 1;; ++number) {
            const std::string kept = folder / fmt::format("player.damaged-{}.db", number);
            if (std::filesystem::exists(kept)) continue;
            std::error_code error, noJournal;
            std::filesystem::rename(Path() + "-journal", kept + "-journal", noJournal);
            std::filesystem::rename(Path(), kept, error);
            return !error;
        }
    }

    void Run() {
        if (replacesCopy) WriteCopy();
        std::unique_lock hold(lock);
        while (!ending) {
            if (waiting.Empty()) {
                wake.wait(hold);
                continue;
            }
            hold.unlock();
            const bool saved = Write();
            hold.lock();
            if (!saved) wake.wait_for(hold, RetryPause, [this] { return ending; });
        }
    }

    // WriteValues and WriteFiles leave in the changes what could not be written.
    void WriteValues(Changes& changes) {
        if (changes.Values.empty()) return;
        if (!database) {
            std::error_code ignored;
            const auto found = std::filesystem::status(Path(), ignored).type();
            if (found != std::filesystem::file_type::not_found) return;  // its values are for the next start
            Open();
        }
        Outcome written = Commit(changes);
        constexpr int MaxRepairs = 2;  // the file that has taken the place of ours can be damaged, too
        for (int repairs = 0; repairs < MaxRepairs && written.IsRepairable(); ++repairs) {
            if (written.IsCorruption()) {
                StartFreshFile(written);
            } else {
                Open();
            }
            if (!database) return;
            written = Commit(changes);
        }
        if (written.Code != SQLITE_OK) {
            if (!refused) logger.Error("cannot save, will try again: {}", written.Message);
            return;
        }
        for (auto& [key, value] : changes.Values) {
            if (value) {
                stored.insert_or_assign(key, std::move(*value));
            } else {
                stored.erase(key);
            }
        }
        {
            const std::lock_guard hold(lock);
            Recycle(changes.Values);
        }
        changes.Values.clear();
    }

    // What another program has put into the file, such as one that synchronises folders, is replaced by what the player
    // sees in the game.
    Outcome Commit(Changes& changes) {
        const bool isOurs = ownVersion == database->Version();
        if (!isOurs) {
            for (const auto& [key, value] : stored) changes.Values.try_emplace(key, value);
        }
        Outcome outcome = database->Run("BEGIN IMMEDIATE") ? WriteRows(changes, !isOurs) : database->LastOutcome();
        if (outcome.Code == SQLITE_OK && !database->Run("COMMIT")) outcome = database->LastOutcome();
        if (outcome.Code != SQLITE_OK) database->Run("ROLLBACK");
        if (isOurs || outcome.Code == SQLITE_OK) ownVersion = database->Version();
        return outcome;
    }

    Outcome WriteRows(const Changes& changes, bool replacesAll) {
        if (!database->Run("CREATE TABLE IF NOT EXISTS entries(key TEXT PRIMARY KEY, value) WITHOUT ROWID") ||
            (replacesAll && !database->Run("DELETE FROM entries"))) {
            return database->LastOutcome();
        }
        Statement set(*database, "INSERT OR REPLACE INTO entries VALUES(?, ?)");
        Statement remove(*database, "DELETE FROM entries WHERE key = ?");
        for (const auto& [key, value] : changes.Values) {
            Statement& statement = value ? set : remove;
            statement.Bind(1, key);
            if (value) std::visit([&](const auto& content) { set.Bind(2, content); }, *value);
            if (!statement.Run()) return database->LastOutcome();
        }
        return {};
    }

    void WriteFiles(Changes& changes) {
        std::erase_if(changes.Files, [this](const auto& file) {
            const auto& [name, text] = file;
            const std::filesystem::path path = PathOf(name);
            std::error_code error;
            if (!text) {
                std::filesystem::remove(path, error);
                return !error;
            }
            std::filesystem::create_directories(path.parent_path(), error);
            const bool saved = ::WriteFile(path, *text);
            if (!saved && !refused) logger.Error("cannot save {}, will try again", path.string());
            return saved;
        });
    }

    // Writes a full backup at every start, for recovery if the main file gets damaged.
    void WriteCopy() {
        const std::lock_guard alone(writing);
        if (!database) return;
        const std::string fresh = CopyPath() + ".new";
        std::error_code error;
        std::filesystem::remove(fresh, error);
        Statement copy(*database, "VACUUM INTO ?");
        copy.Bind(1, fresh);
        if (copy.Run()) std::filesystem::rename(fresh, CopyPath(), error);
        std::filesystem::remove(fresh, error);  // a partial copy wastes space that saving needs
    }

    const std::filesystem::path folder;
    std::optional<Database> database;        // none: out of reach
    std::optional<std::int64_t> ownVersion;  // of the file as this store has left it; none: it was not read or written
    bool replacesCopy = false;               // only a file that passed the check may replace the copy

    std::mutex writing;
    StoreValues stored;  // what the file holds, to write a new one if it gets damaged while the game runs
    std::atomic<bool> refused = false;

    std::mutex lock;
    std::condition_variable wake;
    Changes waiting;
    FileChanges filesInWriting;
    std::vector<ValueChanges::node_type> spareNodes;
    std::atomic<std::uint64_t> addedCount = 0, writtenCount = 0;
    bool ending = false;

    std::thread thread;
};

Store::Store(const std::string& folder) : disk(std::make_unique<Disk>(folder, values)) {}

Store::~Store() { SaveNow(); }

bool Store::Has(std::string_view key) const { return values.contains(key); }

namespace {

template <class T, class Missing>
T Get(const StoreValues& values, std::string_view key, Missing missing) {
    const auto found = values.find(key);
    const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : T(missing);
}

}  // namespace

int Store::GetInt(std::string_view key, int missing) { return Get<std::int32_t>(values, key, missing); }
float Store::GetFloat(std::string_view key, float missing) { return Get<float>(values, key, missing); }
std::string Store::GetText(std::string_view key, std::string_view missing) {
    return Get<std::string>(values, key, missing);
}

void Store::SetInt(std::string_view key, int value) { Set(key, value); }
void Store::SetFloat(std::string_view key, float value) { Set(key, value); }
void Store::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

void Store::Set(std::string_view key, StoreValue value) {
    const auto found = values.find(key);
    if (found != values.end() && found->second == value) return;
    if (const auto unsaved = changes.find(key); unsaved != changes.end()) {
        unsaved->second = value;
    } else if (ValueChanges::node_type node = disk->TakeSpareNode()) {
        node.key() = key;
        node.mapped() = value;
        changes.insert(std::move(node));
    } else {
        changes.emplace(key, value);
    }
    if (found == values.end()) {
        values.emplace(key, std::move(value));
    } else {
        found->second = std::move(value);
    }
}

void Store::Delete(std::string_view key) {
    const auto found = values.find(key);
    if (found == values.end()) return;
    changes.insert_or_assign(found->first, std::nullopt);
    values.erase(found);
}

void Store::Rename(std::string_view from, std::string_view to) {
    const auto found = values.find(from);
    if (found == values.end() || from == to) return;
    Set(to, found->second);
    Delete(from);
}

void Store::DeleteAll() {
    for (const auto& [key, value] : values) changes.insert_or_assign(key, std::nullopt);
    values.clear();
}

void Store::Save() {
    if (!changes.empty()) disk->Add({.Values = std::move(changes)});
    changes.clear();
}

bool Store::SaveNow() {
    Save();
    return disk->Write();
}

void Store::WaitForDisk() { disk->Write(); }

bool Store::IsRefused() const { return disk->IsRefused(); }

Task<> Store::SaveAndWait(Scope&) {
    Save();
    const std::uint64_t wanted = disk->AddedCount();
    if (IsScripted) WaitForDisk();
    co_await Until([this, wanted] { return disk->WrittenCount() >= wanted; });
}

std::optional<std::string> Store::ReadFile(std::string_view name) { return disk->ReadFile(std::string(name)); }

void Store::WriteFile(std::string_view name, std::string text) {
    disk->PathOf(name);  // a wrong name fails here, not on the thread
    disk->Add({.Files = {{std::string(name), std::move(text)}}});
}

void Store::DeleteFile(std::string_view name) {
    disk->PathOf(name);
    disk->Add({.Files = {{std::string(name), std::nullopt}}});
}
