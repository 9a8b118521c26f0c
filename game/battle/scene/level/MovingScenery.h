/// Pieces of a background that move by themselves.
#pragma once

#include "engine/scene/Object.h"

/// A train of pieces that travels from its first piece's place to its last one's, and wraps around.
class RollingBackgroundObject : public Component
{
public:
	FIELDS(RollingBackgroundObject, kMoveTransArr, kMoveSpeed, kCheckMeshSize)

	std::vector<Object*> kMoveTransArr;
	float kMoveSpeed = 0;
	Vec3 kCheckMeshSize{ 0 }; // the first axis that is not 0 measures a piece

private:
	void OnSceneStart() override;
	void OnFrame() override;
	bool CheckLimitPos(const Vec3& position) const;

	Vec3 _dirVec{ 0 };
	Vec3 _endPos{ 0 };
	Vec3 _limitPos{ 0 };
	std::vector<float> _meshSizeList;
};

/// Blocks that scroll upward; the topmost is re-stacked below the others.
class LoopBlock : public Component
{
public:
	FIELDS(LoopBlock, blocks, blockInterval, reassemblyDistance, speed)

	std::vector<Object*> blocks;
	float blockInterval = 10;
	float reassemblyDistance = 15;
	float speed = 10;

private:
	void OnFrame() override;
	void ReassemblyBlock();

	float _checkDistance = 0;
};

/// Turns its object in every frame, whatever the frame's length.
class BGRotate : public Component
{
public:
	FIELDS(BGRotate, kSpeed, RoateAngle)

	float kSpeed = 1;
	Vec3 RoateAngle{ 0 };

private:
	void OnFrame() override { Owner().SetLocalRotation(normalize(Owner().LocalRotation() * FromEuler(RoateAngle * kSpeed))); }
};
