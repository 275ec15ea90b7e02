#pragma once

#include "net/transport/certificate.h"

namespace Vornholt::Net::Test {

/// A self-signed certificate with its key, made anew for each process.
std::shared_ptr<const Certificate> NewCertificate();
/// The same one for the whole process.
std::shared_ptr<const Certificate> ServerCertificate();

}  // namespace Vornholt::Net::Test
