#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

/// Credentials by key, apart from the preferences: those may be reset, damaged or sent to the support without costing
/// an account. This store is a file that only its owner can read; a platform with a key chain derives from it.
/// Main thread only.
class SecretStore {
public:
    static SecretStore& Current();
    /// With nothing, back to an empty store that lives in memory only.
    static void Install(std::unique_ptr<SecretStore> store);

    /// Reads the file, if there is one.
    explicit SecretStore(std::string path = {});
    virtual ~SecretStore() = default;

    /// Empty for an unknown key.
    virtual std::string Get(std::string_view key) const;
    /// Written at once. False when that failed: the secret is then known only until the program ends.
    virtual bool Set(std::string_view key, std::string_view secret);

private:
    const std::string path_;
    std::map<std::string, std::string, std::less<>> secrets_;
};

}  // namespace Engine
