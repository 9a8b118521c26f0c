#pragma once

#include <nlohmann/json.hpp>

#include <cstdint>
#include <string_view>
#include <vector>

using Json = nlohmann::json;

/// The two halves of a .glb file: its description, and the numbers that the description points into.
class GltfData
{
public:
	explicit GltfData(std::string_view file);

	const Json& Root() const { return _root; }
	/// An entry of one of the lists: "nodes", "meshes" ...
	const Json& Entry(const char* list, std::size_t index) const;

	std::string_view View(std::size_t index) const;
	/// All numbers of an accessor one after another; `width` numbers for each entry. Whole numbers that stand for
	/// fractions are brought to 0..1 or -1..1.
	std::vector<float> Numbers(std::size_t accessor, std::size_t width) const;
	std::vector<std::uint32_t> WholeNumbers(std::size_t accessor, std::size_t width) const;

private:
	template <class Number>
	std::vector<Number> ReadAccessor(std::size_t accessor, std::size_t width) const;

	Json _root;
	std::string_view _numbers;
};
