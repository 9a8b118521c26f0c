/*
 * Seals a text as a mark followed by Base64 of a start value and the AES encryption of a SHA-256
 * digest plus the text. Open takes these layers off in reverse and compares the digest, so that a
 * wrong key or a changed text gives no result. Both get the key from Key, which loads or makes it
 * on first use and then keeps it in memory.
 */
#include "game/base/Secrets.h"

#include "engine/core/Codecs.h"
#include "engine/core/Log.h"

#include <filesystem>
#include <fstream>
#include <iterator>

#include <fcntl.h>
#include <unistd.h>

static constexpr std::string_view kMark = "sealed:";
static constexpr int kKeySize = 32;
static constexpr int kStartSize = 16;
static constexpr size_t kCheckSize = 32;

static std::string ReadKey(const std::filesystem::path& file)
{
	std::ifstream in(file, std::ios::binary);
	return std::string(std::istreambuf_iterator<char>(in), {});
}

/// The file gets its rights before its content, so nobody else can read the key at any moment.
static bool WriteKey(const std::filesystem::path& file, const std::string& key)
{
	std::error_code ignored;
	std::filesystem::create_directories(file.parent_path(), ignored);
	// O_EXCL refuses a file that exists, so an old key has to go first; the new file then starts
	// with the rights given below.
	std::filesystem::remove(file, ignored);
	const int out = open(file.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
	if (out < 0)
		return false;
	const bool written = write(out, key.data(), key.size()) == static_cast<ssize_t>(key.size()) && fsync(out) == 0;
	close(out);
	return written;
}

const std::string& Secrets::Key()
{
	if (_key.empty() && !_keyFile.empty())
		_key = ReadKey(_keyFile);
	// A missing, cut or overlong key file fails this size check and is replaced, after which texts
	// sealed with an older key no longer open.
	if (_key.size() == kKeySize)
		return _key;
	_key = SecretBytes(kKeySize);
	if (!_keyFile.empty() && !WriteKey(_keyFile, _key))
		Log::Warning("The key for saved logins cannot be written to " + _keyFile + ": they will be forgotten.");
	return _key;
}

bool Secrets::IsSealed(std::string_view text) { return text.starts_with(kMark); }

std::string Secrets::Seal(std::string_view plain)
{
	const std::string start = SecretBytes(kStartSize);
	Digest check(eDigest::Sha256);
	check.Add(plain);
	return std::string(kMark) + Base64(start + EncryptAes(check.Finish() + std::string(plain), Key(), start));
}

std::optional<std::string> Secrets::Open(std::string_view sealed)
{
	if (!IsSealed(sealed))
		return std::nullopt;
	try
	{
		const std::string bytes = FromBase64(sealed.substr(kMark.size()));
		if (bytes.size() <= kStartSize)
			return std::nullopt;
		const std::string_view all = bytes;
		const std::string opened = DecryptAes(all.substr(kStartSize), Key(), all.substr(0, kStartSize));
		// An empty text still leaves the 32 bytes of its digest, so exactly kCheckSize is valid
		// and opens as an empty string.
		if (opened.size() < kCheckSize)
			return std::nullopt;
		Digest check(eDigest::Sha256);
		check.Add(std::string_view(opened).substr(kCheckSize));
		if (check.Finish() != opened.substr(0, kCheckSize))
			return std::nullopt;
		return opened.substr(kCheckSize);
	}
	catch (const CodecError&)
	{
		return std::nullopt;
	}
}
