/// A self-signed TLS certificate with its key, made on the spot.
#pragma once

#include <string>

struct TestCertificate
{
	std::string certificate, key; // PEM

	/// `names` as in the extension for alternative names. With days below 0 it has expired.
	static TestCertificate Make(const std::string& names = "IP:127.0.0.1,DNS:localhost", int days = 1);
};
