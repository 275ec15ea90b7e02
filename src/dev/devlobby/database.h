#pragma once

#include <cstdio>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

namespace Vornholt::Dev {

/// An SQLite file of which only one program at a time can be the owner. Its user's other programs may read it
/// meanwhile: that is how it is backed up. Errors are thrown.
class Database {
public:
    using Value = std::variant<int64_t, std::string_view>;

    /// The row that a query has reached. Columns count from 0.
    class Row {
    public:
        explicit Row(sqlite3_stmt* statement) : statement_(statement) {}
        int64_t Number(int column) const;
        /// Good until the next row.
        std::string_view Text(int column) const;

    private:
        sqlite3_stmt* statement_;
    };

    /// Makes a missing file, and waits for nobody: throws when it has an owner.
    explicit Database(const std::string& path);

    /// Runs one statement, with these values in the places of its question marks.
    void Run(const char* statement, std::initializer_list<Value> values = {},
             const std::function<void(const Row&)>& onRow = {});
    /// Either all that `changes` does is written, or nothing.
    void InOneTransaction(const std::function<void()>& changes);

private:
    [[noreturn]] void Fail() const;

    std::unique_ptr<std::FILE, int (*)(std::FILE*)> lock_;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> file_;
};

}  // namespace Vornholt::Dev
