/*
 * Makes a self-signed certificate with a new P-256 key in memory and returns both as PEM text.
 */
#include "tests/support/net/TestCertificate.h"

#include <memory>

#include <openssl/pem.h>
#include <openssl/x509v3.h>

template <class Write>
static std::string Pem(Write write)
{
	// The memory BIO owns the bytes that `text` points to, so they are copied into the string
	// before it is freed.
	const std::unique_ptr<BIO, decltype(&BIO_free)> out(BIO_new(BIO_s_mem()), BIO_free);
	write(out.get());
	char* text = nullptr;
	const long size = BIO_get_mem_data(out.get(), &text);
	return std::string(text, static_cast<size_t>(size));
}

TestCertificate TestCertificate::Make(const std::string& names, int days)
{
	constexpr long kDay = 24 * 60 * 60;
	const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
	const std::unique_ptr<X509, decltype(&X509_free)> made(X509_new(), X509_free);
	X509_set_version(made.get(), X509_VERSION_3);
	X509_gmtime_adj(X509_getm_notBefore(made.get()), -30 * kDay);
	// Counted from now, while the start lies 30 days back: `days` of -1 gives a certificate that
	// ran out yesterday.
	X509_gmtime_adj(X509_getm_notAfter(made.get()), days * kDay);
	X509_set_pubkey(made.get(), key.get());
	X509_NAME* subject = X509_get_subject_name(made.get());
	X509_NAME_add_entry_by_txt(subject, "O", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("Test"), -1, -1, 0);
	// The issuer is the subject itself, so a client can trust this one certificate without a
	// chain.
	X509_set_issuer_name(made.get(), subject);
	X509_EXTENSION* alternatives = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, names.c_str());
	X509_add_ext(made.get(), alternatives, -1);
	// The certificate took a copy, so this one is still ours to free.
	X509_EXTENSION_free(alternatives);
	// Comes last because the signature covers all the fields set above.
	X509_sign(made.get(), key.get(), EVP_sha256());
	return { Pem([&](BIO* out) { PEM_write_bio_X509(out, made.get()); }),
		Pem([&](BIO* out) { PEM_write_bio_PrivateKey(out, key.get(), nullptr, nullptr, 0, nullptr, nullptr); }) };
}
