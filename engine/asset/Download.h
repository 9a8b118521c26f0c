#pragma once

#include "engine/asset/AssetBytes.h"
#include "engine/core/EnumNames.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

enum class eDownloadFault
{
	None,
	NoConnection,
	Missing, // the server does not have it
	Damaged, // what it sent is not what the catalog promises
	NoRoom   // it cannot be stored on this device
};
ENUM_NAMES(eDownloadFault, None, NoConnection, Missing, Damaged, NoRoom)

class DownloadError : public AssetError
{
public:
	DownloadError(eDownloadFault what, const std::string& text) : AssetError(text), fault(what) {}
	const eDownloadFault fault;
};

class BundleTransfer;

/// Bundles under way. Letting go of it stops them, unless somebody else waits for them, too; what has arrived is kept.
class Download
{
public:
	Download() = default;
	explicit Download(std::vector<std::shared_ptr<BundleTransfer>> transfers);

	bool IsDone() const;
	/// Done, and everything is here.
	bool IsSuccess() const;
	uint64_t Received() const;
	uint64_t Total() const;
	/// 0 to 1; 1 when there was nothing to do.
	float Progress() const;
	/// What went wrong first; later ones are mostly the same.
	eDownloadFault Fault() const;
	std::string Error() const;

private:
	std::vector<std::shared_ptr<BundleTransfer>> _transfers;
};
