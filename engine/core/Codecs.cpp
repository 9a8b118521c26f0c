/*
 * Packs and unpacks with zlib, turns bytes into text and back, and makes digests, AES cipher
 * texts, keys and signatures with OpenSSL. Pack, Unpack, RunCipher and DigestOf each serve two
 * public functions, which differ only in what they pass. Binary data travels in std::string, and
 * damaged or unfitting input is answered with a CodecError. C objects are held by a unique_ptr
 * with FreeWith, so they are freed on that way out too.
 */
#include "engine/core/Codecs.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <limits>
#include <vector>

#include <openssl/bio.h>
#include <openssl/ec.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <zlib.h>

namespace
{

// A negative window size makes zlib leave out header and checksum; 16 more than the largest asks
// for the gzip wrapping.
constexpr int kRaw = -MAX_WBITS;
constexpr int kGzip = MAX_WBITS + 16;

// Calls a C function as deleter. For a z_stream it frees only what zlib holds inside; the stream
// itself lies on the stack.
template <auto Free>
struct FreeWith
{
	template <class T>
	void operator()(T* object) const
	{
		Free(object);
	}
};

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

/// zlib counts input in 32 bits, so longer data is handed over in pieces.
void Feed(z_stream& stream, std::string_view& rest)
{
	// A piece must be used up first, or setting next_in would skip its rest.
	if (stream.avail_in != 0)
		return;
	const size_t size = std::min<size_t>(rest.size(), 1u << 30);
	stream.next_in = const_cast<Bytef*>(Bytes(rest));
	stream.avail_in = static_cast<uInt>(size);
	rest.remove_prefix(size);
}

std::string Pack(std::string_view bytes, int format)
{
	z_stream stream{};
	if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, format, 8, Z_DEFAULT_STRATEGY) != Z_OK)
		throw CodecError("Not enough memory to pack data.");
	const std::unique_ptr<z_stream, FreeWith<deflateEnd>> keeper(&stream);
	std::string out;
	std::array<char, 16384> block;
	int state = Z_OK;
	while (state != Z_STREAM_END)
	{
		Feed(stream, bytes);
		stream.next_out = reinterpret_cast<Bytef*>(block.data());
		stream.avail_out = block.size();
		// Z_FINISH is right as soon as the last piece is handed over, and must then be repeated
		// until Z_STREAM_END. Empty input starts with it and still gives a valid stream.
		state = deflate(&stream, bytes.empty() ? Z_FINISH : Z_NO_FLUSH);
		out.append(block.data(), block.size() - stream.avail_out);
	}
	return out;
}

std::string Unpack(std::string_view packed, int format, size_t limit)
{
	z_stream stream{};
	if (inflateInit2(&stream, format) != Z_OK)
		throw CodecError("Not enough memory to unpack data.");
	const std::unique_ptr<z_stream, FreeWith<inflateEnd>> keeper(&stream);
	std::string out;
	std::array<char, 16384> block;
	while (true)
	{
		Feed(stream, packed);
		stream.next_out = reinterpret_cast<Bytef*>(block.data());
		stream.avail_out = block.size();
		// When the input is cut short, zlib makes no progress and returns Z_BUF_ERROR, which
		// throws below instead of looping.
		const int state = inflate(&stream, Z_NO_FLUSH);
		const size_t size = block.size() - stream.avail_out;
		// Checked before appending, and as a subtraction that cannot overflow: with a limit of
		// 100000 and 98304 bytes out, another 1697 are refused.
		if (size > limit - out.size())
			throw CodecError("The packed data holds more than the allowed " + std::to_string(limit) + " bytes.");
		out.append(block.data(), size);
		// A further part begins with 0x1F; other bytes behind the end are ignored. next_in may
		// have left its piece, but the pieces lie in one buffer, so it points at the next byte.
		if (state == Z_STREAM_END)
		{
			// A gzip file may consist of several parts, one behind the other.
			if (format != kGzip || (stream.avail_in == 0 && packed.empty()) || *stream.next_in != 0x1F)
				return out;
			inflateReset(&stream);
		}
		else if (state != Z_OK)
			throw CodecError("The packed data is damaged or ends too early.");
	}
}

const EVP_CIPHER* CipherFor(std::string_view key, std::string_view start)
{
	// OpenSSL takes bare pointers and reads as many bytes as the cipher needs, so the lengths are
	// checked here.
	if (start.size() != 16)
		throw CodecError("An AES start vector has 16 bytes, not " + std::to_string(start.size()) + ".");
	if (key.size() == 16)
		return EVP_aes_128_cbc();
	if (key.size() == 32)
		return EVP_aes_256_cbc();
	throw CodecError("An AES key has 16 or 32 bytes, not " + std::to_string(key.size()) + ".");
}

std::string RunCipher(std::string_view input, std::string_view key, std::string_view start, bool encrypt, bool padded)
{
	if (input.size() > static_cast<size_t>(std::numeric_limits<int>::max()) - 32)
		throw CodecError("The data is too long for one cipher text.");
	const EVP_CIPHER* cipher = CipherFor(key, start);
	const std::unique_ptr<EVP_CIPHER_CTX, FreeWith<EVP_CIPHER_CTX_free>> context(EVP_CIPHER_CTX_new());
	// PKCS7 padding adds 1 to 16 bytes: 16 become 32.
	std::string out(input.size() + 16, '\0');
	int size = 0, last = 0;
	// The final step checks the padding when decrypting; without padding it demands whole blocks
	// of 16 bytes.
	if (!context || !EVP_CipherInit_ex(context.get(), cipher, nullptr, Bytes(key), Bytes(start), encrypt) ||
		!EVP_CIPHER_CTX_set_padding(context.get(), padded) ||
		!EVP_CipherUpdate(context.get(), Bytes(out), &size, Bytes(input), static_cast<int>(input.size())) ||
		!EVP_CipherFinal_ex(context.get(), Bytes(out) + size, &last))
		throw CodecError("The data cannot be decrypted: wrong key, or damaged.");
	out.resize(static_cast<size_t>(size + last));
	return out;
}

std::string DigestOf(eDigest kind, std::string_view bytes)
{
	Digest digest(kind);
	digest.Add(bytes);
	return digest.FinishHex();
}

} // namespace

std::string Gzip(std::string_view bytes) { return Pack(bytes, kGzip); }
std::string Gunzip(std::string_view packed, size_t limit) { return Unpack(packed, kGzip, limit); }
std::string Deflate(std::string_view bytes) { return Pack(bytes, kRaw); }
std::string Inflate(std::string_view packed, size_t limit) { return Unpack(packed, kRaw, limit); }

std::string Hex(std::string_view bytes)
{
	static constexpr char kDigits[] = "0123456789abcdef";
	std::string out;
	out.reserve(bytes.size() * 2);
	// Unsigned, or bytes from 0x80 on would give a negative index. 0xAF becomes "af".
	for (const unsigned char byte : bytes)
	{
		out += kDigits[byte >> 4];
		out += kDigits[byte & 15];
	}
	return out;
}

std::string Base64(std::string_view bytes)
{
	static constexpr char kDigits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
	std::string out;
	out.reserve((bytes.size() + 2) / 3 * 4);
	for (size_t i = 0; i < bytes.size(); i += 3)
	{
		const size_t count = std::min<size_t>(bytes.size() - i, 3);
		uint32_t group = 0;
		// Missing bytes count as 0. One byte gives two digits and two ends: 'M', 77, makes the
		// group 0x4D0000, its digits 19 and 16, and so "TQ==".
		for (size_t k = 0; k < 3; k++)
			group = group << 8 | (k < count ? static_cast<unsigned char>(bytes[i + k]) : 0u);
		for (size_t k = 0; k < 4; k++)
			out += k <= count ? kDigits[group >> (18 - 6 * k) & 63] : '=';
	}
	return out;
}

std::string FromBase64(std::string_view text)
{
	const auto valueOf = [](char c) {
		if (c >= 'A' && c <= 'Z')
			return c - 'A';
		if (c >= 'a' && c <= 'z')
			return c - 'a' + 26;
		if (c >= '0' && c <= '9')
			return c - '0' + 52;
		return c == '+' ? 62 : c == '/' ? 63 : -1;
	};
	std::string out;
	out.reserve(text.size() / 4 * 3);
	uint32_t bits = 0;
	int digits = 0, ends = 0;
	for (const char c : text)
	{
		if (c == ' ' || c == '\n' || c == '\r' || c == '\t')
			continue;
		if (c == '=')
		{
			ends++;
			continue;
		}
		const int value = valueOf(c);
		if (value < 0 || ends > 0)
			throw CodecError("The text is not Base64.");
		bits = bits << 6 | static_cast<uint32_t>(value);
		// Each digit but the first of four completes a byte. For "TQ==" bits is 19, then 19 * 64 +
		// 16 = 1232, shifted by 4: 77, 'M'. Older bits fall away in the cast.
		if (++digits % 4 != 1)
			out += static_cast<char>(bits >> (2 * (3 - (digits - 1) % 4)));
	}
	// "TQ" without its ends is refused, and so is "T===".
	if ((digits + ends) % 4 != 0 || ends > 2)
		throw CodecError("The Base64 text ends too early.");
	return out;
}

std::string Base64Url(std::string_view bytes)
{
	std::string out = Base64(bytes);
	std::replace(out.begin(), out.end(), '+', '-');
	std::replace(out.begin(), out.end(), '/', '_');
	out.resize(std::min(out.find('='), out.size()));
	return out;
}

std::string FromBase64Url(std::string_view text)
{
	std::string plain(text);
	std::replace(plain.begin(), plain.end(), '-', '+');
	std::replace(plain.begin(), plain.end(), '_', '/');
	// 2 characters get two ends, 3 get one, 4 none. 1 gets three, which FromBase64 refuses.
	plain.append((4 - plain.size() % 4) % 4, '=');
	return FromBase64(plain);
}

struct Digest::State
{
	const EVP_MD* kind;
	std::unique_ptr<EVP_MD_CTX, FreeWith<EVP_MD_CTX_free>> context;
};

Digest::Digest(eDigest kind)
	: _state(new State{ kind == eDigest::Md5 ? EVP_md5() : EVP_sha256(),
		  std::unique_ptr<EVP_MD_CTX, FreeWith<EVP_MD_CTX_free>>(EVP_MD_CTX_new()) })
{
	if (!_state->context || !EVP_DigestInit_ex(_state->context.get(), _state->kind, nullptr))
		throw CodecError("This machine does not offer the digest.");
}

Digest::~Digest() = default;

void Digest::Add(std::string_view bytes) { EVP_DigestUpdate(_state->context.get(), bytes.data(), bytes.size()); }

std::string Digest::Finish()
{
	std::string out(EVP_MAX_MD_SIZE, '\0');
	unsigned size = 0;
	EVP_DigestFinal_ex(_state->context.get(), Bytes(out), &size);
	// Ready for the next message: Add may follow at once.
	EVP_DigestInit_ex(_state->context.get(), _state->kind, nullptr);
	out.resize(size);
	return out;
}

std::string Md5(std::string_view bytes) { return DigestOf(eDigest::Md5, bytes); }
std::string Sha256(std::string_view bytes) { return DigestOf(eDigest::Sha256, bytes); }

std::string DigestOfFile(eDigest kind, const std::filesystem::path& path)
{
	std::ifstream file(path, std::ios::binary);
	Digest digest(kind);
	std::vector<char> block(1 << 18);
	while (file)
	{
		file.read(block.data(), static_cast<std::streamsize>(block.size()));
		// The last read is short and sets eof, but its bytes still count.
		digest.Add({ block.data(), static_cast<size_t>(file.gcount()) });
	}
	// Also true for a file that could not be opened: it failed without reaching an end.
	if (!file.eof())
		throw CodecError("Cannot read " + path.string() + ".");
	return digest.FinishHex();
}

std::string EncryptAes(std::string_view plain, std::string_view key, std::string_view start, ePadding padding)
{
	if (padding == ePadding::Pkcs7)
		return RunCipher(plain, key, start, true, true);
	std::string filled(plain);
	// Filled with zeros to whole blocks: 17 bytes become 32, 16 stay. DecryptAes gives these zeros
	// back, so the caller must know the true length.
	filled.resize((plain.size() + 15) / 16 * 16);
	return RunCipher(filled, key, start, true, false);
}

std::string DecryptAes(std::string_view cipher, std::string_view key, std::string_view start, ePadding padding)
{
	return RunCipher(cipher, key, start, false, padding == ePadding::Pkcs7);
}

std::string KeyFromPassword(std::string_view password, std::string_view salt, int rounds, int length)
{
	std::string key(static_cast<size_t>(std::max(length, 0)), '\0');
	if (rounds < 1 ||
		!PKCS5_PBKDF2_HMAC_SHA1(password.data(), static_cast<int>(password.size()), Bytes(salt), static_cast<int>(salt.size()),
			rounds, length, Bytes(key)))
		throw CodecError(
			"No key can be made with " + std::to_string(rounds) + " rounds and " + std::to_string(length) + " bytes.");
	return key;
}

std::string SignP256(std::string_view pemKey, std::string_view message)
{
	const std::unique_ptr<BIO, FreeWith<BIO_free>> pem(BIO_new_mem_buf(pemKey.data(), static_cast<int>(pemKey.size())));
	// Without this, OpenSSL would ask at the terminal for the password of a locked key; now such a
	// key fails.
	const auto noPassword = [](char*, int, int, void*) { return -1; };
	const std::unique_ptr<EVP_PKEY, FreeWith<EVP_PKEY_free>> key(
		PEM_read_bio_PrivateKey(pem.get(), nullptr, noPassword, nullptr));
	if (!key || EVP_PKEY_get_base_id(key.get()) != EVP_PKEY_EC || EVP_PKEY_get_bits(key.get()) != 256)
		throw CodecError("The text holds no private key on the curve P-256.");

	const std::unique_ptr<EVP_MD_CTX, FreeWith<EVP_MD_CTX_free>> context(EVP_MD_CTX_new());
	// A P-256 signature in DER takes at most 72 bytes. size goes in as the room and comes out as
	// the length.
	unsigned char packed[128];
	size_t size = sizeof packed;
	if (!context || !EVP_DigestSignInit(context.get(), nullptr, EVP_sha256(), nullptr, key.get()) ||
		!EVP_DigestSign(context.get(), packed, &size, Bytes(message), message.size()))
		throw CodecError("The message cannot be signed.");

	// d2i moves the pointer it is given, so it gets one of its own.
	const unsigned char* from = packed;
	const std::unique_ptr<ECDSA_SIG, FreeWith<ECDSA_SIG_free>> signature(d2i_ECDSA_SIG(nullptr, &from, static_cast<long>(size)));
	// The result is r and s as 32 bytes each, not DER. A shorter number gets zeros in front, so s
	// always begins at byte 32.
	std::string out(64, '\0');
	if (!signature || BN_bn2binpad(ECDSA_SIG_get0_r(signature.get()), Bytes(out), 32) != 32 ||
		BN_bn2binpad(ECDSA_SIG_get0_s(signature.get()), Bytes(out) + 32, 32) != 32)
		throw CodecError("The message cannot be signed.");
	return out;
}

std::string SecretBytes(int count)
{
	// A negative count is taken as 0.
	std::string out(static_cast<size_t>(std::max(count, 0)), '\0');
	if (RAND_bytes(Bytes(out), static_cast<int>(out.size())) != 1)
		throw CodecError("This machine has no source of secret bytes.");
	return out;
}
