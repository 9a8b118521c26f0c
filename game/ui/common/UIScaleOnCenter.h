/// Makes a row of cards into a carousel: the one in the middle is larger and clearer than its neighbours, and its owner is
/// told whenever another one gets there. Stands on the grid inside a scroll view.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/ScrollView.h"

#include <functional>

class UIScaleOnCenter : public Component
{
	FIELDS(UIScaleOnCenter, startingScale, increaseScale, childsInvolved)

public:
	using OnIndexChange = std::function<void(int index)>;

	/// After the grid has been filled and put in order.
	void Init(OnIndexChange callBack);
	/// Scrolls until that card is in the middle.
	void MoveIndex(int index, bool isImmediate = false);
	/// Cards far from the middle have the first opacity, and that in the middle so much more.
	void SetDragAlpha(float startingAlpha, float increaseAlpha);
	/// Cards stand at the first height in the middle, and at the second half a screen away.
	void SetDragPosY(float startPosY, float endPosY);

protected:
	void OnLateFrame() override;

private:
	Vec3 startingScale{ 0.8f, 0.8f, 1 };
	Vec3 increaseScale{ 0.2f, 0.2f, 0 };
	int childsInvolved = 2; // so many cells from the middle a card is as small as it gets

	Panel* _panel = nullptr;
	Vec2 _rest{ 0 }; // where the panel stands when the first card is in the middle
	OnIndexChange _callBack;
	int _current = 0;
	float _startingAlpha = 1, _increaseAlpha = 0;
	float _startPosY = 0, _endPosY = 0;
};
