/// A little content tree, as the packer would write it, to be put on a server or on the disk.
#pragma once

#include "engine/asset/Bundle.h"
#include "engine/asset/CatalogWriter.h"
#include "engine/core/Codecs.h"
#include "engine/core/Files.h"

#include <filesystem>
#include <map>
#include <random>
#include <string>

#include <unistd.h>

struct SampleContent
{
	std::map<std::string, std::string> files;       // by path below the content folder
	std::map<std::string, std::string> bundleFiles; // path of each bundle by its name

	static std::string Noise(size_t size, unsigned seed)
	{
		std::mt19937 random(seed);
		std::string noise(size, '\0');
		for (char& byte : noise)
			byte = static_cast<char>(random());
		return noise;
	}

	/// "Icon/1.txt" needs the bundle "Common", where "Common/Frame.txt" lies. `version` changes the icon only.
	explicit SampleContent(const std::string& version = "1", size_t weight = 300'000)
	{
		CatalogWriter catalog;
		const auto add = [&](const std::string& name, const std::map<std::string, std::string>& contents,
							 const std::set<int>& needs) {
			BundleWriter writer;
			for (const auto& [address, content] : contents)
				writer.Add(address, content);
			const std::string bytes = writer.Finish(), hash = Sha256(bytes);
			const int bundle = catalog.AddBundle(name, hash, bytes.size(), needs);
			for (const auto& [address, content] : contents)
				catalog.AddAsset(address, bundle, { name });
			bundleFiles[name] = "Addressables/" + CatalogWriter::FileOf(name, hash);
			files[bundleFiles[name]] = bytes;
		};
		add("Common", { { "Common/Frame.txt", "a frame" }, { "Common/Noise.bytes", Noise(weight, 1) } }, {});
		add("Icons", { { "Icon/1.txt", "icon one, version " + version }, { "Icon/Noise.bytes", Noise(weight, 2) } }, { 0 });
		add("Sounds", { { "Sound/1.ogg", Noise(weight, 3) } }, {});
		catalog.AddLabel("Empty");
		const std::string json = catalog.Finish();
		files["Addressables/catalog.json"] = json;
		files["Addressables/catalog.hash"] = Sha256(json) + "\n";
	}

	void WriteTo(const std::filesystem::path& folder) const
	{
		const Files target(folder);
		for (const auto& [path, content] : files)
			target.Write(path, content);
	}
};

/// An empty folder that is gone after the test.
class TestFolder
{
public:
	TestFolder()
	{
		std::string name = (std::filesystem::temp_directory_path() / "dravix-test-XXXXXX").string();
		_path = ::mkdtemp(name.data());
	}
	~TestFolder()
	{
		std::error_code ignored;
		std::filesystem::remove_all(_path, ignored);
	}
	TestFolder(const TestFolder&) = delete;
	TestFolder& operator=(const TestFolder&) = delete;

	const std::filesystem::path& Path() const { return _path; }

private:
	std::filesystem::path _path;
};
