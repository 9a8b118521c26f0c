/// One step of the tutorial, above everything: a guide who explains, and a hole in the dark around the thing to press. The
/// table says what each step shows; whoever runs the tutorial says what comes after it.
#pragma once

#include "engine/animation/FigureView.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"
#include "game/screens/UIMask.h"
#include "schema/ProgressEnums.h"

#include <functional>
#include <map>
#include <optional>
#include <vector>

struct TutorialRow;

class UITutorialUnit : public FUnit
{
	FIELDS(UITutorialUnit, kMask, kTouchArea, kTapToNextObj, kTouchEffect, kCharObj, kMessageBoxObj, kDescLabel)
	OPERATIONS(UITutorialUnit, OnClick_Hide)

public:
	/// Loads the shapes of the holes.
	Task Init();
	/// `callBack` runs when the player has done what the step asks for.
	void Show(const TutorialRow& row, std::function<void()> callBack);

	/// Whether the last step's words stand there, also when they have just been read.
	bool IsOnText(const Vec2& pixel) const;

	/// What the row points at on an open screen. Null if it is not there.
	static const Object* FindPart(const TutorialRow& row);

	/// Where an enemy's bone is, in the world; nothing when there is none. The battle that is running puts itself here.
	static std::function<std::optional<Vec3>(int unitTableId, const std::string& bone)>& BattleTargets();

protected:
	void OnLateFrame() override;

private:
	void ShowMask();
	/// The pixel of the thing to press; nothing when it is not there.
	std::optional<Vec2> FindTarget() const;
	void ShowHole(const Vec2& place);
	void MakeRoom(const Vec2& place) const;
	void ShowTouchArea();
	void ShowGuide();
	void ShowText();
	void OnClick_Hide();

	UIMask* kMask = nullptr;
	Widget* kTouchArea = nullptr; // what ends the step
	Object* kTapToNextObj = nullptr;
	Sprite* kTouchEffect = nullptr; // around the hole
	FigureView* kCharObj = nullptr;
	Sprite* kMessageBoxObj = nullptr; // as high as its text
	Label* kDescLabel = nullptr;

	const TutorialRow* _tableData = nullptr;
	std::function<void()> _callBack;
	std::map<eTutorialMaskType, TexturePtr> _holes;
	std::optional<Vec3> _ground; // on which the guide stands
	double _shownAt = 0;
};
