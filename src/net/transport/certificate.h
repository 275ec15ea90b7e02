#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

struct ssl_ctx_st;
struct ssl_st;

namespace Vornholt::Net {

enum class TlsSide { Client, Server };

/// An X.509 certificate: the server's own with its private key, or the one a client expects its server to show.
class Certificate {
public:
    /// PEM or DER; with a private key (PEM) for a server. Throws for anything else.
    explicit Certificate(std::span<const uint8_t> certificate, const std::string& privateKey = {});
    Certificate(const Certificate&) = delete;

    static std::shared_ptr<const Certificate> Load(const std::string& certificateFile, const std::string& keyFile = {});

    const std::vector<uint8_t>& Raw() const { return raw_; }

    /// A new TLS session: a client accepts exactly this certificate and checks nothing else, a server shows it and asks
    /// for none. The certificate must outlive the session, which belongs to the caller.
    ssl_st* NewSession(TlsSide side) const;

private:
    std::vector<uint8_t> raw_;
    std::shared_ptr<ssl_ctx_st> context_;
};

}  // namespace Vornholt::Net
