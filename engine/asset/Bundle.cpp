/*
 * Reads and writes bundles, and hands out contents that keep their own memory alive. A bundle
 * comes from a mapped file or from a string; both ways end in `Check`, which must pass before
 * anything else is called, because the later lookups use offsets and sizes without testing them
 * again. `Read` finds a name by binary search, then gives either a view into the bundle or freshly
 * unpacked memory along with a function that can unpack it again. `BundleWriter` gathers contents
 * in a sorted map and lays them out in `Finish` in the order that this search needs. At the end
 * stand the `AssetBytes` methods that drop and regain unpacked memory.
 */
#include "engine/asset/Bundle.h"

#include "engine/core/Codecs.h"
#include "engine/core/Parallel.h"

#include <atomic>
#include <bit>
#include <cstring>
#include <vector>

#include <sys/mman.h>
#include <zstd.h>

// Heads and entries are copied between file and struct as raw bytes, with no swapping.
static_assert(std::endian::native == std::endian::little, "Bundles are read where they lie.");

namespace
{

constexpr std::string_view kMark = "DravixB1";
// Only the writer applies this; readers go by the start that is noted in each entry.
constexpr size_t kAlignment = 64;
/// A content of more than two such pieces is packed as one Zstandard frame for each, so that several cores can unpack it.
constexpr size_t kPiece = 4 << 20;

/// All contents of a bundle together may unpack to this much. Real ones stay far below; a small file cannot fill the memory.
constexpr uint64_t UnpackBudget(uint64_t fileSize) { return (64 << 20) + 64 * fileSize; }

struct BundleHead
{
	// Eight characters without a closing zero, so it must not be treated as a C string.
	char mark[8];
	uint32_t count;
	uint32_t nameBytes;
	// Counts the head, too. `Check` compares it with the actual length, which exposes a file that
	// was cut short.
	uint64_t fileSize;
	uint64_t zero;
};
static_assert(sizeof(BundleHead) == 32);

// These numbers are stored in files, so existing ones must keep their value. `Check` takes
// `Zstandard` as the highest one; a new packing has to move that limit.
enum ePacking : uint32_t
{
	None,
	Zstandard
};

// Rounds up to the next multiple of 64: 130 becomes 192, while 128 stays 128.
size_t Align(size_t position) { return (position + kAlignment - 1) / kAlignment * kAlignment; }

// Writes the raw memory of the value, so T must be a plain struct without pointers or padding.
template <class T>
void Append(std::string& out, const T& value)
{
	out.append(reinterpret_cast<const char*>(&value), sizeof(T));
}

/// Memory that is not cleared first. Large contents get huge pages, for touching them page by page would cost more than
/// unpacking, and stay out of the heap, which they would leave in pieces.
std::shared_ptr<char[]> RoomFor(size_t size)
{
	constexpr size_t kHugePage = 2 << 20;
	if (size < kHugePage)
		return std::shared_ptr<char[]>(new char[size]);
	// One huge page more than needed, so that an aligned start fits in wherever the mapping lands.
	size_t mapped = size + kHugePage;
	void* place = mmap(nullptr, mapped, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
	if (place == MAP_FAILED)
		throw std::bad_alloc();
	// Has to copy both values now, since `std::align` below changes them and `munmap` needs the
	// original range.
	const auto unmap = [place, mapped](char*) { munmap(place, mapped); };
	// Only whole huge pages are advised: 5 MiB map 7 MiB, of which 4 MiB from the aligned start
	// are advised. The result is ignored, for the memory works with ordinary pages as well.
	madvise(std::align(kHugePage, size, place, mapped), size / kHugePage * kHugePage, MADV_HUGEPAGE);
	return { static_cast<char*>(place), unmap };
}

/// One Zstandard frame, and where in the content it belongs.
struct Piece
{
	// Points into the bundle's bytes, so a piece must not outlive them.
	std::string_view stored;
	size_t start, size;
};

/// Empty unless the frames themselves say that they unpack to `size` bytes.
std::vector<Piece> PiecesOf(std::string_view stored, uint64_t size)
{
	std::vector<Piece> pieces;
	uint64_t start = 0;
	while (!stored.empty())
	{
		const size_t length = ZSTD_findFrameCompressedSize(stored.data(), stored.size());
		const uint64_t unpacked = ZSTD_getFrameContentSize(stored.data(), stored.size()); // its error codes are huge
		// An unknown or invalid length is larger than any remainder and ends here. The count is
		// limited as well: 10 MiB allow three frames, just what `Compress` makes of them (4, 4 and
		// 2 MiB), so a long run of tiny or empty frames is refused.
		if (ZSTD_isError(length) || unpacked > size - start || pieces.size() > size / kPiece)
			return {};
		pieces.push_back({ stored.substr(0, length), start, unpacked });
		stored.remove_prefix(length);
		start += unpacked;
	}
	return start == size ? pieces : std::vector<Piece>();
}

/// Empty on an error.
std::string Compress(std::string_view content)
{
	// Up to 8 MiB stay in one frame; 9 MiB become frames of 4, 4 and 1 MiB. Empty content gives a
	// step of 0, but then the loop is not entered.
	const size_t step = content.size() > 2 * kPiece ? kPiece : content.size();
	std::string stored;
	for (size_t start = 0; start < content.size(); start += step)
	{
		const std::string_view piece = content.substr(start, step);
		const size_t end = stored.size();
		// Makes room for the worst case behind the earlier frames; the surplus is cut off again
		// once the real size is known.
		stored.resize(end + ZSTD_compressBound(piece.size()));
		const size_t size = ZSTD_compress(stored.data() + end, stored.size() - end, piece.data(), piece.size(), 6);
		if (ZSTD_isError(size))
			return {};
		stored.resize(end + size);
	}
	return stored;
}

} // namespace

// The list entry as it lies in the file. Its layout is part of the format, and `Check` asserts the
// 40 bytes.
struct Bundle::Entry
{
	uint64_t start;
	uint64_t stored;
	uint64_t size;
	uint32_t nameStart;
	uint32_t nameLength;
	uint32_t packing;
	// Fills the place where the compiler would otherwise put padding of undefined content, which
	// would make equal bundles differ.
	uint32_t zero;
};

std::shared_ptr<const Bundle> Bundle::FromFile(const std::filesystem::path& path)
{
	auto file = MappedFile::Open(path);
	return file ? FromMapped(std::move(*file)) : nullptr;
}

std::shared_ptr<const Bundle> Bundle::FromMapped(MappedFile file, std::function<void()> onDamage)
{
	// Held by a `shared_ptr` from the start, because `Read` calls `shared_from_this`. `Check` only
	// throws; it does not call `onDamage`.
	const std::shared_ptr<Bundle> bundle(new Bundle);
	bundle->_onDamage = std::move(onDamage);
	bundle->_file = std::move(file);
	bundle->_bytes = bundle->_file.View();
	bundle->Check();
	return bundle;
}

std::shared_ptr<const Bundle> Bundle::FromBytes(std::string bytes)
{
	const std::shared_ptr<Bundle> bundle(new Bundle);
	bundle->_memory = std::move(bytes);
	// The view is taken after the move: a short string lies inside the string object itself, so a
	// view of the parameter would dangle.
	bundle->_bytes = bundle->_memory;
	bundle->Check();
	return bundle;
}

void Bundle::Check()
{
	static_assert(sizeof(Entry) == 40);
	const auto fail = [] [[noreturn]] (
						  const char* what) { throw AssetError(std::string("This is no whole bundle: ") + what + "."); };
	BundleHead head;
	if (_bytes.size() < sizeof(head) || !_bytes.starts_with(kMark))
		fail("it does not begin like one");
	std::memcpy(&head, _bytes.data(), sizeof(head));
	if (head.fileSize != _bytes.size())
		fail("its length is wrong");
	const uint64_t namesAt = sizeof(BundleHead) + uint64_t(head.count) * sizeof(Entry);
	if (namesAt + head.nameBytes > _bytes.size())
		fail("its list is cut off");
	_count = head.count;
	_names = _bytes.substr(namesAt, head.nameBytes);

	// Everything is looked at once here, so that reading may rely on it.
	std::string_view previous;
	uint64_t unpacked = 0;
	for (size_t i = 0; i < _count; ++i)
	{
		const Entry entry = EntryAt(i);
		// The start is tested first, then the length against what is left. A sum of both could
		// wrap round and pass. The contents below are tested the same way.
		if (entry.nameStart > _names.size() || entry.nameLength > _names.size() - entry.nameStart)
			fail("a name lies outside");
		if (entry.start > _bytes.size() || entry.stored > _bytes.size() - entry.start || entry.size > kUnpackLimit)
			fail("a content lies outside");
		if (entry.packing > Zstandard || (entry.packing == None && entry.size != entry.stored))
			fail("a content is packed in an unknown way");
		// The sum of the announced sizes is compared after each entry. A file of 1 MiB may
		// announce 64 + 64 = 128 MiB in all.
		unpacked += entry.size;
		if (unpacked > UnpackBudget(_bytes.size()))
			fail("its contents are far too large for its size");
		const std::string_view name = Name(i);
		// Strictly ascending, so duplicates fail, too; `Find` depends on it. The first name is
		// exempt because `previous` is still empty then, and an empty name would be refused.
		if (i > 0 && name <= previous)
			fail("its names are not in order");
		previous = name;
	}
}

Bundle::Entry Bundle::EntryAt(size_t index) const
{
	Entry entry;
	// Copied rather than cast, so the bytes need no particular alignment. The index is not checked
	// and must be below `_count`.
	std::memcpy(&entry, _bytes.data() + sizeof(BundleHead) + index * sizeof(Entry), sizeof(entry));
	return entry;
}

std::string_view Bundle::Name(size_t index) const
{
	const Entry entry = EntryAt(index);
	return _names.substr(entry.nameStart, entry.nameLength);
}

// Gives `_count` when the name is missing. With "a", "c", "e" and a search for "d", the range
// shrinks from [0, 3) to [2, 3) to [2, 2), and the result is 3. The byte order of `compare`
// matches that of the writer's map.
size_t Bundle::Find(std::string_view name) const
{
	size_t first = 0, end = _count;
	while (first < end)
	{
		const size_t middle = (first + end) / 2;
		const int order = Name(middle).compare(name);
		if (order == 0)
			return middle;
		if (order < 0)
			first = middle + 1;
		else
			end = middle;
	}
	return _count;
}

Bundle::Entry Bundle::GetEntry(std::string_view name) const
{
	const size_t index = Find(name);
	if (index == _count)
		throw AssetError("There is no '" + std::string(name) + "' in this bundle.");
	return EntryAt(index);
}

PackedContent Bundle::ReadPacked(std::string_view name) const
{
	const Entry entry = GetEntry(name);
	// Stays packed as it is, so that `BundleWriter::Add` can take it over without compressing
	// again.
	return { std::string(_bytes.substr(entry.start, entry.stored)), entry.size, entry.packing != None };
}

AssetBytes Bundle::Read(std::string_view name) const
{
	const Entry entry = GetEntry(name);
	const std::string_view stored = _bytes.substr(entry.start, entry.stored);
	// Nothing is copied: the view points into the bundle, which it keeps alive.
	if (entry.packing == None)
		return AssetBytes(stored, shared_from_this());

	// What the packed data themselves say about their length has to agree, before any memory is taken for it.
	if (const std::vector<Piece> pieces = PiecesOf(stored, entry.size); !pieces.empty())
	{
		const std::shared_ptr<char[]> content = RoomFor(entry.size);
		// Several threads may clear this. The pieces write to separate ranges, and each is given
		// exactly its own size as room.
		std::atomic<bool> isWhole = true;
		ForEachInParallel(pieces.size(), [&](size_t i) {
			const Piece& piece = pieces[i];
			if (ZSTD_decompress(content.get() + piece.start, piece.size, piece.stored.data(), piece.stored.size()) != piece.size)
				isWhole = false;
		});
		if (isWhole)
			return AssetBytes({ content.get(), entry.size }, content,
				[bundle = shared_from_this(), name = std::string(name)] { return bundle->Read(name); });
	}
	if (_onDamage)
		_onDamage();
	throw AssetError("'" + std::string(name) + "' cannot be unpacked: it is damaged.");
}

PackedContent BundleWriter::Pack(std::string_view content)
{
	if (content.size() > kUnpackLimit)
		throw AssetError("A content of " + std::to_string(content.size()) + " bytes is too long for a bundle.");
	PackedContent packed{ Compress(content), content.size(), true };
	// Unpacking costs time and memory; sounds and the like gain nothing from it.
	if (packed.stored.empty() || packed.stored.size() >= content.size() / 10 * 9)
		packed = { std::string(content), content.size(), false };
	packed.stored.shrink_to_fit();
	return packed;
}

std::string BundleWriter::Finish() const
{
	std::string names, entries;
	size_t nameBytes = 0;
	// The total is needed first, because the contents start behind the names.
	for (const auto& [name, _] : _contents)
		nameBytes += name.size();
	size_t end = sizeof(BundleHead) + _contents.size() * sizeof(Bundle::Entry) + nameBytes;
	for (const auto& [name, content] : _contents)
	{
		// One content of 5 bytes named "a" ends its list at 32 + 40 + 1 = 73, so it starts at 128
		// and the file has 133 bytes.
		const size_t start = Align(end);
		end = start + content.stored.size();
		Append(entries,
			Bundle::Entry{ start, content.stored.size(), content.size, static_cast<uint32_t>(names.size()),
				static_cast<uint32_t>(name.size()), content.isPacked ? Zstandard : None, 0 });
		names += name;
	}
	BundleHead head{ {}, static_cast<uint32_t>(_contents.size()), static_cast<uint32_t>(nameBytes), end, 0 };
	std::memcpy(head.mark, kMark.data(), sizeof(head.mark));

	std::string out;
	out.reserve(end);
	Append(out, head);
	out += entries;
	out += names;
	// Must go through the same order and rounding as the loop above, or the noted starts would be
	// wrong. `resize` fills the gaps with zeros.
	for (const auto& [name, content] : _contents)
	{
		out.resize(Align(out.size()));
		out += content.stored;
	}
	return out;
}

void BundleWriter::Add(std::string name, std::string_view content) { Add(std::move(name), Pack(content)); }

// A content that already has this name is replaced.
void BundleWriter::Add(std::string name, PackedContent content) { _contents[std::move(name)] = std::move(content); }

AssetBytes::AssetBytes(std::string content) : AssetBytes(std::make_shared<const std::string>(std::move(content))) {}

// The part must lie within the current view, so this cannot be called between `Release` and
// `Restore`.
AssetBytes AssetBytes::Part(std::string_view part) const
{
	if (!_unpack)
		return { part, _keeper };
	// Kept as a distance, since unpacking again may put the content at another address.
	const auto start = static_cast<size_t>(part.data() - _view.data());
	return { part, _keeper, [unpack = _unpack, start, length = part.size()] {
				const AssetBytes whole = unpack();
				return whole.Part(whole.View().substr(start, length));
			} };
}

void AssetBytes::Release()
{
	// Without a way to unpack again the bytes would be lost, so they are kept. Otherwise the
	// memory is freed once no copy or part holds it any more.
	if (!_unpack)
		return;
	_view = {};
	_keeper.reset();
}

void AssetBytes::Restore()
{
	// Does nothing while the bytes are still held. If unpacking throws, the assignment does not
	// happen and the object stays released.
	if (_unpack && !_keeper)
		*this = _unpack();
}
