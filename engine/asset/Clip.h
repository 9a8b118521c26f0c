#pragma once

#include <memory>
#include <string>
#include <vector>

/// Calls an operation by name when the clip passes that time.
struct ClipEvent
{
	float time = 0;
	std::string operation;
	std::string argument;
};

/// How one property of one object changes.
struct ClipTrack
{
	enum eTarget
	{
		Position,
		Rotation, // never angles: a quaternion as x, y, z, w, normalised after reading
		Scale,
		BlendShape, // the one that `property` names; weight 0 to 100
		Active,     // 0 or 1
		Field,      // of a component: "alpha", or "Sprite.amount" where several have one of that name; 1 to 4 numbers
	};
	std::string node; // path from the object that is animated; empty for itself
	std::string property;
	eTarget target = Position;
	bool isRelative = false;   // added to what the object has by itself; scale: multiplied with it
	std::vector<float> times;  // rising; two equal ones make a jump
	std::vector<float> values; // as many numbers for each time as the target has; blended linearly

	/// 0 for fields: any width may be right.
	static constexpr std::size_t WidthOf(eTarget target)
	{
		return target == Rotation ? 4 : target == Position || target == Scale ? 3 : target == Field ? 0 : 1;
	}
	std::size_t Width() const { return values.size() / times.size(); }
};

/// A movement of an object and those below it: a figure's step, or the way in which a screen opens.
struct Clip
{
	std::string name;
	float length = 0;     // seconds
	float frameRate = 30; // of its maker, for events that are given as frames
	bool loops = false;
	std::vector<ClipTrack> tracks;
	std::vector<ClipEvent> events; // by time
};

using ClipPtr = std::shared_ptr<const Clip>;
