/// A bundle holds many assets in one file that is mapped, not read: opening one costs nothing but a look at its list.
///
/// Whole numbers are little-endian, and nothing in the file is trusted:
///
///     head     32 bytes: "DravixB1", number of entries (4), bytes of all names (4), bytes of the file (8), zero (8)
///     entries  40 bytes each, sorted by name: start (8) and bytes (8) of the stored content, bytes of the content (8),
///              start (4) and length (4) of the name among the names, packing (4), zero (4)
///     names    without anything in between
///     contents each from a multiple of 64 on, so that tables and pictures can be used where they lie
#pragma once

#include "engine/asset/AssetBytes.h"
#include "engine/core/Files.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

/// A content as it lies in a bundle.
struct PackedContent
{
	std::string stored;
	uint64_t size = 0;
	bool isPacked = false;
};

class BundleWriter;

class Bundle : public std::enable_shared_from_this<Bundle>
{
public:
	/// Throws an AssetError for anything that is no whole bundle. A file that is missing gives null.
	static std::shared_ptr<const Bundle> FromFile(const std::filesystem::path& path);
	static std::shared_ptr<const Bundle> FromBytes(std::string bytes);
	/// `onDamage` is called, on any thread, when a content cannot be unpacked.
	static std::shared_ptr<const Bundle> FromMapped(MappedFile file, std::function<void()> onDamage = {});

	/// For sizes that a server announces. With 0, a missing bundle would count as downloaded.
	static bool IsPossibleSize(uint64_t bytes) { return bytes > 0 && bytes <= uint64_t(4) << 30; }

	size_t Count() const { return _count; }
	std::string_view Name(size_t index) const;
	bool Has(std::string_view name) const { return Find(name) < _count; }
	/// Throws an AssetError when there is no such entry, or when it cannot be unpacked.
	AssetBytes Read(std::string_view name) const;
	/// For tools that put contents into another bundle.
	PackedContent ReadPacked(std::string_view name) const;

private:
	friend class BundleWriter;
	struct Entry;

	Bundle() = default;
	void Check();
	Entry EntryAt(size_t index) const;
	size_t Find(std::string_view name) const;
	Entry GetEntry(std::string_view name) const;

	MappedFile _file;
	std::string _memory;
	std::string_view _bytes, _names;
	size_t _count = 0;
	std::function<void()> _onDamage;
};

/// Collects contents and gives the bytes of a bundle. The same contents always give the same bytes.
class BundleWriter
{
public:
	/// Packs the content where that makes it a good deal smaller.
	void Add(std::string name, std::string_view content);
	void Add(std::string name, PackedContent content);
	static PackedContent Pack(std::string_view content);

	std::string Finish() const;

private:
	std::map<std::string, PackedContent, std::less<>> _contents;
};
