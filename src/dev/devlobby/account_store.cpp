#include "dev/devlobby/account_store.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <utility>

#include "dev/devlobby/tokens.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/services/json.h"
#include "engine/services/private_file.h"

namespace Vornholt::Dev {

namespace {

const Engine::Logger accountLog = Engine::Logger::Get("AccountStore");

constexpr int32_t currentRevision = 1;

}  // namespace

AccountStore::AccountStore(std::string path) : path_(std::move(path)) {
    try {
        if (std::filesystem::exists(path_)) Read();
    } catch (const std::exception& failure) {
        throw std::runtime_error(Engine::Format("The accounts in {0} cannot be read: {1}", path_, failure.what()));
    }
    content_.Revision = currentRevision;
}

AccountStore::~AccountStore() {
    if (changed_) Save();
}

void AccountStore::Read() {
    Engine::FromJson(Engine::ReadFile(path_), content_);
    if (content_.Revision != currentRevision)
        throw std::runtime_error(Engine::Format("its revision is {0}, not {1}", content_.Revision, currentRevision));
}

const Account* AccountStore::FindByToken(std::string_view token) const {
    const auto found = std::ranges::find(content_.Accounts, HashOf(token), &Account::TokenHash);
    return found == content_.Accounts.end() ? nullptr : &*found;
}

const Account& AccountStore::Get(int64_t id) const {
    const auto found = std::ranges::find(content_.Accounts, id, &Account::Id);
    if (found == content_.Accounts.end()) throw std::out_of_range(Engine::Format("There is no account {0}.", id));
    return *found;
}

Account& AccountStore::Edit(int64_t id) {
    changed_ = true;
    return const_cast<Account&>(Get(id));
}

Account& AccountStore::Create(std::string_view token) {
    changed_ = true;
    Account& account = content_.Accounts.emplace_back();
    account.Id = content_.NextAccountId++;
    account.TokenHash = HashOf(token);
    return account;
}

int64_t AccountStore::NewMatchId() {
    changed_ = true;
    return content_.NextMatchId++;
}

void AccountStore::SaveIfDue() {
    if (changed_ && Engine::Clock::Steady() >= lastSave_ + 1) Save();
}

void AccountStore::Save() {
    lastSave_ = Engine::Clock::Steady();
    changed_ = !Engine::ReplacePrivateFile(path_, Engine::ToJson(content_));
    if (changed_)
        accountLog.Error(Engine::Format("The accounts cannot be written to {0}: {1}", path_, std::strerror(errno)));
}

}  // namespace Vornholt::Dev
