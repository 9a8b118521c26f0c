/*
 * Moves rows of background pieces a step per frame and sends pieces that have gone far enough back
 * to the rear. RollingBackgroundObject measures its pieces once at scene start and then compares
 * positions with a limit, while LoopBlock adds up the distance travelled and relies on the order
 * of its list.
 */
#include "game/battle/scene/level/MovingScenery.h"

#include "engine/render/Drawable.h"
#include "engine/scene/World.h"

/// Along the axes on which it moves, which are those of its parent.
static float MeasurePiece(const Object& piece, const Vec3& axes)
{
	const Drawable* drawable = piece.FindInTree<Drawable>(true);
	const Mat4 toParent = piece.Parent() != nullptr ? InverseOf(piece.Parent()->WorldMatrix()) : Mat4(1);
	for (int axis = 0; axis < 3 && drawable != nullptr; axis++)
		if (axes[axis] != 0)
			return drawable->WorldBounds().Moved(toParent).Size()[axis];
	return 0;
}

// Not when it is created: the pieces' models are built after that.
void RollingBackgroundObject::OnSceneStart()
{
	if (kMoveTransArr.size() < 2)
		return SetEnabled(false);
	_endPos = kMoveTransArr.back()->LocalPosition();
	_dirVec = Normalized(_endPos - kMoveTransArr.front()->LocalPosition());
	for (const Object* piece : kMoveTransArr)
		_meshSizeList.push_back(MeasurePiece(*piece, kCheckMeshSize));
	// One length of the last piece beyond its starting place: an end at 30 and a size of 10 put
	// the limit at 40.
	_limitPos = _endPos + _dirVec * _meshSizeList.back();
}

bool RollingBackgroundObject::CheckLimitPos(const Vec3& position) const
{
	// Multiplying by the direction makes one test serve both ways: moving towards -40, a piece at
	// -41 gives (-1) * (-1), which is past the limit.
	for (int axis = 0; axis < 3; axis++)
		if (_dirVec[axis] != 0 && (position[axis] - _limitPos[axis]) * _dirVec[axis] >= 0)
			return true;
	return false;
}

void RollingBackgroundObject::OnFrame()
{
	const Vec3 step = _dirVec * kMoveSpeed * GetWorld().FrameTime();
	for (Object* piece : kMoveTransArr)
		piece->SetLocalPosition(piece->LocalPosition() + step);
	for (Object* piece : kMoveTransArr)
	{
		if (!CheckLimitPos(piece->LocalPosition()))
			continue;
		// The piece itself counts as -1, so with at least two pieces another one is found.
		const auto rearmost = std::ranges::max_element(kMoveTransArr, {},
			[&](const Object* other) { return other == piece ? -1 : distance(other->LocalPosition(), _endPos); });
		const float size = _meshSizeList[static_cast<size_t>(rearmost - kMoveTransArr.begin())];
		// The gap is the rearmost piece's size, not that of the piece being moved: behind one of
		// size 10 at 0 it lands at -10.
		piece->SetLocalPosition((*rearmost)->LocalPosition() - _dirVec * size);
	}
}

void LoopBlock::OnFrame()
{
	const float step = speed * GetWorld().FrameTime();
	_checkDistance += step;
	if (_checkDistance >= reassemblyDistance)
		return ReassemblyBlock();
	for (Object* block : blocks)
		block->SetPosition(block->Position() + block->Up() * step);
}

void LoopBlock::ReassemblyBlock()
{
	_checkDistance = 0;
	if (blocks.empty())
		return;
	// The list runs from top to bottom. With blocks at 20, 10 and 0 and an interval of 10, the
	// first goes to -10, and the rotation makes it the last.
	blocks.front()->SetPosition(blocks.back()->Position() - kUp * blockInterval);
	std::ranges::rotate(blocks, blocks.begin() + 1);
}
