#pragma once

#include <limits>

#include "dev/devlobby/account.h"

namespace Vornholt::Dev {

/// The accounts, and the JSON file in which they outlast the program.
class AccountStore {
public:
    static constexpr size_t MaxAccounts = 1000;

    /// Begins empty when there is no such file. Throws for one that cannot be read, and leaves it as it is.
    explicit AccountStore(std::string path);
    ~AccountStore();
    AccountStore(const AccountStore&) = delete;

    const std::vector<Account>& All() const { return content_.Accounts; }
    /// Null when the token is nobody's.
    const Account* FindByToken(std::string_view token) const;
    const Account& Get(int64_t id) const;
    /// Only what is changed through here reaches the file. The reference is good until the next `Create`.
    Account& Edit(int64_t id);
    /// An account with nothing but its id and this token.
    Account& Create(std::string_view token);
    int64_t NewMatchId();

    /// Writes changes, at most once a second.
    void SaveIfDue();

private:
    struct Content {
        /// Of the file's format.
        int32_t Revision = 0;
        int64_t NextAccountId = 1, NextMatchId = 1;
        std::vector<Account> Accounts;

        static void Fields(auto&& f) {
            f("revision", &Content::Revision);
            f("nextAccountId", &Content::NextAccountId);
            f("nextMatchId", &Content::NextMatchId);
            f("accounts", &Content::Accounts);
        }
    };

    void Read();
    void Save();

    const std::string path_;
    Content content_;
    bool changed_ = false;
    double lastSave_ = -std::numeric_limits<double>::infinity();
};

}  // namespace Vornholt::Dev
