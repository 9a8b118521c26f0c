/*
 * Finds what rays hit and which colliders have begun to touch. Colliders and bodies enter their
 * lists when activated and leave them when deactivated, and shapes are built afresh from the
 * owner's world matrix for each question, so there is no cached shape to keep up to date. Run
 * collects the touching pairs, compares them with those of the run before, and calls
 * OnTriggerEnter on both sides of each new pair. Contacts need at least one body that moves and
 * one trigger; rays need neither.
 */
#include "engine/scene/Physics.h"

#include "engine/task/Fault.h"

#include <algorithm>
#include <cmath>
#include <limits>

/// A collider in the world: a box, or the points within `radius` of a straight line.
struct ColliderShape
{
	Vec3 center{ 0 };
	Vec3 axes[3];      // of the box, with length 1
	Vec3 half{ 0 };    // half its size along them
	Vec3 line{ 0 };    // from the centre to one end of the capsule's line
	float radius = -1; // below 0 for boxes

	bool IsBox() const { return radius < 0; }

	/// Half the size of the upright box around it.
	Vec3 Extent() const
	{
		// A line of (0, 1, 0) with radius 0.5 gives (0.5, 1.5, 0.5).
		if (!IsBox())
			return glm::abs(line) + Vec3(radius);
		// Each axis adds its share in every direction: a cube of size 1 turned by 45 degrees about
		// y reaches about 0.71 along x and z.
		return glm::abs(axes[0]) * half.x + glm::abs(axes[1]) * half.y + glm::abs(axes[2]) * half.z;
	}
	/// To the box, or to the capsule's line; 0 inside.
	float DistanceTo(const Vec3& point) const
	{
		const Vec3 away = point - center;
		if (!IsBox())
		{
			const float length = glm::dot(line, line);
			// The place on the line nearest to the point, from -1 at one end to 1 at the other.
			// `length` is squared here, which makes the quotient a share of the line. A line of no
			// length leaves just the centre.
			const float along = length > 0 ? std::clamp(glm::dot(away, line) / length, -1.0f, 1.0f) : 0;
			return glm::length(away - line * along);
		}
		// The point in the box's own axes. Only what sticks out beyond the half size counts: (4,
		// 0, 5) against halves of 1 leaves (3, 0, 4), a distance of 5.
		const Vec3 inside{ glm::dot(away, axes[0]), glm::dot(away, axes[1]), glm::dot(away, axes[2]) };
		return glm::length(glm::max(glm::abs(inside) - half, Vec3(0)));
	}
};

void Collider::OnActivated()
{
	Physics& physics = GetWorld().Get<Physics>();
	// Each collider knows its index in the list, so Leave needs no search and FindContacts can use
	// it as a key.
	_place = static_cast<std::uint32_t>(physics._colliders.size());
	physics._colliders.push_back(this);
}

void Collider::OnDeactivated() { GetWorld().Get<Physics>().Leave(*this); }

void KinematicBody::OnActivated() { GetWorld().Get<Physics>()._bodies.push_back(this); }

void KinematicBody::OnDeactivated() { std::erase(GetWorld().Get<Physics>()._bodies, this); }

ColliderShape BoxCollider::MakeShape() const
{
	const Mat4& world = Owner().WorldMatrix();
	ColliderShape shape;
	shape.center = Vec3(world * Vec4(center, 1));
	for (int i = 0; i < 3; ++i)
	{
		// The length of a matrix column is the world scale along that axis: size 2 at scale 3
		// gives a half of 3.
		const float length = glm::length(Vec3(world[i]));
		// A box that is flat this way still has a direction: without one it would reach endlessly far.
		shape.axes[i] = length > 0 ? Vec3(world[i]) / length : Owner().Rotation() * Vec3(i == 0, i == 1, i == 2);
		shape.half[i] = std::fabs(size[i]) * length / 2;
	}
	return shape;
}

ColliderShape CapsuleCollider::MakeShape() const
{
	const Mat4& world = Owner().WorldMatrix();
	const int along = std::clamp(axis, 0, 2);
	const float scale = glm::length(Vec3(world[along]));
	// The cross-section stays round under uneven scale; the wider of the two other axes decides.
	const float width = std::max(glm::length(Vec3(world[(along + 1) % 3])), glm::length(Vec3(world[(along + 2) % 3])));
	ColliderShape shape;
	shape.center = Vec3(world * Vec4(center, 1));
	shape.radius = std::fabs(radius) * width;
	// Height includes the round ends: height 2 with radius 0.5 leaves 0.5 on each side of the
	// centre. A capsule lower than it is wide becomes a ball.
	const float half = std::max(height * scale / 2 - shape.radius, 0.0f);
	// The column has length `scale`, so dividing by it leaves a line of length `half`.
	shape.line = scale > 0 ? Vec3(world[along]) * (half / scale) : Vec3(0);
	return shape;
}

Physics::Physics(World& world) { world.Enter(ePhase::FixedStep, *this); }

void Physics::Leave(Collider& collider)
{
	// The last collider fills the gap and learns its new index. This changes the order of the
	// list, so nothing may rely on that order from one step to the next.
	_colliders[collider._place] = _colliders.back();
	_colliders[collider._place]->_place = collider._place;
	_colliders.pop_back();
	// No pointer to a collider that left may stay here. It also means that one switched off and on
	// again while touching counts as entering anew.
	std::erase_if(_touching, [&](const Pair& pair) { return pair.first == &collider || pair.second == &collider; });
}

// Rays ---------------------------------------------------------------------------------------------------------------

constexpr float kMissed = std::numeric_limits<float>::infinity();

/// Raycast against a box: along the ray to where it enters. The direction has length 1.
static float DistanceToBox(const Ray& ray, const ColliderShape& box)
{
	const Vec3 toCenter = box.center - ray.origin;
	float enters = -kMissed;
	float leaves = kMissed;
	for (int i = 0; i < 3; ++i)
	{
		const float speed = glm::dot(ray.direction, box.axes[i]);
		const float way = glm::dot(toCenter, box.axes[i]);
		// The ray runs along this pair of faces. It either stays outside them for good or is
		// between them all the way, and then they set no limit.
		if (std::fabs(speed) < 1e-7f)
		{
			if (std::fabs(way) > box.half[i])
				return kMissed;
			continue;
		}
		// Where the ray crosses the two faces; a negative speed swaps them, hence min and max
		// below. From 0 along x to a box at 5 with half 1 that is 4 and 6.
		const float a = (way - box.half[i]) / speed;
		const float b = (way + box.half[i]) / speed;
		enters = std::max(enters, std::min(a, b));
		leaves = std::min(leaves, std::max(a, b));
	}
	// The ray is inside once it has entered all three pairs and left none. A start inside the box
	// gives a negative entry and counts as a miss.
	return enters >= 0 && enters <= leaves ? enters : kMissed;
}

static float DistanceToBall(const Ray& ray, const Vec3& center, float radius)
{
	const Vec3 toCenter = center - ray.origin;
	const float nearest = glm::dot(toCenter, ray.direction);
	// The squared radius less the squared distance at which the ray passes the centre. A ball of
	// radius 1 straight ahead at 5 gives 1 and a hit at 4; passed at a distance of 2 it gives -3,
	// a miss.
	const float inside = radius * radius - (glm::dot(toCenter, toCenter) - nearest * nearest);
	const float enters = inside >= 0 ? nearest - std::sqrt(inside) : kMissed;
	return enters >= 0 ? enters : kMissed;
}

static float DistanceToCapsule(const Ray& ray, const ColliderShape& capsule)
{
	// Must come first: from the middle of a long capsule, a ray along its line would otherwise hit
	// the ball at the end from within.
	if (capsule.DistanceTo(ray.origin) < capsule.radius)
		return kMissed;
	float enters = std::min(DistanceToBall(ray, capsule.center - capsule.line, capsule.radius),
		DistanceToBall(ray, capsule.center + capsule.line, capsule.radius));
	const float half = glm::length(capsule.line);
	if (half <= 0)
		return enters;
	// The round wall between both balls: the same question, seen along the line.
	const Vec3 along = capsule.line / half;
	const Vec3 from = ray.origin - capsule.center;
	// Taking away the part along the line leaves a flat problem, a point moving towards a circle:
	// a*t*t + 2*b*t + c = 0.
	const Vec3 start = from - along * glm::dot(from, along);
	const Vec3 speed = ray.direction - along * glm::dot(ray.direction, along);
	const float a = glm::dot(speed, speed);
	const float b = glm::dot(start, speed);
	const float c = glm::dot(start, start) - capsule.radius * capsule.radius;
	const float root = b * b - a * c;
	// A ray parallel to the line can enter only through the ends, and a negative root means that
	// it passes the wall by.
	if (a < 1e-12f || root < 0)
		return enters;
	const float wall = (-b - std::sqrt(root)) / a;
	// The wall was treated as endless, so the hit counts only between the two ends; beyond them
	// the balls decide.
	if (wall >= 0 && std::fabs(glm::dot(from + ray.direction * wall, along)) <= half)
		enters = std::min(enters, wall);
	return enters;
}

template <class Use>
static void ForEachHit(const std::vector<Collider*>& colliders, const Ray& ray, LayerMask layers, const Use& use)
{
	const float length = glm::length(ray.direction);
	// Written this way round, the test turns away NaN as well as 0.
	if (!(length > 0))
		return;
	// With a direction of length 1 the distances come out in world units, however long the given
	// direction was.
	const Ray straight{ ray.origin, ray.direction / length };
	for (Collider* collider : colliders)
		if (Contains(layers, collider->Owner().Layer()))
			use(*collider, straight);
}

std::optional<RayHit> Physics::Cast(const Ray& ray, LayerMask layers) const
{
	std::optional<RayHit> nearest;
	ForEachHit(_colliders, ray, layers, [&](Collider& collider, const Ray& straight) {
		const ColliderShape shape = collider.MakeShape();
		const float distance = shape.IsBox() ? DistanceToBox(straight, shape) : DistanceToCapsule(straight, shape);
		// A miss is infinite and fails the first test. Of two equal distances the collider earlier
		// in the list stays.
		if (distance < kMissed && (!nearest || distance < nearest->distance))
			nearest = RayHit{ &collider, distance, straight.origin + straight.direction * distance };
	});
	return nearest;
}

std::vector<RayHit> Physics::CastAll(const Ray& ray, LayerMask layers) const
{
	std::vector<RayHit> hits;
	ForEachHit(_colliders, ray, layers, [&](Collider& collider, const Ray& straight) {
		const ColliderShape shape = collider.MakeShape();
		const float distance = shape.IsBox() ? DistanceToBox(straight, shape) : DistanceToCapsule(straight, shape);
		if (distance < kMissed)
			hits.push_back({ &collider, distance, straight.origin + straight.direction * distance });
	});
	// Stable, so hits at equal distance keep the order of the list.
	std::stable_sort(hits.begin(), hits.end(), [](const RayHit& a, const RayHit& b) { return a.distance < b.distance; });
	return hits;
}

// Contacts -----------------------------------------------------------------------------------------------------------

/// Two boxes are apart when some direction shows a gap between them: one of their axes, or one across two of them.
static bool BoxesTouch(const ColliderShape& a, const ColliderShape& b)
{
	const Vec3 between = b.center - a.center;
	const auto hasGap = [&](const Vec3& direction) {
		// Two parallel edges have no direction across them. Such a cross product proves nothing,
		// and the boxes' own axes cover the case.
		if (glm::dot(direction, direction) < 1e-8f)
			return false;
		float reach = 0;
		for (int i = 0; i < 3; ++i)
			reach +=
				std::fabs(glm::dot(a.axes[i], direction)) * a.half[i] + std::fabs(glm::dot(b.axes[i], direction)) * b.half[i];
		// Both sides grow alike with the direction's length, so it need not be 1. Boxes that
		// exactly meet have no gap and touch.
		return std::fabs(glm::dot(between, direction)) > reach;
	};
	// Three axes of each box and nine cross products make 15 directions; the first gap settles it.
	for (int i = 0; i < 3; ++i)
	{
		if (hasGap(a.axes[i]) || hasGap(b.axes[i]))
			return false;
		for (int k = 0; k < 3; ++k)
			if (hasGap(glm::cross(a.axes[i], b.axes[k])))
				return false;
	}
	return true;
}

static bool CapsuleTouches(const ColliderShape& capsule, const ColliderShape& other)
{
	// Along the line the distance first falls and then rises: close in on its lowest point.
	const float reach = capsule.radius + std::max(other.radius, 0.0f);
	float low = -1;
	float high = 1;
	for (int i = 0; i < 24; ++i)
	{
		// Each round drops the third beyond the worse of two points. After 24 rounds about 0.0001
		// of the range from -1 to 1 is left.
		const float a = low + (high - low) / 3;
		const float b = high - (high - low) / 3;
		const float atA = other.DistanceTo(capsule.center + capsule.line * a);
		const float atB = other.DistanceTo(capsule.center + capsule.line * b);
		if (std::min(atA, atB) <= reach)
			return true;
		(atA < atB ? high : low) = atA < atB ? b : a;
	}
	return other.DistanceTo(capsule.center + capsule.line * ((low + high) / 2)) <= reach;
}

static bool Touch(const ColliderShape& a, const ColliderShape& b)
{
	if (!a.IsBox())
		return CapsuleTouches(a, b);
	// CapsuleTouches wants the capsule first; touching works both ways, so the two may be swapped.
	return b.IsBox() ? BoxesTouch(a, b) : CapsuleTouches(b, a);
}

void Physics::FindContacts(std::vector<Pair>& pairs) const
{
	struct Placed
	{
		Collider* collider;
		const KinematicBody* body; // null: it stands still
		ColliderShape shape;
		Vec3 extent;
	};
	std::vector<Placed> all;
	std::vector<const KinematicBody*> bodyOf(_colliders.size());
	// A collider belongs to a body on its own object or on one above it. Inactive ones are passed
	// over, because their `_place` no longer points into the list.
	for (const KinematicBody* body : _bodies)
		for (const Collider* collider : body->Owner().FindAllInTree<Collider>())
			if (collider->IsActive())
				bodyOf[collider->_place] = body;
	// Those that move come first: each of them is compared with everybody after it, and the others with nobody.
	std::size_t moving = 0;
	for (const bool hasBody : { true, false })
	{
		// The second pass begins when `all` holds just the colliders with a body, so `moving` ends
		// up as their number.
		moving = hasBody ? 0 : all.size();
		for (Collider* collider : _colliders)
			if ((bodyOf[collider->_place] != nullptr) == hasBody && collider->Owner().Layer() != static_cast<int>(eLayer::UI))
			{
				const ColliderShape shape = collider->MakeShape();
				all.push_back({ collider, bodyOf[collider->_place], shape, shape.Extent() });
			}
	}
	// With 2 moving and 3 still colliders this makes 4 + 3 = 7 comparisons instead of 10.
	for (std::size_t i = 0; i < moving; ++i)
		for (std::size_t k = i + 1; k < all.size(); ++k)
		{
			const Placed& a = all[i];
			const Placed& b = all[k];
			// Parts of one body do not meet each other, and without a trigger there is nobody to
			// tell.
			if (a.body == b.body || !(a.collider->isTrigger || b.collider->isTrigger))
				continue;
			// Most are far apart, and one number shows it.
			if (std::fabs(a.shape.center.x - b.shape.center.x) > a.extent.x + b.extent.x ||
				std::fabs(a.shape.center.z - b.shape.center.z) > a.extent.z + b.extent.z ||
				std::fabs(a.shape.center.y - b.shape.center.y) > a.extent.y + b.extent.y)
				continue;
			if (Touch(a.shape, b.shape))
				pairs.push_back({ a.collider, b.collider });
		}
}

void Physics::TellEntered(const Ref<Collider>& who, const Ref<Collider>& other)
{
	// A hook called earlier in the same step may have destroyed either side.
	if (!who || !other)
		return;
	const Ref<Object> object = who->Owner();
	// Any hook may take components away or destroy both.
	for (std::size_t i = 0; object && other && i < object->Components().size(); ++i)
	{
		Component& component = *object->Components()[i];
		if (!component.IsActive())
			continue;
		try
		{
			component.OnTriggerEnter(*other);
		}
		catch (...)
		{
			// A hook that throws is logged, and the components after it still get their call.
			LogFault("OnTriggerEnter", &component, std::current_exception());
		}
	}
}

void Physics::Run(ePhase)
{
	std::vector<Pair> pairs;
	// Without bodies the list stays empty, which also clears the remembered contacts below.
	if (!_bodies.empty())
		FindContacts(pairs);
	// Held as Refs, because the hooks of one pair may destroy the colliders of the next.
	std::vector<std::pair<Ref<Collider>, Ref<Collider>>> entered;
	// A pair may come back the other way round when the order of the lists changes, so both orders
	// are looked up.
	for (const Pair& pair : pairs)
		if (std::find(_touching.begin(), _touching.end(), pair) == _touching.end() &&
			std::find(_touching.begin(), _touching.end(), Pair(pair.second, pair.first)) == _touching.end())
			entered.emplace_back(pair.first, pair.second);
	// Stored before any hook runs, so that a collider switched off by a hook is struck from the
	// new list by Leave.
	_touching = std::move(pairs);
	for (const auto& [a, b] : entered)
	{
		TellEntered(a, b);
		TellEntered(b, a);
	}
}
