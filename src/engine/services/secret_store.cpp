/*
 * Keeps secrets in a map that is read from a JSON file once, at construction, and written back
 * whole at every Set. One installed store serves the process, and Current makes one in memory when
 * there is none.
 */
#include "engine/services/secret_store.h"

#include <cerrno>
#include <cstring>
#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/core/log.h"
#include "engine/services/private_file.h"

namespace Engine {

namespace {

const Logger secretsLog = Logger::Get("SecretStore");

std::unique_ptr<SecretStore> installed;

}  // namespace

SecretStore& SecretStore::Current() {
    if (!installed) installed = std::make_unique<SecretStore>();
    return *installed;
}

// The former store is destroyed here, and references that Current gave to it end with it.
void SecretStore::Install(std::unique_ptr<SecretStore> store) { installed = std::move(store); }

SecretStore::SecretStore(std::string path) : path_(std::move(path)) {
    std::ifstream file(path_);
    if (!file) return;
    // Without exceptions: the parser's message would quote the file into the log.
    const auto json = nlohmann::json::parse(file, nullptr, false);
    if (!json.is_object()) {
        secretsLog.Error("The secrets in " + path_ + " are damaged and start anew.");
        return;
    }
    // Members that are not texts are skipped, and the next Set writes the file without them.
    for (const auto& [key, secret] : json.items())
        if (secret.is_string()) secrets_[key] = secret.get<std::string>();
}

std::string SecretStore::Get(std::string_view key) const {
    const auto found = secrets_.find(key);
    return found != secrets_.end() ? found->second : "";
}

bool SecretStore::Set(std::string_view key, std::string_view secret) {
    secrets_[std::string(key)] = secret;
    const std::string text = nlohmann::json(secrets_).dump(2, ' ', false, nlohmann::json::error_handler_t::replace);
    // The map has the new secret already, so Get returns it even after a failed write.
    if (path_.empty() || ReplacePrivateFile(path_, text)) return true;
    secretsLog.Error("The secrets cannot be written to " + path_ + ": " + std::strerror(errno));
    return false;
}

}  // namespace Engine
