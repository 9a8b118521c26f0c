/// A picture while it is being worked on: PNG files and drawings go in, pixels as the game wants them come out.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// How a drawing becomes pixels.
struct DrawingSize
{
	double width = 0, height = 0; // 0: as it says itself
	double scale = 1;
	std::string color = "#ffffff"; // of everything that it leaves to its surroundings
};

struct Image
{
	int width = 0, height = 0;
	std::vector<uint8_t> pixels; // red, green, blue, alpha; not multiplied in

	Image() = default;
	Image(int w, int h) : width(w), height(h), pixels(size_t(4) * w * h) {}
	uint8_t* At(int x, int y) { return &pixels[(size_t(y) * width + x) * 4]; }
	const uint8_t* At(int x, int y) const { return &pixels[(size_t(y) * width + x) * 4]; }

	/// Throws a std::runtime_error that says what is wrong.
	static Image FromPng(std::string_view file);
	static Image FromSvg(std::string_view file, const DrawingSize& size);
	static Image FromFile(std::string_view path, std::string_view file, const DrawingSize& size)
	{
		return path.ends_with(".svg") ? FromSvg(file, size) : FromPng(file);
	}

	/// Gives transparent pixels the colour of their neighbours: smoothing would draw a dark edge otherwise.
	void SpreadColors();
	/// As the game loads it.
	std::string ToPicture() const;
};
