/// An empty folder of its own for one test, gone afterwards.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

class TempFolder
{
public:
	TempFolder()
	{
		// mkdtemp writes the name it has chosen over the X's, so it needs a string it may change.
		std::string pattern = (std::filesystem::temp_directory_path() / "dravix-XXXXXX").string();
		_path = std::filesystem::canonical(::mkdtemp(pattern.data()));
	}
	~TempFolder()
	{
		// Taking the error code instead of an exception keeps the destructor from throwing when
		// something cannot be removed.
		std::error_code ignored;
		std::filesystem::remove_all(_path, ignored);
	}
	TempFolder(const TempFolder&) = delete;
	TempFolder& operator=(const TempFolder&) = delete;

	const std::filesystem::path& Path() const { return _path; }
	std::filesystem::path operator/(const char* name) const { return _path / name; }

private:
	std::filesystem::path _path;
};
