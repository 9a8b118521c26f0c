#pragma once

#include "engine/render/Quality.h"

#include <string_view>

/// Chooses multisampling and supersampling for this GPU: the finest that it can afford, by its name and by the times of its
/// first 3D frames. Later ones are left to dynamic resolution. Whether edges are smoothed at all is the player's choice.
class Antialiasing
{
public:
	explicit Antialiasing(std::string_view gpuName);

	/// Whether a CPU draws. It gets a filter instead, for multisampling would halve its frame rate.
	bool IsSoftware() const { return _isSoftware; }
	/// Takes the GPU time of a frame in milliseconds. 0 is one without a 3D picture.
	void Measure(float gpuTime);

	int Samples(const Quality& quality) const;
	/// How many times as fine as everything else figures are drawn that have a picture of their own: 1 where a GPU has smoothed
	/// them already. Before a scene there is less time for them than on a page.
	float FigureScale(const Quality& quality, int lines, bool isInScene) const;
	/// How many times as fine as the player's render scale the 3D picture is, on a screen of so many lines.
	float Supersampling(const Quality& quality, int lines) const;

private:
	bool _isSoftware;
	int _frames = 0; // with a 3D picture, one after the other
	float _fastest = 0;
	bool _isFast = false;
	bool _isSlow = false;
};
