#include "dev/devlobby/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <stdexcept>

namespace Vornholt::Dev {

namespace {

int OpenPrivate(const std::string& path) {
    const int descriptor = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (descriptor < 0) throw std::runtime_error(std::strerror(errno));
    return descriptor;
}

}  // namespace

int64_t Database::Row::Number(int column) const { return sqlite3_column_int64(statement_, column); }

std::string_view Database::Row::Text(int column) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
    return text ? std::string_view(text, size_t(sqlite3_column_bytes(statement_, column))) : std::string_view();
}

Database::Database(const std::string& path) : lock_(nullptr, std::fclose), file_(nullptr, sqlite3_close) {
    std::error_code ignored;  // the next line tells
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    // SQLite's own locks let a reader in, and with him a second owner.
    lock_.reset(fdopen(OpenPrivate(path + "-lock"), "r"));
    if (flock(fileno(lock_.get()), LOCK_EX | LOCK_NB) != 0) throw std::runtime_error("another process has it open");
    // SQLite would let others read a file that it makes; those beside it get the rights of this one.
    close(OpenPrivate(path));

    sqlite3* opened = nullptr;
    const int result = sqlite3_open_v2(path.c_str(), &opened, SQLITE_OPEN_READWRITE, nullptr);
    file_.reset(opened);
    if (result != SQLITE_OK) Fail();
    // The log is written by one call for each transaction, and survives the end of the process at any moment.
    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA synchronous = NORMAL");
}

void Database::Run(const char* text, std::initializer_list<Value> values,
                   const std::function<void(const Row&)>& onRow) {
    sqlite3_stmt* compiled = nullptr;
    const int result = sqlite3_prepare_v2(file_.get(), text, -1, &compiled, nullptr);
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(compiled, sqlite3_finalize);
    if (result != SQLITE_OK) Fail();
    for (int place = 1; const Value& value : values) {
        if (const auto* number = std::get_if<int64_t>(&value)) {
            sqlite3_bind_int64(compiled, place++, *number);
        } else {
            const auto words = std::get<std::string_view>(value);
            sqlite3_bind_text64(compiled, place++, words.data(), words.size(), SQLITE_STATIC, SQLITE_UTF8);
        }
    }
    for (;;) {
        const int step = sqlite3_step(compiled);
        if (step == SQLITE_DONE) return;
        if (step != SQLITE_ROW) Fail();
        if (onRow) onRow(Row(compiled));
    }
}

void Database::InOneTransaction(const std::function<void()>& changes) {
    Run("BEGIN IMMEDIATE");
    try {
        changes();
        Run("COMMIT");
    } catch (...) {
        // A full disk may have ended the transaction already.
        if (!sqlite3_get_autocommit(file_.get())) Run("ROLLBACK");
        throw;
    }
}

void Database::Fail() const {
    if (sqlite3_errcode(file_.get()) == SQLITE_BUSY) throw std::runtime_error("another process is writing to it");
    throw std::runtime_error(sqlite3_errmsg(file_.get()));
}

}  // namespace Vornholt::Dev
