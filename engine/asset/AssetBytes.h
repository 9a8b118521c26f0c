#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

class AssetError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

/// The content of an asset, as a view that owns its buffer. It keeps alive what it lies in, so copies are cheap and never dangle.
class AssetBytes
{
public:
	AssetBytes() = default;
	explicit AssetBytes(std::string content);
	/// `unpack` gives the same content once more.
	AssetBytes(std::string_view view, std::shared_ptr<const void> keeper, std::function<AssetBytes()> unpack = {})
		: _view(view), _keeper(std::move(keeper)), _unpack(std::move(unpack))
	{
	}

	std::string_view View() const { return _view; }
	/// A part of View() that keeps the whole alive.
	AssetBytes Part(std::string_view part) const;

	/// Gives the memory back if the content can be unpacked again. View() is empty then, until Restore().
	void Release();
	/// Throws an AssetError when the file was damaged meanwhile.
	void Restore();

private:
	explicit AssetBytes(std::shared_ptr<const std::string> content) : _view(*content), _keeper(std::move(content)) {}

	std::string_view _view;
	std::shared_ptr<const void> _keeper;
	std::function<AssetBytes()> _unpack;
};
