/*
 * Builds an object's matrix from scale, rotation and position, and multiplies such matrices up the
 * parents to relate two spaces.
 */
#include "engine/widget/Pose.h"

Mat4 LocalPose(const Object& object)
{
	const Vec3& scale = object.LocalScale();
	const Quat& rotation = object.LocalRotation();
	Mat4 pose(1);
	if (rotation == Quat(1, 0, 0, 0))
	{
		pose[0][0] = scale.x;
		pose[1][1] = scale.y;
		pose[2][2] = scale.z;
	}
	else
	{
		pose = glm::mat4_cast(rotation);
		pose[0] *= scale.x;
		pose[1] *= scale.y;
		pose[2] *= scale.z;
	}
	pose[3] = Vec4(object.LocalPosition(), 1);
	return pose;
}

Mat4 PoseIn(const Object& from, const Object& to)
{
	Mat4 pose(1);
	for (const Object* object = &from; object != nullptr; object = object->Parent())
	{
		if (object == &to)
			return pose;
		pose = LocalPose(*object) * pose;
	}
	// Reached when the target is not above the start; going through world space brings rounding
	// errors that the walk avoids.
	return InverseOf(to.WorldMatrix()) * from.WorldMatrix();
}

Rect RectOf(const Bounds& bounds)
{
	return bounds.IsEmpty() ? Rect() : Rect{ bounds.lowest.x, bounds.lowest.y, bounds.Size().x, bounds.Size().y };
}
