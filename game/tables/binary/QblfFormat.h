/// Binary table files (".qblf"), for patch servers that publish tables one by one. From the outside in: Base64 text, the
/// bytes reversed, AES-256-CBC, raw DEFLATE, then a header (magic, version, schema hash) and the sheets: see TableBase.h.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Qorbel::TableSystem
{

struct KeyMaterial
{
	std::string key;
	std::string iv;
};

namespace QblfFormat
{
inline constexpr int32_t MAGIC = 0x464C4251;
inline constexpr int32_t FORMAT_VERSION = 2;

/// FNV-1a over the UTF-16 code units of the tokens, a line feed after each. Never 0.
uint32_t ComputeSchemaHash(std::span<const std::string> structureTokens);
} // namespace QblfFormat

namespace QblfSecurity
{
inline constexpr int KEY_SIZE = 32;
inline constexpr int IV_SIZE = 16;
/// The built-in resource with the key of all tables that have none of their own.
inline constexpr const char* kFixedKeyResource = "System/TableKey";

/// Both give nothing for nothing. They throw std::invalid_argument for a key or IV of the wrong length; Decrypt throws a
/// CodecError for a wrong key or damaged data.
std::string Encrypt(std::string_view rawData, const KeyMaterial& material);
std::string Decrypt(std::string_view encryptedData, const KeyMaterial& material);

/// Reads { "FixedKey": Base64, "FixedIv": Base64 }. Throws for anything else.
KeyMaterial ReadFixedKey(std::string_view json);
} // namespace QblfSecurity

} // namespace Qorbel::TableSystem
