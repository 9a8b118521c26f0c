/// Compression, hashes and encryption over bytes held in strings. Everything that unpacks takes a limit: a small download must
/// not be able to fill the memory. Broken input throws a CodecError.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

class CodecError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

inline constexpr size_t kUnpackLimit = 256 << 20;

std::string Gzip(std::string_view bytes);
std::string Gunzip(std::string_view packed, size_t limit = kUnpackLimit);
/// Raw deflate data, without header and checksum.
std::string Deflate(std::string_view bytes);
std::string Inflate(std::string_view packed, size_t limit = kUnpackLimit);

/// Two lower-case hexadecimal digits a byte.
std::string Hex(std::string_view bytes);
std::string Base64(std::string_view bytes);
/// Blanks and line ends between the digits are skipped.
std::string FromBase64(std::string_view text);
/// For addresses: "-" and "_" instead of "+" and "/", and nothing at the end.
std::string Base64Url(std::string_view bytes);
std::string FromBase64Url(std::string_view text);

enum class eDigest
{
	Md5,
	Sha256
};

/// A digest of data that comes in pieces.
class Digest
{
public:
	explicit Digest(eDigest kind);
	~Digest();

	void Add(std::string_view bytes);
	/// The digest of everything added, as bytes; afterwards it starts anew.
	std::string Finish();
	std::string FinishHex() { return Hex(Finish()); }

private:
	struct State;
	std::unique_ptr<State> _state;
};

/// Digests in lower-case hexadecimal.
std::string Md5(std::string_view bytes);
std::string Sha256(std::string_view bytes);
/// Reads a file of any size piece by piece. Throws a CodecError when it cannot be read.
std::string DigestOfFile(eDigest kind, const std::filesystem::path& path);

enum class ePadding
{
	Pkcs7,
	Zeros // fills up with zero bytes; they cannot be told from data, so they stay when decrypting
};

/// AES in CBC mode; a key of 16 bytes makes it AES-128, one of 32 bytes AES-256. The start vector has 16 bytes.
std::string EncryptAes(std::string_view plain, std::string_view key, std::string_view start, ePadding padding = ePadding::Pkcs7);
std::string DecryptAes(std::string_view cipher, std::string_view key, std::string_view start, ePadding padding = ePadding::Pkcs7);

/// PBKDF2 with HMAC-SHA1: makes a key of `length` bytes from a password.
std::string KeyFromPassword(std::string_view password, std::string_view salt, int rounds, int length);

/// Signs with a private key on the curve P-256 and SHA-256. The key is PEM text; the signature is r and s, 32 bytes each.
std::string SignP256(std::string_view pemKey, std::string_view message);

/// Bytes that nobody can foretell, for keys and ids.
std::string SecretBytes(int count);
