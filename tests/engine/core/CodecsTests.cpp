/*
 * Checks packing, digests, Base64, AES, key derivation and signing in two ways: against known
 * results, and by turning data there and back. Known results matter because a pair of functions
 * with the same mistake would still agree with each other. Refused input has to end in a
 * CodecError. FromHex and Noise supply the data.
 */
#include "engine/core/Codecs.h"

#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <fstream>

#include <openssl/ec.h>
#include <openssl/evp.h>
#include <openssl/pem.h>

namespace
{

// Takes two digits at a time, so the text needs an even length. std::stoi throws if a pair does
// not start with a hex digit.
std::string FromHex(std::string_view text)
{
	std::string out;
	for (size_t i = 0; i < text.size(); i += 2)
		out += static_cast<char>(std::stoi(std::string(text.substr(i, 2)), nullptr, 16));
	return out;
}

// The same size gives the same bytes on every run, so failures can be repeated, and a shorter
// result is the beginning of a longer one. Byte 1, for example, is the low byte of 2654435761 >>
// 13, which is 0xBB.
std::string Noise(size_t size)
{
	std::string out;
	for (size_t i = 0; i < size; i++)
		out += static_cast<char>(i * i * 2654435761u >> 13);
	return out;
}

} // namespace

TEST(Codecs, PackedThereAndBack)
{
	// Empty data, text beyond ASCII, data larger than a typical buffer, and a megabyte that
	// shrinks to almost nothing.
	for (const std::string& data : { std::string(), std::string("한글 text"), Noise(200000), std::string(1 << 20, 'a') })
	{
		EXPECT_EQ(Gunzip(Gzip(data)), data);
		EXPECT_EQ(Inflate(Deflate(data)), data);
	}
	EXPECT_EQ(Gunzip(Gzip("one") + Gzip("two")), "onetwo") << "gzip files may be joined";
	// The two bytes that every gzip file begins with.
	EXPECT_EQ(Gzip("x").substr(0, 2), "\x1F\x8B");
}

TEST(Codecs, DamagedOrHugePackagesAreRefused)
{
	const std::string packed = Gzip(Noise(5000));
	EXPECT_THROW(Gunzip(packed.substr(0, packed.size() / 2)), CodecError);
	// Empty input is an error, although empty data can be packed: its package still has a header
	// and an end.
	EXPECT_THROW(Gunzip(""), CodecError);
	EXPECT_THROW(Gunzip("not packed at all"), CodecError);
	std::string spoiled = packed;
	// One changed byte in the middle leaves header and size as they were, so it has to be found
	// while unpacking or by the checksum.
	spoiled[packed.size() / 2] ^= 0x55;
	EXPECT_THROW(Gunzip(spoiled), CodecError);
	// Inflate does not accept the gzip wrapping; the two formats are kept apart.
	EXPECT_THROW(Inflate(packed), CodecError);

	// Ten megabytes of zeros pack into less than 20000 bytes, so the size of a package says little
	// about what comes out. The limit has to apply to the output.
	const std::string bomb = Deflate(std::string(10 << 20, '\0'));
	EXPECT_LT(bomb.size(), 20000u);
	EXPECT_THROW(Inflate(bomb, 1 << 20), CodecError);
	EXPECT_EQ(Inflate(bomb, 10 << 20).size(), 10u << 20) << "exactly the limit is allowed";
}

TEST(Codecs, DigestsAreTheStandardOnes)
{
	EXPECT_EQ(Md5(""), "d41d8cd98f00b204e9800998ecf8427e");
	EXPECT_EQ(Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
	EXPECT_EQ(Sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");

	const TempFolder folder;
	// An odd size, so that reading the file in blocks of an even size ends with a partly filled
	// one.
	const std::string data = Noise(700001);
	// The stream is a temporary: it is closed at the end of this statement, so the file is
	// complete before it is read below.
	std::ofstream(folder / "large", std::ios::binary) << data;
	EXPECT_EQ(DigestOfFile(eDigest::Sha256, folder / "large"), Sha256(data));
	EXPECT_THROW(DigestOfFile(eDigest::Md5, folder / "none"), CodecError);
	Digest digest(eDigest::Md5);
	digest.Add("a");
	digest.Add("bc");
	EXPECT_EQ(digest.FinishHex(), Md5("abc"));
	EXPECT_EQ(digest.FinishHex(), Md5("")) << "starts anew";
}

TEST(Codecs, Base64)
{
	struct Case
	{
		const char* plain;
		const char* text;
		const char* url;
	};
	const Case cases[] = {
		{ "", "", "" },
		{ "f", "Zg==", "Zg" },
		{ "fo", "Zm8=", "Zm8" },
		{ "foo", "Zm9v", "Zm9v" },
		{ "\xFB\xFF\xFE", "+//+", "-__-" },
	};
	for (const Case& c : cases)
	{
		EXPECT_EQ(Base64(c.plain), c.text);
		EXPECT_EQ(FromBase64(c.text), c.plain);
		EXPECT_EQ(Base64Url(c.plain), c.url);
		EXPECT_EQ(FromBase64Url(c.url), c.plain);
	}
	// White space is skipped anywhere, even between the two padding signs.
	EXPECT_EQ(FromBase64(" Zm9v\r\nZg= ="), "foof");
	// FromBase64 insists on complete padding, at the end only; the form for URLs does without it.
	for (const char* text : { "Z", "Zg", "Zg=", "Zg==Zg==", "Z===", "Zm9*", "====" })
		EXPECT_THROW(FromBase64(text), CodecError) << text;
	EXPECT_EQ(FromBase64(Base64(Noise(1000))), Noise(1000));
}

TEST(Codecs, AesMatchesThePublishedExamples)
{
	const std::string start = FromHex("000102030405060708090a0b0c0d0e0f"), plain = FromHex("6bc1bee22e409f96e93d7e117393172a");
	const std::string shortKey = FromHex("2b7e151628aed2a6abf7158809cf4f3c");
	const std::string longKey = FromHex("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4");
	// With zero padding a full block of 16 bytes gets nothing added, so the result is exactly one
	// block and can be compared with the example.
	EXPECT_EQ(Hex(EncryptAes(plain, shortKey, start, ePadding::Zeros)), "7649abac8119b246cee98e9b12e9197d");
	EXPECT_EQ(Hex(EncryptAes(plain, longKey, start, ePadding::Zeros)), "f58c4c04d6e5f1ba779eabfb5f7bfbd6");

	for (const std::string& key : { shortKey, longKey })
		for (const size_t size : { 0u, 1u, 16u, 1000u })
		{
			const std::string data = Noise(size);
			EXPECT_EQ(DecryptAes(EncryptAes(data, key, start), key, start), data);
			const std::string zeros = DecryptAes(EncryptAes(data, key, start, ePadding::Zeros), key, start, ePadding::Zeros);
			// Zero padding cannot be told from data, so it stays after decrypting: 1 byte comes
			// back as 16, 1000 as 1008, and 0 as 0. The default padding above gives the exact size
			// back.
			EXPECT_EQ(zeros.size(), (size + 15) / 16 * 16);
			EXPECT_EQ(zeros.substr(0, size), data);
		}
	// Keys and start blocks of a wrong length are refused, not filled up or cut.
	EXPECT_THROW(EncryptAes(plain, "short", start), CodecError);
	EXPECT_THROW(EncryptAes(plain, shortKey, "short"), CodecError);
	EXPECT_THROW(DecryptAes("not whole blocks", shortKey, start), CodecError);
	EXPECT_THROW(DecryptAes(EncryptAes(plain, shortKey, start), longKey, start), CodecError) << "a wrong key is noticed";
}

TEST(Codecs, KeysFromPasswords)
{
	// PBKDF2 with HMAC-SHA1. The last two arguments are the rounds and the size in bytes, so 20
	// gives 40 hex digits. Zero rounds are refused.
	EXPECT_EQ(Hex(KeyFromPassword("password", "salt", 1, 20)), "0c0420aeb2698345cf5eac70bf2d83c965ad8ee6");
	EXPECT_EQ(Hex(KeyFromPassword("password", "salt", 4096, 20)), "4b26e5f19ecd8cad1b1bff6b7839d8b12183b633");
	EXPECT_THROW(KeyFromPassword("password", "salt", 0, 20), CodecError);
}

TEST(Codecs, SignatureIsAcceptedByItsPublicKey)
{
	EVP_PKEY* key = EVP_EC_gen("P-256");
	BIO* memory = BIO_new(BIO_s_mem());
	PEM_write_bio_PrivateKey(memory, key, nullptr, nullptr, 0, nullptr, nullptr);
	char* pem = nullptr;
	// `pem` points into the BIO's own memory and has no terminating zero, so it is passed with its
	// size, and the BIO is freed only after signing.
	const long size = BIO_get_mem_data(memory, &pem);
	const std::string signature = SignP256({ pem, static_cast<size_t>(size) }, "a message");
	// An assertion, since the code below reads all 64 bytes.
	ASSERT_EQ(signature.size(), 64u);

	// SignP256 gives two numbers of 32 bytes, one after the other, while OpenSSL verifies the DER
	// form. So the numbers are put into an ECDSA_SIG and written out as DER first.
	const auto* bytes = reinterpret_cast<const unsigned char*>(signature.data());
	ECDSA_SIG* parts = ECDSA_SIG_new();
	// The signature takes over both numbers; freeing `parts` frees them as well.
	ECDSA_SIG_set0(parts, BN_bin2bn(bytes, 32, nullptr), BN_bin2bn(bytes + 32, 32, nullptr));
	unsigned char* packed = nullptr;
	// With a null pointer OpenSSL allocates the buffer itself, hence the OPENSSL_free below.
	const int packedSize = i2d_ECDSA_SIG(parts, &packed);
	EVP_MD_CTX* context = EVP_MD_CTX_new();
	EVP_DigestVerifyInit(context, nullptr, EVP_sha256(), nullptr, key);
	EXPECT_EQ(EVP_DigestVerify(
				  context, packed, static_cast<size_t>(packedSize), reinterpret_cast<const unsigned char*>("a message"), 9),
		1);
	EVP_MD_CTX_free(context);
	OPENSSL_free(packed);
	ECDSA_SIG_free(parts);
	BIO_free(memory);
	EVP_PKEY_free(key);
	EXPECT_THROW(SignP256("no key", "a message"), CodecError);
}
