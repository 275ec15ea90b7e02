#pragma once

#include <limits>
#include <map>
#include <set>

#include "dev/devlobby/account.h"
#include "dev/devlobby/database.h"

namespace Vornholt::Dev {

/// The accounts, what they have said in private and the matches that run, and the database in which all this outlasts
/// the program: a row for each, written when it has changed.
class AccountStore {
public:
    static constexpr size_t MaxAccounts = 1000;

    /// Begins empty when there is no such file, or with the accounts of a former version's JSON file beside it, which
    /// stays as it is. Throws for what cannot be read, and when another process has it open.
    explicit AccountStore(const std::string& path);
    ~AccountStore();
    AccountStore(const AccountStore&) = delete;

    /// By id.
    const std::map<int64_t, Account>& All() const { return accounts_; }
    /// Null when the token is nobody's.
    const Account* FindByToken(std::string_view token) const;
    const Account* FindByIdentity(const Identity& identity) const;
    const Account& Get(int64_t id) const;
    /// Only what is changed through here reaches the file.
    Account& Edit(int64_t id);
    /// An account with nothing but its id and this token.
    Account& Create(std::string_view token);
    /// With his lines, and out of the lists of all others.
    void Remove(int64_t id);

    /// What an account keeps of its conversations, by number: the oldest first. It is no part of the account, which
    /// must stay small whatever others write.
    using Lines = std::map<int64_t, PrivateLine>;
    const Lines& LinesOf(int64_t accountId) const;
    void AddLine(PrivateLine line);
    PrivateLine& EditLine(int64_t accountId, int64_t number);
    void RemoveLine(int64_t accountId, int64_t number);

    int64_t NewMatchId();
    /// The matches that were not over yet, as the match maker has written them.
    const std::map<int64_t, std::string>& OpenMatches() const { return matches_; }
    void KeepMatch(int64_t id, std::string data);
    void ForgetMatch(int64_t id);

    /// A season of the leaderboards.
    struct Season {
        int64_t Id = 1;
        /// In Unix seconds; 0 before the very first one.
        int64_t Begin = 0;

        static void Fields(auto&& f) {
            f("id", &Season::Id);
            f("begin", &Season::Begin);
        }
    };
    const Season& CurrentSeason() const { return counters_.Season; }
    void BeginSeason(const Season& season);

    /// What was changed before stays, whatever becomes of what follows.
    void BeginChange() { before_.clear(); }
    /// Takes back all changes of accounts since then.
    void UndoChange();

    /// Writes all changes in one transaction. When that fails they stay in memory, and are tried again a second later.
    void Save();

private:
    /// What belongs to no account.
    struct Counters {
        int64_t NextAccountId = 1, NextMatchId = 1;
        AccountStore::Season Season;

        static void Fields(auto&& f) {
            f("nextAccountId", &Counters::NextAccountId);
            f("nextMatchId", &Counters::NextMatchId);
            f("season", &Counters::Season);
        }
    };

    const Account* Find(const std::function<bool(const Account&)>& isWanted) const;
    void Read();
    void BringUpToDate(int64_t revision);
    void TakeOver(const std::string& formerFile);
    void Write();
    /// Without data the row is deleted.
    void WriteRow(const std::string& table, int64_t id, const std::optional<std::string>& data);
    void NoteChange(int64_t id);

    const std::string path_;
    Database database_;
    std::map<int64_t, Account> accounts_;
    std::map<int64_t, Lines> lines_;
    int64_t nextLine_ = 1;
    std::map<int64_t, std::string> matches_;
    Counters counters_;

    /// Accounts as they were at `BeginChange`; none for those that did not exist.
    std::map<int64_t, std::optional<Account>> before_;
    // The rows that are out of date. Lines are named by account and number.
    std::set<int64_t> unsaved_, unsavedMatches_;
    std::set<std::pair<int64_t, int64_t>> unsavedLines_;
    bool areCountersUnsaved_ = false;
    double nextTry_ = -std::numeric_limits<double>::infinity();
};

}  // namespace Vornholt::Dev
