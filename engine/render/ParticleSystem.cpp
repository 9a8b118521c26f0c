/*
 * Runs particle effects on the CPU and hands them to the draw list as squares, meshes or ribbons.
 * Every frame OnLateFrame passes the elapsed time to Advance, which cuts it into short calls of
 * Step; Step ages and removes particles, then lets Emit add new ones. Play, Stop, Pause and
 * Simulate mostly set the flags _playing, _emitting and _paused, through ForAll also in the
 * systems below. Drawing changes no particle: Draw and its helpers work out colour, size and
 * picture from each particle's age and life.
 */
#include "engine/render/ParticleSystem.h"

#include "engine/core/Log.h"
#include "engine/render/Ribbon.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <cmath>

// Coarser steps when a moment far ahead is asked for; nobody sees what lies between.
constexpr float kLongestStep = 1.0f / 30;
// Must stay above 1, because DrawTrails divides by the number of gaps between the points.
constexpr int kTrailPoints = 8;

static float TargetBlend(bool isAdditive) { return static_cast<float>(isAdditive ? eBlend::One : eBlend::OneMinusSourceAlpha); }

/// Four values spread evenly over the life.
static float OverLife(const Vec4& values, float share)
{
	// A share of 0.5 gives place 1.5, halfway between the second and third value. The clamp
	// matters because Emit may age a very short-lived particle past its life before Step can
	// remove it.
	const float place = Clamp01(share) * 3;
	// At the very end place is 3; holding left at 2 keeps left + 1 inside the vector and yields
	// the last value.
	const int left = std::min(static_cast<int>(place), 2);
	return Blend(values[left], values[left + 1], place - static_cast<float>(left));
}

template <class Function>
void ParticleSystem::ForAll(bool withChildren, const Function& function)
{
	function(*this);
	if (!withChildren)
		return;
	// The search starts at the children, so this system is not visited twice, and another system
	// on the same object is not reached.
	for (const Object* child : Owner().Children())
		for (ParticleSystem* system : child->FindAllInTree<ParticleSystem>(true))
			function(*system);
}

void ParticleSystem::Restart()
{
	// Keeps the vector's memory. A seed other than 0 gives the same sequence of random numbers
	// after each restart.
	_particles.clear();
	_time = 0;
	_owed = 0;
	_emitting = true;
	_random = seed != 0 ? Random(static_cast<std::uint64_t>(seed)) : Random::FromDevice();
}

// A running system that is not paused starts again from the beginning, as does one that was
// stopped.
void ParticleSystem::Play(bool withChildren)
{
	ForAll(withChildren, [](ParticleSystem& system) {
		// Goes on after a pause; otherwise it begins anew.
		if (!std::exchange(system._paused, false) || !system._playing)
			system.Restart();
		system._playing = true;
	});
}

void ParticleSystem::Stop(bool withChildren)
{
	// Leaves _playing set, so that the living particles still move; Advance clears it once the
	// last has gone. The pause is lifted too, or they would hang in the air.
	ForAll(withChildren, [](ParticleSystem& system) { system._emitting = system._paused = false; });
}

void ParticleSystem::Pause(bool withChildren)
{
	ForAll(withChildren, [](ParticleSystem& system) { system._paused = true; });
}

void ParticleSystem::Simulate(float seconds, bool withChildren, bool restart)
{
	ForAll(withChildren, [&](ParticleSystem& system) {
		// One that has been stopped shows the moment, too, but sends out nothing more after it.
		const bool goesOn = system._emitting;
		// Restart turns _emitting on, which is why its former value is read before and applied
		// after Advance.
		if (restart)
			system.Restart();
		system._playing = true;
		system.Advance(seconds);
		system._emitting &= goesOn;
	});
}

bool ParticleSystem::IsAlive(bool withChildren) const
{
	bool alive = false;
	// ForAll is not const, but the function given to it only reads. A paused system counts as
	// alive.
	const_cast<ParticleSystem*>(this)->ForAll(withChildren,
		[&](const ParticleSystem& system) { alive |= system._playing && (system._emitting || !system._particles.empty()); });
	return alive;
}

static constexpr int kMostParticles = 100'000;

void ParticleSystem::OnLoaded()
{
	// Written as a negation so that a rate that is not a number fails as well. Exactly 100000
	// still passes. With rate and burst at 0 nothing is emitted, so maximum can stay as it is.
	if (!(rate <= kMostParticles) || burst > kMostParticles || maximum > kMostParticles)
	{
		Log::Error(
			Owner().Path() + ": rate, burst and maximum of a particle system end at " + std::to_string(kMostParticles) + ".");
		rate = 0;
		burst = 0;
	}
	if (!picture.empty())
		SetTexture(LoadPicture(picture));
	if (const TexturePtr trail = LoadPicture(trailPicture))
	{
		_trailMaterial = std::make_shared<Material>("Particle", "Trail");
		_trailMaterial->SetTexture("_MainTex", trail);
		_trailMaterial->SetFloat("_DstBlend", TargetBlend(isAdditive));
	}
}

void ParticleSystem::OnActivated()
{
	Drawable::OnActivated();
	// Whoever shows an effect expects to see it from its beginning.
	_paused = false;
	_playing = playOnActivation;
	if (playOnActivation)
		Restart();
}

void ParticleSystem::OnDeactivated()
{
	Drawable::OnDeactivated();
	_particles.clear();
	_playing = false;
}

void ParticleSystem::OnLateFrame()
{
	if (_playing && !_paused)
		Advance((usesRealTime ? GetWorld().RealFrameTime() : GetWorld().FrameTime()) * simulationSpeed);
}

void ParticleSystem::Advance(float seconds)
{
	// 0.05 seconds become one step of 1/30 and one of 1/60. With 0 seconds no step is made, but
	// the check for the end below still runs.
	while (seconds > 0)
	{
		const float step = std::min(seconds, kLongestStep);
		Step(step);
		seconds -= step;
	}
	if (!_emitting && _particles.empty())
		_playing = false;
}

void ParticleSystem::Step(float seconds)
{
	// Old particles move before new ones are emitted, since Emit already moves each new one by its
	// own age. Removing the dead first also frees their places under maximum.
	for (Particle& particle : _particles)
		Move(particle, seconds);
	std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.life; });

	// The first step holds the very start, too: whatever bursts at 0 is due in it.
	const float before = _time > 0 ? _time - startDelay : -kLongestStep - startDelay;
	_time += seconds;
	float now = _time - startDelay;
	// Time has already been counted, so the start delay runs down even though nothing is emitted
	// yet.
	if (now < 0 || !_emitting)
		return;
	const float length = std::max(duration, 0.001f);
	// The number of the round, counted from burstTime. With a length of 5 and a burst at 1, it
	// changes at 6, 11 and so on, and each change makes a looping system burst again.
	const auto round = [&](float time) { return std::floor((time - burstTime) / length); };
	const bool burstIsDue = now >= burstTime && (before < burstTime || (loops && round(now) != round(before)));
	for (int i = 0; burstIsDue && i < burst; ++i)
		Emit(0);
	// Cuts the last step at the end: from 4.99 to 5.02 with a length of 5, only 0.01 seconds still
	// count towards the rate.
	if (!loops && now >= length)
	{
		now = length;
		_emitting = false;
	}
	// From 2^24 on, a float no longer counts down by one.
	_owed = std::min(_owed + rate * std::max(now - std::max(before, 0.0f), 0.0f), static_cast<float>(kMostParticles));
	// Spreads the particles over the step instead of releasing them in clumps. With 2.5 owed in a
	// step of 0.03 seconds, the first is 0.018 old and the second 0.01; the remaining 0.5 waits
	// for the next step.
	for (; _owed >= 1; _owed -= 1)
		Emit(seconds * (_owed - 1) / std::max(_owed, 1.0f));
}

void ParticleSystem::Emit(float age)
{
	// Whatever finds no room is dropped, not made up for later: Step counts it as paid all the
	// same.
	if (static_cast<int>(_particles.size()) >= maximum)
		return;
	Vec3 place(0), direction = kForward;
	switch (shape)
	{
	case eParticleShape::Point:
	case eParticleShape::Sphere:
	{
		// An even height together with an even turn covers the sphere's surface evenly. The cube
		// root below does the same for its volume; without it particles would crowd at the centre.
		const float height = _random.Float(-1, 1), turn = _random.Float(0, 2 * kPi), flat = std::sqrt(1 - height * height);
		direction = { flat * std::cos(turn), height, flat * std::sin(turn) };
		place = shape == eParticleShape::Point ? Vec3(0) : direction * (shapeRadius * std::cbrt(_random.Float()));
		break;
	}
	case eParticleShape::Cone:
	{
		// The same spot sets both place and direction, so particles from the rim lean out
		// furthest: at 25 degrees a spot on the rim flies off at just that angle, one in the
		// centre straight ahead. The cap at 89 keeps the tangent finite.
		const Vec2 spot = _random.InUnitCircle();
		const float tilt = std::tan(ToRadians(std::min(shapeAngle, 89.0f)));
		direction = Normalized(Vec3(spot.x * tilt, spot.y * tilt, 1));
		place = Vec3(spot * shapeRadius, 0);
		break;
	}
	// Direction stays kForward, so all particles from a box fly the same way.
	case eParticleShape::Box:
		place = Vec3(_random.Float(-0.5f, 0.5f), _random.Float(-0.5f, 0.5f), _random.Float(-0.5f, 0.5f)) * shapeSize;
		break;
	case eParticleShape::Circle:
	{
		const float turn = _random.Float(0, 2 * kPi);
		direction = { std::cos(turn), 0, std::sin(turn) };
		place = direction * shapeRadius;
		break;
	}
	}
	// The least life of 0.001 keeps age / life from dividing by zero.
	Particle particle{ place, direction * _random.Float(speed.x, speed.y), 0,
		std::max(_random.Float(lifetime.x, lifetime.y), 0.001f), _random.Float(size.x, size.y),
		_random.Float(rotation.x, rotation.y), _random.Float(spin.x, spin.y) };
	if (inWorld)
	{
		// The difference of two transformed points turns and scales the velocity without the
		// object's position. It has to come before the next line, which overwrites the local
		// position it needs.
		particle.velocity = Owner().ToWorld(particle.position + particle.velocity) - Owner().ToWorld(particle.position);
		particle.position = Owner().ToWorld(particle.position);
		particle.size *= std::abs(Owner().Scale().x);
	}
	Move(particle, age);
	_particles.push_back(particle);
}

void ParticleSystem::Move(Particle& particle, float seconds) const
{
	particle.age += seconds;
	particle.velocity.y -= gravity * 9.81f * seconds;
	// Without the lower limit, strong drag would turn the flight around: 60 over 1/30 of a second
	// would give a factor of -1.
	particle.velocity *= std::max(1 - drag * seconds, 0.0f);
	// The system's velocity is added to the place only, so drag does not slow it and it does not
	// build up.
	particle.position += (particle.velocity + velocity) * seconds;
	particle.angle += particle.spin * seconds;
}

Bounds ParticleSystem::WorldBounds() const
{
	Bounds bounds;
	for (const Particle& particle : _particles)
		bounds.Add(particle.position);
	// Without particles the bounds shrink to the object's position.
	if (bounds.IsEmpty())
		return { Owner().Position(), Owner().Position() };
	const float largest = std::max({ sizeOverLife.x, sizeOverLife.y, sizeOverLife.z, sizeOverLife.w }) * size.y * (1 + stretch);
	bounds.lowest -= Vec3(largest);
	bounds.highest += Vec3(largest);
	return inWorld ? bounds : bounds.Moved(Owner().WorldMatrix());
}

MaterialPtr ParticleSystem::MakeMaterial() const
{
	const auto material = std::make_shared<Material>("Particle", Owner().Name());
	material->SetTexture("_MainTex", _texture != nullptr ? _texture : Texture::Spot());
	material->SetFloat("_DstBlend", TargetBlend(isAdditive));
	return material;
}

void ParticleSystem::Draw(DrawList& list)
{
	if (_particles.empty())
		return;
	if (const MaterialPtr material = SharedMaterial(); (_texture != nullptr && material->GetTexture("_MainTex") != _texture) ||
		material->GetFloat("_DstBlend") != TargetBlend(isAdditive))
	{
		OwnMaterial()->SetTexture("_MainTex", _texture != nullptr ? _texture : material->GetTexture("_MainTex"));
		OwnMaterial()->SetFloat("_DstBlend", TargetBlend(isAdditive));
	}
	if (_trailMaterial != nullptr)
		DrawTrails(list);
	// Trails come before this, so they go with meshes as well as with squares.
	if (mesh != eMeshShape::None)
		return DrawMeshes(list);

	const Mat4& matrix = Owner().WorldMatrix();
	// In the world, Emit has already put the object's scale into the particle's size; applying it
	// here would count it twice.
	const float scale = inWorld ? 1 : std::abs(Owner().Scale().x);
	const int pictures = std::max(columns * rows, 1);
	const Vec2 cell(1.0f / static_cast<float>(std::max(columns, 1)), 1.0f / static_cast<float>(std::max(rows, 1)));
	static std::vector<CanvasVertex> vertices; // kept for its memory: this runs for every system in every frame
	vertices.clear();
	for (const Particle& particle : _particles)
	{
		const float share = particle.age / particle.life;
		const std::uint32_t packed = ColorOf(particle);
		const Vec3 place = inWorld ? particle.position : Vec3(matrix * Vec4(particle.position, 1));
		// Moves the centre along the line of sight, so it keeps its place on the screen.
		const Vec3 center = place + Normalized(place - list.eye) * behind;
		const float half = particle.size * OverLife(sizeOverLife, share) * scale * 0.5f;

		Vec3 across = isFlat ? kRight : list.right, upwards = isFlat ? kForward : list.up;
		float length = half;
		// Stretched squares follow their flight, and their angle is ignored. With a stretch of 0.5
		// and a speed of 4 they are three times as long as wide.
		if (stretch > 0)
		{
			const Vec3 flight = particle.velocity + velocity;
			// The 0 as fourth component leaves out the object's position, since this is a
			// direction.
			const Vec3 seen = inWorld ? flight : Vec3(matrix * Vec4(flight, 0));
			upwards = Normalized(seen);
			across = Normalized(glm::cross(upwards, center - list.eye));
			length = half * (1 + stretch * glm::length(seen));
		}
		else if (particle.angle != 0)
		{
			const float angle = ToRadians(particle.angle), sine = std::sin(angle), cosine = std::cos(angle);
			const Vec3 turned = across * cosine + upwards * sine;
			upwards = upwards * cosine - across * sine;
			across = turned;
		}
		across *= half;
		upwards *= length;

		// With 4 columns and 2 rows, half the life gives picture 4: first column, second row,
		// corner (0, 0.5). The limit keeps the end of life on the last picture.
		const int picture = std::min(static_cast<int>(share * static_cast<float>(pictures)), pictures - 1);
		const Vec2 corner = Vec2(picture % std::max(columns, 1), picture / std::max(columns, 1)) * cell;
		vertices.push_back({ center - across - upwards, { corner.x, corner.y + cell.y }, packed });
		vertices.push_back({ center - across + upwards, corner, packed });
		vertices.push_back({ center + across + upwards, { corner.x + cell.x, corner.y }, packed });
		vertices.push_back({ center + across - upwards, corner + cell, packed });
	}
	list.AddSquares(*this, *SharedMaterial(), vertices, Owner().Position());
}

std::uint32_t ParticleSystem::ColorOf(const Particle& particle) const
{
	const float share = particle.age / particle.life;
	Color color = Blend(startColor, endColor, share);
	color.a *= OverLife(alphaOverLife, share);
	return PackColor(color);
}

void ParticleSystem::DrawMeshes(DrawList& list)
{
	if (_mesh == nullptr)
		_mesh = MakeShape(mesh, Vec3(1));
	const ModelMesh& data = _mesh->Data();
	// This matrix brings the object's scale along, so the particle's size needs no extra factor as
	// in Draw.
	const Mat4 matrix = inWorld ? Mat4(1) : Owner().WorldMatrix();
	std::vector<CanvasVertex> vertices;
	std::vector<std::uint32_t> indices;
	for (const Particle& particle : _particles)
	{
		const Quat turn = AxisAngle(isFlat ? kUp : Normalized(Vec3(1)), particle.angle);
		const float scale = particle.size * OverLife(sizeOverLife, particle.age / particle.life);
		const std::uint32_t color = ColorOf(particle);
		// Indices go in before the vertices, while the size of the list is still the offset of
		// this particle's first vertex.
		for (const std::uint32_t index : data.indices)
			indices.push_back(static_cast<std::uint32_t>(vertices.size()) + index);
		for (const ModelVertex& vertex : data.vertices)
			vertices.push_back({ Vec3(matrix * Vec4(particle.position + turn * vertex.position * scale, 1)), vertex.uv, color });
	}
	list.AddLoose(*this, *SharedMaterial(), vertices, indices, Owner().Position());
}

void ParticleSystem::DrawTrails(DrawList& list) const
{
	// Where a particle has been follows from where it is and how it flies, so nobody has to remember it.
	const Mat4& matrix = Owner().WorldMatrix();
	for (const Particle& particle : _particles)
	{
		const float share = particle.age / particle.life;
		const float seconds = std::min(particle.age, 0.35f);
		std::vector<RibbonPoint> points;
		for (int i = 0; i < kTrailPoints; ++i)
		{
			// From 0 at the particle to the full time at the tail: for one older than 0.35
			// seconds, the points lie 0.05 seconds apart.
			const float back = seconds * static_cast<float>(i) / (kTrailPoints - 1);
			Vec3 place = particle.position - (particle.velocity + velocity) * back;
			// Going back in time, gravity's share is subtracted too: the particle used to rise
			// faster or fall more slowly than now.
			place.y -= 0.5f * gravity * 9.81f * back * back;
			Color color = Blend(startColor, endColor, share);
			// Fades to nothing at the tail. The lower limit avoids 0 / 0 for a particle of age 0.
			color.a *= (1 - back / std::max(seconds, 0.001f)) * OverLife(alphaOverLife, share);
			points.push_back({ inWorld ? place : Vec3(matrix * Vec4(place, 1)), particle.size * 0.5f, PackColor(color) });
		}
		AddRibbon(list, *this, *_trailMaterial, points);
	}
}

void ParticleSystem::OnCloned(const Component& original)
{
	Drawable::OnCloned(original);
	const auto& other = static_cast<const ParticleSystem&>(original);
	// The copy shares texture and trail material with the original, including a texture given by
	// SetTexture, which the address in picture would not bring back.
	_texture = other._texture;
	_trailMaterial = other._trailMaterial;
}
