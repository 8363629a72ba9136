#include "foundation/sha256.h"

// The newer interface sets libcrypto up at its first use. That reads the environment, which another thread may be
// changing, and a configuration file.
#define OPENSSL_API_COMPAT 10101
#include <openssl/sha.h>

#include <array>

namespace quirebox {

std::string sha256_hex(std::string_view bytes) {
    SHA256_CTX state;
    SHA256_Init(&state);
    SHA256_Update(&state, bytes.data(), bytes.size());
    std::array<unsigned char, SHA256_DIGEST_LENGTH> digest{};
    SHA256_Final(digest.data(), &state);
    std::string text;
    for (const unsigned char byte : digest) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

}  // namespace quirebox
