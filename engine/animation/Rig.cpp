/*
 * Turns the tracks of clips into places in one row of floats and carries whole poses between that
 * row and the scene. Bind looks up what each track moves and, for anything new, appends its
 * present value to _rest, so the row only grows and places given earlier stay good. Sample then
 * writes a clip's moment into a pose, Blend mixes two poses, and Apply puts the result on the
 * objects. A pose has to be as long as _rest: one made before a Bind that added places is too
 * short for them.
 */
#include "engine/animation/Rig.h"

#include "engine/render/SkinnedRenderer.h"
#include "engine/scene/Class.h"

#include <algorithm>
#include <cmath>
#include <cstring>

Rig::Rig(Object& root) : _root(root) {}

Rig::~Rig() = default;

// Keeps one entry in places per track, in the clip's order, because Sample pairs the two by index;
// a track that finds nothing gets -1 instead of being left out. A failed track for the property
// smile on the node Face is reported as Face:smile.
Rig::Binding Rig::Bind(ClipPtr clip)
{
	Binding binding;
	for (const ClipTrack& track : clip->tracks)
	{
		binding.places.push_back(PlaceOf(track));
		if (binding.places.back() < 0 && binding.missing.empty())
			binding.missing = track.property.empty() ? track.node : track.node + ":" + track.property;
	}
	binding.clip = std::move(clip);
	return binding;
}

int Rig::PlaceOf(const ClipTrack& track)
{
	Object* object = track.node.empty() ? &_root : _root.FindChild(track.node);
	if (object == nullptr)
		return -1;
	// Relies on the enum listing position, rotation and scale before the other targets.
	const bool isPose = track.target <= ClipTrack::Scale;
	return isPose ? PlaceOfPose(*object, track.target) : PlaceOfProperty(*object, track);
}

int Rig::PlaceOfPose(Object& object, ClipTrack::eTarget target)
{
	auto joint = std::find_if(_joints.begin(), _joints.end(), [&](const Joint& known) { return known.object == &object; });
	if (joint == _joints.end())
		joint = _joints.insert(joint, { object });
	// A place given earlier is returned without reading the object again: by now a clip may have
	// moved it, and that value would spoil the rest pose. The reference stays valid below, as
	// AddNumbers touches only _rest.
	int& place = target == ClipTrack::Position ? joint->position : target == ClipTrack::Rotation ? joint->rotation : joint->scale;
	if (place >= 0)
		return place;
	if (target == ClipTrack::Rotation)
	{
		const Quat& turn = object.LocalRotation();
		// The row holds x, y, z, w, but the Quat constructor takes w first. That is why PutToRest,
		// AddRest and Apply begin with the fourth number.
		const float numbers[] = { turn.x, turn.y, turn.z, turn.w };
		place = AddNumbers(numbers, 4);
		_rotations.push_back(place);
	}
	else
		place = AddNumbers(target == ClipTrack::Position ? &object.LocalPosition().x : &object.LocalScale().x, 3);
	return place;
}

int Rig::PlaceOfProperty(Object& object, const ClipTrack& track)
{
	for (const Property& known : _properties)
		if (known.object == &object && known.target == track.target && known.name == track.property)
			return known.place;
	Property property{ track.target, track.property, object };
	// Find fills in the component and the field or index that Read needs, so it has to run first.
	// When it fails, nothing has been added to the row yet.
	if (!Find(property, track.Width()))
		return -1;
	property.width = static_cast<int>(track.Width());
	float numbers[4] = {};
	Read(property, numbers);
	property.place = AddNumbers(numbers, property.width);
	_properties.push_back(std::move(property));
	return _properties.back().place;
}

int Rig::AddNumbers(const float* numbers, int count)
{
	// The place is the length of the row before the insert. In an empty rig a position gets 0 and
	// fills 0 to 2; a rotation bound next gets 3 and fills 3 to 6.
	const int place = static_cast<int>(_rest.size());
	_rest.insert(_rest.end(), numbers, numbers + count);
	return place;
}

/// How many numbers a field takes; 0 for those that no clip can move.
static std::size_t WidthOf(const FieldType& type)
{
	if (type.kind == eFieldKind::Bool)
		return 1;
	// Read and Write access these as a plain float or int, so a field of another size, such as an
	// integer of 8 bytes, is refused.
	if (type.kind == eFieldKind::Float || type.kind == eFieldKind::Int)
		return type.size == sizeof(float) ? 1 : 0;
	// Types are told apart by address, which needs TypeOfField to return the same object for a
	// type each time.
	return &type == &TypeOfField<Vec2>()                                  ? 2
		: &type == &TypeOfField<Vec3>()                                   ? 3
		: &type == &TypeOfField<Vec4>() || &type == &TypeOfField<Color>() ? 4
																		  : 0;
}

bool Rig::Find(Property& property, std::size_t width) const
{
	// Being active belongs to the object, so the component stays null and Present asks for the
	// object instead.
	if (property.target == ClipTrack::Active)
		return true;
	if (property.target == ClipTrack::BlendShape)
	{
		SkinnedRenderer* renderer = property.object->Find<SkinnedRenderer>();
		property.component = renderer;
		property.index = renderer != nullptr ? renderer->FindBlendShape(property.name) : -1;
		return property.index >= 0;
	}
	// Light.range asks for the field range of a component of class Light; a plain range takes the
	// first component that has such a field in the right width.
	const std::size_t dot = property.name.find('.');
	const std::string className = dot == std::string::npos ? "" : property.name.substr(0, dot);
	const std::string fieldName = dot == std::string::npos ? property.name : property.name.substr(dot + 1);
	for (const auto& component : property.object->Components())
	{
		bool fits = className.empty();
		// Climbs the base classes, so a track may name a base of the component's class. An empty
		// class name fits at once.
		for (const ClassInfo* type = &component->Class(); type != nullptr && !fits; type = type->Base())
			fits = type->Name() == className;
		const Field* field = fits ? component->Class().FindField(fieldName) : nullptr;
		// A field of the wrong width does not end the search: a later component may have one that
		// fits.
		if (field == nullptr || WidthOf(*field->type) != width)
			continue;
		property.component = component.get();
		property.field = field;
		return true;
	}
	return false;
}

// Needs a live object or component; callers check that or have just found it. Bools and ints
// become floats here, so that they can be blended like the rest.
void Rig::Read(const Property& property, float* numbers)
{
	if (property.target == ClipTrack::Active)
		*numbers = property.object->IsActiveSelf() ? 1 : 0;
	else if (property.target == ClipTrack::BlendShape)
		*numbers = static_cast<const SkinnedRenderer&>(*property.component).BlendShapeWeight(property.index);
	else
	{
		const void* field = property.field->In(static_cast<const void*>(property.component.Get()));
		if (property.field->type->kind == eFieldKind::Bool)
			*numbers = *static_cast<const bool*>(field) ? 1 : 0;
		else if (property.field->type->kind == eFieldKind::Int)
			*numbers = static_cast<float>(*static_cast<const int*>(field));
		else
			std::memcpy(numbers, field, sizeof(float) * static_cast<std::size_t>(property.width));
	}
}

void Rig::PutToRest(Object& copy) const
{
	// Goes over the joints only; animated properties of the copy stay as they are.
	for (const Joint& joint : _joints)
	{
		std::string path;
		const Object* object = joint.object.Get();
		// Builds the path from the joint upwards, for instance Hips/Leg. If the climb ends at
		// null, the object is gone or no longer below the root, and the joint is skipped; an empty
		// path means the root, whose twin is the copy itself.
		for (; object != nullptr && object != &_root; object = object->Parent())
			path = path.empty() ? object->Name() : object->Name() + "/" + path;
		Object* twin = object == nullptr ? nullptr : path.empty() ? &copy : copy.FindChild(path);
		if (twin == nullptr)
			continue;
		const auto number = [&](int place) { return &_rest[static_cast<std::size_t>(place)]; };
		if (joint.position >= 0)
			twin->SetLocalPosition({ number(joint.position)[0], number(joint.position)[1], number(joint.position)[2] });
		if (joint.rotation >= 0)
			twin->SetLocalRotation(
				Quat(number(joint.rotation)[3], number(joint.rotation)[0], number(joint.rotation)[1], number(joint.rotation)[2]));
		if (joint.scale >= 0)
			twin->SetLocalScale({ number(joint.scale)[0], number(joint.scale)[1], number(joint.scale)[2] });
	}
}

Pose Rig::Present() const
{
	// Starting from the rest pose gives sensible values to whatever has been destroyed since it
	// was bound.
	Pose pose = _rest;
	const auto put = [&](int place, const float* numbers, std::size_t count) {
		if (place >= 0)
			std::copy(numbers, numbers + count, &pose[static_cast<std::size_t>(place)]);
	};
	for (const Joint& joint : _joints)
		if (const Object* object = joint.object.Get())
		{
			const Quat& turn = object->LocalRotation();
			const float numbers[] = { turn.x, turn.y, turn.z, turn.w };
			put(joint.rotation, numbers, 4);
			put(joint.position, &object->LocalPosition().x, 3);
			put(joint.scale, &object->LocalScale().x, 3);
		}
	for (const Property& property : _properties)
		if (property.target == ClipTrack::Active ? static_cast<bool>(property.object) : static_cast<bool>(property.component))
			Read(property, &pose[static_cast<std::size_t>(property.place)]);
	return pose;
}

void Rig::Write(const Property& property, const float* numbers) const
{
	if (property.target == ClipTrack::Active)
	{
		Object* object = property.object.Get();
		// Half is the threshold, so a blend from off to on switches at 0.5. SetActive is called
		// only on a real change.
		if (object != nullptr && object->IsActiveSelf() != (*numbers >= 0.5f))
			object->SetActive(*numbers >= 0.5f);
		return;
	}
	Component* component = property.component.Get();
	if (component == nullptr)
		return;
	if (property.target == ClipTrack::BlendShape)
	{
		static_cast<SkinnedRenderer&>(*component).SetBlendShapeWeight(property.index, *numbers);
		return;
	}
	float old[4];
	Read(property, old);
	// Unchanged values return here, so that OnFieldsAnimated does not run for nothing each time a
	// pose is applied.
	if (std::equal(old, old + property.width, numbers))
		return;
	void* field = property.field->In(static_cast<void*>(component));
	if (property.field->type->kind == eFieldKind::Bool)
		*static_cast<bool*>(field) = *numbers >= 0.5f;
	else if (property.field->type->kind == eFieldKind::Int)
		*static_cast<int*>(field) = RoundToInt(*numbers);
	else
		std::memcpy(field, numbers, sizeof(float) * static_cast<std::size_t>(property.width));
	component->OnFieldsAnimated();
}

static void AddRest(const ClipTrack& track, const float* rest, float* numbers)
{
	if (track.target == ClipTrack::Rotation)
	{
		// The clip's turn is applied first and the rest turn after it.
		const Quat turn = Quat(rest[3], rest[0], rest[1], rest[2]) * Quat(numbers[3], numbers[0], numbers[1], numbers[2]);
		numbers[0] = turn.x, numbers[1] = turn.y, numbers[2] = turn.z, numbers[3] = turn.w;
		return;
	}
	// Scales multiply and other values add: with a rest of 2 and a key of 1.5, a scale becomes 3
	// and a position 3.5.
	for (std::size_t i = 0; i < track.Width(); ++i)
		numbers[i] = track.target == ClipTrack::Scale ? numbers[i] * rest[i] : numbers[i] + rest[i];
}

void Rig::Sample(const Binding& binding, float time, Pose& pose) const
{
	for (std::size_t i = 0; i < binding.places.size(); ++i)
	{
		if (binding.places[i] < 0)
			continue;
		const ClipTrack& track = binding.clip->tracks[i];
		float* numbers = &pose[static_cast<std::size_t>(binding.places[i])];
		const std::size_t width = track.Width();
		// The first key after the moment; of two keys at one time the later one counts from there on.
		const std::size_t next =
			static_cast<std::size_t>(std::upper_bound(track.times.begin(), track.times.end(), time) - track.times.begin());
		// Before the first key and from the last one on, both pointers meet at the same key and
		// its value is held.
		const float* after = &track.values[std::min(next, track.times.size() - 1) * width];
		const float* before = next > 0 ? &track.values[(next - 1) * width] : after;
		if (before == after)
			std::copy(after, after + width, numbers);
		else
		{
			// With keys at 1 and 2, time 1.5 gives 0.5. The divisor is above zero, because the key
			// before is at or before the time and the next one is after it.
			const float share = (time - track.times[next - 1]) / (track.times[next] - track.times[next - 1]);
			float sign = 1;
			if (track.target == ClipTrack::Rotation)
				sign =
					before[0] * after[0] + before[1] * after[1] + before[2] * after[2] + before[3] * after[3] < 0 ? -1.0f : 1.0f;
			for (std::size_t k = 0; k < width; ++k)
				numbers[k] = before[k] + (after[k] * sign - before[k]) * share;
		}
		if (track.isRelative)
			AddRest(track, &_rest[static_cast<std::size_t>(binding.places[i])], numbers);
	}
}

void Rig::Blend(Pose& pose, Pose& to, float share) const
{
	for (const int place : _rotations)
	{
		// A quaternion and its negative are the same turn. Flipping b where the dot product is
		// negative makes the blend take the shorter way; this changes the caller's `to`, which is
		// why it is not const.
		float* b = &to[static_cast<std::size_t>(place)];
		const float* a = &pose[static_cast<std::size_t>(place)];
		if (a[0] * b[0] + a[1] * b[1] + a[2] * b[2] + a[3] * b[3] < 0)
			for (int i = 0; i < 4; ++i)
				b[i] = -b[i];
	}
	// Both poses need the same length. A share of 0.25 takes 2 towards 6 to 3. Turns lose their
	// unit length here, and Apply restores it.
	for (std::size_t i = 0; i < pose.size(); ++i)
		pose[i] += (to[i] - pose[i]) * share;
}

void Rig::Apply(const Pose& pose)
{
	const auto vector = [&](int place) {
		const float* numbers = &pose[static_cast<std::size_t>(place)];
		return Vec3(numbers[0], numbers[1], numbers[2]);
	};
	for (const Joint& joint : _joints)
	{
		Object* object = joint.object.Get();
		if (object == nullptr)
			continue;
		// Parts without a track are written back with their present value. The present turn also
		// stands in when the blended one has length zero and cannot be normalized.
		Quat rotation = object->LocalRotation();
		if (joint.rotation >= 0)
		{
			const float* turn = &pose[static_cast<std::size_t>(joint.rotation)];
			const float length = std::sqrt(turn[0] * turn[0] + turn[1] * turn[1] + turn[2] * turn[2] + turn[3] * turn[3]);
			if (length > 0)
				rotation = Quat(turn[3] / length, turn[0] / length, turn[1] / length, turn[2] / length);
		}
		object->SetLocalPose(joint.position >= 0 ? vector(joint.position) : object->LocalPosition(), rotation,
			joint.scale >= 0 ? vector(joint.scale) : object->LocalScale());
	}
	// Values go out after the joints have been placed. Hooks run inside this loop, and a Bind from
	// one of them could move _properties while it is being walked.
	for (const Property& property : _properties)
		Write(property, &pose[static_cast<std::size_t>(property.place)]);
}
