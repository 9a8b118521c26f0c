#pragma once

#include "engine/asset/Clip.h"
#include "engine/scene/Object.h"

#include <string>
#include <vector>

/// A pose: the values of everything that a rig moves, in one row of numbers. A whole figure is blended in one go.
using Pose = std::vector<float>;

/// What clips move below one object. Each property has its place in the pose, however many clips move it.
class Rig
{
public:
	explicit Rig(Object& root);
	~Rig();

	/// Where the tracks of a clip go to: the place of each in the pose, -1 where the rig has no such thing.
	struct Binding
	{
		ClipPtr clip;
		std::vector<int> places;
		std::string missing; // the first thing that the clip moves and this object does not have
	};
	Binding Bind(ClipPtr clip);

	/// The bind pose: how everything stood before any clip came.
	const Pose& Rest() const { return _rest; }
	/// Puts a copy of the object there, too: it was taken while clips moved the original.
	void PutToRest(Object& copy) const;

	/// How everything stands now.
	Pose Present() const;

	/// Writes the clip's moment into a pose; what it does not move stays.
	void Sample(const Binding& binding, float time, Pose& pose) const;
	/// Blends `pose` by `share` towards another one.
	void Blend(Pose& pose, Pose& to, float share) const;
	/// Switching objects on and off runs their hooks. Nobody may bind a clip to this rig meanwhile.
	void Apply(const Pose& pose);

private:
	struct Joint
	{
		Ref<Object> object;
		int position = -1, rotation = -1, scale = -1; // places in the pose
	};
	/// Everything that is not a pose of an object.
	struct Property
	{
		ClipTrack::eTarget target;
		std::string name;
		Ref<Object> object;
		Ref<Component> component;
		const Field* field = nullptr;
		int index = 0; // of the blend shape
		int place = 0;
		int width = 1;
	};

	int PlaceOf(const ClipTrack& track);
	int PlaceOfPose(Object& object, ClipTrack::eTarget target);
	int PlaceOfProperty(Object& object, const ClipTrack& track);
	bool Find(Property& property, std::size_t width) const;
	int AddNumbers(const float* numbers, int count);
	void Write(const Property& property, const float* numbers) const;
	static void Read(const Property& property, float* numbers);

	Object& _root;
	std::vector<Joint> _joints;
	std::vector<Property> _properties;
	std::vector<int> _rotations; // their places: a turn is blended along the shorter way
	Pose _rest;
};
