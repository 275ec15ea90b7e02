/*
 * Holds accounts, private lines, open matches and counters in memory and mirrors them in an SQLite
 * database as JSON records. The constructor brings the tables up to date and reads them whole;
 * after that, lookups use the maps alone. Methods that change something note the row as out of
 * date, and `Save` writes the noted rows in one transaction, deleting those whose entry is gone.
 * For accounts, `NoteChange` also copies the state before the first change since `BeginChange`,
 * which `UndoChange` restores, so it has to run before the change is made.
 */
#include "dev/devlobby/account_store.h"

#include <algorithm>
#include <filesystem>

#include "dev/devlobby/tokens.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/services/json.h"

namespace Vornholt::Dev {

namespace {

using Engine::Format;

const Engine::Logger accountLog = Engine::Logger::Get("AccountStore");

/// What brings an empty database to its first revision, that one to the second, and so on.
const std::vector<const char*> revisions[] = {
    {
        // The two texts that people search by; SQLite reads them from the record.
        "CREATE TABLE accounts (id INTEGER PRIMARY KEY, data TEXT NOT NULL,"
        " name TEXT AS (data ->> 'prefix' || '.' || (data ->> 'suffix')), tokenHash TEXT AS (data ->> 'tokenHash'))",
        "CREATE TABLE counters (id INTEGER PRIMARY KEY CHECK (id = 1), data TEXT NOT NULL)",
    },
    {
        "CREATE TABLE lines (id INTEGER PRIMARY KEY, data TEXT NOT NULL)",
        "INSERT INTO lines (data) SELECT json_insert(line.value, '$.account', accounts.id)"
        " FROM accounts, json_each(accounts.data, '$.privateLines') AS line ORDER BY accounts.id, line.id",
        "UPDATE accounts SET data = json_remove(data, '$.privateLines')",
        "CREATE TABLE matches (id INTEGER PRIMARY KEY, data TEXT NOT NULL)",
    },
};
constexpr int64_t latestRevision = std::size(revisions);

}  // namespace

// The handler covers the member initializers too, and so a failure to open the database. By then
// the members are destroyed, which is why it uses the parameter `path` and not `path_`.
AccountStore::AccountStore(const std::string& path) try : path_(path), database_(path) {
    Read();
} catch (const std::exception& failure) {
    throw std::runtime_error(Format("The accounts in {0} cannot be read: {1}", path, failure.what()));
}

// Lifts the wait that follows a failed attempt; otherwise `Save` could return at once and the last
// changes would be lost.
AccountStore::~AccountStore() {
    nextTry_ = -std::numeric_limits<double>::infinity();
    Save();
}

void AccountStore::Read() {
    int64_t revision = 0, tableCount = 0;
    database_.Run("PRAGMA user_version", {}, [&](const auto& row) { revision = row.Number(0); });
    database_.Run("SELECT count(*) FROM sqlite_master", {}, [&](const auto& row) { tableCount = row.Number(0); });
    // SQLite reports revision 0 for a new file, so 0 must go with no tables and a higher number
    // with some. A database of some other program, with tables but no revision, is refused here
    // before anything is written.
    if (revision > latestRevision || (revision == 0) != (tableCount == 0))
        throw std::runtime_error(Format("its revision is {0}, not {1}", revision, latestRevision));
    if (revision < latestRevision) database_.InOneTransaction([&] { BringUpToDate(revision); });

    database_.Run("SELECT data FROM counters", {}, [&](const auto& row) { Engine::FromJson(row.Text(0), counters_); });
    database_.Run("SELECT id, data FROM accounts", {},
                  [&](const auto& row) { Engine::FromJson(row.Text(1), accounts_[row.Number(0)]); });
    database_.Run("SELECT id, data FROM lines ORDER BY id", {}, [&](const auto& row) {
        PrivateLine line;
        Engine::FromJson(row.Text(1), line);
        nextLine_ = row.Number(0) + 1;
        lines_[line.AccountId][row.Number(0)] = std::move(line);
    });
    database_.Run("SELECT id, data FROM matches", {}, [&](const auto& row) { matches_[row.Number(0)] = row.Text(1); });
}

void AccountStore::BringUpToDate(int64_t revision) {
    const std::string former = std::filesystem::path(path_).replace_extension("json");
    for (int64_t next = revision; next < latestRevision; ++next) {
        for (const char* statement : revisions[next]) database_.Run(statement);
        // Has to happen between the first two steps: the first creates the table of accounts, and
        // the second moves the `privateLines` of the records taken over into a table of their own.
        // A database that itself ends in .json would be its own former file, hence the comparison
        // with `path_`.
        if (next == 0 && former != path_ && std::filesystem::exists(former)) TakeOver(former);
    }
    database_.Run(Format("PRAGMA user_version = {0}", latestRevision).c_str());
}

void AccountStore::TakeOver(const std::string& formerFile) {
    const std::string text = Engine::ReadFile(formerFile);
    database_.Run("SELECT ? ->> 'revision'", {text}, [&](const auto& row) {
        if (row.Number(0) != 1) throw std::runtime_error(formerFile + " is no file of accounts");
    });
    database_.Run("INSERT INTO counters VALUES (1, json_remove(?, '$.accounts'))", {text});
    // All tanks were free then. Whoever has driven one keeps it.
    database_.Run("SELECT value FROM json_each(?, '$.accounts')", {text}, [&](const auto& row) {
        Account account;
        Engine::FromJson(row.Text(0), account);
        for (const AccountTank& tank : std::vector(account.Tanks))
            if (tank.IsOwned || tank.Experience.Level > 0 || tank.Experience.Points > 0) account.AddTank(tank.Id);
        // `json_patch` lays the account's present fields over the old record. What `Account` does
        // not write survives, such as `privateLines`, which the next step still needs.
        database_.Run("INSERT INTO accounts (id, data) VALUES (?, json_patch(?, ?))",
                      {account.Id, row.Text(0), Engine::ToJson(account)});
    });
    accountLog.Info("The accounts were taken over from " + formerFile);
}

const Account* AccountStore::FindByToken(std::string_view token) const {
    return Find([hash = HashOf(token)](const Account& account) { return account.TokenHash == hash; });
}

const Account* AccountStore::FindByIdentity(const Identity& identity) const {
    return Find([&](const Account& account) { return std::ranges::count(account.Identities, identity) > 0; });
}

// Goes by ascending id and stops at the first match. The pointer leads into the map and holds
// until that account is erased; adding others does not move it.
const Account* AccountStore::Find(const std::function<bool(const Account&)>& isWanted) const {
    const auto found = std::ranges::find_if(accounts_, [&](const auto& entry) { return isWanted(entry.second); });
    return found == accounts_.end() ? nullptr : &found->second;
}

const Account& AccountStore::Get(int64_t id) const {
    const auto found = accounts_.find(id);
    if (found == accounts_.end()) throw std::out_of_range(Format("There is no account {0}.", id));
    return found->second;
}

// `Get` comes first for its exception: with an unknown id, `accounts_[id]` would create an empty
// account.
Account& AccountStore::Edit(int64_t id) {
    Get(id);
    NoteChange(id);
    return accounts_[id];
}

// Noted before the entry exists, the id is remembered as that of no account, so `UndoChange`
// erases it again; the number stays used up. The counter needs no flag, because an unsaved account
// makes `Write` run, and that includes the counters.
Account& AccountStore::Create(std::string_view token) {
    const int64_t id = counters_.NextAccountId++;
    NoteChange(id);
    Account& account = accounts_[id];
    account.Id = id;
    account.TokenHash = HashOf(token);
    account.CreatedAt = UnixNow();
    return account;
}

// The line numbers are noted before the lines go, or `Write` would not know which rows to delete.
// `Edit` adds no entry to `accounts_` here, so the loop over it stays valid, and accounts that do
// not list this one are spared a rewrite.
void AccountStore::Remove(int64_t id) {
    NoteChange(id);
    accounts_.erase(id);
    for (const auto& [number, line] : LinesOf(id)) unsavedLines_.emplace(id, number);
    lines_.erase(id);
    for (const auto& [otherId, other] : accounts_) {
        for (const auto list : {&Account::Friends, &Account::Ignored, &Account::FriendRequests})
            if (std::ranges::count(other.*list, id) > 0) std::erase(Edit(otherId).*list, id);
    }
}

const AccountStore::Lines& AccountStore::LinesOf(int64_t accountId) const {
    static const Lines none;
    const auto found = lines_.find(accountId);
    return found == lines_.end() ? none : found->second;
}

// `std::move` is a mere cast; the contents move in the assignment, after `AccountId` has been
// read.
void AccountStore::AddLine(PrivateLine line) { EditLine(line.AccountId, nextLine_++) = std::move(line); }

PrivateLine& AccountStore::EditLine(int64_t accountId, int64_t number) {
    unsavedLines_.emplace(accountId, number);
    return lines_[accountId][number];
}

void AccountStore::RemoveLine(int64_t accountId, int64_t number) {
    unsavedLines_.emplace(accountId, number);
    lines_[accountId].erase(number);
}

void AccountStore::KeepMatch(int64_t id, std::string data) {
    unsavedMatches_.insert(id);
    matches_[id] = std::move(data);
}

void AccountStore::ForgetMatch(int64_t id) {
    unsavedMatches_.insert(id);
    matches_.erase(id);
}

int64_t AccountStore::NewMatchId() {
    areCountersUnsaved_ = true;
    return counters_.NextMatchId++;
}

void AccountStore::BeginSeason(const Season& season) {
    areCountersUnsaved_ = true;
    counters_.Season = season;
}

// The id is marked even when a copy exists, since a `Save` in between may have cleared the mark.
// The copy is taken once: after two edits, `UndoChange` goes back to the state before the first.
void AccountStore::NoteChange(int64_t id) {
    unsaved_.insert(id);
    if (before_.contains(id)) return;
    const auto found = accounts_.find(id);
    before_[id] = found == accounts_.end() ? std::nullopt : std::optional(found->second);
}

// Leaves the ids in `unsaved_`, so that the restored state overwrites what a `Save` in the
// meantime may have put into the file.
void AccountStore::UndoChange() {
    for (auto& [id, account] : before_) {
        if (account) {
            accounts_[id] = std::move(*account);
        } else {
            accounts_.erase(id);
        }
    }
    before_.clear();
}

void AccountStore::Save() {
    const bool isUpToDate =
        unsaved_.empty() && unsavedLines_.empty() && unsavedMatches_.empty() && !areCountersUnsaved_;
    if (isUpToDate || Engine::Clock::Steady() < nextTry_) return;
    try {
        database_.InOneTransaction([this] { Write(); });
        // Reached when the transaction has succeeded; after a failure the marks stay, and the next
        // attempt covers the same rows.
        unsaved_.clear();
        unsavedLines_.clear();
        unsavedMatches_.clear();
        areCountersUnsaved_ = false;
    } catch (const std::exception& failure) {
        nextTry_ = Engine::Clock::Steady() + 1;
        accountLog.Error("The accounts cannot be written to " + path_, failure);
    }
}

void AccountStore::Write() {
    WriteRow("counters", 1, Engine::ToJson(counters_));
    for (const int64_t id : unsaved_) {
        const auto found = accounts_.find(id);
        WriteRow("accounts", id,
                 found == accounts_.end() ? std::nullopt : std::optional(Engine::ToJson(found->second)));
    }
    for (const auto& [accountId, number] : unsavedLines_) {
        const auto found = LinesOf(accountId).find(number);
        const bool isKept = found != LinesOf(accountId).end();
        WriteRow("lines", number, isKept ? std::optional(Engine::ToJson(found->second)) : std::nullopt);
    }
    for (const int64_t id : unsavedMatches_) {
        const auto found = matches_.find(id);
        WriteRow("matches", id, found == matches_.end() ? std::nullopt : std::optional(found->second));
    }
}

// SQLite cannot bind a table name, so it is joined to the text; the callers pass fixed names.
void AccountStore::WriteRow(const std::string& table, int64_t id, const std::optional<std::string>& data) {
    if (data) {
        database_.Run(("REPLACE INTO " + table + " (id, data) VALUES (?, ?)").c_str(), {id, *data});
    } else {
        database_.Run(("DELETE FROM " + table + " WHERE id = ?").c_str(), {id});
    }
}

}  // namespace Vornholt::Dev
