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

/// The revision of the tables. A database of another revision is left alone.
constexpr int64_t revision = 1;

constexpr const char* tables[] = {
    // The two texts that people search by; SQLite reads them from the record.
    "CREATE TABLE accounts (id INTEGER PRIMARY KEY, data TEXT NOT NULL,"
    " name TEXT AS (data ->> 'prefix' || '.' || (data ->> 'suffix')), tokenHash TEXT AS (data ->> 'tokenHash'))",
    "CREATE TABLE counters (id INTEGER PRIMARY KEY CHECK (id = 1), data TEXT NOT NULL)",
    "PRAGMA user_version = 1",
};

/// The JSON file that held everything before there was a database.
struct FormerFile {
    int32_t Revision = 0;
    int64_t NextAccountId = 1, NextMatchId = 1;
    std::vector<Account> Accounts;

    static void Fields(auto&& f) {
        f("revision", &FormerFile::Revision);
        f("nextAccountId", &FormerFile::NextAccountId);
        f("nextMatchId", &FormerFile::NextMatchId);
        f("accounts", &FormerFile::Accounts);
    }
};

}  // namespace

AccountStore::AccountStore(const std::string& path) try : path_(path), database_(path) {
    Read();
} catch (const std::exception& failure) {
    throw std::runtime_error(Format("The accounts in {0} cannot be read: {1}", path, failure.what()));
}

AccountStore::~AccountStore() {
    nextTry_ = -std::numeric_limits<double>::infinity();
    Save();
}

void AccountStore::Read() {
    int64_t found = 0, tableCount = 0;
    database_.Run("PRAGMA user_version", {}, [&](const auto& row) { found = row.Number(0); });
    database_.Run("SELECT count(*) FROM sqlite_master", {}, [&](const auto& row) { tableCount = row.Number(0); });
    if (tableCount == 0) {
        database_.InOneTransaction([&] {
            for (const char* statement : tables) database_.Run(statement);
            const std::string former = std::filesystem::path(path_).replace_extension("json");
            if (former != path_ && std::filesystem::exists(former)) TakeOver(former);
            Write();
        });
        return;
    }
    if (found != revision) throw std::runtime_error(Format("its revision is {0}, not {1}", found, revision));
    database_.Run("SELECT data FROM counters", {}, [&](const auto& row) { Engine::FromJson(row.Text(0), counters_); });
    database_.Run("SELECT id, data FROM accounts", {},
                  [&](const auto& row) { Engine::FromJson(row.Text(1), accounts_[row.Number(0)]); });
}

void AccountStore::TakeOver(const std::string& formerFile) {
    FormerFile former;
    Engine::FromJson(Engine::ReadFile(formerFile), former);
    if (former.Revision != 1) throw std::runtime_error(formerFile + " is no file of accounts");
    counters_ = {.NextAccountId = former.NextAccountId, .NextMatchId = former.NextMatchId, .Season = {}};
    for (Account& account : former.Accounts) {
        // All tanks were free then. Whoever has driven one keeps it.
        for (const AccountTank& tank : account.Tanks)
            if (tank.IsOwned || tank.Experience.Level > 0 || tank.Experience.Points > 0) account.AddTank(tank.Id);
        unsaved_.insert(account.Id);
        accounts_[account.Id] = std::move(account);
    }
    accountLog.Info(Format("{0} accounts were taken over from {1}.", accounts_.size(), formerFile));
}

const Account* AccountStore::FindByToken(std::string_view token) const {
    return Find([hash = HashOf(token)](const Account& account) { return account.TokenHash == hash; });
}

const Account* AccountStore::FindByIdentity(const Identity& identity) const {
    return Find([&](const Account& account) { return std::ranges::count(account.Identities, identity) > 0; });
}

const Account* AccountStore::Find(const std::function<bool(const Account&)>& isWanted) const {
    const auto found = std::ranges::find_if(accounts_, [&](const auto& entry) { return isWanted(entry.second); });
    return found == accounts_.end() ? nullptr : &found->second;
}

const Account& AccountStore::Get(int64_t id) const {
    const auto found = accounts_.find(id);
    if (found == accounts_.end()) throw std::out_of_range(Format("There is no account {0}.", id));
    return found->second;
}

Account& AccountStore::Edit(int64_t id) {
    Get(id);
    NoteChange(id);
    return accounts_[id];
}

Account& AccountStore::Create(std::string_view token) {
    const int64_t id = counters_.NextAccountId++;
    NoteChange(id);
    Account& account = accounts_[id];
    account.Id = id;
    account.TokenHash = HashOf(token);
    account.CreatedAt = UnixNow();
    return account;
}

void AccountStore::Remove(int64_t id) {
    NoteChange(id);
    accounts_.erase(id);
}

int64_t AccountStore::NewMatchId() {
    areCountersUnsaved_ = true;
    return counters_.NextMatchId++;
}

void AccountStore::BeginSeason(const Season& season) {
    areCountersUnsaved_ = true;
    counters_.Season = season;
}

void AccountStore::NoteChange(int64_t id) {
    unsaved_.insert(id);
    if (before_.contains(id)) return;
    const auto found = accounts_.find(id);
    before_[id] = found == accounts_.end() ? std::nullopt : std::optional(found->second);
}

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
    if ((unsaved_.empty() && !areCountersUnsaved_) || Engine::Clock::Steady() < nextTry_) return;
    try {
        database_.InOneTransaction([this] { Write(); });
        unsaved_.clear();
        areCountersUnsaved_ = false;
    } catch (const std::exception& failure) {
        nextTry_ = Engine::Clock::Steady() + 1;
        accountLog.Error("The accounts cannot be written to " + path_, failure);
    }
}

void AccountStore::Write() {
    database_.Run("REPLACE INTO counters VALUES (1, ?)", {Engine::ToJson(counters_)});
    for (const int64_t id : unsaved_) {
        const auto found = accounts_.find(id);
        if (found == accounts_.end()) {
            database_.Run("DELETE FROM accounts WHERE id = ?", {id});
        } else {
            database_.Run("REPLACE INTO accounts (id, data) VALUES (?, ?)", {id, Engine::ToJson(found->second)});
        }
    }
}

}  // namespace Vornholt::Dev
