#pragma once

#include "engine/core/Curve.h"
#include "engine/core/Random.h"
#include "engine/render/MeshRenderer.h"

enum class eParticleShape
{
	Point,
	Sphere,
	Cone,
	Box,
	Circle,
};
ENUM_NAMES(eParticleShape, Point, Sphere, Cone, Box, Circle)

/// Emits particles: sparks, smoke and glitter. Activating its object starts it from the beginning; systems on objects below it
/// belong to it and do what it does.
class ParticleSystem : public Drawable
{
public:
	FIELDS(ParticleSystem, picture, duration, loops, playOnActivation, startDelay, simulationSpeed, usesRealTime, inWorld, rate,
		burst, burstTime, maximum, lifetime, speed, size, rotation, spin, startColor, endColor, alphaOverLife, sizeOverLife,
		shape, shapeRadius, shapeAngle, shapeSize, gravity, drag, velocity, stretch, isAdditive, isFlat, columns, rows, seed,
		mesh, trailPicture, behind)

	// Playing. All of it reaches the systems below as well, unless told otherwise.

	void Play(bool withChildren = true);
	/// Emits no more; the particles that live fade out.
	void Stop(bool withChildren = true);
	void Pause(bool withChildren = true);
	/// Shows the moment that lies so many seconds after the start, or (without restart) after now.
	void Simulate(float seconds, bool withChildren = true, bool restart = true);
	bool IsPlaying() const { return _playing; }
	bool IsPaused() const { return _paused; }
	/// Something is still to be seen, here or below.
	bool IsAlive(bool withChildren = true) const;
	/// Seconds since the start. Setting it shows that moment.
	float Time() const { return _time; }
	void SetTime(float seconds) { Simulate(seconds); }
	std::size_t ParticleCount() const { return _particles.size(); }

	Bounds WorldBounds() const override;
	void Draw(DrawList& list) override;

	const TexturePtr& GetTexture() const { return _texture; }
	void SetTexture(TexturePtr texture) { _texture = std::move(texture); }
	/// Particles leave trails, ribbons that are drawn with this material. Null: no trails.
	const MaterialPtr& TrailMaterial() const { return _trailMaterial; }

	std::string picture;                // its address, for templates
	std::string trailPicture;           // with one, every particle draws a ribbon behind it
	eMeshShape mesh = eMeshShape::None; // instead of billboards: shards, balls, rings of light
	float duration = 5;
	bool loops = true;
	bool playOnActivation = true;
	float startDelay = 0;
	float simulationSpeed = 1;
	bool usesRealTime = false; // goes on while game time stands still
	bool inWorld = false;      // particles stay behind when the object moves

	float rate = 10; // emitted in a second
	int burst = 0;   // emitted at once, every time the duration starts
	float burstTime = 0;
	int maximum = 1000;

	// x to y: each particle takes a value between them
	Vec2 lifetime{ 1, 1 };
	Vec2 speed{ 1, 1 };
	Vec2 size{ 0.2f, 0.2f };
	Vec2 rotation{ 0, 0 }; // degrees
	Vec2 spin{ 0, 0 };     // degrees a second
	Color startColor;
	Color endColor;
	Vec4 alphaOverLife{ 1, 1, 1, 0 }; // at the start, after a third, after two thirds, at the end
	Vec4 sizeOverLife{ 1, 1, 1, 1 };

	eParticleShape shape = eParticleShape::Cone;
	float shapeRadius = 0.1f;
	float shapeAngle = 25; // of the cone, to its side
	Vec3 shapeSize{ 1 };   // of the box

	float gravity = 0;  // times 9.81, downwards
	float drag = 0;     // share of the speed lost in a second
	Vec3 velocity{ 0 }; // in the world, on top of the particle's own
	float stretch = 0;  // length in the direction of flight for each unit of speed
	bool isAdditive = true;
	bool isFlat = false; // lies on the ground instead of facing the camera: rings and magic circles
	float behind = 0;    // metres that they are drawn further off: a flash in the middle of a figure would cut it in two
	int columns = 1;     // frames of a flipbook, side by side in the texture, played over the life
	int rows = 1;
	int seed = 0; // 0: another one each time

protected:
	void OnLoaded() override;
	void OnActivated() override;
	void OnDeactivated() override;
	void OnLateFrame() override;
	void OnCloned(const Component& original) override;
	MaterialPtr MakeMaterial() const override;

private:
	struct Particle
	{
		Vec3 position;
		Vec3 velocity;
		float age;
		float life;
		float size;
		float angle;
		float spin;
	};

	template <class Function>
	void ForAll(bool withChildren, const Function& function);
	void Restart();
	void Advance(float seconds);
	void Step(float seconds);
	void Emit(float age);
	void Move(Particle& particle, float seconds) const;
	void DrawTrails(DrawList& list) const;
	void DrawMeshes(DrawList& list);
	std::uint32_t ColorOf(const Particle& particle) const;

	std::vector<Particle> _particles;
	TexturePtr _texture;
	MeshPtr _mesh; // made at the first draw
	MaterialPtr _trailMaterial;
	Random _random{ 1 };
	float _time = 0;
	float _owed = 0; // share of the next particle
	bool _playing = false;
	bool _emitting = false;
	bool _paused = false;
};
